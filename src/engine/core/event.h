#pragma once

#include <span>
#include <string_view>
#include <tuple>
#include <type_traits>
#include <utility>

namespace engine {

class Value;

/// An event of the message bus and what it carries: all of it, or nothing at all.
///
///   inline constexpr engine::Event<int, int, int> kHoldingsChanged{"PlayerController.RefreshPlayerInfo"};
///   EVENTS(OnHoldingsChanged, kHoldingsChanged)  // void OnHoldingsChanged(int id, int total, int added)
///   MessageCenter::DispatchMessage(kHoldingsChanged, id, total, added);
///
/// Neither compiles when it does not fit. Scripts and tables use the name.
template <class... A>
struct Event {
  std::string_view name;
};

/// Whether a method takes what an event carries: the first of its values, or `Args`.
template <class Method, class Values>
struct Hears;
template <class R, class C, class... P, class... A>
struct Hears<R (C::*)(P...), std::tuple<A...>> {
  static consteval bool Check() {
    using Taken = std::tuple<std::remove_cvref_t<P>...>;
    if constexpr (sizeof...(P) == 1 &&
                  (std::is_same_v<std::remove_cvref_t<P>, std::span<const Value>> && ...))
      return true;
    else if constexpr (sizeof...(P) > sizeof...(A))
      return false;
    else
      return []<size_t... I>(std::index_sequence<I...>) {
        return (std::is_convertible_v<std::tuple_element_t<I, std::tuple<A...>>,
                                      std::tuple_element_t<I, Taken>> &&
                ...);
      }(std::index_sequence_for<P...>());
  }
};
template <class R, class C, class... P, class... A>
struct Hears<R (C::*)(P...) const, std::tuple<A...>> : Hears<R (C::*)(P...), std::tuple<A...>> {};

}  // namespace engine

#pragma once

#include <functional>
#include <map>
#include <string>
#include <string_view>

#include "engine/core/value.h"

namespace engine {
class Object;
}

namespace Game {

/// What the lower floors ask of the screens, without knowing one: `ui` answers. Without it, as in small
/// tests, nothing happens. Main thread only.
///
///   Screens::Get().Tell(LanguageMgr::LanguageUI("network_1"));
///   Screens::Get().Ask({.words = message, .yes = [this] { Retry(); }});
class Screens {
 public:
  using Action = std::function<void()>;
  enum class Place { Other, Login, Loading, Upgrade, Obb, Home, Battle };

  struct Question {
    enum class Kind {
      Alert,
      Confirm,
      Maintenance
    };  // one button; two; a notice with a picture and an address
    enum class Rank {
      Waits,     // kept out while another of its kind is on top
      Replaces,  // takes the place of one that is open
      OnTop      // the same, above everything else
    };
    Kind kind = Kind::Alert;
    Rank rank = Rank::Waits;
    bool must_answer = true;                     // else a tap beside it closes it, and nothing runs
    std::string words, title = {}, button = {};  // empty: the usual ones
    Action yes = {}, no = {};                    // it closes before they run
    std::string picture = {}, address = {};
  };

  virtual ~Screens() = default;
  static Screens& Get();
  /// `ui` does it once. None: nobody answers any more.
  static void AnsweredBy(Screens* screens);

  /// A toast.
  virtual void Tell(const std::string& words) {}
  /// Its number; 0 when it was kept out.
  virtual int Ask(Question question) { return 0; }
  virtual void Close(int question) {}        // only this one, wherever it lies
  virtual bool IsAsking() { return false; }  // a question or an alert is open
  virtual bool AlertIsOpen() { return false; }
  virtual bool AlertIsOnTop() { return false; }

  virtual Place Where() { return Place::Other; }
  /// Ends a battle, and forgets all open screens.
  virtual void Leave() {}
  virtual void Go(Place place) {}
  /// What the back key does; false where there is nothing left to go back from.
  virtual bool GoBack() { return false; }
  virtual void CloseTop() {}

  // For scripts and the publisher's dialogs: screens by their templates' names.
  using Extras = std::map<std::string, engine::Value>;
  /// None when it cannot be opened. A tap beside it closes it if `tap_closes`.
  virtual engine::Object* Open(std::string_view name, const Extras& extras = {}, bool tap_closes = false) {
    return nullptr;
  }
  virtual void Close(std::string_view name) {}
  virtual void CloseDownTo(std::string_view name) {}

  /// After a change of language.
  virtual void Redraw() {}

  // While the connection is weak, or lost.
  virtual void HideLoading() {}
  virtual bool IsLoading() { return false; }
  virtual void ShowWeakSignal(bool shows) {}
  virtual void ShowReconnecting(int tries_left) {}
  virtual void HideReconnecting() {}
};

}  // namespace Game

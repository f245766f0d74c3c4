#include "engine/core/value.h"

#include <fmt/format.h>

#include <charconv>
#include <cmath>

#include "engine/core/component.h"

namespace engine {

namespace {

double Number(std::string_view text) {
  double number = 0;
  return ParseText(text, number) ? number : 0;
}

// Casting a double outside the int64_t range is undefined, so NaN gives 0 and both ends are
// clamped first. The upper test uses >= 2^63 because INT64_MAX has no exact double.
int64_t Cut(double number) {
  if (std::isnan(number)) return 0;
  if (number >= 9.2233720368547758e18) return INT64_MAX;
  if (number <= -9.2233720368547758e18) return INT64_MIN;
  return static_cast<int64_t>(number);
}

}  // namespace

bool Value::ToBool() const {
  if (const bool* flag = std::get_if<bool>(&data_)) return *flag;
  if (const auto* text = std::get_if<std::string>(&data_)) {
    bool flag = false;
    // Text that does not parse as a flag counts as true unless it is empty.
    return ParseText(*text, flag) ? flag : !text->empty();
  }
  if (std::holds_alternative<int64_t>(data_) || std::holds_alternative<double>(data_)) return ToDouble() != 0;
  return ToObject() != nullptr;
}

int64_t Value::ToInt() const {
  if (const auto* number = std::get_if<int64_t>(&data_)) return *number;
  if (const bool* flag = std::get_if<bool>(&data_)) return *flag;
  if (const double* number = std::get_if<double>(&data_)) return Cut(*number);
  if (const auto* text = std::get_if<std::string>(&data_)) {
    int64_t number = 0;
    // The integer parse comes first because a double cannot hold every large int64_t exactly.
    return ParseText(*text, number) ? number : Cut(Number(*text));
  }
  return 0;
}

double Value::ToDouble() const {
  if (const double* number = std::get_if<double>(&data_)) return *number;
  if (const auto* text = std::get_if<std::string>(&data_)) return Number(*text);
  return static_cast<double>(ToInt());
}

std::string Value::ToText() const {
  if (const auto* text = std::get_if<std::string>(&data_)) return *text;
  if (const auto* number = std::get_if<int64_t>(&data_)) return std::to_string(*number);
  if (const double* number = std::get_if<double>(&data_)) return fmt::format("{}", *number);
  if (const bool* flag = std::get_if<bool>(&data_)) return *flag ? "true" : "false";
  // A component reads as the name of its object, since ToObject follows it there.
  if (const Object* object = ToObject()) return object->Name();
  return {};
}

void Value::SetTarget(const Object* target) {
  data_ = Ref<Object>(const_cast<Object*>(target));
}
void Value::SetTarget(const Component* target) {
  data_ = Ref<Component>(const_cast<Component*>(target));
}
void Value::SetTarget(const Tracked* target) {
  data_ = std::any(const_cast<Tracked*>(target));
}

Object* Value::ToObject() const {
  if (const auto* object = std::get_if<Ref<Object>>(&data_)) return object->Get();
  if (const auto* component = std::get_if<Ref<Component>>(&data_); component && *component)
    return &(*component)->Object();
  return nullptr;
}

Component* Value::ToComponent() const {
  const auto* component = std::get_if<Ref<Component>>(&data_);
  return component ? component->Get() : nullptr;
}

}  // namespace engine

/*
 * Changes the settings of AppInfo by name. A table pairs a name with the address of a string,
 * number or flag; Set finds the entry, lets the parser of that type write into the address, and
 * logs when the name is unknown or the value does not fit. The command line ends in the same Set,
 * one argument at a time from left to right, so a later argument overrides an earlier one.
 */
#include "foundation/app_info.h"

#include <algorithm>
#include <cctype>
#include <variant>

#include "engine/core/describe.h"
#include "engine/core/log.h"

namespace Game {

namespace {

struct Setting {
  std::string_view name;
  std::variant<std::string*, int*, bool*> place;
};

const Setting kSettings[] = {
    {"SvnVersion", &AppInfo::SvnVersion},
    {"BuildType", &AppInfo::BuildType},
    {"obb", &AppInfo::obb},
    {"loginScheme", &AppInfo::loginScheme},
    {"loginUrl", &AppInfo::loginUrl},
    {"loginPort", &AppInfo::loginPort},
    {"publisherSdk", &AppInfo::publisherSdk},
    {"publisherPay", &AppInfo::publisherPay},
    {"publisherArea", &AppInfo::publisherArea},
    {"publisherFails", &AppInfo::publisherFails},
    {"publisherCancels", &AppInfo::publisherCancels},
    {"attributionApp", &AppInfo::attributionApp},
    {"attributionActive", &AppInfo::attributionActive},
    {"attributionRegister", &AppInfo::attributionRegister},
    {"attributionLogin", &AppInfo::attributionLogin},
    {"attributionIncome", &AppInfo::attributionIncome},
    {"analyticsKey", &AppInfo::analyticsKey},
    {"updateKey", &AppInfo::updateKey},
};

}  // namespace

bool AppInfo::IsDebug() {
  constexpr std::string_view kDebug = "debug";
  // The form with both ends also compares the lengths: "Debug" passes, "debugger" does not.
  return std::equal(BuildType.begin(), BuildType.end(), kDebug.begin(), kDebug.end(),
                    [](unsigned char a, char b) { return std::tolower(a) == b; });
}

bool AppInfo::Set(std::string_view name, std::string_view value) {
  for (const Setting& setting : kSettings) {
    if (setting.name != name) continue;
    const bool fits = std::visit(
        [&]<class T>(T* place) { return engine::TypeOps<T>::ParseField(value, place); }, setting.place);
    if (!fits) engine::LogWarning("setting {}: \"{}\" does not fit", name, value);
    return fits;
  }
  engine::LogWarning("no setting {}", name);
  return false;
}

void AppInfo::ReadCommandLine(int count, const char* const* arguments) {
  for (int i = 1; i < count; ++i) {
    const std::string_view argument = arguments[i];
    const size_t equals = argument.find('=');
    // The first '=' splits, so a value may hold more of them. In `--loginPort=80` it stands at 11,
    // and substr(2, 9) gives "loginPort".
    if (argument.starts_with("--") && equals != std::string_view::npos)
      Set(argument.substr(2, equals - 2), argument.substr(equals + 1));
  }
}

}  // namespace Game

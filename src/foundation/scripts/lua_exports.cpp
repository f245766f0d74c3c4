// What the scripts reach of the foundation besides its described methods: operations that take callbacks, and
// those that exist in several forms.

#include "engine/ui/text.h"
#include "foundation/asset_bundle_manager.h"
#include "foundation/audio_mgr.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/scripts/lua_classes.h"
#include "foundation/time_tools.h"

namespace Game {

namespace {

using Action = std::function<void()>;
using Extra = LuaClasses::Extra;

// Constructing these enters the classes in the registries. The singletons also gain `Ref`,
// `Create` and `Del`, which scripts call on the class table without an object.
const ScriptSingleton<TimeTools> g_time_tools;
const ScriptSingleton<LanguageMgr> g_language_mgr;
const ScriptRecord<DateTime> g_date_time;

// The plus turns a lambda into a plain function pointer, which works only if it captures nothing.
// `Static` marks a function that is called without an object.
template <class F>
Extra Static(std::string_view name, F function) {
  return {{name, +function}, false};
}
// Here the function's first parameter is the object that stands before the colon.
template <class F>
Extra Method(std::string_view name, F function) {
  return {{name, +function}, true};
}

// --- the message bus

void DispatchMessage(engine::Args args) {
  // The first argument names the message and the others go with it: `DispatchMessage("Opened", 3)`
  // sends "Opened" with 3. A call without arguments does nothing.
  if (!args.empty()) MessageCenter::DispatchMessage(args[0].ToText(), args.subspan(1));
}
void ReceiveMessage(std::string_view name, engine::Callback handler) {
  MessageCenter::AddMsgListener(name, MessageHandler(std::move(handler)));
}
// With an empty handler the call goes to the form that takes the name alone.
void RemoveMessage(std::string_view name, engine::Callback handler) {
  if (handler)
    MessageCenter::RemoveMsgListener(name, MessageHandler(std::move(handler)));
  else
    MessageCenter::RemoveMsgListener(name);
}

// --- bundles: by name or by a list of names

std::vector<std::string> Names(const engine::Value& names) {
  // A value that yields no list but has a text counts as a list of one, so "a" gives {"a"}. If the
  // text is empty too, the list stays empty.
  auto list = names.To<std::vector<std::string>>();
  return list.empty() && !names.ToText().empty() ? std::vector{names.ToText()} : list;
}
void LoadAssetBundle(AssetBundleManager* manager, engine::Value names) {
  manager->LoadAssetBundle(Names(names));
}
// The manager's function has one more parameter before the callback; scripts can't set it, and it
// gets an empty value.
void LoadAssetBundleAsync(AssetBundleManager* manager, engine::Value names, Action callback) {
  manager->LoadAssetBundleAsync(Names(names), {}, std::move(callback));
}
/// For a coroutine of the scripts to wait for.
engine::RoutineHandle LoadAssetBundleCo(AssetBundleManager* manager, engine::Value names, Action callback) {
  // `LoadAssetBundlesCo` makes the routine and `Run` takes it over; the script gets the handle.
  return manager->Run(manager->LoadAssetBundlesCo(Names(names), {}, std::move(callback)));
}

// Runs while static objects are initialized, as the extras must be in place before
// `LuaClasses::Open`. The message functions go under "UITools", so scripts find the message bus
// there.
const bool g_entered = [] {
  LuaClasses::AddExtras("UITools", {{{"DispatchMessage", &DispatchMessage}, false},
                                    {{"ReceiveMessage", &ReceiveMessage}, false},
                                    {{"RemoveMessage", &RemoveMessage}, false},
                                    {{"ClearALLMsgListener", &MessageCenter::ClearALLMsgListener}, false}});

  // `Instance` needs no object and gives the manager, on which the others are then called with a
  // colon.
  LuaClasses::AddExtras("AssetBundleManager",
                        {{{"Instance", &AssetBundleManager::Instance}, false},
                         {{"LoadAssetBundle", &LoadAssetBundle}},
                         {{"LoadAssetBundleAsync", &LoadAssetBundleAsync}},
                         {{"LoadAssetBundleCo", &LoadAssetBundleCo}},
                         {{"AddSpecialComponent", +[](AssetBundleManager*, engine::Object* object) {
                             // The manager goes unused, but as a parameter it lets scripts call
                             // this with a colon like its neighbours. A null object is passed
                             // over.
                             if (object) AssetBundleManager::AddSpecialComponent(*object);
                           }}}});

  LuaClasses::AddExtras("TimeTools", {{{"SetTimeText",
                                        +[](engine::Text* text, int64_t time) {
                                          // The text is an ordinary argument here, not the object
                                          // of the call, and a null one is ignored.
                                          if (text) TimeTools::SetTimeText(*text, time);
                                        }},
                                       false},
                                      // Days, hours and minutes that are left; nothing once it is over.
                                      {{"Convert",
                                        +[](int64_t end) {
                                          // `Convert` fills three references, which a script could
                                          // not receive. They are gathered in a list instead: one
                                          // day, two hours and three minutes arrive as the table
                                          // {1, 2, 3}.
                                          std::vector<int> left(3);
                                          const bool is_ahead =
                                              TimeTools::Convert(end, left[0], left[1], left[2]);
                                          return is_ahead ? engine::Value(left) : engine::Value();
                                        }},
                                       false}});

  // Joins the list that `g_language_mgr` has begun above, so `Ref` stays available beside these.
  LuaClasses::AddExtras(
      "LanguageMgr",
      {Static("Language", [](std::string_view key,
                             LanguageMgr::LanguageType type) { return LanguageMgr::Language(key, type); }),
       Method("SetDefaultLanguage", [](LanguageMgr* manager, std::string_view language) {
         // An empty name picks the form without a parameter.
         language.empty() ? manager->SetDefaultLanguage() : manager->SetDefaultLanguage(language);
       })});

  LuaClasses::AddConstant("LanguageMgr", "SupportLanguages", [] {
    const auto& all = LanguageMgr::SupportLanguages;
    // Copied into a vector of strings, one of the types that `LuaValues::Push` turns into a table.
    return engine::Value(std::vector<std::string>(all.begin(), all.end()));
  });

  // The lambda reads the key when a script asks for it, so `AudioMgr`'s static data need not be
  // initialized yet when the constant is entered.
  LuaClasses::AddConstant("AudioMgr", "MusicSwitchKey",
                          [] { return engine::Value(AudioMgr::MusicSwitchKey); });
  LuaClasses::AddConstant("AudioMgr", "SoundEffectSwitchKey",
                          [] { return engine::Value(AudioMgr::SoundEffectSwitchKey); });
  // A callback comes right behind the sound.
  LuaClasses::AddExtras(
      "AudioMgr",
      {Static("PlayMusic",
              [](std::string_view key, bool loop, bool restart) { AudioMgr::PlayMusic(key, loop, restart); }),
       Method("PlayMusicBase", [](AudioMgr* manager, std::string_view path, bool loop,
                                  bool restart) { manager->PlayMusicBase(path, loop, restart); }),
       Method("PlayEffectBase",
              [](AudioMgr* manager, std::string_view path, Action callback, bool loop, bool other) {
                // `PlayEffectBase` takes another argument between path and callback. Scripts don't
                // pass it, so each wrapper with a callback fills in an empty one; without that the
                // script's arguments would be off by one.
                return manager->PlayEffectBase(path, {}, std::move(callback), loop, other);
              }),
       Static("PlayEffectDelay",
              [](std::string_view key, float delay, Action callback) {
                // The delayed forms return nothing, so a script gets no result from them, unlike
                // from the direct ones.
                AudioMgr::PlayEffectDelay(key, delay, {}, std::move(callback));
              }),
       Static("PlayEffectPath",
              [](std::string_view path, Action callback, bool loop, bool other) {
                return AudioMgr::PlayEffectPath(path, {}, std::move(callback), loop, other);
              }),
       Static("PlayEffectPathDelay",
              [](std::string_view path, float delay, Action callback) {
                AudioMgr::PlayEffectPathDelay(path, delay, {}, std::move(callback));
              }),
       Static("PlayVocal",
              [](std::string_view path, Action callback) {
                return AudioMgr::PlayVocal(path, {}, std::move(callback));
              }),
       Static("PlayVocal2", [](std::string_view path, Action callback) {
         // The callback is moved on, as the wrapper has no use for it after the call.
         return AudioMgr::PlayVocal2(path, {}, std::move(callback));
       })});
  return true;
}();

}  // namespace

}  // namespace Game

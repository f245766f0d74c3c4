// What the scripts reach of the interface besides its described methods: screens, dialogs, toasts, clicks.

#include "engine/ui/list_view.h"
#include "foundation/scripts/lua_messages.h"
#include "foundation/utility.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/award/award_controller.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/hyperlink_text.h"
#include "ui/parts/pointer_click_listener.h"
#include "ui/parts/ui_tools.h"
#include "ui/stack/base_layer.h"  // whole, or its pointers would be no components to Value
#include "ui/stack/game_scene_manager.h"
#include "ui/stack/layer_manager.h"

namespace Game {

namespace {

using engine::Args;
using engine::Object;
using engine::Value;

/// An intent that a script was given, or a new one for a resource key.
IntentPtr IntentOf(const Value& value) {
  // A string is taken as a resource key and gets a fresh Intent; anything else is read as an
  // IntentPtr. So a script may pass a plain key, or hand back the intent that GetCurLayerIntent
  // gave it.
  if (const auto* key = std::get_if<std::string>(&value.Data())) return Intent::Make(LayerType(*key));
  return value.To<IntentPtr>();
}

// The unary plus turns the lambda into a plain function pointer, so only lambdas without captures
// can be entered this way. The false is the second member of Extra; the entry for onHrefClick
// below leaves that member at its default.
template <class F>
LuaClasses::Extra Static(std::string_view name, F function) {
  return {{name, +function}, false};
}

/// A click handler of the scripts with the values that follow it, if any: (object, handler, ...).
template <auto Register, auto RegisterWith>
void Listen(Args args) {
  // Both the object and the handler are read below without a further check, so a shorter call ends
  // here and registers nothing.
  if (args.size() < 2) return;
  auto* object = args[0].To<Object*>();
  // StopListening wraps its callback in a MessageHandler in the same way, so registering and
  // unregistering hand over the same type.
  const MessageHandler handler(args[1].To<engine::Callback>());
  // The number of arguments picks the overload. (object, handler) goes to Register; (object,
  // handler, 7, "a") goes to RegisterWith with the vector {7, "a"}, which is everything from the
  // third argument on.
  if (args.size() == 2)
    Register(object, handler);
  else
    RegisterWith(object, handler, {args.begin() + 2, args.end()});
}
// The member to call is a template argument, so each instantiation is an ordinary function whose
// address can stand in the list of extras.
template <auto Unregister>
void StopListening(Object* object, engine::Callback handler) {
  Unregister(object, MessageHandler(std::move(handler)));
}

using Register = PointerClickListener* (*)(Object*, MessageHandler);
using RegisterWith = PointerClickListener* (*)(Object*, MessageHandler, std::vector<Value>);

/// With or without a title and the button's words in front: both begin with texts.
void ShowConfirm(Args args) {
  // An index past the end gives an empty string or an empty Action, so a script may leave out
  // arguments at the end without any being read out of range.
  const auto text = [&](size_t i) { return i < args.size() ? args[i].ToText() : std::string(); };
  const auto action = [&](size_t i) { return i < args.size() ? args[i].To<Action>() : Action(); };
  // The second argument decides. With a string there, as in ("A", "B", "C", f), the texts are 0 to
  // 2, the actions 3 to 5 and the last text is 6. Otherwise, as in ("A", f), the actions are 1 to
  // 3 and the last text is 4. The size is checked first because args[1] may not exist.
  if (args.size() > 1 && std::holds_alternative<std::string>(args[1].Data()))
    UITools::ShowConfirm(text(0), text(1), text(2), action(3), action(4), action(5), text(6));
  else
    UITools::ShowConfirm(text(0), action(1), action(2), action(3), text(4));
}

/// One CAwardMsg, or a list of them.
Awards ReadAwards(const Value& given) {
  // FromScripts gives a vector in either case, so one message becomes a list of one. The messages
  // are then copied into an Awards of their own.
  const std::vector<Protocol::CAwardMsg> awards = FromScripts<Protocol::CAwardMsg>(given);
  return {awards.begin(), awards.end()};
}

// The lambda is called on the spot to initialise the constant, so the entries are made without any
// function here being called by name. It has to return something for that, hence the true at its
// end.
const bool g_entered = [] {
  LuaClasses::AddExtras("BaseModel", {});
  LuaClasses::AddExtras("CAwardMsg", {NewMessage<Protocol::CAwardMsg>()});
  // The awards arrive as a plain Value and pass through ReadAwards, so both functions take a
  // single message as well as a list. RefreshAward is a static call, while ShowCommonAward needs
  // the one AwardController from Singleton.
  LuaClasses::AddExtras(
      "AwardController",
      {Static("RefreshAward", [](Value awards) { AwardController::RefreshAward(ReadAwards(awards)); }),
       Static("ShowCommonAward",
              [](Value awards, bool flush, std::string title, bool conversions, Action callback) {
                Singleton<AwardController>::Ref().ShowCommonAward(ReadAwards(awards), flush, title,
                                                                  conversions, std::move(callback));
              })});
  // The functions that take a screen accept a Value and convert it with IntentOf, which is why
  // they are wrapped in lambdas and not entered by address. A new one of this kind should do the
  // same, or scripts could no longer name a screen by its key alone.
  LuaClasses::AddExtras(
      "LayerManager",
      {Static("ShowLayer", [](Value intent) { return LayerManager::ShowLayer(IntentOf(intent)); }),
       Static("ShowLayerForResult",
              [](Value intent, int request) { LayerManager::ShowLayerForResult(IntentOf(intent), request); }),
       Static("CloseLayer",
              [](Value intent) {
                // Null is a request of its own here: it selects the overload without arguments.
                // The check has to come before IntentOf, which would try to read the null as an
                // IntentPtr.
                intent.IsNull() ? LayerManager::CloseLayer() : LayerManager::CloseLayer(IntentOf(intent));
              }),
       Static("CloseLayerByName", [](Value intent) { LayerManager::CloseLayerByName(IntentOf(intent)); }),
       Static("CloseLayerJustName",
              [](Value intent, bool check) { LayerManager::CloseLayerJustName(IntentOf(intent), check); }),
       Static("CloseLayerData", [](Value intent) { LayerManager::CloseLayerData(IntentOf(intent)); }),
       Static("ExistsLayerByName",
              [](Value intent) { return LayerManager::ExistsLayerByName(IntentOf(intent)); }),
       Static("OnExitLayerName",
              [](Value intent) { return LayerManager::OnExitLayerName(IntentOf(intent)); }),
       Static("GetCurLayerIntent", [] { return LayerManager::GetCurLayerIntent(); }),
       Static("GetParentLayer", [] { return LayerManager::GetParentLayer(); }),
       Static("SetEnableLayerAnim", [](bool enable) { LayerManager::SetEnableLayerAnim(enable); }),
       Static("GetEnableLayerAnim", [] { return LayerManager::GetEnableLayerAnim(); }),
       Static("RefreshAllLayer", [] { LayerManager::RefreshAllLayer(); })});

  // The three Register functions are overloaded, and a bare name could not be deduced for an auto
  // template parameter; the casts to Register and RegisterWith pick one overload each. Functions
  // that need no conversion are entered by their address, ShowConfirm goes through the reader
  // above, and InitListView needs a lambda to supply its row callback.
  LuaClasses::AddExtras(
      "UITools",
      {{{"RegisterClickListener",
         &Listen<Register(&UITools::RegisterClickListener), RegisterWith(&UITools::RegisterClickListener)>},
        false},
       {{"RegisterBeginLongClickListener", &Listen<Register(&UITools::RegisterBeginLongClickListener),
                                                   RegisterWith(&UITools::RegisterBeginLongClickListener)>},
        false},
       {{"RegisterEndLongClickListener", &Listen<Register(&UITools::RegisterEndLongClickListener),
                                                 RegisterWith(&UITools::RegisterEndLongClickListener)>},
        false},
       {{"UnRegisterClickListener", &StopListening<&UITools::UnRegisterClickListener>}, false},
       {{"UnRegisterBeginLongClickListener", &StopListening<&UITools::UnRegisterBeginLongClickListener>},
        false},
       {{"UnRegisterEndLongClickListener", &StopListening<&UITools::UnRegisterEndLongClickListener>}, false},
       {{"LoadPrefab", &UITools::LoadPrefab}, false},
       {{"SeekName", &UITools::SeekName}, false},
       {{"AddChildToParent", &UITools::AddChildToParent}, false},
       {{"ForceRebuildLayoutImmediate", &UITools::ForceRebuildLayoutImmediate}, false},
       {{"ShowDialog", &UITools::ShowDialog}, false},
       {{"ShowAlert", &UITools::ShowAlert}, false},
       {{"ShowAlertBlock", &UITools::ShowAlertBlock}, false},
       {{"ShowConfirm", &ShowConfirm}, false},
       {{"ShowConfirmBlock", &UITools::ShowConfirmBlock}, false},
       {{"ShowScrollDialog", &UITools::ShowScrollDialog}, false},
       {{"ShowItemTips", &UITools::ShowItemTips}, false},
       {{"ShowCommonLoadingIcon", &UITools::ShowCommonLoadingIcon}, false},
       {{"HideCommonLoadingIcon", &UITools::HideCommonLoadingIcon}, false},
       {{"IsCommonLoadingIcon", &UITools::IsCommonLoadingIcon}, false},
       {{"Gray", &UITools::Gray}, false},
       {{"IsCoin", &UITools::IsCoin}, false},
       {{"IsDiamond", &UITools::IsDiamond}, false},
       {{"Quit", &UITools::Quit}, false},
       {{"RefreshListView", &UITools::RefreshListView}, false},
       Static("InitListView", [](engine::ListView* list, int count) {  // the scripts fill its rows
         // The list asks this callback for the row at index i. The scripts pass only the list and
         // a count, so the callback is fixed here, and it hands the list on as a pointer because
         // OnGetItemByIndex takes one.
         UITools::InitListView(
             list, count, [](engine::ListView& rows, int i) { return Utility::OnGetItemByIndex(&rows, i); });
       })});

  LuaClasses::AddExtras("GameSceneManager", {{{"Instance", &GameSceneManager::Instance}, false}});
  LuaClasses::AddExtras("HyperlinkText",
                        {{{"onHrefClick", +[](HyperlinkText* text, std::function<void(std::string)> handler) {
                             // A missing text or an empty handler is ignored. The text itself is
                             // the first argument of Add, so the handler is entered under the very
                             // object whose links it hears.
                             if (text && handler) text->OnLink.Add(text, std::move(handler));
                           }}}});
  return true;
}();

}  // namespace

}  // namespace Game

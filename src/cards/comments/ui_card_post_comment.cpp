/*
 * Lets a player write or change a comment on one card, keeping it within a length limit and free
 * of filtered words. OnEnter fills the dialog from the intent's extras and then calls
 * OnInputFieldEndEdit itself, so that the button and the counter already fit a prefilled text.
 * OnSubmitClicked trims and filters the text, then picks one of two requests, and the action it
 * hands over closes the dialog.
 */
#include "cards/comments/ui_card_post_comment.h"

#include "cards/card_controller.h"
#include "cards/comments/ui_card_comment_view.h"
#include "config/word_tables.h"
#include "foundation/audio_mgr.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/singleton.h"
#include "foundation/text_format.h"
#include "foundation/utility.h"
#include "model/cards/card_detail.h"
#include "model/cards/card_model.h"
#include "model/player/reports.h"
#include "ui/dialogs/toast_manage.h"
#include "ui/parts/picture.h"
#include "ui/stack/shot_of.h"

namespace Game {

DESCRIBED(UICardPostComment)

namespace {

constexpr int MAX_CHARACTER_LIMIT = 660, APPROACHED_MAX_LIMIT = 40;  // in places: Chinese letters take two

// Matches by prefix, so each language name beginning with "Chinese" counts. It affects just the
// number shown in the counter, not the limit itself.
bool WritesInWideLetters() {
  const std::string language = Singleton<LanguageMgr>::Ref().GetLanguage();
  return language.starts_with("Chinese") || language == "Japanese";
}

const ShotOf kCardPostCommentShot("UI_Lobby_Card_Post_Comment_Prefab",
                                  [] { UICardCommentView::ShowPostCardCommentLayer(1003, ""); });

}  // namespace

void UICardPostComment::OnEnter(const IntentPtr& intent) {
  BaseDialogLayer::OnEnter(intent);
  cardId_ = intent->Extras().Get(kCardId);
  const std::string comment = intent->Extras().Get(kComment);
  Title->SetText(LanguageMgr::LanguageUI(comment.empty() ? "UI_Lobby_Card_Post_Comment_Prefab_1"
                                                         : "UI_Lobby_Card_Post_Comment_Prefab_4"));
  CardName->SetText(Singleton<CardModel>::Ref().GetCardName(cardId_));
  // Without a detail the icon keeps its picture, while the rest of the dialog still opens.
  if (const CardDetailPtr face = CreateSingleCardDetail(cardId_, 0, -1, 0, 1))
    SetPicture(CardIcon, face->icon);
  ContentInputField->SetText(comment);
  OnInputFieldEndEdit();
  ReportDoing(Constant::EnumGameModelType::PostCardComment);
}

void UICardPostComment::OnInputFieldEndEdit() {
  // A text of 630 places gives -30: it can be sent, and the counter appears and reads 30, or 15 in
  // wide letters. At 670 places the button locks and the counter reads -10. Exactly 660 still
  // passes, and at 620 or fewer the counter stays hidden.
  const int over = Utility::CalculatePlaces(ContentInputField->text) - MAX_CHARACTER_LIMIT;
  SubmitButton->interactable = over <= 0;
  OverWordsLimitTxt->Object().SetActive(over > -APPROACHED_MAX_LIMIT);
  OverWordsLimitTxt->color = over <= 0 ? ApproachedMaxLimitColor : OverWordsColor;
  OverWordsLimitTxt->SetText(std::to_string(-over / (WritesInWideLetters() ? 2 : 1)));
}

void UICardPostComment::OnSubmitClicked() {
  const std::string text = Utility::Trimmed(ContentInputField->text);
  if (text.empty()) return;
  std::string masked;
  // On a hit the masked text goes into the field and nothing is sent, so the player sees the
  // result and has to submit again.
  if (Cfg_NameFilter_JsonReader::Replace(text, masked, '*')) {
    ContentInputField->SetText(masked);
    AudioMgr::PlayEffect("UiCardError");
    return ToastManage::MakeUIText(LanguageMgr::LanguageUI("profile_21"));
  }
  CardController& controller = Singleton<CardController>::Ref();
  // Closing is left to this action, so the dialog and its text stay until the controller runs it.
  const ReplyAction done{this, [this] {
                           AudioMgr::PlayEffect("Btn002");
                           Close();
                         }};
  // Not as it was when he began: the answer to his first try may have gone with the line.
  if (Singleton<CardCommentModel>::Ref().MyComment(cardId_))
    controller.OnReq4001(cardId_, text, done);
  else
    controller.OnReq4000(cardId_, text, done);
}

void UICardPostComment::OnExit() {
  BaseDialogLayer::OnExit();
  ReportDoing(Constant::EnumGameModelType::Idle);
}

}  // namespace Game

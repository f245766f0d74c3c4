// How the mails are shown for their pictures.

#include <string>
#include <utility>
#include <vector>

#include "foundation/singleton.h"
#include "foundation/time_tools.h"
#include "lobby/mail/mail_controller.h"
#include "lobby/mail/ui_mail_layer.h"
#include "proto/proto_Share/ShareData.pb.h"
#include "ui/stack/layer_manager.h"
#include "ui/stack/sample_words.h"
#include "ui/stack/shot_of.h"

namespace Game {

namespace {

using Gifts = std::vector<std::pair<int, int>>;

// Builds seven mails in the server's message form. The shots below open them by row number, so a
// change in their order can change which mail a picture shows.
MailModel::Messages SampleMails() {
  struct Sample {
    std::string title, content;
    int hours, days;  // ago, left
    int status, taken;
    Gifts gifts;
  };
  // Age and rest fit together: 72 hours are 3 days, which with 27 days left make a life of 30; 960
  // hours are 40 days, hence -10. A negative rest puts the end into the past.
  const Sample samples[] = {
      {SampleWords("七个晚上，七盏灯", "Seven nights, seven lamps"),
       SampleWords(
           "你连来了七个晚上，舞台从没这么亮过。\n\n第八晚的礼物在这里。今晚见！\n\n全体剧团",
           "You came seven nights in a row, and the stage has never been brighter.\n\nHere is something "
           "for the eighth. See you tonight!\n\nThe whole company"),
       0,
       30,
       2,
       1,
       {{120600, 2000}, {120601, 50}, {120608, 3}, {120607, 120}, {120637, 1}, {1005, 1}}},
      {SampleWords("和托宾换卡", "A swap with Tobin"),
       SampleWords("托宾收下了你的卡，这张是他的。", "Tobin took your card, and here is his."),
       2,
       29,
       1,
       1,
       {{2003, 1}}},
      {SampleWords("第三赛季的奖励", "Season 3: your prize"),
       SampleWords("第六名，请谢幕！", "Sixth place. Bow!"),
       24,
       6,
       1,
       1,
       {{120601, 100}}},
      {SampleWords("后台的门", "The stage door"),
       SampleWords("它吱吱响。我们知道，这是戏的一部分。", "It squeaks. We know. It is part of the play."),
       72,
       27,
       2,
       0,
       {}},
      {SampleWords("衣橱上新", "New in the wardrobe"),
       SampleWords("两张面具，一顶很小的帽子。", "Two masks and a very small hat."),
       120,
       1,
       2,
       2,
       {{120600, 1}, {120601, 2}, {120608, 3}, {120607, 4}, {120637, 5}, {1005, 6}, {1006, 7}}},
      {SampleWords("点灯周结束了", "Lantern week is over"),
       SampleWords("谢谢你点亮的每一盏灯。前三名只差一场对战！\n\n你的奖励在这里放了三十天。",
                   "Thank you for every lamp you lit. The first three places were decided by a single "
                   "battle!\n\nYour prize lay here for thirty days."),
       770,
       -2,
       2,
       1,
       {{120600, 2000}, {120601, 50}}},
      {SampleWords("欢迎来到Wendmark", "Welcome to Wendmark"),
       SampleWords("请就座。", "Take a seat."),
       960,
       -10,
       2,
       0,
       {}}};
  MailModel::Messages mails;
  const int64_t now = Singleton<TimeTools>::Ref().GetServerTime();
  for (const Sample& sample : samples) {
    Protocol::Mail& mail = *mails.Add();
    // The size already includes the new mail, so the ids run from "3" to "9".
    mail.set_mailid(std::to_string(mails.size() + 2));
    mail.set_title(sample.title);
    mail.set_content(sample.content);
    mail.set_status(sample.status);
    mail.set_attachmentstatus(sample.taken);
    // Creation is given in seconds, the end below in milliseconds.
    mail.set_createdate(static_cast<int>(now - sample.hours * 3600));
    // The extra 3700 seconds keep the days whole while the picture is made: 1 day left ends 90100
    // seconds from now, so more than an hour can pass before less than a day remains. For -2 days
    // the sum is -169100, still in the past.
    mail.set_enddate((now + sample.days * 86400 + 3700) * 1000);
    for (const auto& [item, count] : sample.gifts) {
      Protocol::BagItem& gift = *mail.add_attachment();
      gift.set_itemid(item);
      gift.set_itemnum(count);
    }
  }
  return mails;
}

/// `open`: the mail that he reads; -1: none.
void Show(const MailModel::Messages& mails, int open) {
  // The model is filled before the layer is shown, and the rows are collected only after that,
  // since they belong to the layer.
  Singleton<MailModel>::Ref().ParseInitMails(mails);
  Singleton<MailController>::Ref().ShowMailLayer();
  const auto rows =
      LayerManager::GetLayer<UIMailLayer>(LayerType::Ux_MailLayer_Prefab)->Object().GetAllBelow<UIMailItem>();
  // Opens the mail through the row's own click handler. A number beyond the list opens nothing,
  // just like -1.
  if (open >= 0 && open < static_cast<int>(rows.size())) rows[static_cast<size_t>(open)]->OnReadMailClicked();
}

// Rows count from 0: 1 is the swap with a single gift, 3 the stage door without gifts, 4 the
// wardrobe with seven, and 5 the first whose end has passed.
const ShotOf kMail("UI_MailLayer_Prefab", [] { Show(SampleMails(), 0); });
const ShotOf kFirst("mail.first", [] { Show(SampleMails(), -1); });
const ShotOf kSealed("mail.sealed", [] { Show(SampleMails(), 1); });
const ShotOf kPlain("mail.plain", [] { Show(SampleMails(), 3); });
const ShotOf kTaken("mail.taken", [] { Show(SampleMails(), 4); });
const ShotOf kExpired("mail.expired", [] { Show(SampleMails(), 5); });
// An empty list shows the layer without mails.
const ShotOf kNone("mail.none", [] { Show({}, -1); });

}  // namespace

}  // namespace Game

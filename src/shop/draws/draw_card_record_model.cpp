/*
 * Receives the pages of the draw history and turns their records into lines ready to show.
 * HearRecords hands reply 1716 to the model, whose Parse calls Read for each record, and then
 * tells listeners whether a first or a further page has come. Read joins the record with the item,
 * card and hero tables. The pages are dropped at logout.
 */
#include "shop/draws/draw_card_record_model.h"

#include <algorithm>

#include "config/hero_tables.h"
#include "foundation/constant.h"
#include "foundation/language_mgr.h"
#include "foundation/message_center.h"
#include "foundation/start_up.h"
#include "model/cards/card_model.h"
#include "net/from_server.h"
#include "proto/proto_Response/ShopResponse.pb.h"
#include "proto/proto_Share/ShareData.pb.h"

namespace Game {

static const AtLogout kForgetDrawCardRecordModel("DrawCardRecordModel",
                                                 [] { Singleton<DrawCardRecordModel>::Ref().Clear(); });

static void HearRecords(const Protocol::response1716& reply) {
  // The model is filled before the message goes out, so that listeners already find the new page
  // in Records.
  Singleton<DrawCardRecordModel>::Ref().Parse(reply.cardpooltype(), reply.pageindex(), reply.count(),
                                              reply.drawcardrecords());
  MessageCenter::DispatchMessage(reply.pageindex() == 0 ? kDrawRecordsTold : kMoreDrawRecordsTold,
                                 reply.cardpooltype(), reply.count());
}
static const FromServer kRecords(1716, HearRecords);

std::string DrawCardRecordModel::DrawCardRecordItem::Name() const {
  return NameKey.empty() ? "" : LanguageMgr::Language(NameKey);
}

DrawCardRecordModel::DrawCardRecordItem DrawCardRecordModel::Read(const Protocol::DrawCardRecord& record) {
  DrawCardRecordItem line{.ItemId = record.carditem().itemid(),
                          .ItemNum = record.carditem().itemnum(),
                          .Time = record.drawtime(),
                          .IsUp = record.isup(),
                          .IsNew = record.isnew()};
  const auto* item = Cfg_Item_JsonReader::GetConfig(line.ItemId);
  // A line whose item or card isn't found still keeps its number, time and flags, but has no name
  // or icons.
  if (!item) return line;
  line.ItemType = item->GetItemType();
  const bool is_card = line.ItemType == ItemType::Hero || line.ItemType == ItemType::Equip;
  const CardModel& cards = Singleton<CardModel>::Ref();
  // Heroes and equipment are found by their item id; for other items para1 holds the card's id.
  const CardModel::Card card =
      is_card ? cards.GetBaseCardByItemID(line.ItemId) : cards.GetBaseCard(item->para1);
  if (!card) return line;
  // A hero's stone passes here too: it gets the hero's name and career icon, but its rarity icon
  // comes from the talent stone set. Other items that are not cards end without a name.
  if (const auto* hero = Cfg_Hero_JsonReader::GetConfig(card->id)) {
    line.NameKey = hero->hero_name_language;
    line.TypeIcon = hero->career_icon;
  } else if (is_card) {
    line.NameKey = item->itemName_language;
    line.TypeIcon = "UI_Common_IconGear";
  } else {
    return line;
  }
  // Held within 1 to 3, so a rarity of 0 takes the icon for 1 and a 5 the icon for 3.
  line.RarityIcon = Constant::Pick(is_card ? Constant::ImgCardRarePaths : Constant::TalentStoneRarityIcon,
                                   std::clamp(card->rare, 1, 3));
  return line;
}

}  // namespace Game

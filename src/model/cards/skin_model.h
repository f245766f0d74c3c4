#pragma once

#include <string>
#include <vector>

#include "foundation/base_model.h"
#include "model/cards/collecting_model.h"

namespace google::protobuf {
template <class T>
class RepeatedPtrField;
}
namespace Protocol {
class ItemRecord;
}

namespace Game {

struct Cfg_HeroSkin_JsonData;

/// The looks of the heroes. Which of them a hero has stands on its card.
class SkinModel : public BaseModel {
 public:
  struct Skin {
    int id = 0;
    const Cfg_HeroSkin_JsonData* cfg = nullptr;
    CollectingStatus status = CollectingStatus::Hide;

    bool IsOwned() const {
      return status == CollectingStatus::InUse || status == CollectingStatus::Activated;
    }
  };

  /// Skin 0 stands for the hero's default one, which has an id of its own.
  static int GetCfgSkinID(int skinID, int heroID) { return skinID ? skinID : heroID * 10; }
  /// None when the table has no such skin.
  static const Cfg_HeroSkin_JsonData* FindSkinCfgData(int skinID, int heroID);
  /// See Cfg_HeroSkin_JsonReader::FindVariant.
  static std::string FindSkinForCfg(int skinID, const std::vector<std::string>& resList,
                                    int specialStateFlag);

  static bool OwnSkin(int skinID);
  /// True for an empty list.
  static bool IsAllSkinItem(const google::protobuf::RepeatedPtrField<Protocol::ItemRecord>& items);
};

}  // namespace Game

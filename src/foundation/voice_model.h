#pragma once

#include "foundation/base_model.h"

namespace Game {

struct Cfg_TriggerVoice_JsonData;

/// Picks the next of the voice lines that a screen may say on an occasion. `Singleton<VoiceModel>`.
class VoiceModel : public BaseModel {
 public:
  enum class LayerType { Shop = -1, None = 0 };
  enum class ConditionType {
    None = 0,
    Condtn_1001 = 1001,
    Condtn_1002,
    Condtn_1003,
    Condtn_1004,
    Condtn_1005,
    Condtn_2001 = 2001,
    Condtn_3001 = 3001,
    Condtn_4001 = 4001,
    Condtn_4002,
    Condtn_4003,
    Condtn_4004,
    Condtn_4005,
    Condtn_5001 = 5001,
    Condtn_5002,
    Condtn_5003,
    Condtn_5004,
    Condtn_5005,
    Condtn_6001 = 6001,
    Condtn_7001 = 7001,
  };

  /// In turn, with one counter for everything; none when there is no line.
  const Cfg_TriggerVoice_JsonData* GetRandomVoice(int layerType, ConditionType condition);

 private:
  int voiceIndex = 0;
};

}  // namespace Game

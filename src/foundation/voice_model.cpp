/*
 * Looks up the voice lines for a screen and an occasion, and takes one by a running counter.
 */
#include "foundation/voice_model.h"

#include "foundation/tables.h"

namespace Game {

const Cfg_TriggerVoice_JsonData* VoiceModel::GetRandomVoice(int layerType, ConditionType condition) {
  if (!Tables::TriggerVoices) return nullptr;
  const auto lines = Tables::TriggerVoices(layerType, static_cast<int>(condition));
  // Counter 4 with three lines gives 4 % 3 = 1; an empty list leaves the counter alone.
  return lines.empty() ? nullptr : lines[voiceIndex++ % lines.size()];
}

}  // namespace Game

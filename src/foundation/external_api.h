#pragma once

#include <string>

#include "engine/services/device.h"

namespace Game {

struct ExternalAPI {
  /// The device's own identifier, which the user centre knows as "phoneUuid".
  static std::string GetDeviceID() { return engine::Device::UniqueId(); }
};

}  // namespace Game

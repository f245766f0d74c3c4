/*
 * Shows its object only in debug builds and gives its text the server name, platform and build
 * revision, joined by underscores; the separate capability query passes on the engine's
 * wide-colour answer.
 */
#include "foundation/server_state.h"

#include <fmt/format.h>

#include "engine/graphics/render_texture.h"
#include "engine/services/settings.h"
#include "engine/ui/text.h"
#include "foundation/app_info.h"

namespace Game {

DESCRIBED(ServerState)

void ServerState::OnEnable() {
  Object().SetActive(AppInfo::IsDebug());
  if (auto* text = Get<engine::Text>())
    text->SetText(
        fmt::format("{}_{}_{}", engine::Settings::GetText("ServerName"), "Android", AppInfo::SvnVersion));
}

bool SystemCap::IsSupportHDR() {
  return engine::HasWideColors();
}

}  // namespace Game

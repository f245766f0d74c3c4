/*
 * Starts one-off sound events by path, and apart from that holds on to events handed to it until a
 * repeating routine finds them stopped. The component is looked up in the world and made when
 * there is none; its Start sets the routine going.
 */
#include "foundation/fmod_mgr.h"

#include "engine/core/world.h"
#include "foundation/asset_bundle_manager.h"

namespace Game {

DESCRIBED(FmodMgr)

FmodMgr& FmodMgr::instance() {
  FmodMgr* found = engine::World::Get().FindComponent<FmodMgr>();
  return found ? *found : engine::Object::Create("FmodManager").Add<FmodMgr>();
}

void FmodMgr::Awake() {
  // Only an object without a parent is made persistent; one under a parent is left as it is.
  if (!Object().Parent()) Object().Persist();
}

void FmodMgr::Start() {
  Run(Watch());
}

void FmodMgr::Init() {
  for (const char* name : {"Master", "Master.strings"}) {
    AssetBundleManager& assets = AssetBundleManager::Instance();
    if (const auto bank = assets.LoadAsset<TextAsset>(assets.FindPath(name)))
      engine::Sound::LoadBank(bank->name, bank->text);
  }
}

void FmodMgr::Play(std::string_view path) {
  engine::SoundEvent::Create("event:/" + std::string(path)).Start();
}

void FmodMgr::addToUpdateAttribute(const engine::SoundEvent& event) {
  soundList_.push_back(event);
}

engine::Routine FmodMgr::Watch() {
  while (true) {
    // An event that stops just after a check stays listed until the next one, about 0.5 seconds
    // later.
    std::erase_if(soundList_, [](const engine::SoundEvent& event) {
      return event.PlaybackState() == engine::SoundEvent::State::Stopped;
    });
    co_await engine::Seconds(updateTime);
  }
}

}  // namespace Game

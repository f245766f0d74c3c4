/*
 * Reads sound banks into descriptions by path and plays them as instances, each tied by a key to
 * one SoundEvent::Create. Create lets an instance share its description, Start picks a clip and
 * gets a voice from the mixer, and the setters store a value and pass the new loudness and pan on
 * to that voice. Once per input phase a step moves the fades on and drops released instances whose
 * voice has ended. Descriptions, bus volumes and the clip source are globals, while the instances
 * are held by a system of the world.
 */
#include <algorithm>
#include <charconv>
#include <map>
#include <random>
#include <sstream>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/camera.h"
#include "engine/sound/mixer.h"

namespace engine {

namespace {

/// What a bank says about an event.
struct Description {
  struct Parameter {
    std::string name;
    float from, to;  // volume at 0 and at 1
  };
  std::string bank, bus;
  std::vector<std::string> clips;
  bool loop = false;
  float volume = 1, fade = 0.5f, pan = 0;
  std::vector<Parameter> parameters;
  size_t last = 0;  // clip that played last
};

// Empty until SetClipSource is called; FindClip then answers null for every name.
std::function<SoundClipPtr(std::string_view)> g_clip_source;
// Instances share the description, so one that a changed bank replaces lives on for the events
// already made from it.
std::map<std::string, std::shared_ptr<Description>, std::less<>> g_events;  // by path
std::map<std::string, float, std::less<>> g_buses;                          // volumes that were set
std::map<std::string, std::string, std::less<>> g_banks;                    // their texts, by name

/// Of a bus and all above it.
float Loudness(std::string_view bus) {
  // Cuts one part off the path in each round. "bus:/Master/Music" takes its own volume, then that
  // of "bus:/Master"; the next slash stands at 4, not above kRoot, which ends the loop.
  constexpr size_t kRoot = std::string_view("bus:").size();
  float volume = 1;
  for (size_t slash = bus.size(); slash > kRoot && slash != bus.npos; slash = bus.rfind('/')) {
    bus = bus.substr(0, slash);
    volume *= Sound::BusVolume(bus);
  }
  return volume;
}

bool ReadNumber(std::string_view text, float& out) {
  // The whole text must be a number: "0.8x" stops before its end and an empty text gives an error,
  // so both are refused.
  const auto [end, error] = std::from_chars(text.data(), text.data() + text.size(), out);
  return error == std::errc() && end == text.data() + text.size();
}

bool ReadSetting(std::string_view word, Description& out) {
  const size_t equals = word.find('=');
  const std::string_view name = word.substr(0, equals), value = word.substr(equals + 1);
  if (name == "volume") return ReadNumber(value, out.volume);
  if (name == "fade") return ReadNumber(value, out.fade);
  if (name == "pan") return ReadNumber(value, out.pan);
  // Any other name is a parameter and needs a range: "Power=0.4..1" gives from 0.4 and to 1, while
  // "Power=1" is refused and with it the whole line.
  const size_t dots = value.find("..");
  Description::Parameter parameter{std::string(name), 1, 1};
  if (dots == value.npos || !ReadNumber(value.substr(0, dots), parameter.from) ||
      !ReadNumber(value.substr(dots + 2), parameter.to))
    return false;
  out.parameters.push_back(std::move(parameter));
  return true;
}

// Needs at least one clip, which LoadBank ensures before it stores an event. The last choice is
// kept in the description, so all instances of an event share it.
SoundClipPtr ChooseClip(Description& event) {
  if (event.clips.size() > 1) {
    static std::minstd_rand random(std::random_device{}());
    const size_t others = event.clips.size() - 1;
    // Steps 1 to size - 1 places on from the last clip, so it can't come up again. With three
    // clips and last 2, the sum is 3 or 4, which gives 0 or 1.
    event.last = (event.last + 1 + random() % others) % event.clips.size();
  }
  const std::string& name = event.clips[event.last];
  return Sound::FindClip(name);
}

// One made event. Its voice stays 0 until Start, but volume, parameters, position and pause are
// kept from the beginning and take effect when it starts.
struct Instance {
  uint64_t key;
  std::string path;
  std::shared_ptr<Description> event;
  uint64_t voice = 0;
  float volume = 1;
  float fading = 1;  // falls to 0 while it fades out
  bool fades = false, paused = false, released = false;
  std::map<std::string, float, std::less<>> parameters;
  Vec3 position{0};

  float Loudness() const {
    float product = event->volume * volume * fading * engine::Loudness(event->bus);
    for (const auto& [name, from, to] : event->parameters) {
      const auto set = parameters.find(name);
      // A parameter that was not set counts as 0 and so gives `from`. Power=0.4..1 at 0.5 gives
      // 0.4 + 0.6 * 0.5 = 0.7; values outside 0 to 1 are clamped.
      product *= from + (to - from) * std::clamp(set == parameters.end() ? 0 : set->second, 0.0f, 1.0f);
    }
    return product;
  }
  float Pan() const {
    const Camera* camera = event->pan > 0 ? Camera::Main() : nullptr;
    if (!camera) return 0;
    // Only the direction as the camera sees it counts, not the height or the distance. A place 3
    // to the side and 4 in depth with pan 0.5 gives 0.5 * 3 / 5 = 0.3; straight at the camera's
    // place it is 0, which also avoids a division by zero.
    const Vec3 place = camera->Object().WorldToLocal(position);
    const float distance = std::hypot(place.x, place.z);
    return distance > 0 ? event->pan * place.x / distance : 0;
  }
};

/// The events of the world that now lives.
class Events {
 public:
  static Events& Get() {
    // The system's lambda below holds the lasting reference, this one only watches. When the world
    // drops its systems the instances go too, and the next call makes a new set.
    static std::weak_ptr<Events> living;
    std::shared_ptr<Events> events = living.lock();
    if (!events) {
      Mixer::Get();  // its step comes first
      living = events = std::make_shared<Events>();
      World::Get().AddSystem(Phase::Input, {}, [events] { events->Step(); });
    }
    return *events;
  }

  uint64_t Make(std::string_view path, std::shared_ptr<Description> event) {
    // Keys count up from 1, because 0 marks a SoundEvent without an instance.
    all_.push_back({next_key_, std::string(path), std::move(event)});
    return next_key_++;
  }

  Instance* Find(uint64_t key) {
    const auto found = std::ranges::find(all_, key, &Instance::key);
    // A released instance is hidden from its handle though it may still sound. The pointer leads
    // into all_, so it must not be kept across a Make or a removal.
    return found == all_.end() || found->released ? nullptr : &*found;
  }

  // The mixer gets only the finished product, so this must follow each change of a factor. Events
  // without pan skip the search for the camera.
  void Refresh(const Instance& instance) const {
    Mixer::Get().SetVolume(instance.voice, instance.Loudness());
    if (instance.event->pan > 0) Mixer::Get().SetPan(instance.voice, instance.Pan());
  }

  void RefreshAll() {
    for (const Instance& instance : all_) Refresh(instance);
  }

  void DropBank(std::string_view bank) {
    std::erase_if(all_, [&](const Instance& instance) {
      if (instance.event->bank != bank) return false;
      // The voice must stop before the instance goes, since nothing else here knows its number.
      Mixer::Get().Stop(instance.voice);
      return true;
    });
  }

 private:
  void Step() {
    const float delta = World::Get().Time.real_delta;
    std::erase_if(all_, [&](Instance& instance) {
      if (instance.fades && !instance.paused) {
        // A fade of 0.5 s loses 0.2 in a frame of 0.1 s. The lower bound keeps a fade of 0 from
        // dividing by zero.
        instance.fading -= delta / std::max(instance.event->fade, 1e-3f);
        if (instance.fading <= 0) Mixer::Get().Stop(instance.voice);
        Refresh(instance);
      }
      // A released instance stays until its voice has ended, so that its fade-out goes on here.
      return instance.released && !Mixer::Get().IsPlaying(instance.voice);
    });
  }

  std::vector<Instance> all_;
  uint64_t next_key_ = 1;
};

Instance* Of(uint64_t key) {
  // The world is asked for first, because Events::Get adds its step to it.
  return key && World::Exists() ? Events::Get().Find(key) : nullptr;
}

}  // namespace

SoundEvent SoundEvent::Create(std::string_view path) {
  SoundEvent made;
  const auto event = g_events.find(path);
  if (event == g_events.end())
    LogWarning("No sound bank has {}", path);
  else
    made.key_ = Events::Get().Make(path, event->second);
  return made;
}

bool SoundEvent::IsValid() const {
  return Of(key_);
}

bool SoundEvent::Start() {
  Instance* instance = Of(key_);
  if (!instance) return false;
  Mixer::Get().Stop(instance->voice);
  instance->fades = false;
  // The fade must be reset before Loudness is asked below, or a restart during a fade-out would
  // begin too quietly.
  instance->fading = 1;
  const SoundClipPtr clip = ChooseClip(*instance->event);
  instance->voice = Mixer::Get().Play(clip, instance->event->loop, instance->Loudness(), instance->Pan());
  // A pause outlasts a restart: the new voice is made to wait until SetPaused(false).
  if (instance->paused) Mixer::Get().SetPaused(instance->voice, true);
  return true;
}

bool SoundEvent::Stop(StopMode mode) {
  Instance* instance = Of(key_);
  if (!instance) return false;
  // Step doesn't move the fade of a paused event, so fading one would leave it hanging; it is
  // stopped at once, like one without a fade time.
  if (mode == StopMode::FadeOut && instance->event->fade > 0 && !instance->paused)
    instance->fades = true;
  else
    Mixer::Get().Stop(instance->voice);
  return true;
}

bool SoundEvent::SetPaused(bool paused) {
  Instance* instance = Of(key_);
  if (!instance) return false;
  instance->paused = paused;
  Mixer::Get().SetPaused(instance->voice, paused);
  return true;
}

SoundEvent::State SoundEvent::PlaybackState() const {
  const Instance* instance = Of(key_);
  return instance && Mixer::Get().IsPlaying(instance->voice) ? State::Playing : State::Stopped;
}

bool SoundEvent::SetVolume(float volume) {
  Instance* instance = Of(key_);
  if (!instance) return false;
  instance->volume = volume;
  Events::Get().Refresh(*instance);
  return true;
}

bool SoundEvent::SetParameter(std::string_view name, float value) {
  Instance* instance = Of(key_);
  if (!instance) return false;
  instance->parameters.insert_or_assign(std::string(name), value);
  Events::Get().Refresh(*instance);
  return true;
}

bool SoundEvent::SetPosition(Vec3 position) {
  Instance* instance = Of(key_);
  if (!instance) return false;
  instance->position = position;
  Events::Get().Refresh(*instance);
  return true;
}

void SoundEvent::Release() {
  Instance* instance = Of(key_);
  if (!instance) return;
  instance->released = true;
  // A loop would not end by itself and its instance would stay for good, so it is stopped here,
  // unless a fade is already on its way to end it.
  if (instance->event->loop && !instance->fades) Mixer::Get().Stop(instance->voice);
}

namespace Sound {

void LoadBank(std::string_view name, std::string_view text) {
  std::string& known = g_banks[std::string(name)];
  if (known == text) return;  // its events remember which clip they played last
  known = text;
  std::istringstream lines{std::string(text)};
  std::string line, bus = "bus:/Master";
  // Counts every line, blank ones and comments too, so that the log names the right one.
  for (int number = 1; std::getline(lines, line); ++number) {
    std::istringstream words(line.substr(0, line.find('#')));
    std::string path, word;
    if (!(words >> path)) continue;
    if (path.starts_with("bus:/")) {
      // Holds for the events that follow until the next bus line; those before the first one play
      // into "bus:/Master".
      bus = path;
      continue;
    }
    Description event{std::string(name), bus};
    bool good = path.starts_with("event:/");
    while (good && words >> word) {
      if (word == "loop")
        event.loop = true;
      else if (word.find('=') != word.npos)
        good = ReadSetting(word, event);
      else
        event.clips.push_back(word);
    }
    // A line counts as a whole: one bad setting or no clip at all drops the event, and reading
    // goes on with the next line.
    if (good && !event.clips.empty())
      g_events.insert_or_assign(path, std::make_shared<Description>(std::move(event)));
    else
      LogError("{}:{}: not an event of a sound bank: {}", name, number, line);
  }
}

void UnloadBank(std::string_view name) {
  // Forgetting the text lets a later LoadBank with the same text read it again instead of
  // returning early.
  if (const auto known = g_banks.find(name); known != g_banks.end()) g_banks.erase(known);
  std::erase_if(g_events, [&](const auto& entry) { return entry.second->bank == name; });
  if (World::Exists()) Events::Get().DropBank(name);
}

void SetClipSource(std::function<SoundClipPtr(std::string_view)> source) {
  g_clip_source = std::move(source);
}

SoundClipPtr FindClip(std::string_view name) {
  SoundClipPtr clip = g_clip_source ? g_clip_source(name) : nullptr;
  if (!clip) LogWarning("There is no sound {}", name);
  return clip;
}

float BusVolume(std::string_view path) {
  const auto set = g_buses.find(path);
  return set == g_buses.end() ? 1 : set->second;
}

void SetBusVolume(std::string_view path, float volume) {
  g_buses.insert_or_assign(std::string(path), volume);
  // Voices that play hold finished products, so each is worked out again. Without a world the
  // volume is just kept for later.
  if (World::Exists()) Events::Get().RefreshAll();
}

}  // namespace Sound

}  // namespace engine

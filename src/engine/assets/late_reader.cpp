/*
 * Reads and decodes pictures and sounds on two worker threads and puts the results in place on the
 * main thread. Each Add queues a Job for a texture or clip that its caller can already hold. The
 * worker runs the job's work and keeps the function that this returns, until HandOver, a system of
 * the world's input phase, or Finish takes and runs it. Pictures wait in unseen_ until
 * SetDrawn(true) passes them on. Weak pointers tell at both ends whether anybody still wants the
 * result.
 */
#include "engine/assets/late_reader.h"

#include <algorithm>
#include <condition_variable>
#include <deque>
#include <mutex>
#include <thread>

#include "engine/assets/picture_data.h"
#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/device_textures.h"
#include "engine/sound/sound.h"

namespace engine {
namespace {

constexpr size_t kPerFrame = 6 << 20;  // bytes; copying them to the device takes some milliseconds

}  // namespace

struct LateReader::Job {
  // Weak, so that a waiting job keeps nothing alive; the worker skips it once the last holder has
  // let go.
  std::weak_ptr<const void> wanted;
  /// On the other thread; its result puts what was read in its place, and tells how many bytes that were.
  std::function<std::function<size_t()>()> work;
};

// One thread that runs jobs in the order they were added. mutex_ guards the queues and flags.
// changed_ tells Run of new jobs and Take of new results or an idle thread, so it is notified with
// notify_all.
class LateReader::Worker {
 public:
  Worker() : thread_([this] { Run(); }) {}
  // A job that is being worked on is finished first; those still queued are dropped, and so are
  // results that nobody took.
  ~Worker() {
    {
      std::lock_guard lock(mutex_);
      ends_ = true;
    }
    changed_.notify_all();
    thread_.join();
  }

  void Add(Job job) {
    {
      std::lock_guard lock(mutex_);
      jobs_.push_back(std::move(job));
    }
    changed_.notify_all();
  }

  bool IsBusy() {
    std::lock_guard lock(mutex_);
    // A result that waits to be taken counts as well, since its picture is not in place before the
    // main thread runs it.
    return working_ || !jobs_.empty() || !finished_.empty();
  }

  /// The next result; waits for one if need be and there is one to come.
  std::function<size_t()> Take(bool wait) {
    std::unique_lock lock(mutex_);
    // The second condition ends the wait when nothing more can come. Without it, a last job that
    // was skipped or failed would leave the caller waiting for ever.
    if (wait) changed_.wait(lock, [this] { return !finished_.empty() || (!working_ && jobs_.empty()); });
    if (finished_.empty()) return nullptr;
    auto result = std::move(finished_.front());
    finished_.pop_front();
    return result;
  }

 private:
  void Run() {
    std::unique_lock lock(mutex_);
    for (;;) {
      changed_.wait(lock, [this] { return ends_ || !jobs_.empty(); });
      if (ends_) return;
      const Job job = std::move(jobs_.front());
      jobs_.pop_front();
      if (job.wanted.expired()) {
        // A skipped job leaves no result but may have emptied the queue, which is what a waiting
        // Take has to learn.
        changed_.notify_all();
        continue;
      }
      // Set before the lock is released, so that nobody finds the queue empty and the thread idle
      // while a job is under way. The work itself runs unlocked and does not hold up Add or Take.
      working_ = true;
      lock.unlock();
      auto result = job.work();
      lock.lock();
      working_ = false;
      if (result) finished_.push_back(std::move(result));
      changed_.notify_all();
    }
  }

  std::mutex mutex_;
  std::condition_variable changed_;
  std::deque<Job> jobs_;
  std::deque<std::function<size_t()>> finished_;
  bool working_ = false, ends_ = false;
  // Declared last, because Run starts at once and uses all the members above.
  std::thread thread_;
};

LateReader::LateReader() : pictures_(std::make_unique<Worker>()), sounds_(std::make_unique<Worker>()) {}
LateReader::~LateReader() = default;

LateReader& LateReader::Instance() {
  static LateReader reader;
  return reader;
}

LateReader& LateReader::Get() {
  static std::weak_ptr<const bool> served;  // by the world that now lives
  if (served.expired()) {
    // Once this block ends, only the system holds this token. It goes when the world drops its
    // systems, and the next Get then registers with the new world, but never twice with the same
    // one.
    const auto serves = std::make_shared<const bool>(true);
    served = serves;
    World::Get().AddSystem(Phase::Input, {}, [serves] { Instance().HandOver(kPerFrame); });
  }
  return Instance();
}

SpritePtr LateReader::Add(std::string name, const PictureData& start, float scale, Read read) {
  SpritePtr sprite = MakeSprite(name, start);
  if (!sprite->texture) return sprite;
  sprite->texture->version = 0;
  Job job{sprite->texture, [=, late = std::weak_ptr(sprite->texture)]() -> std::function<size_t()> {
            const std::string bytes = read();
            auto picture = DecodePicture(bytes, scale);
            if (!picture) {
              LogWarning("The picture {} is damaged", name);
              return nullptr;
            }
            // std::function needs a callable that can be copied. Shared pointers keep such copies
            // cheap, and let the pixels be moved out although the lambda is const.
            return [late, packed = std::make_shared<std::vector<PackedCopy>>(std::move(picture->copies)),
                    pixels = std::make_shared<std::vector<uint8_t>>(std::move(picture->pixels))] {
              const TexturePtr texture = late.lock();
              if (!texture) return size_t{0};
              texture->pixels = std::move(*pixels);
              texture->version = 1;
              KeepPacked(*texture, std::move(*packed));
              // Appending keeps arrived_ in order of time, which PackOld relies on.
              Instance().arrived_.push_back({texture, World::Get().Time.real_now});
              return texture->pixels.size();
            };
          }};
  if (drawn_) {
    pictures_->Add(std::move(job));
  } else {
    // Unwanted jobs are swept out only when the vector is full and would have to grow, not at each
    // call.
    if (unseen_.size() == unseen_.capacity())
      std::erase_if(unseen_, [](const Job& other) { return other.wanted.expired(); });
    unseen_.push_back(std::move(job));
  }
  return sprite;
}

// Sounds go to their worker at once, whether or not anything is drawn. The samples are moved into
// the clip that was passed in, so whoever holds it gets them.
void LateReader::Add(std::shared_ptr<SoundClip> clip, Read read) {
  Job job{
      clip,
      [read = std::move(read), name = clip->name, late = std::weak_ptr(clip)]() -> std::function<size_t()> {
        const std::shared_ptr<SoundClip> whole = DecodeSound(name, read());
        if (!whole) return nullptr;
        return [late, whole] {
          if (const auto waiting = late.lock()) *waiting = std::move(*whole);
          return size_t{0};
        };
      }};
  sounds_->Add(std::move(job));
}

// False only makes later pictures wait; those already with the worker are still read.
void LateReader::SetDrawn(bool drawn) {
  LateReader& reader = Instance();
  reader.drawn_ = drawn;
  if (!drawn) return;
  for (Job& job : reader.unseen_) reader.pictures_->Add(std::move(job));
  reader.unseen_.clear();
}

/// What is not drawn soon, the other poses of heroes for one, waits packed.
void LateReader::PackOld() {
  constexpr double kSoon = 2;
  const double now = World::Get().Time.real_now;
  // At time 10, pictures that came at 7.5 and 8 are old and one from 8.1 is young. The old ones
  // leave the list, whether their texture still lives or not.
  const auto young =
      std::ranges::find_if(arrived_, [&](const Arrived& each) { return now < each.at + kSoon; });
  for (auto old = arrived_.begin(); old != young; ++old)
    if (const TexturePtr texture = old->picture.lock()) GiveUpPixels(*texture);
  arrived_.erase(arrived_.begin(), young);
}

size_t LateReader::Unpacked() const {
  size_t bytes = 0;
  for (const Arrived& each : arrived_)
    if (const TexturePtr texture = each.picture.lock()) bytes += texture->pixels.capacity();
  return bytes;
}

bool LateReader::IsBusy() const {
  return pictures_->IsBusy();
}

void LateReader::HandOver(size_t bytes) {
  PackOld();
  while (const auto sound = sounds_->Take(false)) sound();
  // The limit is tested before each picture, so the last may go beyond it: of pictures of 4, 5 and
  // 1 MiB, the first two come now and the third waits. Sounds report 0 bytes and are not held
  // back.
  for (size_t done = 0; done < bytes;) {
    const auto result = pictures_->Take(false);
    if (!result) return;
    done += result();
  }
}

void LateReader::Finish() {
  // Take(true) gives null only when its worker has nothing queued, under way or finished. Pictures
  // in unseen_ are not with a worker and are not waited for.
  for (Worker* worker : {pictures_.get(), sounds_.get()})
    while (const auto result = worker->Take(true)) result();
}

}  // namespace engine

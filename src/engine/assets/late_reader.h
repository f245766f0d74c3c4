#pragma once

#include <cstddef>
#include <functional>
#include <memory>
#include <string>

#include "engine/graphics/sprite.h"

namespace engine {

struct PictureData;
struct SoundClip;

/// Pictures and sounds that are known at once but read and unpacked on threads of their own, one for each: a
/// long piece of music holds up no picture. They are handed over between frames, a few at a time, so that no
/// frame waits for them; what nobody holds any more is not read at all. Main thread only.
class LateReader {
 public:
  using Read = std::function<std::string()>;  // the whole entry; called on the other thread

  static LateReader& Get();
  ~LateReader();

  /// The sprite as `start`, which holds no pixels yet, describes it. Until they come it draws nothing.
  SpritePtr Add(std::string name, const PictureData& start, float scale, Read read);
  /// The clip's samples. It plays from its beginning as soon as they are there.
  void Add(std::shared_ptr<SoundClip> clip, Read read);

  /// False when all that can be seen is there.
  bool IsBusy() const;
  /// Waits for every picture and sound: for pictures of single frames.
  void Finish();

  /// Of pictures that lie here unpacked, in bytes: those that the device has not got yet.
  size_t Unpacked() const;

  /// Pictures are only read while there is somebody to draw them.
  static void SetDrawn(bool drawn);

 private:
  LateReader();
  static LateReader& Instance();
  struct Job;
  class Worker;
  void HandOver(size_t bytes);
  void PackOld();
  std::unique_ptr<Worker> pictures_, sounds_;
  std::vector<Job> unseen_;
  struct Arrived {
    std::weak_ptr<Texture> picture;
    double at;  // seconds of real time
  };
  std::vector<Arrived> arrived_;  // those that may lie here unpacked, the oldest first
  bool drawn_ = false;
};

}  // namespace engine

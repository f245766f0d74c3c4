#include "engine/services/film_recorder.h"

#include <fcntl.h>
#include <fmt/format.h>
#include <signal.h>
#include <spawn.h>
#include <sys/resource.h>
#include <sys/wait.h>
#include <unistd.h>

#include <algorithm>
#include <atomic>
#include <chrono>
#include <condition_variable>
#include <cstdlib>
#include <cstring>
#include <deque>
#include <iterator>
#include <mutex>
#include <sstream>
#include <string>
#include <thread>
#include <utility>
#include <vector>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/renderer.h"
#include "engine/graphics/screen_reader.h"
#include "engine/sound/sound.h"

extern char** environ;

namespace engine {

namespace fs = std::filesystem;

namespace {

using WallClock = std::chrono::steady_clock;

constexpr const char* kWriter = "ffmpeg";
constexpr size_t kMostPictures = 20;                  // that wait for the writer; later ones are left out
constexpr auto kPatience = std::chrono::seconds(10);  // with the writer when the program is being left
constexpr int kSoundRate = 44100;
constexpr size_t kMostSound = 300 * kSoundRate * 2;  // samples: five minutes, for a busy device
constexpr int kSoundEnd = 3;                         // the writer's number for the pipe of the sound

struct Pipe {
  int read = -1, write = -1;
  Pipe() {
    int ends[2];
    if (pipe2(ends, O_CLOEXEC) == 0) read = ends[0], write = ends[1];
  }
  ~Pipe() { CloseRead(), CloseWrite(); }
  Pipe(const Pipe&) = delete;
  void CloseRead() { Close(read); }
  void CloseWrite() { Close(write); }

 private:
  static void Close(int& end) {
    if (end >= 0) close(end);
    end = -1;
  }
};

/// False once nobody reads any more.
bool WriteAll(int file, const void* data, size_t size) {
  const char* bytes = static_cast<const char*>(data);
  while (size > 0) {
    const ssize_t written = write(file, bytes, size);
    if (written < 0 && errno == EINTR) continue;
    if (written <= 0) return false;
    bytes += written;
    size -= static_cast<size_t>(written);
  }
  return true;
}

/// A writer that has gone is an error here, not the end of the program.
void IgnoreBrokenPipes() {
  sigset_t signals;
  sigemptyset(&signals);
  sigaddset(&signals, SIGPIPE);
  pthread_sigmask(SIG_BLOCK, &signals, nullptr);
}

/// Where the program would be started from; empty when there is none.
fs::path FindProgram(std::string_view name) {
  const char* path = std::getenv("PATH");
  std::string_view folders = path ? path : "";
  while (!folders.empty()) {
    const size_t end = std::min(folders.find(':'), folders.size());
    const fs::path program = fs::path(folders.substr(0, end)) / name;
    if (program.is_absolute() && access(program.c_str(), X_OK) == 0) return program;
    folders.remove_prefix(std::min(end + 1, folders.size()));
  }
  return {};
}

}  // namespace

/// One film and the threads that feed its writer.
struct FilmRecorder::Film {
  explicit Film(const Settings& settings)
      : settings(settings),
        unfinished(settings.file.string() + ".part"),
        reader(settings.width, settings.height) {}
  ~Film();

  bool Open(bool has_sound);
  void FeedPictures();
  void FeedSound();
  void End();
  double Seconds() const;  // of the film until now
  int64_t PictureNow() const { return static_cast<int64_t>(Seconds() * settings.rate); }
  void TakePictures();                          // those that the device has finished
  void Hear(std::span<const int16_t> samples);  // on the thread of the sound device

  const Settings settings;
  const fs::path unfinished;
  ScreenReader reader;
  Pipe pictures_pipe, sound_pipe;
  std::atomic<pid_t> writer = -1;  // while it runs

  int64_t next = 0;               // picture that has not been asked for
  ScreenReader::Picture arrived;  // the last one; only the main thread knows it

  std::mutex mutex;                                           // for all below
  WallClock::time_point begin = WallClock::now(), paused_at;  // only the main thread changes these
  bool paused = false;
  std::condition_variable news;
  std::deque<ScreenReader::Picture> pictures;
  std::vector<std::vector<uint8_t>> spare;  // their memory, for later ones
  std::vector<int16_t> sound;
  int64_t heard = 0;    // samples of each side so far
  int64_t length = -1;  // in pictures, once the film has ended

  std::atomic<bool> broken = false, given_up = false;
  std::thread picture_thread, sound_thread, end_thread;
  std::atomic<int> result = -1;  // 1: the file is complete, 0: it is not
  std::function<void(bool)> done;
  std::function<void()> lost;
};

bool FilmRecorder::Film::Open(bool has_sound) {
  std::string options = fmt::format(
      "{} -y -loglevel error"
      " -f rawvideo -pixel_format rgb0 -video_size {}x{} -framerate {} -thread_queue_size 8 -i pipe:0",
      kWriter, settings.width, settings.height, settings.rate);
  if (has_sound)
    options += fmt::format(" -f s16le -ar {} -ac 2 -thread_queue_size 512 -i pipe:{}", kSoundRate, kSoundEnd);
  options += fmt::format(
      " -c:v libx264 -preset veryfast -threads 2 -b:v {} -pix_fmt yuv420p -movflags +faststart -f mp4",
      settings.bit_rate);
  std::istringstream stream(options);
  std::vector<std::string> words{std::istream_iterator<std::string>(stream), {}};
  words.push_back("file:" + unfinished.string());
  std::vector<char*> arguments;
  for (std::string& word : words) arguments.push_back(word.data());
  arguments.push_back(nullptr);

  posix_spawn_file_actions_t files;
  posix_spawn_file_actions_init(&files);
  posix_spawn_file_actions_adddup2(&files, pictures_pipe.read, 0);
  posix_spawn_file_actions_addopen(&files, 1, "/dev/null", O_WRONLY, 0);
  if (has_sound) posix_spawn_file_actions_adddup2(&files, sound_pipe.read, kSoundEnd);
  posix_spawn_file_actions_addclosefrom_np(&files,
                                           has_sound ? kSoundEnd + 1 : kSoundEnd);  // such as our connections
  posix_spawnattr_t ways;
  posix_spawnattr_init(&ways);
  posix_spawnattr_setflags(&ways, POSIX_SPAWN_SETPGROUP);  // Ctrl+C ends the game, then the film
  pid_t process = -1;
  const int error =
      posix_spawn(&process, FindProgram(kWriter).c_str(), &files, &ways, arguments.data(), environ);
  posix_spawn_file_actions_destroy(&files);
  posix_spawnattr_destroy(&ways);
  if (error != 0) {
    LogError("{} does not start: {}", kWriter, std::strerror(error));
    return false;
  }
  writer = process;
  setpriority(PRIO_PROCESS, static_cast<id_t>(process), 10);  // the game comes first
  pictures_pipe.CloseRead();
  sound_pipe.CloseRead();
  picture_thread = std::thread([this] { FeedPictures(); });
  sound_thread = std::thread([this] { FeedSound(); });
  return true;
}

/// Each picture stays until the next one's turn.
void FilmRecorder::Film::FeedPictures() {
  IgnoreBrokenPipes();
  std::vector<uint8_t> shown;
  int64_t written = 0;
  const auto show_until = [&](int64_t number) {
    for (; written < number && !given_up && !broken; ++written)
      if (!shown.empty() && !WriteAll(pictures_pipe.write, shown.data(), shown.size())) broken = true;
  };
  while (!given_up && !broken) {
    std::unique_lock lock(mutex);
    news.wait(lock, [&] { return !pictures.empty() || length >= 0 || given_up; });
    if (pictures.empty()) {
      const int64_t end = length;
      lock.unlock();
      show_until(end);
      break;
    }
    ScreenReader::Picture picture = std::move(pictures.front());
    pictures.pop_front();
    lock.unlock();
    if (shown.empty()) shown = picture.pixels;
    show_until(picture.number);
    shown.swap(picture.pixels);
    lock.lock();
    spare.push_back(std::move(picture.pixels));
  }
  pictures_pipe.CloseWrite();
}

void FilmRecorder::Film::FeedSound() {
  IgnoreBrokenPipes();
  std::vector<int16_t> samples;
  for (bool ended = false; !ended && !given_up;) {
    std::unique_lock lock(mutex);
    news.wait(lock, [&] { return !sound.empty() || length >= 0 || given_up; });
    samples.clear();
    samples.swap(sound);
    ended = length >= 0;
    lock.unlock();
    if (!WriteAll(sound_pipe.write, samples.data(), samples.size() * sizeof(int16_t))) break;
  }
  sound_pipe.CloseWrite();
}

double FilmRecorder::Film::Seconds() const {
  return std::chrono::duration<double>((paused ? paused_at : WallClock::now()) - begin).count();
}

/// A device that plays too slowly or too fast, or not at all for a moment, must not tear the sound away from
/// the pictures.
void FilmRecorder::Film::Hear(std::span<const int16_t> samples) {
  const std::lock_guard lock(mutex);
  if (paused || sound.size() > kMostSound) return;
  constexpr int64_t kMostApart = kSoundRate / 10;  // a tenth of a second
  const int64_t behind = static_cast<int64_t>(Seconds() * kSoundRate) - heard;
  if (behind < -kMostApart) return;
  const auto count = static_cast<int64_t>(samples.size() / 2);
  const int64_t silence = behind > kMostApart + count ? behind - count : 0;
  sound.insert(sound.end(), static_cast<size_t>(silence) * 2, 0);
  sound.insert(sound.end(), samples.begin(), samples.end());
  heard += silence + count;
  news.notify_all();
}

/// On a thread of its own: the writer takes as long as it takes.
void FilmRecorder::Film::End() {
  if (picture_thread.joinable()) picture_thread.join();
  if (sound_thread.joinable()) sound_thread.join();
  int status = -1;
  while (writer > 0 && waitpid(writer, &status, 0) < 0 && errno == EINTR) continue;
  writer = -1;
  std::error_code error;
  bool complete = status == 0 && !broken && !given_up;
  if (complete) {
    fs::rename(unfinished, settings.file, error);
    complete = !error;
  }
  if (!complete) fs::remove(unfinished, error);
  result = complete;
}

FilmRecorder::Film::~Film() {
  {
    const std::lock_guard lock(mutex);
    given_up = true;
  }
  news.notify_all();
  if (const pid_t process = writer; process > 0) kill(process, SIGKILL);
  end_thread.joinable() ? end_thread.join() : End();
}

bool FilmRecorder::Available() {
  return Renderer::Get() && !FindProgram(kWriter).empty();
}

std::unique_ptr<FilmRecorder> FilmRecorder::Start(const Settings& settings, std::function<void()> lost) {
  if (!Available()) {
    LogWarning("Nothing can be filmed: {}", Renderer::Get() ? "there is no ffmpeg" : "nothing is drawn");
    return nullptr;
  }
  std::unique_ptr<FilmRecorder> recorder(new FilmRecorder);
  recorder->film_ = std::make_unique<Film>(settings);
  Film& film = *recorder->film_;
  film.lost = std::move(lost);
  const bool has_sound =
      Sound::SetListener([&film](std::span<const int16_t> samples) { film.Hear(samples); });
  if (!film.Open(has_sound)) {
    Sound::SetListener(nullptr);
    return nullptr;
  }
  World::Get().AddSystem(Phase::Input, Owner(recorder.get()), [self = recorder.get()] { self->Step(); });
  return recorder;
}

FilmRecorder::~FilmRecorder() {
  if (film_ && !film_->end_thread.joinable()) Sound::SetListener(nullptr);
}

void FilmRecorder::Film::TakePictures() {
  while (reader.Take(arrived)) {
    const std::lock_guard lock(mutex);
    if (pictures.size() < kMostPictures) pictures.push_back(std::move(arrived));
    news.notify_all();
    if (spare.empty()) continue;
    arrived.pixels = std::move(spare.back());
    spare.pop_back();
  }
}

void FilmRecorder::Step() {
  Film& film = *film_;
  if (film.done && film.result >= 0) {
    const auto done = std::exchange(film.done, nullptr);
    done(film.result == 1);  // may be the end of this recorder
    return;
  }
  if (film.end_thread.joinable()) return;
  if (film.broken && film.lost) return std::exchange(film.lost, nullptr)();
  film.TakePictures();
  const int64_t now = film.PictureNow();
  if (!film.paused && now >= film.next && film.reader.Ask(now)) film.next = now + 1;
}

void FilmRecorder::SetPaused(bool paused) {
  Film& film = *film_;
  if (film.paused == paused) return;
  const std::lock_guard lock(film.mutex);
  const WallClock::time_point now = WallClock::now();
  if (paused)
    film.paused_at = now;
  else
    film.begin += now - film.paused_at;
  film.paused = paused;
}

void FilmRecorder::Finish(std::function<void(bool)> done) {
  Film& film = *film_;
  if (film.end_thread.joinable()) return;
  Sound::SetListener(nullptr);
  film.done = std::move(done);
  {
    const std::lock_guard lock(film.mutex);
    film.length = std::max<int64_t>(film.PictureNow(), 1);
  }
  film.news.notify_all();
  film.end_thread = std::thread([&film] { film.End(); });
}

void FilmRecorder::WaitForEnd() {
  film_->done = nullptr;
  const auto latest = WallClock::now() + kPatience;
  while (film_->end_thread.joinable() && film_->result < 0 && WallClock::now() < latest)
    std::this_thread::sleep_for(std::chrono::milliseconds(10));
}

}  // namespace engine

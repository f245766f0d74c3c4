#include "engine/graphics/screen_reader.h"

#include <epoxy/gl.h>

#include <cstring>

#include "engine/graphics/renderer.h"

namespace engine {

namespace {

constexpr int kOnTheirWay = 4;

}  // namespace

ScreenReader::ScreenReader(int width, int height) : width_(width), height_(height), free_(kOnTheirWay) {
  glGenRenderbuffers(1, &picture_);
  glBindRenderbuffer(GL_RENDERBUFFER, picture_);
  glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
  glGenFramebuffers(1, &frame_buffer_);
  glBindFramebuffer(GL_FRAMEBUFFER, frame_buffer_);
  glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, picture_);
  for (Slot& slot : free_) {
    glGenBuffers(1, &slot.buffer);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, slot.buffer);
    glBufferData(GL_PIXEL_PACK_BUFFER, GLsizeiptr{4} * width * height, nullptr, GL_STREAM_READ);
  }
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
}

ScreenReader::~ScreenReader() {
  if (!Renderer::Get()) return;  // all of it has gone with the context
  free_.insert(free_.end(), coming_.begin(), coming_.end());
  for (const Slot& slot : free_) {
    if (slot.fence) glDeleteSync(static_cast<GLsync>(slot.fence));
    glDeleteBuffers(1, &slot.buffer);
  }
  glDeleteFramebuffers(1, &frame_buffer_);
  glDeleteRenderbuffers(1, &picture_);
}

bool ScreenReader::Ask(int64_t number) {
  if (free_.empty()) return false;
  Slot slot = free_.back();
  free_.pop_back();
  Renderer& renderer = *Renderer::Get();
  const TexturePtr screen = renderer.Screen();
  const float scale = std::min(static_cast<float>(width_) / static_cast<float>(screen->width),
                               static_cast<float>(height_) / static_cast<float>(screen->height));
  const glm::ivec2 size = glm::round(Vec2(screen->width, screen->height) * scale);
  const glm::ivec2 from = (glm::ivec2(width_, height_) - size) / 2;
  glDisable(GL_SCISSOR_TEST);
  renderer.BindScreenToRead();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, frame_buffer_);
  if (size != glm::ivec2(width_, height_)) {  // the window has another shape by now
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // Upside down: the device's first row is the lowest.
  glBlitFramebuffer(0, 0, screen->width, screen->height, from.x, from.y + size.y, from.x + size.x, from.y,
                    GL_COLOR_BUFFER_BIT, GL_LINEAR);
  glBindFramebuffer(GL_READ_FRAMEBUFFER, frame_buffer_);
  glBindBuffer(GL_PIXEL_PACK_BUFFER, slot.buffer);
  glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
  slot.fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  slot.number = number;
  coming_.push_back(slot);
  return true;
}

ScreenReader::Picture ScreenReader::Take() {
  if (coming_.empty()) return {};
  Slot& slot = coming_.front();
  const GLsync fence = static_cast<GLsync>(slot.fence);
  if (glClientWaitSync(fence, GL_SYNC_FLUSH_COMMANDS_BIT, 0) == GL_TIMEOUT_EXPIRED) return {};
  glDeleteSync(fence);
  slot.fence = nullptr;
  Picture picture{slot.number, std::vector<uint8_t>(size_t{4} * width_ * height_)};
  glBindBuffer(GL_PIXEL_PACK_BUFFER, slot.buffer);
  const auto size = static_cast<GLsizeiptr>(picture.pixels.size());
  if (const void* pixels = glMapBufferRange(GL_PIXEL_PACK_BUFFER, 0, size, GL_MAP_READ_BIT)) {
    std::memcpy(picture.pixels.data(), pixels, picture.pixels.size());
    glUnmapBuffer(GL_PIXEL_PACK_BUFFER);
  }
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
  free_.push_back(slot);
  coming_.pop_front();
  return picture;
}

}  // namespace engine

/*
 * Brings pictures of the screen into memory without holding up the frame. Ask scales the screen
 * into the render buffer of a free slot; Take starts the transfer into the slot's pixel buffer
 * once that is done, and in a later step copies the pixels out. A fence guards each of the two
 * stages. Slots move from free_ to coming_ and back, and pictures come out in the order they were
 * asked for.
 */
#include "engine/graphics/screen_reader.h"

#include <epoxy/gl.h>

#include <cstring>

#include "engine/graphics/renderer.h"

namespace engine {

namespace {

// With this many pictures under way, Ask refuses until Take has freed a slot.
constexpr int kOnTheirWay = 6;

}  // namespace

ScreenReader::ScreenReader(int width, int height) : width_(width), height_(height), free_(kOnTheirWay) {
  for (Slot& slot : free_) {
    glGenRenderbuffers(1, &slot.picture);
    glBindRenderbuffer(GL_RENDERBUFFER, slot.picture);
    glRenderbufferStorage(GL_RENDERBUFFER, GL_RGBA8, width, height);
    glGenFramebuffers(1, &slot.frame_buffer);
    glBindFramebuffer(GL_FRAMEBUFFER, slot.frame_buffer);
    glFramebufferRenderbuffer(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_RENDERBUFFER, slot.picture);
    glGenBuffers(1, &slot.buffer);
    glBindBuffer(GL_PIXEL_PACK_BUFFER, slot.buffer);
    glBufferData(GL_PIXEL_PACK_BUFFER, GLsizeiptr{4} * width * height, nullptr, GL_STREAM_READ);
  }
  // With a pack buffer still bound, glReadPixels elsewhere would take its pointer for an offset
  // into that buffer.
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
}

ScreenReader::~ScreenReader() {
  if (!Renderer::Get()) return;  // all of it has gone with the context
  free_.insert(free_.end(), coming_.begin(), coming_.end());
  for (const Slot& slot : free_) {
    if (slot.fence) glDeleteSync(static_cast<GLsync>(slot.fence));
    glDeleteBuffers(1, &slot.buffer);
    glDeleteFramebuffers(1, &slot.frame_buffer);
    glDeleteRenderbuffers(1, &slot.picture);
  }
}

bool ScreenReader::Ask(int64_t number) {
  if (free_.empty()) return false;
  Slot slot = free_.back();
  free_.pop_back();
  Renderer& renderer = *Renderer::Get();
  const TexturePtr screen = renderer.Screen();
  // The smaller factor fits the whole screen in. For 1920 by 1080 and a screen of 1000 by 1000 it
  // is 1.08, which gives 1080 by 1080, starting at x = 420.
  const float scale = std::min(static_cast<float>(width_) / static_cast<float>(screen->width),
                               static_cast<float>(height_) / static_cast<float>(screen->height));
  const glm::ivec2 size = glm::round(Vec2(screen->width, screen->height) * scale);
  const glm::ivec2 from = (glm::ivec2(width_, height_) - size) / 2;
  // The scissor box would limit both the clearing and the blit.
  glDisable(GL_SCISSOR_TEST);
  renderer.BindScreenToRead();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, slot.frame_buffer);
  if (size != glm::ivec2(width_, height_)) {  // the window has another shape by now
    glClearColor(0, 0, 0, 1);
    glClear(GL_COLOR_BUFFER_BIT);
  }
  // Upside down: the device's first row is the lowest.
  glBlitFramebuffer(0, 0, screen->width, screen->height, from.x, from.y + size.y, from.x + size.x, from.y,
                    GL_COLOR_BUFFER_BIT, GL_LINEAR);
  slot.fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  glFlush();  // it may draw while the next frame is thought out
  slot.number = number;
  slot.handed_out = false;
  coming_.push_back(slot);
  return true;
}

// Asks without waiting, as the timeout is 0. A finished fence is deleted, so each may be asked
// about only until it has answered true.
bool ScreenReader::IsDone(Slot& slot) const {
  const auto fence = static_cast<GLsync>(slot.fence);
  if (glClientWaitSync(fence, GL_SYNC_FLUSH_COMMANDS_BIT, 0) == GL_TIMEOUT_EXPIRED) return false;
  glDeleteSync(fence);
  slot.fence = nullptr;
  return true;
}

void ScreenReader::HandOut(Slot& slot) const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, slot.frame_buffer);
  glBindBuffer(GL_PIXEL_PACK_BUFFER, slot.buffer);
  // With a pack buffer bound, null means its beginning, and the call need not wait for the pixels.
  // The new fence tells when they have arrived.
  glReadPixels(0, 0, width_, height_, GL_RGBA, GL_UNSIGNED_BYTE, nullptr);
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
  slot.fence = glFenceSync(GL_SYNC_GPU_COMMANDS_COMPLETE, 0);
  slot.handed_out = true;
}

bool ScreenReader::Take(Picture& picture) {
  for (Slot& slot : coming_) {
    if (slot.handed_out) continue;
    // Later slots were asked for later, so there is no use in looking at them yet.
    if (!IsDone(slot)) break;
    HandOut(slot);
  }
  // Only the oldest may leave, which keeps the order. Once IsDone has deleted its fence, the slot
  // must go back to free_ in this same call.
  if (coming_.empty() || !coming_.front().handed_out || !IsDone(coming_.front())) return false;
  // A copy, because pop_front destroys the original.
  const Slot slot = coming_.front();
  picture.number = slot.number;
  picture.pixels.resize(size_t{4} * width_ * height_);
  glBindBuffer(GL_PIXEL_PACK_BUFFER, slot.buffer);
  const auto size = static_cast<GLsizeiptr>(picture.pixels.size());
  if (const void* pixels = glMapBufferRange(GL_PIXEL_PACK_BUFFER, 0, size, GL_MAP_READ_BIT)) {
    std::memcpy(picture.pixels.data(), pixels, picture.pixels.size());
    glUnmapBuffer(GL_PIXEL_PACK_BUFFER);
  }
  glBindBuffer(GL_PIXEL_PACK_BUFFER, 0);
  free_.push_back(slot);
  coming_.pop_front();
  return true;
}

}  // namespace engine

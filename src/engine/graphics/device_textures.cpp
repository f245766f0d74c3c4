#include "engine/graphics/device_textures.h"

#include <epoxy/gl.h>

#include <algorithm>

namespace engine {
namespace {

constexpr int kLargestInAtlas = 1024;  // wider or higher pictures get a texture of their own
constexpr int kLevels = 4;             // full size, a half, a quarter, an eighth

uint32_t g_context = 0;  // counts the contexts that have been; what an older one made is gone
bool g_alive = false;

struct Resident {
  uint32_t context = g_context;
  GLuint id = 0, frame_buffer = 0;
  uint32_t version = 0;  // of the pixels that are there
  uint32_t resets = 0;   // of the atlas, when the spots were taken
  Atlas::SpotPtr spots[kLevels];

  Resident() = default;
  Resident(const Resident&) = delete;
  ~Resident() {
    if (!g_alive || context != g_context) return;
    if (frame_buffer) glDeleteFramebuffers(1, &frame_buffer);
    if (id) glDeleteTextures(1, &id);
  }
};

Resident& Hold(const Texture& texture) {
  auto resident = std::static_pointer_cast<Resident>(texture.on_device);
  if (!resident || resident->context != g_context) {
    resident = std::make_shared<Resident>();
    texture.on_device = resident;
  }
  return *resident;
}

void Make(Resident& resident, const Texture& texture, int levels) {
  glGenTextures(1, &resident.id);
  glBindTexture(GL_TEXTURE_2D, resident.id);
  glTexStorage2D(GL_TEXTURE_2D, levels, GL_RGBA8, texture.width, texture.height);
  const GLint filter = texture.smooth ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, levels > 1 ? GL_LINEAR_MIPMAP_LINEAR : filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
}

GLuint PageId(const Texture& page) {
  Resident& resident = Hold(page);
  if (!resident.id) Make(resident, page, 1);
  return resident.id;
}

DevicePlace FindOwn(Resident& resident, const Texture& texture) {
  if (resident.version != texture.version) {
    int levels = 1;
    while (texture.smooth && std::max(texture.width, texture.height) >> levels) ++levels;
    if (!resident.id) Make(resident, texture, levels);
    glBindTexture(GL_TEXTURE_2D, resident.id);
    glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, texture.width, texture.height, GL_RGBA, GL_UNSIGNED_BYTE,
                    texture.pixels.data());
    if (levels > 1) glGenerateMipmap(GL_TEXTURE_2D);
    resident.version = texture.version;
  }
  return {resident.id, 1.0f / Vec2(texture.width, texture.height), Vec2(0)};
}

DevicePlace FindInAtlas(Resident& resident, const Texture& texture, float shrink) {
  Atlas& atlas = Atlas::Get();
  if (resident.version != texture.version || resident.resets != atlas.Resets()) {
    for (auto& spot : resident.spots) spot = nullptr;
    resident.version = texture.version;
    resident.resets = atlas.Resets();
  }
  int level = 0, width = texture.width, height = texture.height;
  for (; level + 1 < kLevels && shrink > 1.8f && std::min(width, height) > 8; shrink /= 2, ++level) {
    width /= 2;
    height /= 2;
  }
  Atlas::SpotPtr& spot = resident.spots[level];
  if (!spot) {
    std::vector<uint8_t> half;
    for (int i = 0; i < level; ++i)
      half = HalfSize(i ? half : texture.pixels, texture.width >> i, texture.height >> i);
    spot = atlas.Add(width, height, level ? half : texture.pixels);
    if (!spot) return {};
  }
  const float pixel = 1.0f / static_cast<float>(atlas.Side());
  return {PageId(*spot->page), Vec2(width, height) / Vec2(texture.width, texture.height) * pixel,
          spot->from * pixel};
}

}  // namespace

DeviceTextures::DeviceTextures() {
  ++g_context;
  g_alive = true;
  Atlas::Get().Reset();
}

DeviceTextures::~DeviceTextures() {
  white_ = nullptr;
  g_alive = false;
}

DevicePlace DeviceTextures::White() {
  Atlas& atlas = Atlas::Get();
  if (!white_ || white_resets_ != atlas.Resets()) {
    const std::vector<uint8_t> pixels(4, 255);
    white_ = atlas.Add(1, 1, pixels);
    white_resets_ = atlas.Resets();
  }
  return {PageId(*white_->page), Vec2(0), (white_->from + 0.5f) / static_cast<float>(atlas.Side())};
}

DevicePlace DeviceTextures::Find(const Texture& texture, float shrink) {
  if (texture.width <= 0 || texture.height <= 0) return {};
  if (texture.render_target) {  // its first row is the lowest
    FrameBuffer(texture);
    return {Hold(texture).id, Vec2(1, -1) / Vec2(texture.width, texture.height), Vec2(0, 1)};
  }
  if (texture.pixels.empty()) return {PageId(texture), 1.0f / Vec2(texture.width, texture.height), Vec2(0)};
  if (texture.pixels.size() < size_t{4} * texture.width * texture.height) return {};
  const bool large = std::max(texture.width, texture.height) > kLargestInAtlas;
  return large ? FindOwn(Hold(texture), texture) : FindInAtlas(Hold(texture), texture, shrink);
}

uint32_t DeviceTextures::FrameBuffer(const Texture& texture) {
  Resident& resident = Hold(texture);
  if (resident.frame_buffer || !texture.render_target) return resident.frame_buffer;
  Make(resident, texture, 1);
  glGenFramebuffers(1, &resident.frame_buffer);
  glBindFramebuffer(GL_FRAMEBUFFER, resident.frame_buffer);
  glFramebufferTexture2D(GL_FRAMEBUFFER, GL_COLOR_ATTACHMENT0, GL_TEXTURE_2D, resident.id, 0);
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 0);
  glClear(GL_COLOR_BUFFER_BIT);
  return resident.frame_buffer;
}

void DeviceTextures::CopyUploads() {
  for (const Atlas::Upload& upload : Atlas::Get().TakeUploads()) {
    glBindTexture(GL_TEXTURE_2D, PageId(*upload.page));
    glTexSubImage2D(GL_TEXTURE_2D, 0, upload.x, upload.y, upload.width, upload.height, GL_RGBA,
                    GL_UNSIGNED_BYTE, upload.pixels.data());
  }
}

}  // namespace engine

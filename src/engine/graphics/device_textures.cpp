#include "engine/graphics/device_textures.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <utility>

#include "engine/assets/late_reader.h"
#include "engine/assets/picture_data.h"
#include "engine/core/world.h"

namespace engine {
namespace {

constexpr int kLargestInAtlas = 1024;  // wider or higher pictures get a texture of their own
constexpr double kFadeTime = 0.12;
constexpr int kLevels = 4;         // full size, a half, a quarter, an eighth
constexpr float kSoft = 1.2f;      // drawn so much larger than it is, a picture begins to blur
constexpr size_t kSparePages = 2;  // of the atlas: to make one takes far longer than a frame may

uint32_t g_context = 0;  // counts the contexts that have been; what an older one made is gone
bool g_alive = false;

GLuint MakeTexture(int width, int height, bool smooth, const uint8_t* pixels = nullptr) {
  GLuint id = 0;
  glGenTextures(1, &id);
  glBindTexture(GL_TEXTURE_2D, id);
  glTexStorage2D(GL_TEXTURE_2D, 1, GL_RGBA8, width, height);
  const GLint filter = smooth ? GL_LINEAR : GL_NEAREST;
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MIN_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_MAG_FILTER, filter);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_S, GL_CLAMP_TO_EDGE);
  glTexParameteri(GL_TEXTURE_2D, GL_TEXTURE_WRAP_T, GL_CLAMP_TO_EDGE);
  if (pixels) glTexSubImage2D(GL_TEXTURE_2D, 0, 0, 0, width, height, GL_RGBA, GL_UNSIGNED_BYTE, pixels);
  return id;
}

struct SparePage {
  GLuint id;
  int side;
};
std::vector<SparePage> g_spare_pages;

struct Resident {
  std::vector<PackedCopy> packed;  // the picture's pixels: the usual copy, and larger ones
  uint32_t context = g_context;
  GLuint id = 0, frame_buffer = 0;  // of pages and render targets
  uint32_t version = 0;             // of the pixels that are there
  uint32_t resets = 0;              // of the atlas, when the spots were taken
  double missed = 0;                // when it should have been drawn and was not there yet
  int page_side = 0;                // when it is a page of the atlas
  struct Copy {
    Atlas::SpotPtr spot;
    GLuint id = 0;  // when it is too large for the atlas
  };
  std::vector<Copy> copies;  // the usual one and its halves, then the larger ones

  Resident() = default;
  Resident(const Resident&) = delete;
  ~Resident() {
    if (!g_alive || context != g_context) return;
    DropCopies();
    if (frame_buffer) glDeleteFramebuffers(1, &frame_buffer);
    if (id && page_side)
      g_spare_pages.push_back({id, page_side});
    else if (id)
      glDeleteTextures(1, &id);
  }
  void DropCopies() {
    for (const Copy& copy : copies)
      if (copy.id) glDeleteTextures(1, &copy.id);
    copies.assign(kLevels + packed.size(), {});
  }
};

Resident& Hold(const Texture& texture) {
  auto resident = std::static_pointer_cast<Resident>(texture.on_device);
  if (!resident || resident->context != g_context) {
    const auto old = std::exchange(resident, std::make_shared<Resident>());
    if (old) resident->packed = std::move(old->packed);
    texture.on_device = resident;
  }
  return *resident;
}

GLuint PageId(const Texture& page) {
  Resident& resident = Hold(page);
  if (resident.id) return resident.id;
  if (page.width == page.height) resident.page_side = page.width;
  const auto spare = std::ranges::find(g_spare_pages, resident.page_side, &SparePage::side);
  if (spare == g_spare_pages.end()) return resident.id = MakeTexture(page.width, page.height, page.smooth);
  resident.id = spare->id;
  g_spare_pages.erase(spare);
  return resident.id;
}

/// A picture shown much smaller or larger than it is comes from a copy of about that size.
DevicePlace FindPicture(const Texture& texture, float shrink) {
  Atlas& atlas = Atlas::Get();
  Resident& resident = Hold(texture);
  if (resident.version != texture.version || resident.resets != atlas.Resets()) {
    resident.DropCopies();
    resident.version = texture.version;
    resident.resets = atlas.Resets();
  }
  const std::vector<PackedCopy>& packed = resident.packed;
  size_t size = 0;  // which of the packed ones
  while (size + 1 < packed.size() && packed[size].height * shrink * kSoft < packed[0].height) ++size;
  const int full_width = packed.empty() ? texture.width : packed[size].width;
  const int full_height = packed.empty() ? texture.height : packed[size].height;
  int level = 0, width = full_width, height = full_height;
  for (; level + 1 < kLevels && shrink > 1.8f && std::min(width, height) > 8; shrink /= 2, ++level) {
    width /= 2;
    height /= 2;
  }
  Resident::Copy& copy = resident.copies[size ? kLevels + size : level];
  if (!copy.spot && !copy.id) {
    std::vector<uint8_t> made;
    const bool unpacks = size > 0 || texture.pixels.empty();
    if (unpacks) made = UnpackPixels(packed[size]);
    if (unpacks && made.empty()) return {};
    for (int i = 0; i < level; ++i)
      made = HalfSize(made.empty() ? texture.pixels : made, full_width >> i, full_height >> i);
    const std::vector<uint8_t>& pixels = made.empty() ? texture.pixels : made;
    if (texture.smooth && std::max(width, height) <= kLargestInAtlas)
      copy.spot = atlas.Add(width, height, pixels, Atlas::kWideMargin);
    if (!copy.spot) copy.id = MakeTexture(width, height, texture.smooth, pixels.data());
    GiveUpPixels(const_cast<Texture&>(texture));
  }
  const Vec2 whole(texture.width, texture.height);
  if (copy.id) return {copy.id, 1.0f / whole, Vec2(0)};
  const float pixel = 1.0f / static_cast<float>(atlas.Side());
  return {PageId(*copy.spot->page), Vec2(width, height) / whole * pixel, copy.spot->from * pixel};
}

}  // namespace

void KeepPacked(Texture& texture, std::vector<PackedCopy> packed) {
  Hold(texture).packed = std::move(packed);
}

void GiveUpPixels(Texture& texture) {
  if (g_alive && !Hold(texture).packed.empty()) std::vector<uint8_t>().swap(texture.pixels);
}

std::vector<uint8_t> PixelsOf(const Texture& texture) {
  if (!texture.on_device || Hold(texture).packed.empty()) return texture.pixels;
  return UnpackPixels(Hold(texture).packed.back());
}

DeviceTextures::DeviceTextures() {
  ++g_context;
  g_alive = true;
  g_spare_pages.clear();  // went with their context
  Atlas::Get().Reset();
  LateReader::SetDrawn(true);
}

DeviceTextures::~DeviceTextures() {
  LateReader::SetDrawn(false);
  white_ = nullptr;
  g_alive = false;
}

void DeviceTextures::MakeSparePages() {
  const int side = Atlas::Get().Side();
  std::erase_if(g_spare_pages, [side](const SparePage& page) {
    if (page.side == side) return false;
    glDeleteTextures(1, &page.id);
    return true;
  });
  for (; g_spare_pages.size() > kSparePages; g_spare_pages.pop_back())
    glDeleteTextures(1, &g_spare_pages.back().id);
  while (g_spare_pages.size() < kSparePages) g_spare_pages.push_back({MakeTexture(side, side, true), side});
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
  if (texture.version == 0) {  // its pixels are still on their way
    Hold(texture).missed = World::Get().Time.real_now;
    return {};
  }
  if (Hold(texture).packed.empty()) {
    if (texture.pixels.empty()) return {PageId(texture), 1.0f / Vec2(texture.width, texture.height), Vec2(0)};
    if (texture.pixels.size() < size_t{4} * texture.width * texture.height) return {};
  }
  DevicePlace place = FindPicture(texture, shrink);
  if (double& missed = Hold(texture).missed; missed > 0) {
    place.presence = static_cast<float>((World::Get().Time.real_now - missed) / kFadeTime);
    if (place.presence >= 1) missed = 0;
  }
  return place;
}

uint32_t DeviceTextures::FrameBuffer(const Texture& texture) {
  Resident& resident = Hold(texture);
  if (resident.frame_buffer || !texture.render_target) return resident.frame_buffer;
  resident.id = MakeTexture(texture.width, texture.height, texture.smooth);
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

/*
 * Tests pictures whose bytes are read on another thread while the world goes on. A sprite has its
 * size at once; its pixels arrive during a later step and raise the texture's version from 0 to 1.
 * A promise plays the disk and holds a read back until the test lets it go.
 */
#include "engine/assets/late_reader.h"

#include <gtest/gtest.h>

#include <algorithm>
#include <future>

#include "engine/assets/picture_data.h"
#include "engine/core/world.h"
#include "tests/engine/picture_entry.h"

namespace engine {
namespace {

std::string Picture(int side, uint8_t value) {
  // The factor copies the value into all four bytes: 7 becomes 0x07070707, whatever the order of
  // the channels.
  return PictureEntry(side, {{1, value * 0x01010101u}});
}

struct LatePictures : testing::Test {
  LatePictures() { LateReader::SetDrawn(true); }
  ~LatePictures() override { LateReader::SetDrawn(false); }

  SpritePtr Add(int side, uint8_t value, LateReader::Read read = {}) {
    const std::string entry = Picture(side, value);
    // The first kPictureStart bytes are enough to learn the size.
    const auto start = DescribePicture(std::string_view(entry).substr(0, kPictureStart), 1);
    return reader.Add("picture", *start, 1, read ? read : [entry] { return entry; });
  }

  World world;
  LateReader& reader = LateReader::Get();
};

TEST_F(LatePictures, HaveTheirSizeAtOnceAndTheirPixelsLater) {
  std::promise<void> disk;
  const std::string entry = Picture(40, 7);
  const SpritePtr sprite = Add(40, 7, [&] {
    disk.get_future().wait();
    return entry;
  });
  EXPECT_EQ(sprite->size, Vec2(40));
  world.Step(0.01f);
  EXPECT_TRUE(reader.IsBusy());
  EXPECT_EQ(sprite->texture->version, 0u);
  disk.set_value();
  while (reader.IsBusy()) world.Step(0.01f);
  EXPECT_EQ(sprite->texture->version, 1u);
  EXPECT_EQ(sprite->texture->pixels, std::vector<uint8_t>(40 * 40 * 4, 7));
}

TEST_F(LatePictures, ComeAFewInEachFrame) {
  std::vector<SpritePtr> sprites;
  for (int i = 0; i < 6; ++i) sprites.push_back(Add(1024, 1));  // 4 MB each
  const auto there = [&] {
    return std::ranges::count_if(sprites,
                                 [](const SpritePtr& sprite) { return sprite->texture->version == 1; });
  };
  // Compares each step with the one before: at most two pictures may arrive in a frame.
  for (int64_t before = 0; reader.IsBusy(); before = there()) {
    world.Step(0.01f);
    EXPECT_LE(there(), before + 2);
  }
  EXPECT_EQ(there(), 6);
}

TEST_F(LatePictures, AreNotReadForNobody) {
  std::promise<void> disk;
  const SpritePtr first = Add(4, 1, [&] {
    disk.get_future().wait();
    return std::string("damaged");
  });
  bool read = false;
  // The sprite is dropped at once while the first read still blocks the reader, so nobody wants it
  // when its turn comes.
  Add(4, 1, [&] {
    read = true;
    return std::string();
  });
  disk.set_value();
  reader.Finish();
  EXPECT_FALSE(read);
  EXPECT_EQ(first->texture->version, 0u);
}

}  // namespace
}  // namespace engine

/*
 * Fills a list of 10000 rows by repeating five fixed entries, each row being set up when the list
 * asks for it.
 */
#include "engine/ui/gallery.h"

#include <fmt/format.h>

#include <array>

#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace engine {
namespace {

struct Friend {
  const char* name;
  const char* words;
  int hero, likes;
};
constexpr std::array<Friend, 5> kFriends{{{"Tobin Reed", "Ten wins in a row!", 1010, 24},
                                          {"林小满", "今晚一起打排位吗？", 1014, 8},
                                          {"Asa Bloom", "New deck, have a look", 1009, 15},
                                          {"Maren Holt", "Who wants to trade a ticket?", 1003, 3},
                                          {"Orla Finch", "Good night, all", 1015, 41}}};

}  // namespace

void Gallery::Start() {
  // Without a list there is nothing to fill.
  if (!Friends) return;
  Friends->InitListView(10000, [](ListView& list, int index) {
    engine::Object* row = list.NewItem();
    // Index 7 shows entry 7 % 5 = 2.
    const Friend& shown = kFriends[static_cast<size_t>(index) % kFriends.size()];
    // The row needs children of these four names, the first three with a Text, the last with an
    // Image.
    row->FindBelow("Name")->Get<Text>()->SetText(shown.name);
    row->FindBelow("Words")->Get<Text>()->SetText(shown.words);
    row->FindBelow("Likes")->Get<Text>()->SetText(std::to_string(shown.likes));
    row->FindBelow("Avatar")->Get<Image>()->sprite = FindSprite(fmt::format("Hero_{}_Avatar", shown.hero));
    return row;
  });
}

}  // namespace engine

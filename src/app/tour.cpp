#include "app/tour.h"

#include <cstdio>
#include <string>

#include "app/visitor.h"
#include "engine/graphics/render_texture.h"

namespace Game {

bool Tour(Client& client, const std::filesystem::path& folder) {
  std::filesystem::create_directories(folder);
  Visitor visitor(client);
  bool drawn = true;
  const auto station = [&](const char* name) {
    visitor.Watch(1.2f);  // until all has come to rest
    if (visitor.Lost()) return;
    const std::filesystem::path picture = folder / (std::string(name) + ".png");
    drawn &= engine::SavePicture(picture.string());
    std::printf("%s\n", picture.c_str());
  };

  visitor.WaitFor("BtnStart");
  station("1_login");
  visitor.Type("UserNameField", "Visitor");
  visitor.Tap("BtnStart");
  visitor.Tap("PortraitArea");
  station("2_lobby");
  visitor.WaitFor("ImgHero");
  visitor.Watch(2);  // nobody taps the moment away
  station("3_new_hero");
  visitor.Tap("CloseBtn");
  visitor.WaitFor("ImgCardBack");
  visitor.Watch(1);
  visitor.Tap("CloseBtn");
  visitor.WaitFor("ConfirmBtn");
  station("4_awards");
  visitor.Tap("ConfirmBtn");
  return drawn && !visitor.Lost();
}

}  // namespace Game

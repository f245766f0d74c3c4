#include <cstdio>
#include <string>

#include "app/shot.h"
#include "foundation/app_info.h"

// The game as a program:
//   wendmark --data folder --shot KEY out.png   draws one layer or template

int main(int argc, char** argv) {
  Game::AppInfo::ReadCommandLine(argc, argv);
  std::string data, shot, picture;
  for (int i = 1; i < argc; ++i) {
    const std::string name = argv[i];
    if (name == "--data" && i + 1 < argc) data = argv[++i];
    if (name == "--shot" && i + 2 < argc) shot = argv[++i], picture = argv[++i];
  }
  if (!shot.empty()) return Game::Shot(shot, picture, {.data = data}) ? 0 : 1;
  std::fprintf(stderr, "wendmark --data folder --shot KEY out.png\n");
  return 2;
}

/*
 * Reads the command line, runs the packer once and turns the outcome into an exit code: 0 when
 * packed, 1 for faults or an exception, 2 for wrong usage.
 */
#include <fmt/format.h>

#include <cstdio>
#include <exception>
#include <string_view>

#include "packer.h"

int main(int count, char** words) {
  pack::Options options;
  for (int i = 1; i + 1 < count; i += 2) {
    const std::string_view name = words[i];
    if (name == "--in") options.in = words[i + 1];
    if (name == "--out") options.out = words[i + 1];
    if (name == "--art") options.art = words[i + 1];
  }
  // words[0] is the program, so complete pairs of name and value make the count odd; an even one
  // means that a value is missing.
  if (options.out.empty() || count % 2 == 0) {
    fmt::print(stderr,
               "Makes the game's bundles: pack --in assets --out build/release/data [--art tools/art]\n");
    return 2;
  }
  try {
    pack::Faults faults;
    const pack::Written written = pack::Pack(options, faults);
    for (const std::string& line : faults.Lines()) fmt::print(stderr, "{}\n", line);
    if (!faults.Lines().empty()) {
      fmt::print(stderr, "{} faults in the assets; nothing was packed.\n", faults.Lines().size());
      return 1;
    }
    fmt::print("{} bundles, {} written anew\n", written.bundles, written.changed);
    return 0;
  } catch (const std::exception& error) {
    fmt::print(stderr, "The assets could not be packed: {}\n", error.what());
    return 1;
  }
}

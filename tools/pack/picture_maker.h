#pragma once

#include <string>
#include <string_view>

namespace pack {

/// Counts up whenever the same drawing would give other bytes: kept results are then made anew.
constexpr int kPictureVersion = 4;

/// Turns a drawing (SVG, or the <tray/> of a control) into the picture entry that the game reads.
/// The root element may say data-slice and data-inset ("left top right bottom") and data-scales ("0.5 1 2"),
/// and what it is made of with data-paper (see engine/assets/paper.h). Throws std::runtime_error with plain
/// words when it cannot be drawn.
std::string MakePicture(const std::string& drawing);

}  // namespace pack

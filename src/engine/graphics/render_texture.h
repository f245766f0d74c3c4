#pragma once

#include <string>

#include "engine/graphics/draw_list.h"

namespace engine {

/// A texture that cameras can have as their target. Its memory goes with the last pointer to it.
TexturePtr MakeRenderTexture(int width, int height);

/// What has been drawn of this frame. Ask at the end of the frame.
TexturePtr GrabScreen();

/// The grabbed screen at half its size, blurred: what lies behind a dialog.
TexturePtr BlurredScreen();

/// Whether this device can draw into textures of floating-point colours.
bool HasWideColors();

/// Writes the screen, or a texture, to a PNG file. False when that fails (logged).
bool SavePicture(const std::string& path, const TexturePtr& texture = nullptr);

}  // namespace engine

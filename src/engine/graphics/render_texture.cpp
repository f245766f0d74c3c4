/*
 * Makes textures that can be drawn into, and uses them to catch, blur and save the picture of the
 * screen. The living Renderer does the work: its Copy fills the new textures and its Read brings
 * pixels back. Without one, the grabbing functions return a texture that was not drawn into, and
 * saving uses the pixels that a texture holds itself.
 */
#include "engine/graphics/render_texture.h"

#include <SDL2/SDL_image.h>
#include <epoxy/gl.h>

#include <algorithm>

#include "engine/core/log.h"
#include "engine/graphics/camera.h"
#include "engine/graphics/renderer.h"

namespace engine {

TexturePtr MakeRenderTexture(int width, int height) {
  auto texture = std::make_shared<Texture>();
  texture->name = "target";
  // Halving a screen that is one pixel wide gives 0, which becomes 1 here.
  texture->width = std::max(width, 1);
  texture->height = std::max(height, 1);
  texture->render_target = true;
  return texture;
}

TexturePtr GrabScreen() {
  const Vec2 size = glm::round(ScreenSize());
  TexturePtr grab = MakeRenderTexture(static_cast<int>(size.x), static_cast<int>(size.y));
  if (Renderer* renderer = Renderer::Get()) renderer->Copy(renderer->Screen(), grab);
  return grab;
}

TexturePtr BlurredScreen() {
  const Vec2 size = glm::round(ScreenSize());
  TexturePtr a = MakeRenderTexture(static_cast<int>(size.x) / 2, static_cast<int>(size.y) / 2);
  Renderer* renderer = Renderer::Get();
  if (!renderer) return a;
  const TexturePtr b = MakeRenderTexture(a->width, a->height);
  renderer->Copy(renderer->Screen(), a);
  // Each round blurs along x from a to b, then along y from b to a, so the result ends in a.
  for (const float reach : {1.0f, 2.0f}) {
    renderer->Copy(a, b, MakeMaterial("blur", Vec4(reach, 0, 0, 0)));
    renderer->Copy(b, a, MakeMaterial("blur", Vec4(0, reach, 0, 0)));
  }
  return a;
}

bool HasWideColors() {
  return Renderer::Get() && epoxy_has_gl_extension("GL_EXT_color_buffer_float");
}

bool SavePicture(const std::string& path, const TexturePtr& texture) {
  Renderer* renderer = Renderer::Get();
  const TexturePtr& source = texture || !renderer ? texture : renderer->Screen();
  if (!source || (source->render_target && !renderer)) {
    LogError("{} is not written: there is nothing drawn", path);
    return false;
  }
  std::vector<uint8_t> pixels = renderer ? renderer->Read(*source) : source->pixels;
  // PNG colours are not premultiplied, so alpha is divided out: 64 at alpha 128 becomes 64 * 255 /
  // 128 = 127. Alpha 0 cannot divide and 255 changes nothing.
  for (size_t i = 0; i + 3 < pixels.size(); i += 4)
    for (int part = 0; part < 3 && pixels[i + 3] && pixels[i + 3] < 255; ++part)
      pixels[i + part] = static_cast<uint8_t>(std::min(255, pixels[i + part] * 255 / pixels[i + 3]));
  // The surface borrows the pixels, so the vector must outlive it.
  SDL_Surface* surface = SDL_CreateRGBSurfaceWithFormatFrom(pixels.data(), source->width, source->height, 32,
                                                            source->width * 4, SDL_PIXELFORMAT_RGBA32);
  const bool done = surface && IMG_SavePNG(surface, path.c_str()) == 0;
  if (!done) LogError("{} cannot be written: {}", path, IMG_GetError());
  SDL_FreeSurface(surface);
  return done;
}

}  // namespace engine

/*
 * Turns lists of batches into OpenGL draw calls. For a frame, the painter fills the device's list
 * and passes, Submit has Gather join the batches into calls, uploads vertices and indices, and
 * draws pass after pass into the target's frame buffer or the screen texture. Present then copies
 * that texture into the window. Copy and DrawSurround build small lists of their own and send them
 * through the same Submit, which replaces the calls of the submission before. Submissions also
 * share the GL state, above all the blend mode, which each one leaves at Over.
 */
#include "engine/graphics/renderer.h"

#include <epoxy/gl.h>

#include <algorithm>
#include <cstring>
#include <glm/gtc/matrix_transform.hpp>
#include <map>
#include <string>

#include "engine/core/log.h"
#include "engine/core/world.h"
#include "engine/graphics/canvas.h"
#include "engine/graphics/device_textures.h"
#include "engine/graphics/render_texture.h"
#include "engine/graphics/shaders.h"

namespace engine {
namespace {

constexpr size_t kMostPages = 4;  // more of the atlas, and what is no longer shown makes room
constexpr size_t kPagesToBeginWith = 2;
constexpr uint64_t kFramesBetweenResets = 600;
constexpr float kLargeArea = 20000;  // from here on leaving out the texture is worth a draw call

Renderer* g_renderer = nullptr;

/// A premultiplied colour that is only partly there.
void Fade(uint32_t& color, float presence) {
  // All four bytes shrink by the same factor, alpha included, so the colour stays premultiplied:
  // 200 at a presence of 0.5 becomes 100.
  uint32_t faded = 0;
  for (int shift = 0; shift < 32; shift += 8)
    faded |= static_cast<uint32_t>(static_cast<float>(color >> shift & 255) * presence) << shift;
  color = faded;
}

// Over lays premultiplied colour on top. Shade leaves the target's colour alone and keeps the
// lower of both alphas. Darken multiplies the target's colour by the alpha stored there, then
// replaces that alpha with its own. So Shade has to be drawn before the Darken that uses its
// result.
enum class Blend { Over, Shade, Darken };

struct Program {
  // 0 marks a program that could not be linked; Create looks for it.
  GLuint id = 0;
  Blend blend = Blend::Over;
  // GL silently ignores a uniform set at location -1, so a shader need not have these.
  GLint region = -1, params = -1;
};

// GL joins the parts into one source text. A refused shader is logged and still returned; linking
// then fails, and Link reports that with an id of 0.
GLuint Compile(GLenum kind, std::initializer_list<const char*> parts) {
  const GLuint shader = glCreateShader(kind);
  glShaderSource(shader, static_cast<GLsizei>(parts.size()), parts.begin(), nullptr);
  glCompileShader(shader);
  GLint done = 0;
  glGetShaderiv(shader, GL_COMPILE_STATUS, &done);
  if (!done) {
    char text[1000] = "";
    glGetShaderInfoLog(shader, sizeof text, nullptr, text);
    LogError("A shader was refused: {}", text);
  }
  return shader;
}

Program Link(const char* fragment) {
  Program program;
  program.id = glCreateProgram();
  const GLuint shaders[] = {Compile(GL_VERTEX_SHADER, {kVertexShader}),
                            Compile(GL_FRAGMENT_SHADER, {kFragmentStart, fragment})};
  for (GLuint shader : shaders) glAttachShader(program.id, shader);
  glLinkProgram(program.id);
  // Only marks them for deletion: GL keeps attached shaders for as long as the program needs them.
  for (GLuint shader : shaders) glDeleteShader(shader);
  GLint done = 0;
  glGetProgramiv(program.id, GL_LINK_STATUS, &done);
  if (!done) return {};
  program.region = glGetUniformLocation(program.id, "region");
  program.params = glGetUniformLocation(program.id, "params");
  // glUniform1i writes to the program in use, so this one must be made current first. The sampler
  // keeps texture unit 0 from then on, the unit that Draw binds to.
  glUseProgram(program.id);
  glUniform1i(glGetUniformLocation(program.id, "picture"), 0);
  return program;
}

void SetBlend(Blend blend) {
  // Set for every mode, so that leaving Shade also takes back GL_MIN.
  glBlendEquationSeparate(GL_FUNC_ADD, blend == Blend::Shade ? GL_MIN : GL_FUNC_ADD);
  if (blend == Blend::Over) glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  if (blend == Blend::Shade) glBlendFuncSeparate(GL_ZERO, GL_ONE, GL_ONE, GL_ONE);
  if (blend == Blend::Darken) glBlendFuncSeparate(GL_ZERO, GL_DST_ALPHA, GL_ONE, GL_ZERO);
}

template <class Set>
void SetBox(Rect rect, Set set) {
  // Both edges are rounded, not the size, so boxes that share an edge still meet. From 10.4 with a
  // width of 5.2 the edges are 10 and 16, which makes 6 pixels; rounding the width alone would
  // give 5.
  const Vec2 from = glm::round(rect.min), size = glm::round(rect.Max()) - from;
  set(static_cast<GLint>(from.x), static_cast<GLint>(from.y), static_cast<GLsizei>(size.x),
      static_cast<GLsizei>(size.y));
}

}  // namespace

struct Renderer::Device {
  struct Call {
    // Borrowed from the batch, so a call is good only as long as the list it was gathered from.
    const Material* material;
    bool has_effects;
    bool has_texture;
    Rect clip;
    DevicePlace place;
    Vec2 size;  // of the texture
    uint32_t first, count;
  };

  DeviceTextures textures;
  // std::less<> lets ProgramOf search with a string_view, without building a string for each call.
  std::map<std::string, Program, std::less<>> programs;
  GLuint vertex_array = 0, vertex_buffer = 0, index_buffer = 0;
  TexturePtr screen;
  TexturePtr around;  // the window's part that the screen leaves free
  ScenePainter painter;
  DrawList list;
  std::vector<Pass> passes;
  std::vector<Call> calls;
  std::vector<size_t> call_ends;  // of each pass
  Figures figures;
  uint64_t frame = 0, last_reset = 0;
  std::string scene;  // that was drawn last

  const Program& ProgramOf(const Call& call) const {
    // A material of the batch's own decides first; these three names are for calls without one.
    const std::string_view usual = !call.has_texture ? "colour" : call.has_effects ? "effects" : "plain";
    const auto found = programs.find(call.material ? std::string_view(call.material->name) : usual);
    return found->second;  // the draw list keeps only materials that have one
  }

  /// Joins batches into draw calls and turns their pixels into places on the device.
  void Gather(DrawList& drawn, std::span<const Pass> drawn_passes) {
    // Changes the vertices in place, so a list may go through here only once: a second time would
    // move and fade them again.
    calls.clear();
    call_ends.clear();
    for (const Pass& pass : drawn_passes) {
      const size_t first_call = calls.size();
      for (size_t i = pass.first_batch; i < pass.first_batch + pass.batch_count; ++i) {
        const DrawList::Batch& batch = drawn.batches[i];
        if (!batch.count) continue;
        // Plain colour gets a white place, so that it can be drawn by the same program as textured
        // batches.
        const DevicePlace place =
            batch.texture ? textures.Find(*batch.texture, batch.shrink) : textures.White();
        if (!place.id) continue;
        // A batch stores only its first vertex. It ends where the next batch of the list begins,
        // even one of another pass, or at the end of all vertices.
        const size_t end =
            i + 1 < drawn.batches.size() ? drawn.batches[i + 1].first_vertex : drawn.vertices.size();
        for (size_t v = batch.first_vertex; v < end; ++v)
          drawn.vertices[v].uv = drawn.vertices[v].uv * place.scale + place.offset;
        if (place.presence < 1)
          for (size_t v = batch.first_vertex; v < end; ++v) Fade(drawn.vertices[v].color, place.presence);
        // Small areas of plain colour go with whatever is drawn before them.
        const bool large_colour = !batch.texture && !batch.has_effects && batch.area > kLargeArea;
        // Only calls of this pass may grow, as the next pass can have another target and viewport.
        if (calls.size() > first_call) {
          Call& last = calls.back();
          // After a textured call, the same device texture must hold the new batch, and a large
          // plain area starts a call of its own. After a call without texture, anything that is
          // plain colour can follow, large or small.
          const bool same_texture =
              last.has_texture ? last.place.id == place.id && !large_colour : !batch.texture;
          // A call is one unbroken run of indices: 0 to 5 can be extended by a batch that starts
          // at 6. Materials are never joined, since their uniforms are set per call.
          if (same_texture && last.first + last.count == batch.first && !batch.material && !last.material &&
              last.has_effects == batch.has_effects && last.clip.min == batch.clip.min &&
              last.clip.size == batch.clip.size) {
            last.count += batch.count;
            continue;
          }
        }
        const Vec2 size = batch.texture ? Vec2(batch.texture->width, batch.texture->height) : Vec2(1);
        calls.push_back({batch.material.get(), batch.has_effects, !large_colour, batch.clip, place, size,
                         batch.first, batch.count});
      }
      // Noted for empty passes too, because Submit looks up the end by the number of the pass.
      call_ends.push_back(calls.size());
    }
  }

  // The second parameter carries the program in use from call to call, so that programs and blend
  // modes are switched only on a change. Null at the start of a submission stands for blend mode
  // Over.
  void Draw(const Call& call, const Program*& program) {
    const Program& wanted = ProgramOf(call);
    if (&wanted != program) glUseProgram(wanted.id);
    if (wanted.blend != (program ? program->blend : Blend::Over)) SetBlend(wanted.blend);
    program = &wanted;
    if (call.material) {
      Vec4 params[4];
      std::copy_n(call.material->params, 4, params);
      // The blur gets its reach twice: in texture pixels in x and y, and scaled to device
      // coordinates in z and w. A reach of 2 at a scale of 1/400 becomes 0.005.
      if (call.material->name == "blur")
        params[0] = Vec4(Vec2(params[0]), Vec2(params[0]) * call.place.scale);
      // Where the texture lies on the device: its offset, then its extent. It may be just a part
      // of a larger device texture.
      const Vec4 region(call.place.offset, call.place.scale * call.size);
      glUniform4fv(wanted.region, 1, &region.x);
      glUniform4fv(wanted.params, 4, &params[0].x);
    }
    // A clip without width means that nothing is cut off, not that nothing is seen. Masks that
    // hide everything are sorted out earlier, by the painter.
    if (call.clip.size.x > 0) {
      glEnable(GL_SCISSOR_TEST);
      SetBox(call.clip, [](auto... sides) { glScissor(sides...); });
    } else {
      glDisable(GL_SCISSOR_TEST);
    }
    glBindTexture(GL_TEXTURE_2D, call.place.id);
    // With an index buffer bound, the last argument is an offset in bytes: index 6 lies at 24.
    glDrawElements(GL_TRIANGLES, static_cast<GLsizei>(call.count), GL_UNSIGNED_INT,
                   reinterpret_cast<const void*>(call.first * sizeof(uint32_t)));
  }

  void Submit(DrawList& drawn, std::span<const Pass> drawn_passes) {
    // Must come before the upload below, because it rewrites texture coordinates and colours in
    // the vertices.
    Gather(drawn, drawn_passes);
    textures.CopyUploads();
    // This also binds the index buffer, which belongs to the vertex array. The vertex buffer's
    // binding does not, and needs the line below.
    glBindVertexArray(vertex_array);
    glBindBuffer(GL_ARRAY_BUFFER, vertex_buffer);
    glBufferData(GL_ARRAY_BUFFER, static_cast<GLsizeiptr>(drawn.vertices.size() * sizeof(Vertex)),
                 drawn.vertices.data(), GL_STREAM_DRAW);
    glBufferData(GL_ELEMENT_ARRAY_BUFFER, static_cast<GLsizeiptr>(drawn.indices.size() * sizeof(uint32_t)),
                 drawn.indices.data(), GL_STREAM_DRAW);

    const Program* program = nullptr;
    size_t next = 0;
    for (size_t i = 0; i < drawn_passes.size(); ++i) {
      const Pass& pass = drawn_passes[i];
      // A pass without target goes to the screen texture, which must exist by now; Renderer::Draw
      // sees to that.
      glBindFramebuffer(GL_FRAMEBUFFER, textures.FrameBuffer(pass.target ? *pass.target : *screen));
      SetBox(pass.pixels, [](auto... sides) { glViewport(sides...); });
      if (pass.clears) {
        // glClear pays no attention to the viewport, only to the scissor box. Without it a camera
        // with a part of the screen would wipe the whole.
        glEnable(GL_SCISSOR_TEST);
        SetBox(pass.pixels, [](auto... sides) { glScissor(sides...); });
        const Color& color = pass.clear_color;
        // Premultiplied like everything that is drawn: red at alpha 0.5 clears to (0.5, 0, 0,
        // 0.5).
        glClearColor(color.r * color.a, color.g * color.a, color.b * color.a, color.a);
        glClear(GL_COLOR_BUFFER_BIT);
      }
      while (next < call_ends[i]) Draw(calls[next++], program);
    }
    // The next submission starts out from Over without asking GL.
    if (program && program->blend != Blend::Over) SetBlend(Blend::Over);
  }
};

std::unique_ptr<Renderer> Renderer::Create() {
  // The version comes as ten times the major number plus the minor one: 30 is 3.0.
  if (epoxy_gl_version() < 30) {
    LogError("Drawing needs OpenGL ES 3; this device has version {}.{}", epoxy_gl_version() / 10,
             epoxy_gl_version() % 10);
    return nullptr;
  }
  std::unique_ptr<Renderer> renderer(new Renderer);
  // One failed program is enough to give up. Returning null destroys the renderer, which also
  // clears the pointer behind Get().
  for (const auto& [name, program] : renderer->device_->programs)
    if (!program.id) return nullptr;
  return renderer;
}

Renderer::Renderer() : device_(std::make_unique<Device>()) {
  g_renderer = this;
  Device& device = *device_;
  device.programs["colour"] = Link(kColourShader);
  device.programs["plain"] = Link(kPlainShader);
  device.programs["effects"] = Link(kEffectsShader);
  device.programs["shine"] = Link(kShineShader);
  device.programs["blur"] = Link(kBlurShader);
  device.programs["hsv"] = Link(kHsvShader);
  device.programs["shade"] = Link(kShadeShader);
  device.programs["darken"] = Link(kDarkenShader);
  // Set after linking, because assigning a linked Program overwrites its blend mode.
  device.programs["shade"].blend = Blend::Shade;
  device.programs["darken"].blend = Blend::Darken;
  glGenVertexArrays(1, &device.vertex_array);
  // The vertex array records the index buffer and the fields set up below, so Submit only has to
  // bind it again.
  glBindVertexArray(device.vertex_array);
  glGenBuffers(1, &device.vertex_buffer);
  glBindBuffer(GL_ARRAY_BUFFER, device.vertex_buffer);
  glGenBuffers(1, &device.index_buffer);
  glBindBuffer(GL_ELEMENT_ARRAY_BUFFER, device.index_buffer);
  // Each field remembers the buffer bound to GL_ARRAY_BUFFER at this moment, so the vertex buffer
  // must be bound before.
  const auto field = [](GLuint place, GLint count, GLenum type, GLboolean to_one, size_t offset) {
    glEnableVertexAttribArray(place);
    glVertexAttribPointer(place, count, type, to_one, sizeof(Vertex), reinterpret_cast<const void*>(offset));
  };
  field(0, 4, GL_FLOAT, GL_FALSE, offsetof(Vertex, position));
  field(1, 2, GL_FLOAT, GL_FALSE, offsetof(Vertex, uv));
  // GL_TRUE turns the bytes 0 to 255 into 0 to 1 for the shader.
  field(2, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, color));
  field(3, 4, GL_UNSIGNED_BYTE, GL_TRUE, offsetof(Vertex, effect));
  glEnable(GL_BLEND);
  // The same as Blend::Over, where every submission expects to begin.
  glBlendFunc(GL_ONE, GL_ONE_MINUS_SRC_ALPHA);
  // Rows follow each other without gaps. The default of 4 would expect a row of 3 bytes to be
  // padded to 4.
  glPixelStorei(GL_UNPACK_ALIGNMENT, 1);
  glPixelStorei(GL_PACK_ALIGNMENT, 1);
}

Renderer::~Renderer() {
  // The device goes while Get() still answers. Null from Get() then tells others, such as
  // ScreenReader, that the GL objects are gone.
  device_ = nullptr;
  g_renderer = nullptr;
}

Renderer* Renderer::Get() {
  return g_renderer;
}

// Makes a new texture whenever the screen's size has changed. The reference is to the device's own
// pointer, so whoever needs this very texture for longer should copy the pointer.
const TexturePtr& Renderer::Screen() const {
  TexturePtr& screen = device_->screen;
  const Vec2 size = glm::round(ScreenSize());
  if (!screen || Vec2(screen->width, screen->height) != size)
    screen = MakeRenderTexture(static_cast<int>(size.x), static_cast<int>(size.y));
  return screen;
}

void Renderer::Draw(const World& world) {
  Device& device = *device_;
  // Called for its effect: the texture must exist in the right size before it is cleared and drawn
  // on.
  Screen();
  ++device.frame;
  // A new scene is still behind its curtain: time for what would hold up a frame later. Only the first one
  // has none, and somebody waits for it.
  const bool scene_begins = device.scene != world.SceneName(), is_first = device.scene.empty();
  device.scene = world.SceneName();
  const size_t pages = Atlas::Get().PageCount();
  // With 3 pages the atlas is reset at a change of scene but not within one. Within a scene it
  // takes 5 pages and more than 600 frames since the last reset, so a scene that needs many pages
  // does not reset every frame.
  if (scene_begins ? pages > kPagesToBeginWith
                   : pages > kMostPages && device.frame > device.last_reset + kFramesBetweenResets) {
    Atlas::Get().Reset();
    device.last_reset = device.frame;
  }
  device.painter.Paint(world, device.list, device.passes);
  // The whole screen becomes opaque black first, as cameras may cover only parts of it or not
  // clear at all.
  glBindFramebuffer(GL_FRAMEBUFFER, device.textures.FrameBuffer(*device.screen));
  glDisable(GL_SCISSOR_TEST);
  glClearColor(0, 0, 0, 1);
  glClear(GL_COLOR_BUFFER_BIT);
  device.Submit(device.list, device.passes);
  if (scene_begins && !is_first) device.textures.MakeSparePages();
  // Copied now, because a later Copy or DrawSurround replaces the calls.
  device.figures = {device.calls.size(), device.list.vertices.size(), device.list.indices.size(),
                    device.list.batches.size()};
}

void Renderer::BindScreenToRead() const {
  glBindFramebuffer(GL_READ_FRAMEBUFFER, device_->textures.FrameBuffer(*Screen()));
}

void Renderer::DrawSurround(Vec2 window, Rect part) {
  TexturePtr& around = device_->around;
  if (!around || Vec2(around->width, around->height) != window)
    around = MakeRenderTexture(static_cast<int>(window.x), static_cast<int>(window.y));
  DrawList list;
  Pass pass{around, {Vec2(0), window}, true, Color(0, 0, 0, 1)};
  // One unit is one window pixel, and y grows upwards from the lower edge.
  list.SetView(glm::ortho(0.0f, window.x, 0.0f, window.y), pass.pixels);
  const float unit = DesignScale(), hem = 4 * unit;
  const Vec2 low = part.min, high = part.Max();
  const auto fill = [&](float from, float to, Color color) {
    list.Quad({{0, from}, {window.x, to - from}}, {}, nullptr, color);
  };
  if (surround.curtain && low.x > 0) {
    // Its folds keep their width and are cut off by the window; only a very wide one stretches them.
    const float width = std::max(low.x, surround.curtain->VisibleSize().x * unit);
    for (const float side : {1.0f, -1.0f}) {
      const Vec2 edge(side > 0 ? low.x : high.x, 0);
      // The origin is the picture's edge. A side of -1 mirrors x, so the same quad, which reaches
      // to the left, covers the right side.
      list.SetPlace(glm::translate(Mat4(1), Vec3(edge, 0)) * glm::scale(Mat4(1), Vec3(side * unit, unit, 1)));
      list.Sprite({{-width / unit, 0}, Vec2(width, window.y) / unit}, *surround.curtain, Color::White);
    }
  } else if (surround.curtain && low.y > 0) {
    fill(0, low.y, surround.below);
    fill(high.y, window.y, surround.above);
    // The hems come after the areas and lie on top of them, along the picture's edges.
    fill(low.y - hem, low.y, surround.hem);
    fill(high.y, high.y + hem, surround.hem);
  }
  pass.batch_count = list.batches.size();
  device_->Submit(list, {&pass, 1});
  glBindFramebuffer(GL_READ_FRAMEBUFFER, device_->textures.FrameBuffer(*around));
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  // A scissor box left over from Submit would cut off the blit as well.
  glDisable(GL_SCISSOR_TEST);
  const auto width = static_cast<GLint>(window.x), height = static_cast<GLint>(window.y);
  glBlitFramebuffer(0, 0, width, height, 0, 0, width, height, GL_COLOR_BUFFER_BIT, GL_NEAREST);
}

void Renderer::Present(Vec2 window, Rect part) {
  // Comes first, since it fills the whole window and would cover the picture.
  if (part.size != window) DrawSurround(window, part);
  const Texture& screen = *Screen();
  BindScreenToRead();
  glBindFramebuffer(GL_DRAW_FRAMEBUFFER, 0);
  glDisable(GL_SCISSOR_TEST);
  const Vec2 from = glm::round(part.min), to = glm::round(part.Max());
  // At equal size each pixel is taken over unchanged; only a scaled picture is smoothed.
  const bool exact = to - from == Vec2(screen.width, screen.height);
  glBlitFramebuffer(0, 0, screen.width, screen.height, static_cast<GLint>(from.x), static_cast<GLint>(from.y),
                    static_cast<GLint>(to.x), static_cast<GLint>(to.y), GL_COLOR_BUFFER_BIT,
                    exact ? GL_NEAREST : GL_LINEAR);
}

// The two must be different textures: GL does not define what reading from the texture being drawn
// on gives.
void Renderer::Copy(const TexturePtr& from, const TexturePtr& to, const MaterialPtr& material) {
  DrawList list;
  const Vec2 size(to->width, to->height);
  Pass pass{to, {Vec2(0), size}};
  pass.clears = true;
  pass.clear_color = Color::Clear;
  // Without any projection the quad from -1 to 1 fills the target, whatever its size.
  list.SetView(Mat4(1), pass.pixels);
  list.Quad({Vec2(-1), Vec2(2)}, {Vec2(0), Vec2(from->width, from->height)}, from, Color::White, material);
  pass.batch_count = list.batches.size();
  device_->Submit(list, {&pass, 1});
}

std::vector<uint8_t> Renderer::Read(const Texture& texture) {
  if (!texture.render_target) return PixelsOf(texture);
  const size_t row = size_t{4} * texture.width;
  std::vector<uint8_t> pixels(row * texture.height), upright(pixels.size());
  glBindFramebuffer(GL_FRAMEBUFFER, device_->textures.FrameBuffer(texture));
  glReadPixels(0, 0, texture.width, texture.height, GL_RGBA, GL_UNSIGNED_BYTE, pixels.data());
  // GL delivers the lowest row first. Of 3 rows, row 2 moves to the top and row 0 to the bottom.
  for (int y = 0; y < texture.height; ++y)
    std::memcpy(upright.data() + row * y, pixels.data() + row * (texture.height - 1 - y), row);
  return upright;
}

const Renderer::Figures& Renderer::LastFrame() const {
  return device_->figures;
}

}  // namespace engine

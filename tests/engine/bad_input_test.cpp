/*
 * Feeds broken resources and throwing callbacks to the engine and checks that they end as log
 * lines while the world keeps stepping. BrokenInput runs table rows: a row's function reads
 * something unsound, and the test then looks for the row's complaint in the log. A separate test
 * damages the bytes of a packed picture. FailingCallback takes rows that hang a throwing callback
 * on a widget and leads that widget through a click, frames, pause, disabling and destruction,
 * with g_fails choosing what is thrown.
 */
#include <gtest/gtest.h>
#include <zstd.h>

#include <functional>
#include <random>
#include <stdexcept>

#include "engine/assets/picture_data.h"
#include "engine/assets/picture_format.h"
#include "engine/core/log.h"
#include "engine/graphics/scene_painter.h"
#include "engine/motion/animator.h"
#include "engine/motion/particles.h"
#include "engine/motion/timeline.h"
#include "engine/motion/tween.h"
#include "engine/sound/sound.h"
#include "engine/ui/button.h"
#include "engine/ui/event_system.h"
#include "engine/ui/list_view.h"
#include "tests/engine/ui/stage.h"

// What is broken or missing is a log line with its name and an empty result; the frame goes on.

namespace {

using namespace engine;

TemplatePtr Read(const std::string& inside) {
  return Template::Parse("<template>" + inside + "</template>", "Broken");
}

struct BrokenCase {
  const char* name;
  const char* complaint;
  std::function<bool()> is_empty;  // reads it; whether nothing came of it, or only what was sound
};

class BrokenInput : public testing::TestWithParam<BrokenCase> {
 protected:
  BrokenInput() {
    // Ring uses itself, so reading it leads back here; other keys get null, which stands for a
    // missing template.
    SetTemplateSource([](std::string_view key) -> TemplatePtr {
      if (key != "Ring") return nullptr;
      return Template::Parse("<template><use template='Ring'/></template>", "Ring");
    });
    // egg and hen build on each other. mirror holds two images in its own style, so each level of
    // unfolding doubles the last, 2, 4, 8 and so on, and has no end unless something limits it.
    Template::LoadTheme(R"(<theme><style name="egg" base="hen"/><style name="hen" base="egg"/>
                           <style name="mirror"><Image style="mirror"/><Image style="mirror"/></style></theme>)",
                        "theme");
  }
  // The source is kept outside the fixture's members, so it is taken back here; later tests would
  // otherwise still find Ring through it.
  ~BrokenInput() override { SetTemplateSource({}); }
  World world;
};

TEST_P(BrokenInput, IsALogLineAndAnEmptyResult) {
  // Made after the fixture has loaded its theme, so the complaint has to come from the row's own
  // call.
  LogRecorder log;
  EXPECT_TRUE(GetParam().is_empty());
  EXPECT_TRUE(log.Has(GetParam().complaint)) << (log.Lines().empty() ? "" : log.Lines().back().text);
  // Bounds the noise as well: a fault met again and again while unfolding may not fill the log.
  EXPECT_LT(log.Lines().size(), 10u);
  world.Step(0.1f);
}

INSTANTIATE_TEST_SUITE_P(
    BadInput, BrokenInput,
    testing::Values(
        BrokenCase{"template that is no XML", "Broken:1: ", [] { return !Template::Parse("{}", "Broken"); }},
        BrokenCase{"template cut off",
                   "Broken:1: ", [] { return !Template::Parse("<template><Im", "Broken"); }},
        BrokenCase{"empty template file", "Broken:1: ", [] { return !Template::Parse("", "Broken"); }},
        BrokenCase{"template that is missing", "no template \"None\"",
                   [] { return Read("<use template='None'/>")->Make()->Children().empty(); }},
        BrokenCase{"template that uses itself", "Ring: the template uses itself",
                   [] { return FindTemplate("Ring")->Make()->Children().empty(); }},
        BrokenCase{"style that contains itself", "Broken:1: the template has no end",
                   [] { return Read("<Image style='mirror'/>") != nullptr; }},
        BrokenCase{"style that builds on itself", "builds on itself",
                   [] { return Read("<Image style='egg'/>") != nullptr; }},
        BrokenCase{"endless repetition", "Broken:1: the template has no end",
                   [] { return Read("<repeat count='2000000000'><Image/></repeat>") != nullptr; }},
        BrokenCase{"place that is no number", "does not fit",
                   [] { return Read("<Image scale='nan nan nan' size='inf 1'/>") != nullptr; }},
        BrokenCase{"picture that is missing", "There is no picture \"None\"",
                   [] { return !FindSprite("None") && Read("<Image sprite='None'/>")->Make(); }},
        BrokenCase{"font that is none", "Font \"Broken\"", [] { return !AddFont("Broken", "no font"); }},
        BrokenCase{"font that is missing", "There is no font \"Nowhere",
                   [runs = 0]() mutable {  // complains once of each
                     // runs lives on in the stored function, so a repeated run of this row asks
                     // for a new name and is complained about again. The expected text stops after
                     // Nowhere to fit whatever number follows.
                     return PreferredWidth("a", {.font = "Nowhere" + std::to_string(++runs)}) > 0;
                   }},
        BrokenCase{"clip that is none", "Sound Broken",
                   [] { return !DecodeSound("Broken", "RIFFno sound"); }},
        BrokenCase{"clip that claims to last for ages", "Sound Broken",
                   [] {
                     // An Ogg page header whose position field is filled with 0x7f bytes, which
                     // claims an enormous length, then a Vorbis header with 2 channels and a rate
                     // of 44100 (0xac44, low byte first). The parts with zero bytes are built with
                     // a length, since a plain literal would end at the first zero.
                     const std::string start = "OggS" + std::string(24, '\x7f') + "\1vorbis" +
                                               std::string(4, '\0') + "\2" + std::string("\x44\xac\0\0", 4);
                     return DescribeSound("Broken", start, start) && !DecodeSound("Broken", start);
                   }},
        BrokenCase{"clip that is missing", "none.wav",
                   [] {
                     Sound::LoadBank("bank", "event:/A none.wav");
                     return SoundEvent::Create("event:/A").Start();  // plays nothing
                   }},
        BrokenCase{"sound bank with nonsense", "bank:1: ",
                   [] {
                     Sound::UnloadBank("bank");  // one that is known already is not read again
                     Sound::LoadBank("bank", "event:/B volume=loud\nwhat");
                     return !SoundEvent::Create("event:/B").IsValid();
                   }},
        BrokenCase{"animation that is none",
                   "Broken:1: ", [] { return !Animation::Parse("<a/>", "Broken"); }},
        BrokenCase{
            "animation without an end", "Broken:1: a loop without a length",
            [] {
              // A loop of length zero has no point at which a step could stop going round, and its
              // mark at 0 would be due again each time.
              auto& animator = Object::Create("a").Add<Animator>([](Animator& made) {
                made.animation = Animation::Parse(
                    R"(<animation><state name="s" loop="1"><mark at="0" call="X"/></state></animation>)",
                    "Broken");
              });
              World::Get().Step(0.1f);
              // Also fails for NaN, which a division by a zero length could give.
              return animator.NormalizedTime() <= 1;
            }},
        BrokenCase{"animation that is missing", "There is no animation \"None\"",
                   [] { return !FindAnimation("None"); }}),
    [](const auto& row) {
      std::string name = row.param.name;
      std::replace(name.begin(), name.end(), ' ', '_');
      return name;
    });

/// Pictures with any byte changed or cut off either decode or do not; what decodes has the pixels it states.
TEST(BadInput, DamagedPicturesHaveNoSurprises) {
  std::string whole(sizeof(PictureHeader) + sizeof(struct StoredScale), '\0');
  const PictureHeader header{.scale_count = 1, .width = 2, .height = 2};
  struct StoredScale scale{1, 2, 2, 0};
  std::string pixels(100, '\2');  // Paper::Lamp, then 16 bytes
  // The 16 bytes are 2 x 2 pixels of 4 bytes. The frame is written behind the first byte, with 99
  // of the 100 left for it; the string then shrinks to what was used, and that size goes into
  // packed_size before the struct is copied.
  pixels.resize(1 + ZSTD_compress(pixels.data() + 1, 99, "abcdefghijklmnop", 16, 1));
  scale.packed_size = static_cast<uint32_t>(pixels.size());
  std::memcpy(whole.data(), &header, sizeof header);
  std::memcpy(whole.data() + sizeof header, &scale, sizeof scale);
  whole += pixels;
  ASSERT_TRUE(DecodePicture(whole, 1));
  for (size_t length = 0; length < whole.size(); ++length)
    EXPECT_FALSE(DecodePicture(whole.substr(0, length), 1));
  // A fixed seed makes the same damaged pictures in each run, so a failure can be repeated.
  std::minstd_rand random(7);
  for (int i = 0; i < 20000; ++i) {
    std::string damaged = whole;
    for (int change = 0; change < 3; ++change)
      damaged[random() % damaged.size()] = static_cast<char>(random());
    const auto picture = DecodePicture(damaged, 1);
    if (!picture || picture->tray) continue;
    // Starting with size_t{4} makes the product a size_t from its first step on.
    EXPECT_EQ(picture->pixels.size(), size_t{4} * picture->pixel_width * picture->pixel_height);
    // Both comparisons are false for NaN, so a width that is no number fails here too.
    EXPECT_TRUE(picture->width >= 0 && picture->width < 1e5f);
  }
}

// ------------------------------------------------------------------------------------------------ callbacks

struct NoException {};  // one that nobody derives from std::exception

// At 0 nothing is thrown, so the classes below stay quiet outside the loop that sets it.
int g_fails = 0;  // 1: throws a std::exception, 2: something else
void Fail() {
  if (g_fails == 1) throw std::runtime_error("torn");
  if (g_fails == 2) throw NoException();
}

// Method stands for the whole signature, parameter types included; parameters stay unnamed because
// the body only calls Fail.
#define FAILING(Name, Method, Base) \
  class Name : public Base {        \
   public:                          \
    void Method override {          \
      Fail();                       \
    }                               \
    DESCRIBE(Name, Base)            \
  };                                \
  DESCRIBED(Name)
FAILING(FailsToAwake, Awake(), Component)
FAILING(FailsToEnable, OnEnable(), Component)
FAILING(FailsToStart, Start(), Component)
FAILING(FailsToUpdate, Update(), Component)
FAILING(FailsToUpdateLate, LateUpdate(), Component)
FAILING(FailsToDisable, OnDisable(), Component)
FAILING(FailsToGo, OnDestroy(), Component)
FAILING(FailsToPause, OnApplicationPause(bool), Component)
FAILING(FailsToClip, OnClip(float), TimelineClip)
FAILING(FailsToDraw, Draw(DrawList&), Drawable)

class FailsWhenCalled : public Component {
 public:
  // Listed in METHODS, so an animation mark can call it by name. It fails only when called, which
  // lets the test also use this component as the healthy one that counts.
  void OnMark() { Fail(); }
  DESCRIBE(FailsWhenCalled, Component, METHODS(OnMark))
};
DESCRIBED(FailsWhenCalled)

class FailsToTakeTouches : public PointerTarget {
 public:
  uint8_t TakenEvents() const override { return kPress; }
  void OnPointerDown(const PointerEvent&) override { Fail(); }
  DESCRIBE(FailsToTakeTouches, PointerTarget)
};
DESCRIBED(FailsToTakeTouches)

Routine FailsLater(Component&) {
  // Run goes through a routine up to its first wait, so without this the exception would rise
  // inside Run and not in a later frame.
  co_await NextFrame();
  Fail();
}

struct FailingCase {
  const char* name;
  std::function<void(Object& widget)> make;
};

// Stage is a test fixture already, so only the parameter interface is added; TestWithParam would
// bring a second testing::Test.
class FailingCallback : public Stage, public testing::WithParamInterface<FailingCase> {};

TEST_P(FailingCallback, IsLoggedAndTheOthersAreCalled) {
  // Stands outside the loop because the repeating call on "after" keeps a reference to it, and
  // that object is not destroyed when a round ends.
  int frames = 0;
  for (g_fails = 1; g_fails <= 2; ++g_fails) {
    EventSystem::Get().Cancel();  // or the click would be the echo of the one on the widget before
    LogRecorder log;
    Object& widget = *Template::Parse("<template><Image name='W' rect='0 0 100 100'/></template>", "T")
                          ->Make(canvas)
                          ->Child(0);
    // Some rows fail right here, since Awake and OnEnable run inside Add; what they throw must not
    // come through.
    GetParam().make(widget);
    frames = 0;
    Object::Create("after").Add<FailsWhenCalled>().Invoke("count", 0, 0.001f, [&] { ++frames; });
    // From here the callbacks get their turns: the click brings touch and button, the four frames
    // bring starts, updates, timers, routines and tweens, then come pause and disabling, and the
    // last two frames bring the destruction.
    input.Click({50, 50});
    Step(4);
    world.NotifyPause(true);
    widget.SetActive(false);
    widget.Destroy();
    Step(2);
    EXPECT_GE(frames, 4);
    EXPECT_GE(log.Count(LogLevel::Error), 1);
    EXPECT_EQ(log.Has("torn"), g_fails == 1);
  }
  g_fails = 0;
}

template <class T>
void AddTo(Object& widget) {
  widget.Add<T>();
}

INSTANTIATE_TEST_SUITE_P(
    BadInput, FailingCallback,
    testing::Values(
        FailingCase{"Awake", AddTo<FailsToAwake>}, FailingCase{"OnEnable", AddTo<FailsToEnable>},
        FailingCase{"Start", AddTo<FailsToStart>}, FailingCase{"Update", AddTo<FailsToUpdate>},
        FailingCase{"LateUpdate", AddTo<FailsToUpdateLate>}, FailingCase{"OnDisable", AddTo<FailsToDisable>},
        FailingCase{"OnDestroy", AddTo<FailsToGo>}, FailingCase{"Pause", AddTo<FailsToPause>},
        FailingCase{"Touch", AddTo<FailsToTakeTouches>},
        FailingCase{"TimelineClip",
                    [](Object& widget) {
                      Object::Create("clip", &Object::Create("track", &widget)).Add<FailsToClip>();
                      widget.Add<TimelinePlayer>();
                    }},
        FailingCase{"Draw",
                    [](Object& widget) {
                      widget.Add<FailsToDraw>();
                      widget.Get<FailsToDraw>()->Invoke("paint", 0, 0, [] {
                        DrawList list;
                        std::vector<Pass> passes;
                        ScenePainter().Paint(World::Get(), list, passes);
                      });
                    }},
        FailingCase{"Click", [](Object& widget) { widget.Add<Button>().OnClick.Add({}, Fail); }},
        FailingCase{"AnimationMark",
                    [](Object& widget) {
                      widget.Add<FailsWhenCalled>();
                      widget.Add<Animator>([](Animator& made) {
                        made.animation = Animation::Parse(
                            R"(<animation><state name="s"><mark at="0" call="OnMark"/></state></animation>)",
                            "a");
                      });
                    }},
        FailingCase{"Timer", [](Object& widget) { widget.Get<Image>()->Invoke("t", 0, 0, Fail); }},
        FailingCase{"Routine",
                    [](Object& widget) {
                      Component& host = *widget.Get<Image>();
                      host.Run(FailsLater(host));
                    }},
        FailingCase{"TweenStart", [](Object& widget) { ScaleTo(widget, 2, 0.01f).OnStart({}, Fail); }},
        FailingCase{
            "TweenValue",
            [](Object& widget) { ValueTo([] { return Fail(), 0.0f; }, [](float) { Fail(); }, 1, 0.01f); }},
        FailingCase{"TweenEnd",
                    [](Object& widget) {
                      Sequence().Append(ScaleTo(widget, 2, 0.01f)).CallAt(0, {}, Fail).OnComplete({}, Fail);
                    }},
        FailingCase{"Row",
                    [](Object& widget) {
                      widget.Add<ListView>().InitListView(3, [](ListView&, int) { return Fail(), nullptr; });
                    }},
        FailingCase{"Particles",
                    [](Object& widget) {
                      // A duration of 0 lets the system stop, and OnStopped fire, within the few
                      // frames of the test.
                      widget.Add<ParticleSystem>([](ParticleSystem& made) { made.duration = 0; })
                          .OnStopped.Add({}, Fail);
                    }}),
    [](const auto& row) { return std::string(row.param.name); });

}  // namespace

/*
 * Runs the packer on a small asset folder that is written anew for each test, and checks its
 * faults, the bundles it writes and what the engine reads back from them. Broken assets come in
 * two groups: for BrokenReference the packer reports the fault and writes nothing, for
 * MisfitTemplate it has no complaint and the game's template check reports the fault from the
 * packed data. The fixture supplies the pictures red and blue and the text hello, so a good
 * reference can stand beside a misspelt one. Tests write their extra files first and then call
 * Run, as Bundle only opens what a run has left.
 */
#include "tools/pack/packer.h"

#include <gmock/gmock.h>

#include <fstream>

#include "app/template_check.h"
#include "engine/assets/bundle_file.h"
#include "engine/assets/picture_data.h"
#include "engine/core/component.h"
#include "engine/graphics/sprite.h"
#include "tools/pack/picture_maker.h"

namespace pack {
namespace {

namespace fs = std::filesystem;
using testing::Contains;
using testing::ElementsAre;
using testing::EndsWith;
using testing::IsEmpty;

// Both fields hold pictures, but the packer itself notices a wrong name only in sprite. A wrong
// name in seal comes to light once the class's description is at hand. OnPress serves as a method
// that exists, but not in the template that asks for it.
class PictureForTest : public engine::Component {
 public:
  void OnPress() {}
  engine::SpritePtr sprite, seal;
  DESCRIBE(PictureForTest, Component, FIELDS(sprite, seal), METHODS(OnPress))
};
DESCRIBED(PictureForTest)
class RowForTest : public engine::Component {
 public:
  // Filled with the object of the same name in the template, so a widget called "Icno" leaves it
  // empty.
  engine::Ref<engine::Object> Icon;
  DESCRIBE(RowForTest, Component, FIELDS(Icon))
};
DESCRIBED(RowForTest)

constexpr std::string_view kHalfRed =
    R"(<svg xmlns="http://www.w3.org/2000/svg" width="8" height="6" data-slice="1 2 3 4">)"
    R"(<rect width="4" height="6" fill="#ff0000" fill-opacity="0.5"/></svg>)";

class PackerTest : public testing::Test {
 protected:
  PackerTest() : folder(fs::path(testing::TempDir()) / "packer_test") {
    // A run that broke off may have left its folder behind, and old bundles would falsify the
    // counts of changed ones.
    fs::remove_all(folder);
    options.in = folder / "assets";
    options.out = folder / "data";
    // Both pictures are the same drawing but lie in folders that lead to different bundles.
    Write("UI/UI_Common/red.svg", kHalfRed);
    Write("SglPic/blue.svg", kHalfRed);
    Write("Cfg/Cfg_Language_Json.json", R"({"hello": {"id": "hello", "en": "Hello"}})");
  }
  ~PackerTest() override { fs::remove_all(folder); }

  // The name is relative to HotRes, and an existing file is replaced. Binary mode keeps the text
  // byte for byte.
  void Write(const std::string& name, std::string_view text) {
    const fs::path file = options.in / "HotRes" / name;
    fs::create_directories(file.parent_path());
    std::ofstream(file, std::ios::binary) << text;
  }
  Written Run() {
    // A test may run the packer several times; each run then reports only its own faults.
    faults = {};
    return Pack(options, faults);
  }
  // Gives null when there is no such bundle, which is also how a test sees that one was removed.
  std::unique_ptr<engine::BundleFile> Bundle(const std::string& name) const {
    return engine::BundleFile::Open(options.out / "Assetbundles/Android" / name);
  }

  fs::path folder;
  Options options;
  Faults faults;
};

// The fault starts at the colon before the line number; the test puts the path in front.
struct Broken {
  const char *name, *file, *text, *fault;
};
// GoogleTest finds this function by the argument's type and shows the case's name instead of its
// raw bytes.
void PrintTo(const Broken& broken, std::ostream* out) {
  *out << broken.name;
}

class BrokenReference : public PackerTest, public testing::WithParamInterface<Broken> {};

TEST_P(BrokenReference, StopsWithFileAndLine) {
  Write(GetParam().file, GetParam().text);
  EXPECT_EQ(Run().bundles, 0);
  const std::string place = (options.in / "HotRes" / GetParam().file).string();
  // Exactly one fault is allowed, so the sound reference next to the broken one must not be
  // reported.
  EXPECT_THAT(faults.Lines(), ElementsAre(place + GetParam().fault));
  // A single fault keeps the whole output from being written, including bundles it does not touch.
  EXPECT_FALSE(fs::exists(options.out / "Assetbundles"));
}

// The number in a fault is the line of the broken element or value. In RowByKind, itemType 3 is
// what makes para1 a row of Hero. In RanksThatDoNotRise, 501 and 502 share mods 5 and both have 3
// points, so 502 is at fault; 701 may start at 0 again because its mods differ. In
// CardWithoutSteps, the first step of card 2001 is its number with a 1 added at the end: 20011.
INSTANTIATE_TEST_SUITE_P(
    Assets, BrokenReference,
    testing::Values(
        Broken{
            "Picture", "UI/UI_Common/A.prefab",
            "<template>\n <PictureForTest sprite=\"red\"/>\n <PictureForTest sprite=\"rde\"/>\n</template>",
            ":3: there is no picture \"rde\""},
        Broken{"Template", "UI/UI_Common/A.prefab", "<template>\n\n <use template=\"B\"/>\n</template>",
               ":3: there is no template \"B\""},
        Broken{"Animation", "UI/UI_Common/A.prefab", "<template>\n <Animator animation=\"B\"/>\n</template>",
               ":2: there is no animation \"B\""},
        Broken{"PictureOfAnimation", "UI/UI_Common/A.anim",
               "<animation><state name=\"a\">\n <part sprite=\"0 red; 1 rde\"/>\n</state></animation>",
               ":2: there is no picture \"rde\""},
        Broken{"AttributeThatStandsTwice", "UI/UI_Common/A.prefab",
               "<template>\n <component type=\"PictureForTest\" type=\"3\"/>\n</template>",
               ":2: component has two attributes type"},
        Broken{"AttributeOfAnimationThatStandsTwice", "UI/UI_Common/A.anim",
               "<animation><state name=\"a\">\n <part x=\"0 1\" x=\"0 2\"/>\n</state></animation>",
               ":2: part has two attributes x"},
        Broken{"PictureOfFilm", "UI/UI_Common/A.film", "picture red\npicture rde 3\n",
               ":2: there is no picture \"rde\""},
        Broken{"Text", "UI/UI_Common/A.prefab",
               "<template>\n <node name=\"@hello\"/>\n <node name=\"@helo\"/>\n</template>",
               ":3: there is no text \"helo\""},
        Broken{"PictureOfTable", "Cfg/Cfg_Item_Json.json",
               "{\n\"7\": {\"icon\": \"Assets/HotRes/SglPic/Blue.png\",\n\"icon2\": "
               "\"Assets/HotRes/SglPic/green.png\"}\n}",
               ":3: row 7, icon2: there is no \"Assets/HotRes/SglPic/green.png\""},
        Broken{"TextOfTable", "Cfg/Cfg_Item_Json.json", "{\"7\": {\n\"itemName_language\": \"helo\"}}",
               ":2: row 7, itemName_language: there is no \"helo\""},
        Broken{"RowOfTable", "Cfg/Cfg_HeroSkin_Json.json", "{\"10010\":\n {\"heroId\": 1001}}",
               ":2: row 10010, heroId: Hero has no row 1001"},
        Broken{"RowByKind", "Cfg/Cfg_Item_Json.json", "{\"7\": {\"itemType\": 3,\n\"para1\": 1001}}",
               ":2: row 7, para1: Hero has no row 1001"},
        Broken{"RanksThatDoNotRise", "Cfg/Cfg_Rank_Json.json",
               "{\"501\": {\"mods\": 5, \"totalPoint\": 3},\n\"502\": {\"mods\": 5, \"totalPoint\": 3},\n"
               "\"701\": {\"mods\": 7, \"totalPoint\": 0}}",
               ":2: row 502: its totalPoint is not above that of the rank before it"},
        Broken{
            "CardWithoutSteps", "Cfg/Cfg_SkillDefine_Json.json", "{\"2001\":\n {\"mp\": 1, \"A\": 2}}",
            ":2: row 2001: this card does nothing; its first step, row 20011 of Cfg_SkillEffect_Json.json, "
            "is missing"},
        Broken{"SoundOfTemplate", "UI/UI_Common/A.prefab",
               "<template>\n <UIPlaySound SoundKey=\"clik\"/>\n</template>",
               ":2: there is no sound \"clik\""},
        Broken{"Font", "UI/UI_Common/A.prefab", "<template>\n <Text font=\"sign\"/>\n</template>",
               ":2: there is no font \"sign\""},
        Broken{"FontOfTheme", "UI/UI_Common/A.theme",
               "<theme>\n\n <style name=\"title\" font=\"sign\"/>\n</theme>",
               ":3: there is no font \"sign\""},
        Broken{"Sound", "Audio/Sfx.bank", "bus:/Master/Sfx\nevent:/UI/Click clik volume=0.8 # soft",
               ":2: there is no sound \"clik\""},
        Broken{"NoJson", "Cfg/Cfg_Item_Json.json", "{\"7\": {\n\"id\": 7,}}",
               ":2: syntax error while parsing object key - unexpected '}'; expected string literal"},
        Broken{"NoDrawing", "SglPic/green.svg", "<svg width=\"8\"/>",
               ":1: it is no drawing with a width and a height"}),
    [](const auto& row) { return std::string(row.param.name); });

/// What only the classes can tell, the game finds in the packed data.
class MisfitTemplate : public PackerTest, public testing::WithParamInterface<Broken> {};

TEST_P(MisfitTemplate, IsFoundByTheGameWithFileAndLine) {
  Write(GetParam().file, GetParam().text);
  Run();
  // The packer has to let these through; otherwise the case would belong to the group above.
  EXPECT_THAT(faults.Lines(), IsEmpty());
  // Packed data names its sources from the assets folder on, so the temporary folder is absent
  // from the expected place.
  EXPECT_THAT(Game::FaultsInTemplates(options.out),
              ElementsAre(std::string("assets/HotRes/") + GetParam().file + GetParam().fault));
}

INSTANTIATE_TEST_SUITE_P(
    Assets, MisfitTemplate,
    testing::Values(
        Broken{"PictureOfAnyField", "UI/UI_Common/A.prefab",
               "<template>\n <PictureForTest seal=\"red\"/>\n <PictureForTest seal=\"rde\"/>\n</template>",
               ":3: there is no picture \"rde\""},
        Broken{"Component", "UI/UI_Common/A.prefab", "<template>\n <Pictre/>\n</template>",
               ":2: no component class Pictre"},
        Broken{"Widget", "UI/UI_Common/A.prefab",
               "<template>\n <RowForTest>\n  <Image name=\"Icno\"/></RowForTest>\n</template>",
               ":2: RowForTest on RowForTest finds no Icon"},
        Broken{"Method", "UI/UI_Common/A.prefab",
               "<template>\n <Button\n  on-click=\"OnClikc\"/>\n</template>",
               ":2: nothing above Button has a method OnClikc"},
        Broken{"MethodOfAnother", "UI/UI_Common/A.prefab",
               "<template root=\"RowForTest\">\n <Image name=\"Icon\"/>\n <Button "
               "on-click=\"OnPress\"/>\n</template>",
               ":3: nothing above Button has a method OnPress"},
        Broken{"ValueThatOnlyTheScreensKnow", "UI/UI_Common/A.prefab",
               "<template>\n <ShowsRedPoint Of=\"Lobby.Collect\"/>\n <ShowsRedPoint "
               "Of=\"Lobby.Colect\"/>\n</template>",
               ":3: \"Lobby.Colect\" does not fit ShowsRedPoint.Of"}),
    [](const auto& row) { return std::string(row.param.name); });

TEST_F(PackerTest, RefusesSettingsThatAreMissingOrOfTheWrongKind) {
  // This table has one setting, of the wrong kind, and lacks the others, hence Contains below
  // instead of an exact list. Settings are only demanded when the table is there: the other tests
  // pack without it.
  Write("Cfg/Cfg_GlobalConfig_Json.json", "{\"socketConnTimeout\":\n {\"value\": \"five\"}}");
  EXPECT_EQ(Run().bundles, 0);
  EXPECT_THAT(faults.Lines(), Contains(EndsWith(":2: \"five\" does not fit the setting socketConnTimeout")));
  EXPECT_THAT(faults.Lines(), Contains(EndsWith(":1: the setting maxReconnectNum is missing")));
}

TEST_F(PackerTest, WritesOnlyWhatChanged) {
  const Written first = Run();
  EXPECT_THAT(faults.Lines(), IsEmpty());
  EXPECT_EQ(first.bundles, 4);  // two pictures, the tables, the manifest
  EXPECT_EQ(first.changed, 4);

  const fs::path common = options.out / "Assetbundles/Android/assets/hotres/ui/ui_common.bundle";
  // Kept to show later that an untouched bundle is not even written again with the same content.
  const auto written = fs::last_write_time(common);
  EXPECT_EQ(Run().changed, 0);

  Write("SglPic/blue.svg", R"(<svg xmlns="http://www.w3.org/2000/svg" width="4" height="4"/>)");
  // Only blue's own bundle differs. The manifest stays as it was, so a new drawing under an old
  // name does not alter it.
  EXPECT_EQ(Run().changed, 1);
  EXPECT_EQ(fs::last_write_time(common), written);

  fs::remove(options.in / "HotRes/SglPic/blue.svg");
  Run();
  // The bundle of a deleted source must go as well, or the game could still load it.
  EXPECT_FALSE(Bundle("assets/hotres/sglpic/blue.bundle"));
}

TEST_F(PackerTest, PicturesArriveAsTheyWereDrawn) {
  Run();
  const auto bundle = Bundle("assets/hotres/ui/ui_common.bundle");
  ASSERT_TRUE(bundle);
  const std::string bytes = bundle->Read("assets/hotres/ui/ui_common/red.png");
  // Pairs of wanted and delivered scale, out of 1, 1.5 and 2. The next larger one is taken: 1.2
  // gives 1.5. A tiny excess such as 1.01 still gets 1, and beyond the largest there is only 2.
  for (const auto& [wanted, stored] : {std::pair(0.5f, 1.0f), std::pair(1.01f, 1.0f), std::pair(1.2f, 1.5f),
                                       std::pair(1.6f, 2.0f), std::pair(9.0f, 2.0f)}) {
    const auto picture = engine::DecodePicture(bytes, wanted);
    ASSERT_TRUE(picture);
    EXPECT_EQ(picture->scale, stored);
    // At 1.5 the drawing of 8 by 6 has 12 by 9 pixels, while width stays 8, in the drawing's own
    // units.
    EXPECT_EQ(picture->pixel_width, 8 * stored);
    EXPECT_EQ(picture->pixel_height, 6 * stored);
    EXPECT_EQ(picture->width, 8);
    EXPECT_EQ(picture->margins, (engine::Edges{1, 2, 3, 4}));
    // Full red at half opacity is stored as 255 * 0.5, about 128; without premultiplying it would
    // be 255.
    EXPECT_NEAR(picture->pixels[0], 128, 1);  // premultiplied
    EXPECT_EQ(picture->pixels[1], 0);
    EXPECT_NEAR(picture->pixels[3], 128, 1);
    // The alpha of the first row's last pixel, at scale 1 byte 4 * 7 + 3 = 31. The red covers only
    // the left half, so it is 0.
    EXPECT_EQ(picture->pixels[4 * (picture->pixel_width - 1) + 3], 0);
  }
  // A file cut at whatever length has to be refused as a whole, not shown in part.
  for (std::size_t length = 0; length < bytes.size(); ++length) {
    EXPECT_FALSE(engine::DecodePicture(bytes.substr(0, length), 2)) << length;
  }
}

TEST_F(PackerTest, TraysKeepTheirStyle) {
  const auto picture = engine::DecodePicture(
      MakePicture(R"(<tray width="96" height="72" colour="#ff0000" line="#00ff0080" cut="14" sunk="1"/>)"),
      1);
  ASSERT_TRUE(picture && picture->tray);
  engine::TrayStyle style;
  style.colour = {1, 0, 0, 1};
  // The fourth pair of digits is the opacity: 80 in hexadecimal is 128 of 255.
  style.line = {0, 1, 0, 128 / 255.0f};
  style.cut = 14;
  style.sunk = true;
  EXPECT_EQ(*picture->tray, style);
}

TEST_F(PackerTest, TheManifestNamesEverythingThatATemplateNeeds) {
  Write("UI/UI_Login/Inner.prefab", "<template><PictureForTest sprite=\"red\"/></template>");
  Write("UI/UI_Login/Outer.prefab", "<template><use template=\"Inner\"/></template>");
  Run();
  ASSERT_THAT(faults.Lines(), IsEmpty());
  const auto manifest = engine::ReadManifest(*Bundle("Android"));
  const auto outer =
      std::ranges::find(manifest, "assets/hotres/ui/ui_login/outer.bundle", &engine::ManifestEntry::name);
  ASSERT_NE(outer, manifest.end());
  // Outer names only Inner, yet the bundle with Inner's picture is listed too, so dependencies of
  // dependencies are included. The order is part of the check: the direct one comes first.
  EXPECT_THAT(outer->dependencies,
              ElementsAre("assets/hotres/ui/ui_login/inner.bundle", "assets/hotres/ui/ui_common.bundle"));
}

TEST_F(PackerTest, ResourceKeysComeFromFileNames) {
  // This table has one handwritten row, with a placeholder in its path. The packer adds rows for
  // the picture files, keyed by file name without extension, and gives the handwritten row its id.
  // The added path ends in .png although the source is an .svg.
  Write("Cfg/Cfg_ResourceCode_Json.json", R"({"Colours": {"res_path": "Assets/HotRes/SglPic/{0}.png"}})");
  Run();
  ASSERT_THAT(faults.Lines(), IsEmpty());
  const std::string codes =
      Bundle("assets/hotres/cfg.bundle")->Read("assets/hotres/cfg/cfg_resourcecode_json.json");
  EXPECT_THAT(codes,
              testing::HasSubstr(R"("red":{"id":"red","res_path":"Assets/HotRes/UI/UI_Common/red.png"})"));
  EXPECT_THAT(codes,
              testing::HasSubstr(R"("Colours":{"res_path":"Assets/HotRes/SglPic/{0}.png","id":"Colours"})"));
}

TEST(BundleOf, FollowsTheFolders) {
  // A prefab gets a bundle of its own, while pictures under ui share that of their screen's
  // folder, even from a subfolder such as parts. Under sglpic/hero each picture stands alone, and
  // "teo@2" joins "teo" because the part from the @ on does not count.
  for (const auto& [asset, bundle] : std::map<std::string, std::string>{
           {"cfg/cfg_item_json.json", "cfg"},
           {"lua/proto/a.lua.bytes", "lua"},
           {"ui/ui_common/parts/panel.paper.png", "ui/ui_common"},
           {"ui/ui_login/ui_login_prefab.prefab", "ui/ui_login/ui_login_prefab"},
           {"char/char_h1001_s0/char_h1001_s0_x0_idle.png", "char/char_h1001_s0"},
           {"sglpic/hero_com/a.png", "sglpic/hero_com"},
           {"sglpic/hero/teo.png", "sglpic/hero/teo"},
           {"sglpic/hero/teo@2.png", "sglpic/hero/teo"},
       }) {
    EXPECT_EQ(BundleOf("assets/hotres/" + asset), "assets/hotres/" + bundle + ".bundle");
  }
}

}  // namespace
}  // namespace pack

/*
 * Runs Lua scripts inside the client's script host and checks what they can reach, what they are
 * refused and how both sides exchange values. The Scripts suite packs a small set of scripts once;
 * each test then loads that bundle into a new world, starts the host, and reads results back as
 * text through Ask. The bundle has to be loaded before the host starts, because Main comes out of
 * it. A last test packs the scripts from the assets folder instead and drives them with a server
 * message and a window.
 */
#include <zip.h>

#include <sstream>

#include "engine/core/log.h"
#include "engine/services/settings.h"
#include "foundation/audio_mgr.h"
#include "foundation/file_tools.h"
#include "foundation/message_center.h"
#include "foundation/scripts/lua_manager.h"
#include "foundation/time_tools.h"
#include "model/player/notice_model.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "tests/foundation/content.h"

namespace {

using namespace Game;

constexpr engine::Event<int, std::string> kScriptEvent{"X.Event"};
constexpr engine::Event<> kAgain{"X.Again"};

// A component for the scripts to call: DESCRIBE makes its fields and its method reachable by name.
class ScriptedView : public engine::Component {
 public:
  void Show(int number, std::string text) { shown += std::to_string(number) + text; }
  std::string shown;
  std::vector<int> Numbers = {4, 5};
  DESCRIBE(ScriptedView, engine::Component, FIELDS(shown, Numbers), METHODS(Show))
};
DESCRIBED(ScriptedView)

class Scripts : public testing::Test {
 protected:
  // Packing is done once for the suite. Tests that put files under Persistent() therefore remove
  // them at the end, or the next test would load them.
  static void SetUpTestSuite() {
    content = new TestContent;
    // Each function leaves a trace in a global, which Ask can read later: how often Main ran, what
    // it was given, the messages as id, code and byte count, and the frames.
    content->Write("Lua/Main.lua", R"(
      local parts = require('Logic.Parts')
      Game = {got = ''}
      function Main(debug, platform) started = (started or 0) + 1; told = platform .. tostring(debug) .. parts.name end
      function Game.OnReceiveMsg(id, code, bytes) Game.got = Game.got .. id .. ':' .. code .. ':' .. #bytes end
      function Update(delta) frames = (frames or 0) + 1 end
    )");
    content->Write("Lua/Logic/Parts.lua", "return {name = 'parts'}");
    // Gives this asset a bundle apart from the scripts, which a later test replaces by a
    // downloaded one.
    content->Write("Notes/Extra.txt", "a bundle of its own");
    content->Pack();
  }
  static void TearDownTestSuite() {
    delete content;
    content = nullptr;
  }
  Scripts() {
    TestContent::Load(world).LoadAssetBundle("assets/hotres/lua.bundle");
    LuaManager::Instance().Init();
  }
  /// What an expression of the scripts gives, as text.
  std::string Ask(const std::string& expression) {
    // Set before the script runs, so an expression that raises an error leaves "failed", which
    // differs from a result of nil. As tostring takes one value, asking for a pcall gives its
    // success flag alone.
    answer = "failed";
    host.SetValue("", "answer", answer);
    host.DoString("answer = tostring(" + expression + ")");
    return host.GetValue("", "answer").ToText();
  }

  inline static TestContent* content = nullptr;
  engine::World world;
  LuaManager& host = LuaManager::Instance();
  std::string answer;
};

TEST_F(Scripts, RunMainOnceAndReceiveMessagesAndFrames) {
  // The constructor has already started the host, so this second call must not run Main again.
  host.Init();
  EXPECT_EQ(Ask("started"), "1");
  EXPECT_EQ(Ask("told"), "androidfalseparts");
  // The length is given because the text holds a zero byte; built from the literal alone it would
  // end after one character and the script would count 1, not 3.
  host.GetFunction("Game.OnReceiveMsg")(1002, 0, std::string("a\0b", 3));
  EXPECT_EQ(Ask("Game.got"), "1002:0:3");
  world.Step(0.1f);
  world.Step(0.1f);
  EXPECT_EQ(Ask("frames"), "2");
  EXPECT_FALSE(host.GetFunction("Game.Nothing"));
  // A handle may outlive the scripts it came from. After Close it tests false, and calling it
  // reports failure instead of entering a closed state.
  const LuaFunction late = host.GetFunction("Main");
  host.Close();
  EXPECT_FALSE(late);
  EXPECT_FALSE(late());
}

// Scripts get the language without the parts that reach files, processes, native code or the
// host's internals. Names taken away read as nil, and what is left must refuse such a call. The
// last check makes sure that plain source can still be loaded.
TEST_F(Scripts, AreFencedIn) {
  for (const char* nothing :
       {"io", "ffi", "os.execute", "os.remove", "os.exit", "os.getenv", "package.loadlib", "loadfile",
        "string.dump", "debug.getregistry", "debug.getupvalue", "newproxy"})
    EXPECT_EQ(Ask(nothing), "nil") << nothing;
  EXPECT_EQ(Ask("pcall(require, 'ffi')"), "false");
  EXPECT_EQ(Ask("pcall(require, 'io')"), "false");
  // Numbers such as 1LL load the library that reaches memory and processes; others show its insides.
  EXPECT_EQ(Ask("load('return 1LL')()"), "1LL");
  // This has to come after the 1LL number above: by then its library has been loaded, and it must
  // show up neither through require nor in package.loaded.
  for (const char* module : {"ffi", "jit.util", "jit.opt", "jit.profile", "string.buffer"}) {
    EXPECT_EQ(Ask("pcall(require, '" + std::string(module) + "')"), "false") << module;
    EXPECT_EQ(Ask("package.loaded['" + std::string(module) + "']"), "nil") << module;
  }
  EXPECT_EQ(Ask("getmetatable(1LL)"), "ffi");  // a word in place of the table
  EXPECT_EQ(Ask("pcall(dofile, '/etc/passwd')"), "false");
  EXPECT_EQ(Ask("load('\\27LJ\\2\\0')"), "nil");  // prepared code
  // The require is evaluated before pcall begins, so it has to succeed here; were it to raise an
  // error, the answer would be "failed". It is the read that is refused.
  EXPECT_EQ(Ask("pcall(require('pb.io').read, '/etc/passwd')"), "false");
  // The metatable of a client object is hidden behind the value false, so scripts cannot change
  // how the class behaves.
  EXPECT_EQ(Ask("getmetatable(TimeTools.Ref())"), "false");
  EXPECT_EQ(Ask("load('return 1 + 1')()"), "2");
}

// Puts a changed bundle where downloads go and starts the host again. The bundle must be deleted,
// its row taken from the list and the resource version cleared, while Main still runs, now from
// the packed bundle.
TEST_F(Scripts, OfADownloadThatTheUpdateListDoesNotNameAreRemoved) {
  // Without closing first, the later Init would find the host running and do nothing.
  host.Close();
  const auto downloaded = content->Persistent() / "Assetbundles/Android";
  const auto bundle = downloaded / "assets/hotres/lua.bundle";
  std::filesystem::create_directories(bundle.parent_path());
  std::ofstream(bundle) << "changed on the way";
  // The size in the row is right, as the text written above has 18 bytes, so the size alone cannot
  // give the change away. Both streams are temporaries and are closed at the end of their
  // statements, before Init reads the files.
  std::ofstream(downloaded / "updateFiles") << "path|hash|size|md5\nassets/hotres/lua.bundle|1|18|0123\n";
  engine::Settings::SetText("ResVersion", "7");
  host.Init();
  EXPECT_FALSE(std::filesystem::exists(bundle));
  EXPECT_EQ(Ask("started"), "1");
  std::string installed;
  FileTools::ReadWhole((downloaded / "updateFiles").string(), installed);
  EXPECT_EQ(installed.find("lua.bundle"), installed.npos) << installed;
  EXPECT_EQ(engine::Settings::GetText("ResVersion"), "") << "the next login fetches them anew";
  std::filesystem::remove_all(downloaded);
}

// Builds a downloaded bundle for the notes that also carries a file under the path of a script.
// The asset manager serves that file, but the host must not run it, since it did not come from the
// bundle of the scripts.
TEST_F(Scripts, ComeFromTheirOwnBundleOnly) {
  const auto downloaded = content->Persistent() / "Assetbundles/Android";
  std::filesystem::create_directories(downloaded / "assets/hotres/notes");
  int error = 0;
  // With these flags the archive starts empty, whether or not a file is already there.
  zip_t* bundle =
      zip_open((downloaded / "assets/hotres/notes/extra.bundle").c_str(), ZIP_CREATE | ZIP_TRUNCATE, &error);
  // libzip reads this buffer only when the archive is closed and is told not to free it, so it has
  // to live until then. The literal does.
  constexpr std::string_view kScript = "smuggled = true";
  const zip_int64_t index =
      zip_file_add(bundle, "assets/hotres/lua/extra.lua.bytes",
                   zip_source_buffer(bundle, kScript.data(), kScript.size(), 0), ZIP_FL_ENC_UTF_8);
  zip_set_file_compression(bundle, index, ZIP_CM_STORE, 0);
  ASSERT_EQ(zip_close(bundle), 0);
  AssetBundleManager& assets = AssetBundleManager::Instance();
  assets.LoadAssetBundle("assets/hotres/notes/extra.bundle");
  // Shows that the asset can be found, so the failure of DoFile below is a refusal and not a
  // missing file.
  EXPECT_TRUE(assets.LoadAsset<TextAsset>("Assets/HotRes/Lua/Extra.lua.bytes"));
  EXPECT_FALSE(host.DoFile("Extra"));
  EXPECT_EQ(Ask("smuggled"), "nil");
  std::filesystem::remove_all(downloaded);
}

TEST_F(Scripts, KnowTheClientsClassesAndObjects) {
  Singleton<TimeTools>::Ref().UpdateServerTime(1'700'000'000'000);
  EXPECT_EQ(Ask("TimeTools.Ref():GetServerTime()"), "1700000000");
  // Day 40 after 1 January 1970 is 10 February, far enough from the ends of the month that the
  // time zone does not matter.
  EXPECT_EQ(Ask("TimeTools.ConvertToDateTime(86400 * 40).Month"), "2");
  EXPECT_EQ(Ask("LanguageMgr.GetLanguageByShort('ja')"), "Japanese");
  EXPECT_EQ(Ask("LanguageMgr.SupportLanguages[8]"), "Japanese");
  EXPECT_EQ(Ask("AudioMgr.MusicSwitchKey"), "MusicSwitch");
  EXPECT_EQ(Ask("AssetBundleManager.Instance():LoadCode('Assets/HotRes/Lua/Logic/Parts.lua.bytes')"),
            "return {name = 'parts'}");

  engine::Object& object = engine::Object::Create("view");
  ScriptedView& view = object.Add<ScriptedView>();
  // The scripts get a reference, not ownership: the object is destroyed from this side further
  // down while they still hold it.
  host.SetValue("", "view", &object);
  EXPECT_TRUE(host.DoString(
      "part = view:GetComponent('ScriptedView'); part:Show(7, 'up'); part.shown = part.shown .. '!'"));
  // Show appends "7up" and the script then reads the field and writes it back with "!", so both
  // directions end up in the C++ member.
  EXPECT_EQ(view.shown, "7up!");
  // Lists count from 1 in scripts, so index 2 is the second of 4 and 5.
  EXPECT_EQ(Ask("part.Numbers[2]"), "5");
  EXPECT_EQ(Ask("pcall(part.Show, TimeTools.Ref(), 1)"), "false");  // another class's object
  EXPECT_EQ(Ask("pcall(part.Show, 1)"), "false");
  object.DestroyNow();
  // The script's reference outlives the component, so a call through it has to raise an error and
  // not touch the destroyed object.
  EXPECT_EQ(Ask("pcall(part.Show, part, 1, '')"), "false");
  // There is no pcall here, so the error ends the script and the preset answer remains.
  EXPECT_EQ(Ask("view:Name() == nil"), "failed");
}

TEST_F(Scripts, FindEveryClassAndTableByItsName) {
  std::istringstream classes(
      "AwardController NoticeController AssetBundleManager AudioMgr ByteBuffer CfgMgr LanguageMgr HttpMgr "
      "PBNetMgr RecycleAsset BaseModel NoticeModel UIMainNoticeItem GameSceneManager LayerManager "
      "HyperlinkText ToastManage ToggleButton UITools Utility TimeTools CfgFileBase CAwardMsg "
      "ActivityUserData");
  // A name that was not registered would read as nil and give "nil" for its type; the name is
  // printed to tell which one it was.
  for (std::string name; classes >> name;) EXPECT_EQ(Ask("type(" + name + ")"), "table") << name;
  std::istringstream tables(
      "ActiveLevel ActiveReward Activity ActivityCon ArenaNPC ArenaRank ArenaStar ArenaStarLvUp "
      "ArenaStarTotal ArenaTask Audio Award BattleChat BattleScene CardPack DailyCycleTask Dialogue "
      "Discount Draw Emotion Equip EquipLvUp GlobalConfig Hero HeroLvUp HeroSkin HeroStory Item KeyWord "
      "Language LanguageErrorCode LanguageName LanguageUi Level LoadingTips MainTask NameFilter NameRandom "
      "NewerLevel PlayerLevel Rank RankReward Recharge SceneBundle SelectAward Shop SkillDefine SkillEffect "
      "SkillState SystemOpen");
  for (std::string name; tables >> name;)
    for (const char* kind : {"_JsonReader", "_JsonData"})
      EXPECT_EQ(Ask("type(Cfg_" + name + kind + ")"), "table") << name << kind;
}

// Passes an award between the pb library and the record class as bytes. A nested field is changed
// in place, and 5 must still be there after two round trips. The copy then gets a RealAward of its
// own, which the first record must not gain until it is merged.
TEST_F(Scripts, HoldTheServersRecords) {
  EXPECT_TRUE(host.DoString(R"(
    local pb = require('pb')
    award = CAwardMsg.New(pb.encode('Protocol.CAwardMsg', {originAward = {bagitem = {itemid = 7}}}))
    award.OriginAward.Bagitem.Itemnum = 5
    copy = CAwardMsg.New(award:ToByteArray())
    copy.RealAward = copy.OriginAward
    back = pb.decode('Protocol.CAwardMsg', copy:ToByteArray())
  )"));
  EXPECT_EQ(Ask("back.realAward.bagitem.itemnum"), "5");
  EXPECT_EQ(Ask("award.RealAward"), "nil");
  EXPECT_EQ(Ask("award:Equals(copy)"), "false");
  EXPECT_EQ(Ask("award:Equals(award:Clone())"), "true");
  // Merging takes a record of the same type only; another type gives false and raises no error.
  EXPECT_EQ(Ask("award:MergeFrom(award.OriginAward)"), "false");
  EXPECT_EQ(Ask("award:MergeFrom(copy) and award:Equals(copy)"), "true");
  // Bytes that do not parse give nil, so scripts can test the result instead of catching an error.
  EXPECT_EQ(Ask("CAwardMsg.New('no award')"), "nil");
  EXPECT_EQ(Ask("pcall(function() award.Price = 1 end)"), "false");
  EXPECT_EQ(Ask("pcall(function() award.RealAward = ActivityUserData.New() end)"), "false");

  // Goes the other way: a record filled in C++ is handed to the model, and the scripts read it
  // from there.
  Protocol::response1002 login;
  login.mutable_pyr()->add_activitys()->set_activityid(12);
  Singleton<NoticeModel>::Ref().InitActivityUserData(login.pyr().activitys());
  EXPECT_EQ(Ask("NoticeModel.Ref().ActivityUserDatas[1].ActivityId"), "12");
}

// The values sit at the edges of their types: 200 and 60000 come back unsigned, -7 signed, and 2 ^
// 40 needs more than 32 bits.
TEST_F(Scripts, WriteAndReadBytes) {
  EXPECT_TRUE(host.DoString(R"(
    local buffer = ByteBuffer.New()
    buffer:WriteByte(200) buffer:WriteShort(60000) buffer:WriteInt(-7) buffer:WriteLong(2 ^ 40)
    buffer:WriteFloat(0.5) buffer:WriteDouble(0.1) buffer:WriteString('se\0ven')
    read = ByteBuffer.New(buffer:ToBytes())
    told = read:ReadByte() .. ' ' .. read:ReadShort() .. ' ' .. read:ReadInt() .. ' ' .. read:ReadLong() .. ' ' ..
           read:ReadFloat() .. ' ' .. read:ReadDouble() .. ' ' .. #read:ReadString() .. read:ReadString() .. read:ReadInt()
  )"));
  // The closing "60" is three reads: a text of 6 bytes including its zero byte, then an empty text
  // and a 0, because reading past the end gives empty values and no error.
  EXPECT_EQ(Ask("told"), "200 60000 -7 1099511627776 0.5 0.1 60");
}

TEST_F(Scripts, ReachTheSoundsByTheirNames) {
  AudioMgr::Create();
  for (const char* name :
       {"PlayEffect", "PlayEffectPath", "PlayEffectPathDelay", "PlayEffectDelay", "PlayMusic", "StopMusic",
        "PlayLoopEffect2", "StopAllLoopEffect", "PlayVocal", "PlayVocal2", "FadeVocal2", "MusicVolume",
        "EffectVolmue", "PlayMusicBase", "PlayEffectBase", "PlayLoopEffectBase2", "StopAll"})
    EXPECT_EQ(Ask("type(AudioMgr." + std::string(name) + ")"), "function") << name;
  EXPECT_EQ(Ask("AudioMgr.Instance():PlayEffectBase('', function() ended = true end)"), "0");
  // No frame is stepped in between, so the callback has already run when the call returns.
  EXPECT_EQ(Ask("ended"), "true");
}

// The same function added twice is one listener, so a message with 3 counts to 3 and not 6, and
// one removal leaves none. For this the bus has to recognise a script function that is passed in
// again.
TEST_F(Scripts, ListenOnTheMessageBus) {
  EXPECT_TRUE(host.DoString(R"(
    count = 0
    function hear(number, text) count = count + number end
    UITools.ReceiveMessage('X.Event', hear)
    UITools.ReceiveMessage('X.Event', hear)
  )"));
  MessageCenter::DispatchMessage(kScriptEvent, 3, "text");
  EXPECT_EQ(Ask("count"), "3");
  host.DoString("UITools.RemoveMessage('X.Event', hear)");
  EXPECT_EQ(MessageCenter::Count("X.Event"), 0u);
}

// Each round goes from Lua through the client's bus and back into Lua, so it uses up the native
// stack as well. It has to end in a logged error, with the scripts still usable afterwards.
TEST_F(Scripts, ThatCallThemselvesThroughTheClientFail) {
  engine::LogRecorder log;
  host.DoString(R"(
    function again() UITools.DispatchMessage('X.Again') end
    UITools.ReceiveMessage('X.Again', again)
  )");
  MessageCenter::DispatchMessage(kAgain);
  EXPECT_GT(log.Count(engine::LogLevel::Error), 0);
  EXPECT_EQ(Ask("1 + 1"), "2");
  host.DoString("UITools.RemoveMessage('X.Again', again)");
}

TEST_F(Scripts, ThatNeverEndAreStopped) {
  engine::LogRecorder log;
  // The inner pcall catches the error that stops its loop and the outer loop would start it again,
  // so the stop must not be something a script can swallow.
  EXPECT_FALSE(host.DoString("while true do pcall(function() while true do end end) end"));
  EXPECT_GT(log.Count(engine::LogLevel::Error), 0);
  EXPECT_EQ(Ask("1 + 1"), "2");
}

// What a coroutine yields decides its wait: nothing means the next frame, a number means seconds,
// and a loading operation means until it is done. The first part runs within StartCoroutine
// itself. Two steps of 0.1 pass the frame but not the half second; ten more pass that and the
// load.
TEST_F(Scripts, CoroutinesWaitForFramesSecondsAndLoads) {
  host.DoString(R"(
    told = ''
    StartCoroutine(function(first)
      told = told .. first
      coroutine.yield()
      told = told .. 'frame '
      coroutine.yield(0.5)
      told = told .. 'seconds '
      coroutine.yield(AssetBundleManager.Instance():LoadAssetBundleCo('assets/hotres/lua.bundle'))
      told = told .. 'loaded'
    end, 'start ')
  )");
  EXPECT_EQ(Ask("told"), "start ");
  world.Step(0.1f);
  world.Step(0.1f);
  EXPECT_EQ(Ask("told"), "start frame ");
  for (int i = 0; i < 10; ++i) world.Step(0.1f);
  EXPECT_EQ(Ask("told"), "start frame seconds loaded");
}

TEST_F(Scripts, HaveTheirLibraries) {
  EXPECT_EQ(Ask("require('cjson').encode({1, 'two'})"), R"([1,"two"])");
  // match gives the position after the match, so three digits give 4.
  EXPECT_EQ(Ask("require('lpeg').match(require('lpeg').R('09') ^ 1, '123a')"), "4");
  EXPECT_EQ(Ask("bit.band(12, 10)"), "8");
  // The socket library is not there from the start; this call has to come before its require.
  host.OpenLuaSocket();
  EXPECT_EQ(Ask("type(require('socket.core').tcp)"), "function");

  EXPECT_TRUE(host.DoString(R"(
    local pb = require('pb')
    local bytes = pb.encode('Protocol.Lv1Msg', {fields = {uid = '9007199254740993', cmdid = 1002}, lv2msg = 'a\0b'})
    back = pb.decode('Protocol.Lv1Msg', bytes)
  )"));
  EXPECT_EQ(Ask("back.fields.uid .. ' ' .. back.fields.cmdid .. ' ' .. #back.lv2msg"),
            "9007199254740993 1002 3");
  // The field was never set; decoding fills in its default.
  EXPECT_EQ(Ask("back.fields.iszip"), "false");
  EXPECT_EQ(Ask("pcall(require('pb').decode, 'Protocol.Lv1Msg', '\\255\\255')"), "false");
  engine::LogRecorder log;
  host.DoString("printEx('t', 'x', 1, true, nil)");
  // The values after the second argument are joined, nil included, and the second argument comes
  // last.
  EXPECT_TRUE(log.Has("1truenilx"));
  host.DoString("error('broken')");
  EXPECT_TRUE(log.Has("broken"));
}

TEST(ShippedScripts, HearTheServersMessagesAndDriveWindows) {
  TestContent content;
  // Paths are taken relative to the folder above Lua, so the packed names begin with "Lua/" as in
  // the other suite. Entries that cannot be read as a file are left out.
  for (const auto& entry : std::filesystem::recursive_directory_iterator("assets/HotRes/Lua")) {
    std::string text;
    if (FileTools::ReadWhole(entry.path(), text))
      content.Write(std::filesystem::relative(entry.path(), "assets/HotRes"), text);
  }
  content.Pack();
  engine::World world;
  // Recording begins before the scripts start, so the final checks also cover errors from loading
  // them.
  engine::LogRecorder log;
  TestContent::Load(world).LoadAssetBundle("assets/hotres/lua.bundle");
  LuaManager& host = LuaManager::Instance();
  host.Init();
  host.DoString(R"(
    Game.Listen(1002, function(reply) heard = reply.nowtime end)
    AwardController.ShowCommonAward({'no award'}, true, '', false, function() shown = 'all' end)
    Windows.UI_Test_Prefab = {Open = function(window) opened = window:Name() end}
  )");
  host.DoString("Game.OnReceiveMsg(1002, 0, require('pb').encode('Protocol.response1002', {nowtime = 17}))");
  EXPECT_EQ(host.GetValue("", "heard").ToInt(), 17);
  EXPECT_EQ(host.GetValue("", "shown").ToText(), "all") << "there was nothing to show";
  host.GetFunction("CSharpToEnterWindow")(&engine::Object::Create("UI_Test_Prefab"));
  // The test window has no Close function; that must pass without an error in the log.
  host.GetFunction("CSharpToCloseWindow")("UI_Test_Prefab");
  EXPECT_EQ(host.GetValue("", "opened").ToText(), "UI_Test_Prefab");
  EXPECT_EQ(log.Count(engine::LogLevel::Error), 0);
  EXPECT_FALSE(log.Has("Scripts do not know")) << "a class of the list is missing";
}

}  // namespace

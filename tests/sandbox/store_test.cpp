/*
 * Puts the store of accounts and battles through locks, damage, missing rights and full disks, and
 * checks what is left afterwards. Tests write through one Store, let it go out of scope, disturb
 * the files and open another, which then has to rely on what is on the disk. The disturbance comes
 * from outside the store: overwritten or cut files, a limit on file sizes, or a second process
 * that holds a transaction open. That process is the sqlite3 program, which must be installed.
 */
#include "sandbox/servers/store.h"

#include <sys/resource.h>
#include <sys/stat.h>
#include <unistd.h>

#include <csignal>
#include <cstdio>
#include <fstream>

#include "engine/core/log.h"
#include "proto/proto_Response/BaseResponse.pb.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "sandbox/awards.h"
#include "sandbox/battle/records.h"
#include "sandbox/change.h"
#include "sandbox/items.h"
#include "sandbox/state.pb.h"
#include "tests/sandbox/raw_player.h"
#include "tests/ui/stage.h"

namespace sandbox {
namespace {

using namespace Protocol;

class StoreTest : public testing::Test {
 protected:
  StoreTest() { std::filesystem::create_directories(folder); }
  ~StoreTest() override { std::filesystem::remove_all(folder); }

  // The process id keeps test programs that run side by side apart. Tests within one process share
  // the name, so each has to remove the folder at its end.
  const std::filesystem::path folder =
      std::filesystem::temp_directory_path() / ("wendmark_store_" + std::to_string(getpid()));
  const std::filesystem::path file = folder / "kept.db";
};

/// Somebody else who uses the file: another program, as this one must not open it twice.
class Other {
 public:
  // Returns once the other program has run its statement. The shell command prints a newline,
  // which fgetc waits for, and then cat blocks on the fifo, so that sqlite3 stays alive with its
  // transaction open. The statement stands in single quotes and must contain none, and it must
  // print nothing, or its output would come before the newline.
  Other(const std::filesystem::path& file, const std::string& begin) : until_(file.parent_path() / "until") {
    mkfifo(until_.c_str(), 0600);
    const std::string command =
        "sqlite3 '" + file.string() + "' '" + begin + "' '.shell echo; cat \"" + until_.string() + "\"'";
    program_ = popen(command.c_str(), "r");
    EXPECT_EQ(std::fgetc(program_), '\n') << "it has begun";
  }
  ~Other() {
    // Opening and closing the fifo gives cat its end of file, and sqlite3 ends after it. pclose
    // waits for that, so the lock is gone when the destructor returns.
    std::ofstream(until_).close();
    EXPECT_EQ(pclose(program_), 0);
  }

 private:
  const std::filesystem::path until_;
  std::FILE* program_;
};

TEST_F(StoreTest, NobodyHearsWhatIsNotKept) {
  Sandbox servers({.data = GameStage::Data(), .accounts = folder});
  RawPlayer anna(servers, "anna"), ben(servers, "ben");
  // What came in while signing in is dropped, so that only the pushes of the change below can be
  // heard.
  for (RawPlayer* player : {&anna, &ben}) {
    player->Settle();
    player->Forget();
  }
  engine::LogRecorder log;
  {
    // Takes the write lock at once, without waiting for a first write, so nothing can be committed
    // to the file while this block lasts.
    const Other writer(file, "begin immediate");
    servers.loop.Do([&] {
      Change::Make(servers, anna.id, [&](Change& change) {
        Change::Awards awards;
        *awards.Add() = change.Give(kCoins, 70);
        response1604 push;
        *push.mutable_awards() = awards;
        change.Push(1604, push);
        // One change touches two accounts; the push to the second has to wait as well as the one
        // to the first.
        change.Of(ben.id).Push(1604, push);
        change.Of(ben.id).Give(kCoins, 70);
      });
    });
    asio::io_context io;
    asio::ip::tcp::socket web(io);
    web.connect({asio::ip::address_v4::loopback(), servers.centre.http.Port()});
    asio::write(web, asio::buffer(std::string_view("GET /usercenter/getSvrList HTTP/1.1\r\n\r\n")));
    std::string reply;
    asio::read_until(web, asio::dynamic_buffer(reply), "\r\n\r\n");
    EXPECT_TRUE(reply.starts_with("HTTP/1.1 503")) << reply;
    EXPECT_FALSE(anna.Heard(1604));
    EXPECT_FALSE(ben.Heard(1604));
  }
  // The lock went with the block above, and now the pushes that were held back come through.
  EXPECT_EQ(anna.Get<response1604>(1604).awards_size(), 1);
  EXPECT_EQ(ben.Get<response1604>(1604).awards_size(), 1);
  EXPECT_EQ(log.Lines().size(), 2) << "when it began and when it was over";
}

TEST_F(StoreTest, ADamagedFileCostsOnlyWhatLiesInTheDamage) {
  constexpr int kFirst = 10001, kAccounts = 60, kPage = 4096;
  // The number in front makes each text different, so a record handed out under a wrong id is not
  // counted as whole. With 3005 bytes it fills more than half of a 4096-byte page, so two do not
  // fit into one and a lost page costs few accounts.
  const auto text = [](int id) { return std::to_string(id) + std::string(3000, 'x'); };
  struct Damage {
    const char* name;
    int page, pages;  // none: all from there on are gone
  };
  for (const Damage& each :
       {Damage{"the beginning", 0, 1}, Damage{"the middle", 20, 1}, Damage{"the end", 55, 0}}) {
    SCOPED_TRACE(each.name);
    {
      // The store is gone before its file is touched, so the damage meets a file that is not in
      // use.
      Store store(folder);
      for (int id = kFirst; id < kFirst + kAccounts; ++id) store.Write(id, text(id));
      store.AddStep("7.battle", "seed: 3");
    }
    if (each.pages) {
      // Opening for reading as well keeps the rest of the file; for writing alone it would be
      // emptied first.
      std::fstream damage(file, std::ios::binary | std::ios::in | std::ios::out);
      damage.seekp(kPage * each.page);
      damage << std::string(kPage * each.pages, '\x7f');
    } else {
      // Cuts at 55 * 4096 = 225280 bytes, while 60 records at one to a page need more than that.
      std::filesystem::resize_file(file, kPage * each.page);
    }
    {
      engine::LogRecorder log;
      const Store store(folder);
      int whole = 0;
      store.Read([&](int id, const std::string& record) { whole += record == text(id); });
      EXPECT_GT(whole, kAccounts * 3 / 4);
      EXPECT_EQ(store.Running().at("7.battle"), "seed: 3\n");
      EXPECT_TRUE(log.Has("is damaged"));
    }
    std::filesystem::remove_all(folder);
  }
}

TEST_F(StoreTest, AFileWithNothingLeftInItGivesWayToAFreshOne) {
  constexpr int kAccount = 10001;
  // Up to 70 bytes the file ends inside the 100-byte header of an SQLite database, at 100 just
  // behind it. The larger sizes leave one page, two pages, or two and a part.
  for (const int size : {16, 40, 70, 100, 700, 4096, 8192, 12000, /*all of it is text:*/ 0}) {
    SCOPED_TRACE(size);
    {
      Store store(folder);
      // 20 records of 3000 bytes are 60000 bytes, far above the largest size tried, so resize_file
      // does cut and never lengthens the file.
      for (int id = kAccount; id < kAccount + 20; ++id) store.Write(id, std::string(3000, 'x'));
    }
    if (size)
      std::filesystem::resize_file(file, size);
    else
      std::ofstream(file) << std::string(9000, 'x');
    const engine::LogRecorder log;
    Store(folder).Write(kAccount, "anew");
    std::string kept;
    // A second Store, since only what has reached the disk counts. The last record read stays in
    // kept.
    Store(folder).Read([&](int, const std::string& record) { kept = record; });
    EXPECT_EQ(kept, "anew");
    std::filesystem::remove_all(folder);
  }
}

TEST_F(StoreTest, AByteThatIsNoCharacterLocksNobodyOut) {
  for (const std::string byte : {"\xff", "\\377"}) {  // as it is, and as accounts are written
    Store(folder).Write(10001, R"(player { actinfo { uuid: "anna" userId: 10001 } baseinfo { avatar: "1)" +
                                   byte + R"(_2" } } unheard { body: "\377" })");
    Sandbox servers({.data = GameStage::Data(), .accounts = folder});
    RawPlayer anna(servers, "anna");
    EXPECT_EQ(anna.id, 10001);
    // The byte 0xff occurs nowhere in UTF-8, so in a text the replacement character takes its
    // place and the characters around it stay. In body, below, the byte is kept as it is.
    EXPECT_EQ(anna.Get<response1002>(1002).pyr().baseinfo().avatar(), "1\uFFFD_2");
    EXPECT_EQ(servers.loop.Do([&] { return servers.accounts.Find(anna.id)->saved->unheard(0).body(); }),
              "\xff")
        << "which is no text";
  }
}

TEST_F(StoreTest, NothingThatCannotBeWrittenIsOpened) {
  constexpr uid_t kNobody = 65534;
  Store(folder).Write(10001, "anna");
  for (const auto& path : {folder, file}) {
    SCOPED_TRACE(path);
    // Both are opened to all first, which undoes the round before; then only one of the two loses
    // the right to write, so it alone can be the reason for the refusal.
    std::filesystem::permissions(folder, std::filesystem::perms::all);
    std::filesystem::permissions(file, std::filesystem::perms::all);
    std::filesystem::permissions(path, std::filesystem::perms(0555));
    std::string told;
    const uid_t he = geteuid();
    // Root takes on another user for the attempt; anybody else stays who he is.
    ASSERT_EQ(he ? 0 : seteuid(kNobody), 0);  // as everything can be written by root
    try {
      const Store store(folder);
    } catch (const std::runtime_error& error) {
      told = error.what();
    }
    // Back to the former user before anything else, as the later steps and the removal of the
    // folder need his rights. If nothing was thrown, told is still empty and the search below
    // fails.
    ASSERT_EQ(seteuid(he), 0);
    EXPECT_NE(told.find("XDG_DATA_HOME"), told.npos) << told;
  }
  std::filesystem::permissions(folder, std::filesystem::perms::all);
}

/// No file may become larger, as on a small disk.
class SmallFiles {
 public:
  // A write beyond the limit raises SIGXFSZ, which ends the process by default. With the signal
  // ignored the write fails with an error, as on a full disk.
  explicit SmallFiles(rlim_t size) : before_(std::signal(SIGXFSZ, SIG_IGN)) {
    getrlimit(RLIMIT_FSIZE, &limit_);
    // Only the soft limit is lowered. The hard one stays, so that the destructor may raise the
    // soft one again without special rights.
    const rlimit small{size, limit_.rlim_max};
    setrlimit(RLIMIT_FSIZE, &small);
  }
  ~SmallFiles() {
    // The limit goes first: were the signal restored before it, a write in between could end the
    // process.
    setrlimit(RLIMIT_FSIZE, &limit_);
    std::signal(SIGXFSZ, before_);
  }

 private:
  void (*const before_)(int);
  rlimit limit_;
};

TEST_F(StoreTest, WhatHasBeenReplacedDoesNotFillTheDisk) {
  constexpr int kMany = 150, kAccount = 10001;
  const auto text = [](int i) {
    return std::to_string(i) + std::string(10000, static_cast<char>('a' + i % 26));
  };
  const engine::LogRecorder log;
  // 150 texts of some 10000 bytes are about 1.5 million, more than the 1048576 allowed here, so
  // the writes can only all succeed if the room of replaced texts is used again.
  const SmallFiles disk(1 << 20);
  int latest = 0;
  {
    Store store(folder);
    const auto write = [&] {
      store.Write(kAccount, text(++latest));
      return store.Commit();
    };
    while (latest < kMany) ASSERT_TRUE(write()) << latest;
    // The select is needed, as a plain begin does not start reading yet; it finds no row and so
    // prints nothing. Declared after the store, the reader ends first, and the store can still
    // save the last text, whose commit failed but which latest has already counted.
    const Other reader(file, "begin; select 1 from accounts where id = 0");  // keeps it from tidying up
    while (write()) ASSERT_LT(latest, 2 * kMany);
  }
  Store(folder).Read([&](int, const std::string& record) { EXPECT_TRUE(record == text(latest)); });
}

TEST_F(StoreTest, ASmallDiskRescuesAllOrWaits) {
  constexpr int kFirst = 10001, kAccounts = 90, kPage = 4096;
  const std::filesystem::path crashed = folder / "crashed";
  std::filesystem::create_directories(crashed);
  const engine::LogRecorder log;
  {
    // One record of 30 pages, written before the others, so that the damage at page 20 falls into
    // it and costs this account alone.
    Store(folder).Write(kFirst, std::string(30 * kPage, 'x'));
    Store store(folder);
    for (int id = kFirst + 1; id < kFirst + kAccounts; ++id) store.Write(id, std::string(3000, 'x'));
    ASSERT_TRUE(store.Commit());
    // Copied while the store is still open, as closing it could tidy up the -wal file.
    for (const char* part : {"kept.db", "kept.db-wal"})  // as if the power had failed
      std::filesystem::copy_file(folder / part, crashed / part);
  }
  std::fstream damage(crashed / "kept.db", std::ios::binary | std::ios::in | std::ios::out);
  damage.seekp(20 * kPage) << std::string(kPage, '\x7f');
  damage.close();
  int waited = 0, rescued = 0;
  // 89 records of 3000 bytes, one to a page, take 364544 bytes. The limits run from 360000 to
  // 396000, so that some are too small and some are enough; the last two checks make sure of both.
  for (rlim_t size = 360'000; size < 400'000; size += 4000) {
    for (const char* part : {"kept.db", "kept.db-wal"})
      std::filesystem::copy_file(crashed / part, folder / part,
                                 std::filesystem::copy_options::overwrite_existing);
    try {
      const SmallFiles disk(size);
      const Store store(folder);
      ++rescued;
    } catch (const std::runtime_error&) {
      ++waited;
    }
    int whole = 0;
    // Opened without the limit. Whether the attempt before was given up or went through, the 89
    // undamaged accounts must be there.
    Store(folder).Read([&](int, const std::string&) { ++whole; });
    EXPECT_EQ(whole, kAccounts - 1) << "with room for " << size;
  }
  EXPECT_GT(waited, 0);
  EXPECT_GT(rescued, 0);
}

TEST_F(StoreTest, ABattleThatDidNotFitIsNotShown) {
  response1140 record;
  record.mutable_rsp1111()->set_battleid("7");
  // An empty event takes at least 2 bytes, its tag and a length of zero, so 1001 bytes cannot hold
  // 1000 of them. Cut between two events the rest would still parse, so parsing alone does not
  // show that something is missing.
  for (int i = 0; i < 1000; ++i) record.add_srvevents();
  for (const rlim_t room : {0, 1001}) {  // nothing, and whole events
    const engine::LogRecorder log;
    battle::Records records(folder);
    {
      const SmallFiles disk(room);
      records.Keep(record);
    }
    EXPECT_FALSE(records.Find("7")) << room;
    // The same battle can be kept once there is room; the failed attempt must not stand in its
    // way.
    records.Keep(record);
    EXPECT_TRUE(records.Find("7"));
  }
}

TEST_F(StoreTest, NoNewcomerGetsTheNumberOfALostAccount) {
  constexpr int kAccounts = 60, kPage = 4096;
  for (const char* name : {"a file that tells", "an older one", "without its beginning"}) {
    SCOPED_TRACE(name);
    int latest = 0;
    {
      Store store(folder);
      Accounts accounts(store, [](SavedAccount&) {});
      // The long names spread the accounts over many pages, and the latest ones are lost with the
      // cut at page 55.
      for (int i = 0; i < kAccounts; ++i)
        latest = accounts.Enter(std::to_string(i) + std::string(3000, 'x')).player->actinfo().userid();
      // Makes the file look like one in which no latest number has been noted.
      if (name == std::string("an older one")) store.NoteLatestNumber(0);
    }
    std::filesystem::resize_file(file, kPage * 55);
    if (name == std::string("without its beginning"))
      std::fstream(file, std::ios::binary | std::ios::in | std::ios::out) << std::string(kPage, '\x7f');
    {
      const engine::LogRecorder log;
      Store store(folder);
      Accounts accounts(store, [](SavedAccount&) {});
      // Makes sure that the latest account is really lost; otherwise the check of the next number
      // would prove little.
      EXPECT_FALSE(accounts.Find(latest)) << "it lay in the damage";
      EXPECT_GT(accounts.Enter("ben").player->actinfo().userid(), latest);
    }
    std::filesystem::remove_all(folder);
  }
}

}  // namespace
}  // namespace sandbox

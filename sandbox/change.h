#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <functional>
#include <memory>
#include <optional>
#include <string>
#include <utility>
#include <vector>

#include "sandbox/sandbox.h"
#include "sandbox/serves.h"

namespace Protocol {
class CAwardMsg;
}

namespace sandbox {

class SavedAccount;
class Unheard;
enum class Feat : int;

/// What goes wrong often enough to have a text of its own.
enum Refusal {
  kStale = 195003,  // a double tap, or what was claimed before: a toast, nothing more
  kCannotPay = 200001,
  kGone = 200002,
  kNameTaken = 200003,
  kNotComplete = 200004,  // a lineup
  kLimitReached = 200005,
  kHandFull = 200009,
};

constexpr int kClaimed = 1;  // state of a task or reward

/// Whether he may use what opens on the star road.
bool IsOpen(const SavedAccount& account, const std::string& function);
/// Change::Mark, for what the client marks by itself as soon as it hears of it.
void Mark(SavedAccount& account, int type, int id, std::optional<int> part = {});

/// What one message changes for one player. Whoever answers it checks, pays, gives and replies. What else the
/// client must hear follows by itself, in the order that it needs: after the reply come its Push()es,
/// functions, cards, arena records, chapters, activities, red points, then what others hear. Then the account
/// is saved. On the loop only, and only as long as its function runs.
class Change {
 public:
  /// For what happens without a message. The player need not be here.
  static void Make(Sandbox& servers, int user, const std::function<void(Change&)>& work);

  Sandbox& servers;
  const Tables& tables;
  SavedAccount& saved;       // change what you like in it
  Protocol::Player& player;  // the part of it that goes out with the login
  int Now() const { return servers.clock.Now(); }

  /// Answers the message. `number`: the client waits for another message than the one it has sent.
  void Reply(const google::protobuf::MessageLite& body, int number = 0);
  /// Answers with an error code. Nothing has changed then, whatever was paid or given before.
  void Fail(int errcode);
  /// The same, but what has changed stays, and is told.
  void Refuse(int errcode);

  using Awards = google::protobuf::RepeatedPtrField<Protocol::CAwardMsg>;
  /// None when he has too few; then nothing is taken.
  std::optional<Protocol::CAwardMsg> Pay(int item, int count);
  /// New cards and collectables get their red points.
  Protocol::CAwardMsg Give(int item, int count);
  Awards GiveAward(int row);  // of Cfg_Award_Json. Boxes are opened, see boxes.h

  /// The awards of this answer are noted until the client has worked through it. If the answer is lost, they
  /// are told once more, with what he holds by then, as soon as he is back:
  ///
  ///     *reply.mutable_awards() = change.GiveAward(row);
  ///     change.MustHear(reply.awards());
  ///     change.Reply(reply);
  void MustHear(const Awards& awards);
  /// The same for awards that would cover what the answer shows: they come on their own, some seconds later,
  /// or with those of the next answer that wants to be seen. The answer itself leaves them out.
  void MustHearLater(const Awards& awards, float seconds);
  /// Tells how a battle ended, and notes it in the same way. What it says of the account need not follow.
  void MustHear(int number, const google::protobuf::MessageLite& result, const std::string& battle);

  /// Counts for tasks, see offers/tasks.h. What the account itself tells need not be counted.
  void Did(Feat feat, int times = 1);

  /// A red point of a RedPosType. Some types mark parts of an object.
  void Mark(int type, int id, std::optional<int> part = {});
  void Unmark(int type, int id, std::optional<int> part = {});
  /// 2: he can use it.
  void Open(const std::string& function, int state = 2);

  void Push(int number, const google::protobuf::MessageLite& body);
  /// For another player, if he is here.
  void Tell(int user, int number, const google::protobuf::MessageLite& body);
  /// A reply has told him already.
  void Untell(int number);
  /// What the same message changes for another player: it holds, or fails, together with this one.
  Change& Of(int user);
  /// The client has just come and knows nothing of functions, activities and red points, nor of what the last
  /// one may have missed.
  void TellAll();
  /// One of `saved.unheard` goes out with this change.
  void Tells(const Unheard& note);

  ~Change();

 private:
  friend class Answers;
  friend class Follows;
  Change(Sandbox& servers, Accounts::Account& account, Session* asking);
  static void Run(Sandbox& servers, Accounts::Account& account, Session* asking,
                  const std::function<void(Change&)>& work);
  void Undo();
  void FollowUp();
  void Finish();
  void TellChanges(Session& session) const;
  void AwaitEcho(Session& session);
  void TellKeptBack(Session& session);
  const Unheard& Note(Unheard note);

  Accounts::Account& account_;
  Session* asking_;
  std::unique_ptr<const SavedAccount> before_;
  std::unique_ptr<const SavedAccount> known_;  // what the client knows by its messages, if more than that
  bool has_failed_ = false;
  bool tells_all_ = false;
  std::vector<int64_t> told_;  // numbers of the unheard things that go out with this change
  Change* first_ = this;
  std::vector<std::unique_ptr<Change>> others_;
  struct Message {
    int user, number;
    std::shared_ptr<google::protobuf::MessageLite> body;
  };
  std::vector<Message> messages_;
};

/// Answers the messages of one number from those who have signed in:
///
///     void ChooseFavourite(Change& change, const request1614& request) { ... change.Reply(reply); }
///     const Answers kFavourite(1614, ChooseFavourite);
class Answers {
 public:
  template <class Request>
  Answers(int number, void (*answer)(Change&, const Request&))
      : serves_([=](Sandbox& servers) {
          servers.game.OnPlayer<Request>(number, [=, &servers](Session& session, const Request& request) {
            Change::Run(servers, *session.account, &session,
                        [&](Change& change) { answer(change, request); });
          });
        }) {}

 private:
  Serves serves_;
};

/// Runs before and after each change: for what depends on the time, or on the rest of the account. Those of
/// one source run in its order; between sources there is none.
class Follows {
 public:
  explicit Follows(void (*work)(Change&));
};

}  // namespace sandbox

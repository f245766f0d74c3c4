#pragma once

#include <google/protobuf/repeated_ptr_field.h>

#include <map>
#include <memory>
#include <random>
#include <set>
#include <string>

#include "sandbox/evenings/headless_client.h"
#include "sandbox/sandbox.h"

namespace Protocol {
class ItemRecord;
class Player;
}  // namespace Protocol

namespace sandbox {

class SavedAccount;

/// A regular: comes every evening, takes whatever waits for him, plays, draws, learns, raises his cards and
/// buys, as people do. He knows what his client would show him, and asks the servers as it does.
class Regular {
 public:
  struct Habits {
    bool buys = false;  // the newcomer's parcel, the season ticket, the glue pot, and what diamonds buy
    int mistakes = 30;  // in a hundred plays
    unsigned seed = 1;
  };
  Regular(Sandbox& servers, const Habits& habits);
  ~Regular();

  void SpendEvening();

  SavedAccount Saved() const;
  int Held(int item) const;
  /// Cards, talents and looks, by kind and number: "hero 1005".
  std::set<std::string> Owned() const;

  int played = 0, won = 0, draws = 0;
  int earned = 0;                      // coins, this evening
  int best_rank = 0;                   // whose reward he has taken
  std::map<std::string, int> refused;  // what waited for him and was not given, and how often

 private:
  using Request = google::protobuf::MessageLite;
  using Offers = google::protobuf::RepeatedPtrField<Protocol::ItemRecord>;

  /// The error code of the answer, which may have another number. 0: it is done.
  int Ask(int number, const Request& request, int answer = 0);
  /// Until all that was said has been answered.
  int Settle(int number = 0, int answer = 0);
  /// Asks for what must not be refused.
  void Take(const std::string& what, int number, const Request& request, int answer = 0);

  void TakeAll();
  void TakeStamps(const SavedAccount& saved);
  void TakeLetters(const SavedAccount& saved);
  void TakeForTasks(const SavedAccount& saved);
  void TakeForStars(const SavedAccount& saved);
  void TakeFromTicket(const SavedAccount& saved);
  void TakeForRanks(const SavedAccount& saved);
  void TakeForDraft(const SavedAccount& saved);
  void TakeForFriends();
  /// What he picks from the boxes of an award, or out of several awards; 0: there is no choice.
  int PickFrom(int award, const SavedAccount& saved) const;
  int PickFrom(const Offers& offers, const SavedAccount& saved) const;

  void MakeFriends();
  void Play();
  /// Draws bring nothing new any more.
  bool HasAllCards(const Protocol::Player& player) const;
  void Draw();
  void Learn();
  void Raise();
  void Shop();
  void Dress();
  void SpendMoney();
  void TakeOffers();
  void Pay(int recharge, int offer = 0);

  Sandbox& servers_;
  const Tables tables_;  // his own: those of the servers belong to their thread
  const Habits habits_;
  std::mt19937 random_;
  std::unique_ptr<HeadlessClient> client_;  // of this evening
  int me_ = 0, orders_ = 0;
  bool has_taken_ = false;
};

}  // namespace sandbox

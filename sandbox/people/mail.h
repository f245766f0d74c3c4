#pragma once

#include <string>
#include <utility>
#include <vector>

namespace Protocol {
class Mail;
class Player;
}  // namespace Protocol

namespace sandbox {

class Change;
class SavedAccount;

/// A letter that is still to be written. What Sayings know is read by everybody in his own language.
struct Letter {
  std::string title, content;
  std::vector<std::pair<int, int>> items;  // item and number
  int days = 30;                           // until it is thrown away
};

/// Puts it among the player's mails; his client has not read them yet.
const Protocol::Mail& Write(Protocol::Player& player, const Letter& letter, int now);

/// The same, and his client hears of it.
void Send(Change& change, const Letter& letter);

/// As his client shall show it.
Protocol::Mail InHisLanguage(Protocol::Mail mail, const SavedAccount& reader);

/// Those whose time is over: his client lets nobody delete them. What he has left in one shows for another
/// week that he has missed it.
void ThrowAwayOld(Change& change);

}  // namespace sandbox

#pragma once

#include <functional>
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

/// Words that are put together for one letter, kept so that he reads them in the language of the day.
std::string InBothLanguages(const std::function<std::string(const SavedAccount& reader)>& compose);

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

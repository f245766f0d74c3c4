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

/// A letter that is still to be written.
struct Letter {
  std::string title, content;
  std::vector<std::pair<int, int>> items;  // item and number
  int days = 30;                           // until it is thrown away
};

/// Puts it among the player's mails; his client has not read them yet.
const Protocol::Mail& Write(Protocol::Player& player, const Letter& letter, int now);

/// The same, and his client hears of it.
void Send(Change& change, const Letter& letter);

}  // namespace sandbox

#pragma once

namespace Protocol {
class Friend;
class Player;
}  // namespace Protocol

namespace sandbox {

class Change;
class SavedAccount;
class Sandbox;

/// A player who exists, as `viewer` sees him in his lists.
Protocol::Friend FriendOf(Sandbox& servers, int user, const SavedAccount& viewer);

/// Whoever has the player in a list sees his new signature, or whether he has a gilded ticket.
void TellNewLooks(Change& change);

/// Somebody has met the player in a battle: he stands among the recent rivals.
void NoteRival(Change& change, int user);
/// Somebody has looked at the player's profile.
void NoteVisitor(Change& change, int user);

/// The player has just come: each of his lists is marked for whoever is new there since he has read it.
void MarkLists(Change& change);

/// Friends are those who follow each other.
int CountFriends(Sandbox& servers, const SavedAccount& account);

/// Enters those into `shown` whom `account` follows and who follow him, too.
void ListFriends(Sandbox& servers, const SavedAccount& account, Protocol::Player& shown);

}  // namespace sandbox

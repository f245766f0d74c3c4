#pragma once

#include <google/protobuf/any.pb.h>

#include <string>
#include <type_traits>
#include <vector>

#include "sandbox/state.pb.h"

namespace sandbox {

class Change;
class Sandbox;

/// Calls `use` with the record that a post holds. Every kind has an id, a time, an author, likes and answers:
///
///   With(post, [&](auto& record) { record.add_likes(user); });
template <class AnyPost, class Use>
auto With(AnyPost& post, Use use) {
  if constexpr (std::is_const_v<AnyPost>) {
    switch (post.kind_case()) {
      case Post::kSwap:
        return use(post.swap());
      case Post::kDuel:
        return use(post.duel());
      case Post::kOffice:
        return use(post.office());
      default:
        return use(post.tweet());
    }
  } else {
    switch (post.kind_case()) {
      case Post::kSwap:
        return use(*post.mutable_swap());
      case Post::kDuel:
        return use(*post.mutable_duel());
      case Post::kOffice:
        return use(*post.mutable_office());
      default:
        return use(*post.mutable_tweet());
    }
  }
}
/// Of a post, the latest ones: the page that lists it must reach its readers.
constexpr int kMostAnswers = 100;
std::string IdOf(const Post& post);
int AuthorOf(const Post& post);
int TimeOf(const Post& post);

/// Nobody has had it before.
std::string NewPostId(const Change& author);
/// Empty, or longer than a post may be.
bool IsNoPost(const Change& change, const std::string& words);
/// Its newest one. The oldest goes when he has too many.
void Publish(Change& author, Post post);
/// Everybody here sees it go.
void Unpublish(Change& author, const std::string& id);
/// Of those whom he follows; who follows nobody yet reads those who follow him.
bool ReadsOffersOf(const SavedAccount& reader, const SavedAccount& author);
/// None when it has been taken down.
Post* FindPost(Change& change, int author, const std::string& id);
/// As this reader gets it: names and pictures of today, words in his language.
google::protobuf::Any Shown(Sandbox& servers, Post post, const SavedAccount& reader);
/// Everybody here sees how it looks now. `circle`: where the player stands.
void TellChanged(Change& change, const Post& post, int circle);
/// The author's client enters it in its lists; others who follow him hear that there is something new.
void TellNew(Change& author, const Post& post);
void TellFollowers(Change& change, const Post& post);

/// Accounts of older versions kept their posts elsewhere.
void MovePosts(SavedAccount& account);

// ---- Those who live here

/// Whatever they would have written by now.
void LetPeopleWrite(Change& change);
/// When they have written the latest post that players read.
int LatestWords(int now);
/// One of them likes a new post, then another one answers it if a player has written it.
void LetPeopleRead(Sandbox& servers, int author, const std::string& id);

// ---- The company

/// Its writers have greater numbers; they are rows of Cfg_OfficialCircle_Json.
constexpr int kCompany = 100'000'000;
/// What it has put up, the newest first. What players think of that stands in their own accounts, see
/// SavedAccount.company.
std::vector<Post> CompanyPosts(Sandbox& servers);

// ---- Battles in posts

/// A battle of these two that is over. False when nobody remembers it.
bool FindBattle(Sandbox& servers, int user, int other, const std::string& tvid,
                Protocol::FightingADuel& found);
/// Challenges and battles of those who live here; and whatever nobody can take up any more goes.
void LetPeopleDuel(Change& change);
/// His own challenges that still wait.
void ListDuels(const SavedAccount& account, Protocol::Player& shown);
/// Tells his client, which was away for a moment, whether his challenge still waits; then it waits on.
void TellDuel(Change& change);

}  // namespace sandbox

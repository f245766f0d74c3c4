#pragma once

#include <google/protobuf/any.pb.h>

#include <string>
#include <type_traits>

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
std::string IdOf(const Post& post);

/// Its newest one. The oldest goes when he has too many.
void Publish(SavedAccount& author, Post post);
/// None when it has been taken down.
Post* FindPost(Change& change, int author, const std::string& id);
/// As this reader gets it: names and pictures of today, words in his language.
google::protobuf::Any Shown(Sandbox& servers, Post post, const SavedAccount& reader);
/// Author and player see how it looks now. `circle`: where the player stands.
void TellChanged(Change& change, const Post& post, int circle);
/// Those here who follow its author hear that there is something new.
void TellFollowers(Change& change, const Post& post);

/// Accounts of older versions kept their posts elsewhere.
void MovePosts(SavedAccount& account);

}  // namespace sandbox

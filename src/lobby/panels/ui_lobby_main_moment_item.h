#pragma once

#include <memory>

#include "engine/ui/text.h"
#include "model/people/moment_model.h"

namespace Game {

/// One of the latest posts, in the lobby. A tap leads to all of them.
class UILobbyMainMomentItem : public engine::Component {
 public:
  using TweetModel = MomentModel::TweetModel;
  void SetMoment(std::shared_ptr<TweetModel> moment);
  void OnItemClicked();

 private:
  engine::Ref<engine::Text> ContentTxt;
  std::shared_ptr<TweetModel> _moment;

  DESCRIBE(UILobbyMainMomentItem, engine::Component, FIELDS(ContentTxt), METHODS(OnItemClicked))
};

}  // namespace Game

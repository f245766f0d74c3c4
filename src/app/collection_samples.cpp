/*
 * Makes pictures of avatars and player names in many states at once. Each sample first fills the
 * models with an invented account and its friends, then opens a sheet on the root canvas and puts
 * one view into each place that the sheet hands out. The map holds only the functions, so nothing
 * is built until one of them is called.
 */
#include "app/collection_samples.h"

#include "cards/card_model.h"
#include "engine/core/template.h"
#include "foundation/singleton.h"
#include "net/login_data.h"
#include "proto/proto_Response/LoginResponse.pb.h"
#include "ui/layer_manager.h"
#include "ui/player_avatar.h"
#include "ui/player_name.h"
#include "ui/ux_share_manager.h"

namespace Game {

namespace {

engine::Object* Canvas() {
  return LayerManager::GetInstance().GetRootCanvas();
}

/// A sheet in the middle of the screen to lay things on, and its places from left to right, row by row.
class Sheet {
 public:
  // The sheet is 1512 by 672, and nothing checks that the cells fit: ten columns of 140 take 1400.
  // The style goes into the XML as it is, so it must not contain quotes or other markup.
  Sheet(const char* style, engine::Vec2 cell, int columns) : cell_(cell), columns_(columns) {
    const std::string xml = std::string("<template stretch=\"0 0 0 0\"><Image name=\"Sheet\" style=\"") +
                            style + "\" rect=\"24 24 1512 672\"/></template>";
    object_ = engine::Template::Parse(xml, "Sheet")->Make(Canvas())->Find("Sheet");
  }
  engine::Object* Next() {
    engine::Object& place = engine::Object::Create("Place", object_.Get());
    place.MakeRect();
    place.SetAnchors({0, 1}, {0, 1});
    place.SetSize(cell_);
    // Anchored at the upper left corner, so y grows more negative downwards, and the half puts the
    // place in the middle of its cell. With cells of 140 by 130 in ten columns, count 13 is column
    // 3 of row 1, at 514 and -219.
    place.SetAnchoredPosition(
        {24 + cell_.x * (count_ % columns_ + 0.5f), -24 - cell_.y * (count_ / columns_ + 0.5f)});
    ++count_;
    return &place;
  }

 private:
  engine::Ref<engine::Object> object_;
  engine::Vec2 cell_;
  int columns_;
  int count_ = 0;
};

void SignIn() {
  Protocol::response1002 reply;
  Protocol::Player& player = *reply.mutable_pyr();
  player.mutable_actinfo()->set_userid(10001);
  player.mutable_active()->set_pstate(1);
  for (int i = 0; i < 3; ++i) {
    Protocol::Friend& one = *player.add_friends();
    one.set_friendid(10002 + i);
    // The three friends differ: the first has attention but activestate 0, the second the reverse,
    // the third has both.
    one.set_attention(i != 1);
    one.set_activestate(i > 0);
  }
  // Comes last, since the models are filled from the finished reply.
  FillModels(reply);
}

void Avatars() {
  SignIn();
  Sheet sheet("panel.paper", {140, 130}, 10);
  for (int i = 0; i < 20; ++i)
    UxShareManager::CreateShareUI<PlayerAvatar>(UxShareManager::Avatar, sheet.Next())
        ->Init(100 + i, 200 + i % 3);
}

void Names() {
  SignIn();
  Sheet sheet("panel.paper", {360, 60}, 4);
  // Latin, Chinese, a name with markup in it and one that is long for its cell.
  const char* const names[] = {"MarenHolt", "纸船长", "<b>Tibb</b>", "A rather long name"};
  for (int i = 0; i < 16; ++i) {
    PlayerNameFactory::Holder holder;
    // Each column is one person, the account itself and then its three friends. The sizes grow by
    // row: 18, 22, 26 and 30.
    PlayerNameFactory::OnCreatePlayerName(holder, sheet.Next(), names[i % 4], 10001 + i % 4, 18 + i / 4 * 4,
                                          i % 2 ? "#7a4a2a" : "#241a26");
    holder->PlayName()->SetOfficial(i == 7);
  }
}

}  // namespace

std::map<std::string, std::function<void()>> CollectionSamples() {
  return {{"UI_Common_Avatar_Prefab", Avatars}, {"UI_Common_PlayerName_Prefab", Names}};
}

}  // namespace Game

/*
 * Prepares the models for battle tests: it loads the config tables, makes 10001 the player's id
 * and offers builders that fill the protobuf records of a battle. A test usually passes the result
 * of Start() to battle.Init and adds cards or states on top. The members battle and cards are
 * references, so whatever a test changes there is changed for the game code as well.
 */
#pragma once

#include <gtest/gtest.h>

#include <string>

#include "battle/core/pvp_card_model.h"
#include "battle/core/pvp_scene_model.h"
#include "config/cfg_mgr.h"
#include "config/load_config_mgr.h"
#include "engine/core/log.h"
#include "foundation/tables.h"
#include "model/player/player_model.h"
#include "proto/proto_Response/BattleResponse.pb.h"
#include "proto/proto_Share/BattleData.pb.h"
#include "proto/proto_Share/EquipData.pb.h"
#include "tests/ui/stage.h"

/// The battle's models with the game's own tables. With no_pictures.h nothing of it is drawn.
class BattleStage : public GameStage {
 protected:
  BattleStage() {
    Game::Singleton<Game::LoadConfigMgr>::Ref().LoadAll();
    // The first team in Start() has the same id, which makes that side the player's own.
    Game::Singleton<Game::PlayerModel>::Ref().AccountInfo.userId = 10001;
  }

  // The record returned belongs to the repeated field, so the caller may fill in more but must not
  // delete it.
  static Protocol::BCard* Add(google::protobuf::RepeatedPtrField<Protocol::BCard>* cards,
                              const std::string& uid, int id, const std::string& cell = "", int mana = 0) {
    Protocol::BCard* card = cards->Add();
    card->set_uid(uid);
    card->set_cardid(id);
    card->set_cellid(cell);
    card->set_mp(mana);
    card->set_ty(1);
    return card;
  }
  static void Carry(google::protobuf::RepeatedPtrField<Protocol::BState>* states, const std::string& uid,
                    int id, const std::string& key, float value, int stacks = 1) {
    Protocol::BState* state = states->Add();
    state->set_uid(uid);
    state->set_statecfgid(id);
    state->set_nowstack(stacks);
    // Key and value are matched by their index in two lists, so they have to be added in pairs.
    state->add_seqtype(key);
    state->add_seqvalue(value);
  }

  /// 10001 (heroes 1001 to 1004) plays against 101 (1005 to 1008). Cells are "10001_1001" and so on.
  static Protocol::response1111 Start(int reconnect = 1) {
    Protocol::response1111 start;
    start.set_reconnect(reconnect);
    start.set_battletype(1);
    start.set_battleid("b1");
    start.set_teamid("10001");
    // Declared outside the loops so that it counts on into the second team, while pos starts again
    // at 1.
    int hero = 1001;
    for (const char* id : {"10001", "101"}) {
      Protocol::BTeam* team = start.add_teams();
      team->set_teamid(id);
      team->set_mananow(3);
      team->set_manamax(3);
      team->set_cardnum(12);
      for (int pos = 1; pos <= 4; ++pos, ++hero) {
        Protocol::BCell* cell = team->add_cells();
        cell->set_cellid(std::string(id) + "_" + std::to_string(hero));
        cell->set_roleuid(cell->cellid());
        cell->set_pos(pos);
        cell->set_heroid(hero);
        cell->set_lv(1);
        cell->set_hpmax(30);
        cell->set_hpnow(30);
        cell->set_atk(10);
        cell->set_angermax(100);
        // The ids follow from the hero: 1002 gets the uid skill1002 and the card 10023.
        Add(team->mutable_bigskills(), "skill" + std::to_string(hero), hero * 10 + 3, cell->cellid());
      }
    }
    return start;
  }

  Game::PvpSceneModel& battle = Game::Battle();
  Game::PvpCardModel& cards = Game::Cards();
  engine::LogRecorder log;
};

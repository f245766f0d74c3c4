#pragma once

#include <memory>

#include "model/battles/fighting_a_duel.h"
#include "model/people/social_model.h"
#include "net/reply_action.h"
#include "ui/stack/bundle.h"

// The doors to screens that anybody may open, whoever owns them. Their arguments are in DialogExtra; the
// template of a layer names the class that reads them.

namespace Game {

struct BaseCard;

/// All there is to say about a card, over whatever is open. Nothing without one.
void ShowCardDetails(const std::shared_ptr<BaseCard>& card);
/// Sound, picture and language; in a battle also the ways out of it.
void ShowSettings(bool in_battle);

void ShowCollection();
void ShowShop();
/// The draws, scrolled to this pool.
void ShowDraws(int pool = 0);
/// The season ticket, with the choice of paid ones open.
void ShowTicketOffer();
/// The activities, beginning with one of them, by its place in ActivityModel.
void ShowActivities(int first, Action closed = {});

/// Anybody's profile, as soon as the server tells it.
void ShowProfile(int userId, ReplyAction action = {});
/// Who is this, and what may the player do with him?
void ShowPerson(const SocialModel::Social& person);
/// Shall the rival become a friend? Only where there is room, and the player still wants to be asked.
void OfferFriendship(int rival);
/// Tells everybody of a battle, with a few words. Nothing without one.
void PostBattle(const FightingADuelModel::Duel& battle);

}  // namespace Game

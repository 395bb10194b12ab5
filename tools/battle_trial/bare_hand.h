#pragma once
// Fights as BeginnerBot does, but uses no items, and needs no buttons. So it also works in battles without pictures.
//
//   BareHand player(Hand::Simple);
//   while (battle.Advance()) {
//       player.Play();
//       engine::Loop::Step(0.1);
//   }

#include "devtools/hand.h"

namespace game {
class DropCollectionSystem;
class TagTeam;
}  // namespace game

class BareHand {
public:
    explicit BareHand(game::Hand hand) : SendsBestSuited(hand == game::Hand::Thinking), hand_(hand) {}
    void Play();  // makes the player's next tap, if it is time for one; no-op for Hand::Auto

    bool KnowsSpecials = true;
    bool SendsBestSuited;  // switches to the creature that suits best against the enemy, also to replace a defeated one

private:
    void ReplaceDefeated(game::TagTeam& team);
    void Move(game::TagTeam& team, const game::DropCollectionSystem& board);

    game::Hand hand_;
    game::BoardMove move_;
    bool has_changed_ = false;  // has switched creatures in this turn
};

#pragma once
// Plays the board as a Beginner does, without buttons: for battles without pictures.
//
//   BareHand player(Hand::Simple);
//   while (battle.Goes()) {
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
    explicit BareHand(game::Hand hand) : SendsWhoSuits(hand == game::Hand::Thinking), hand_(hand) {}
    void Play();  // a tap, if it's his move; nothing for Auto

    bool KnowsSpecials = true;
    bool SendsWhoSuits;  // changes places for that, and after a knockout looks whom the enemy fears

private:
    void SendAnother(game::TagTeam& team);
    void Move(game::TagTeam& team, const game::DropCollectionSystem& board);

    game::Hand hand_;
    game::BoardMove move_;
    bool has_changed_ = false;  // in this turn
};

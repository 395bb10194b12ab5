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
    explicit BareHand(game::Hand hand, bool knows_specials = true, bool changes_places = true)
        : hand_(hand), knows_specials_(knows_specials), changes_places_(changes_places) {}
    void Play();  // a tap, if it's his move; nothing for Auto

private:
    void SendAnother(game::TagTeam& team);
    void Move(game::TagTeam& team, const game::DropCollectionSystem& board);

    game::Hand hand_;
    bool knows_specials_, changes_places_;
    game::BoardMove move_;
    bool has_changed_ = false;  // in this turn
};

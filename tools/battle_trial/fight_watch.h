#pragma once
// Counts what decides fights: how many creatures are defeated by a single attack, and how often the player uses
// specials, switches and items.
//
//   FightWatch watch;
//   while (battle.Advance()) {
//       engine::Loop::Step(0.1);
//       watch.Look();
//   }
//   all.Add(watch.Counts());

#include "engine/core/event.h"
#include "engine/core/object.h"

namespace game {
class CombatSystemBase;
class CombatantBase;
class TagTeam;
}  // namespace game

class FightWatch {
public:
    struct Side {
        int fallen = 0;
        int struck = 0, felled = 0;  // attacks that hurt a creature with full health; those that defeated it
        int struck_evenly = 0, felled_evenly = 0;  // the same, without attacks by a stronger element
    };
    struct Tally {
        int fights = 0;
        Side ours, theirs;
        int specials = 0, changes = 0, items = 0;  // `changes`: switches while the creature on the field isn't defeated
        int greatest_blow = 0;                     // the most damage that one attack did to an enemy
        // Fights in which one of the player's creatures was defeated, or the first one ended with less than a third of
        // its health.
        int dangers = 0;

        void Add(const Tally& other);
        void Print() const;  // prints the counts, and ends the line that the caller has begun
    };

    void Look();  // once a frame
    const Tally& Counts() const { return tally_; }

private:
    // The creature on the field of a team, as it was before the attack on it.
    struct Front {
        engine::Ref<game::CombatantBase> who;
        bool is_whole = false, rests = false, fears = false;  // `fears`: the opponent's element is stronger
        int lying = 0;                                        // defeated creatures of the team
    };
    void Follow(Front& front, Side& side, const game::TagTeam& team, bool rests);
    void Listen(game::CombatSystemBase& fight);

    Tally tally_ = {.fights = 1};
    Front ours_, theirs_;
    int round_ = 0;
    engine::SubscriptionOwner subscriptions_;
    engine::Ref<game::CombatSystemBase> heard_;
};

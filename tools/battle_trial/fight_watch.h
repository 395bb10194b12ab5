#pragma once
// What decides a fight: how many fall to a single blow, and how often the player needs more than blocks.
//
//   FightWatch watch;
//   while (battle.Goes()) {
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
        int struck = 0, felled = 0;  // blows to a creature that had all its health, and those to which it fell
        int struck_evenly = 0, felled_evenly = 0;  // by somebody whose element it needn't fear
    };
    struct Tally {
        int fights = 0;
        Side ours, theirs;
        int specials = 0, changes = 0, items = 0;  // changes of place while the one in front still stands
        int greatest_blow = 0;                     // as the player reads it

        void Add(const Tally& other);
        void Print() const;  // the end of a line
    };

    void Look();  // once a frame
    const Tally& Counts() const { return tally_; }

private:
    struct Front {
        engine::Ref<game::CombatantBase> who;
        bool is_whole = false, rests = false, fears = false;  // the element of who stands opposite
        int lying = 0;                                        // of the team
    };
    void Follow(Front& front, Side& side, const game::TagTeam& team, bool rests);
    void Listen(game::CombatSystemBase& fight);

    Tally tally_ = {.fights = 1};
    Front ours_, theirs_;
    int round_ = 0;
    engine::Guard ears_;
    engine::Ref<game::CombatSystemBase> heard_;
};

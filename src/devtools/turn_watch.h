#pragma once
// Measures how long the turns of a battle take, from a drop to the next move, and records the time of each event. For
// trials and tests.
//
//   TurnWatch watch;
//   while (battle.Advance()) {
//       engine::Loop::Step(1.0 / 60);
//       watch.Look();
//   }
//   for (const TurnWatch::Turn& turn : watch.Turns())
//       if (turn.seconds > 5) std::puts(turn.Timeline().c_str());

#include <array>
#include <string>
#include <vector>

#include "engine/core/object.h"

namespace game {

class CombatantBase;
class TagTeam;

class TurnWatch {
public:
    struct Turn {
        bool is_enemys = false;
        double seconds = 0;  // how long the player has to wait
        // Events that make a turn longer than a plain attack does.
        bool has_special = false;
        bool has_change = false;  // a creature is replaced or defeated
        bool has_new_round = false;
        int cascade = 0;  // how often blocks fell because of a match

        struct Moment {
            double at;
            std::string what;
        };
        std::vector<Moment> moments;
        std::string Timeline() const;  // a headline, then one line per moment
    };

    void Look();  // call it once a frame
    const std::vector<Turn>& Turns() const { return turns_; }

private:
    // Something that takes a while: how the timeline names its beginning and end, and whether it is in progress.
    struct Span {
        const char *begins, *ends;
        bool is_on = false;
    };
    struct Side {
        const char* name;
        engine::Ref<CombatantBase> front;
        int health = 0, special = 0;
        Span strikes = {"attacks", "has attacked"}, falls = {"falls", "is defeated"},
             changes = {"changes places", "has changed places"};
    };
    void Begin(bool is_enemys);
    void End();
    void Note(std::string what);
    bool Follow(Span& span, bool is_on, const std::string& who = "");  // true when the span has just ended
    void LookAtBoard();
    void LookAt(Side& side, const TagTeam& team);

    std::vector<Turn> turns_;
    Turn turn_;  // the turn in progress
    bool is_running_ = false;
    double begun_at_ = 0;

    int round_ = 0, drops_ = 0;
    bool was_awaited_ = false, was_changing_ = false;
    Span thinks_ = {"the enemy looks at the board", "the enemy has dropped its blocks"},
         matches_ = {"blocks match", "all blocks have landed"}, falls_ = {"  blocks fall", "  blocks have landed"},
         burns_ = {"  surplus blocks burn", "  surplus blocks are gone"},
         fills_ = {"new blocks come", "new blocks have come"};
    std::array<Side, 2> sides_ = {Side{"the player's creature"}, Side{"the enemy"}};
};

}  // namespace game

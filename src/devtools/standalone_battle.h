#pragma once
// Whole battles of the story and the arena without the game around them: for trials, tests and developers. Rules and
// content are those of the game, and so are the scenes, unless the battle has no pictures (Look::Bare).
//
//   co_await host->Start(StandaloneBattle::LoadContent(StandaloneBattle::Look::Bare));     // before the first battle
//   StandaloneBattle battle({.pid = 12, .tier = BattleTier::Hard, .monsters = {{pid, 20}, {pid, 20}, {pid, 21}}});
//   while (battle.Advance()) Loop::Step();                                        // the game plays for both sides
//   if (battle.Result() == StandaloneBattle::Outcome::Won) ...

#include <array>
#include <optional>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/core/object.h"

namespace game {

class StandaloneBattle {
public:
    struct Monster {
        unsigned species = 0;
        int level = 1;
        MonsterGrade grade = MonsterGrade::Unset;  // Unset: the usual grade for its level
        float boost = 0;                           // share that is added to health, attack and ability
        std::array<unsigned, 3> runes = {};        // 0: an empty slot
    };
    struct Setting {
        int pid = 0;  // the battle's ID
        // Number (0 to 95) of the invented player to fight in the arena, in that player's league; -1: a story battle.
        int rival = -1;
        BattleTier tier = BattleTier::Normal;
        std::vector<Monster> monsters;   // the player's creatures; in the arena three for each round
        bool has_leader = true;          // whether the leader's ability helps the team
        std::optional<unsigned> helper;  // species of the friendling that comes along
        bool plays_itself = true;        // auto play makes the player's moves
    };
    enum class Outcome { None, Won, Lost };
    enum class Look { Bare, Full };  // Bare: without pictures

    static engine::Routine LoadContent(Look look);

    explicit StandaloneBattle(const Setting& setting);
    ~StandaloneBattle();  // steps a few frames, until everything of the battle is removed
    StandaloneBattle(const StandaloneBattle&) = delete;

    // Returns false once the battle is over. Call it once a frame: with `plays_itself`, it also keeps auto play on.
    bool Advance();
    Outcome Result() const;
    int Turns() const;    // number of moves that the player has made
    bool IsLeft() const;  // whether the player has seen all results of a victory

    engine::Routine End();  // does the same as the destructor, for callers that may not step frames

private:
    class Referee;
    engine::Ref<Referee> referee_;
    bool plays_itself_, is_arena_;
};

}  // namespace game

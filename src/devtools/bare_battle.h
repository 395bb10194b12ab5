#pragma once
// Whole battles of the story and the arena without the game around them: for trials, tests and developers. The rules
// and the content are those of the game, and so are the scenes, unless the battle is to be a bare one.
//
//   co_await host->Start(BareBattle::LoadContent(BareBattle::Look::Bare));     // once in a program
//   BareBattle battle({.pid = 12, .tier = BattleTier::Hard, .creatures = {{pid, 20}, {pid, 20}, {pid, 21}}});
//   while (battle.Goes()) Loop::Step();                                        // the game plays for both sides
//   if (battle.Result() == BareBattle::Outcome::Won) ...

#include <array>
#include <vector>

#include "content/types/vocabulary.h"
#include "engine/core/object.h"

namespace game {

class BareBattle {
public:
    struct Creature {
        unsigned species = 0;
        int level = 1;
        MonsterGrade grade = MonsterGrade::Unset;  // Unset: the usual grade for its level
        float boost = 0;                           // that luck has added to health, attack and ability
        std::array<unsigned, 3> runes = {};        // 0: an empty slot
    };
    struct Setting {
        int pid = 0;     // of the battle
        int rival = -1;  // or a fight in the arena against this one of its 96 Keepers, in his league
        BattleTier tier = BattleTier::Normal;
        std::vector<Creature> creatures;  // the player's; in the arena three for each round
        bool has_leader = true;           // whose ability helps them
        unsigned helper = 0;              // a species that somebody lends; 0: nobody
        bool plays_itself = true;
    };
    enum class Outcome { None, Won, Lost };
    enum class Look { Bare, Full };  // whether there is anything to see

    static engine::Routine LoadContent(Look look);

    explicit BareBattle(const Setting& setting);
    ~BareBattle();  // steps a few frames: nothing of it is left
    BareBattle(const BareBattle&) = delete;

    bool Goes();  // looks after it, too: ask once a frame
    Outcome Result() const;
    int Turns() const;    // that the player has had
    bool IsLeft() const;  // the player has seen enough of his victory

    engine::Routine End();  // like the destructor, for callers that may not step frames

private:
    class Referee;
    engine::Ref<Referee> referee_;
    bool plays_itself_, is_arena_;
};

}  // namespace game

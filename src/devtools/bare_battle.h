#pragma once
// Whole battles of the story without anything to see, and without the game around them: for trials and tests. The rules
// and the content are those of the game.
//
//   co_await host->Start(BareBattle::LoadContent());               // once in a program
//   BareBattle battle({.pid = 12, .tier = BattleTier::Hard, .creatures = {{pid, 20}, {pid, 20}, {pid, 21}}});
//   while (battle.Goes()) Loop::Step();                            // the game plays for both sides
//   if (battle.Result() == BareBattle::Outcome::Won) ...

#include <vector>

#include "data/vocabulary.h"
#include "engine/core/object.h"

namespace game {

class BareBattle {
public:
    struct Creature {
        unsigned species = 0;
        int level = 1;
        MonsterGrade grade = MonsterGrade::D;
    };
    struct Setting {
        int pid = 0;  // of the battle
        BattleTier tier = BattleTier::Normal;
        std::vector<Creature> creatures;  // the player's
    };
    enum class Outcome { None, Won, Lost };

    static engine::Routine LoadContent();

    explicit BareBattle(const Setting& setting);
    ~BareBattle();  // steps a few frames: nothing of it is left
    BareBattle(const BareBattle&) = delete;

    bool Goes();  // looks after it, too: ask once a frame
    Outcome Result() const;
    int Turns() const;  // that the player has had

private:
    class Referee;
    Referee* referee_;
};

}  // namespace game

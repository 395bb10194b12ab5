#pragma once
// For developers: all that can show what a battle has brought, and that no screen of the game has. It is filled with
// what the player has: ./play --screen Map --do "scene spoils"

#include "battle/challenge_display.h"
#include "battle/results/result_panels.h"
#include "battle/select/battle_option.h"
#include "monsters/hatch/egg_reward.h"
#include "monsters/view/monster_dex.h"

namespace game {

class SpoilsBench final : public engine::Component {
public:
    engine::Ref<ChallengePanel> Challenge;
    engine::Ref<MedalSlider> Medals;
    std::vector<engine::Ref<BattleOption>> Battles;  // one for each difficulty
    engine::Ref<FillBar> Creature, Task, Film;
    engine::Ref<ExperienceScreen> Team;
    std::vector<engine::Ref<MonsterCodexItem>> Kinds;
    engine::Ref<engine::Object> Egg;   // the film of somebody who is won: a template
    engine::Ref<engine::Object> Nest;  // where it is shown
    engine::Ref<engine::Object> Welcome;

    void FillBars();
    void Grow();             // the team is two levels lower, and catches up
    void Win(bool new_one);  // somebody whom the player doesn't have yet: he waits to be welcomed. Or another one
    void GoOn();
    void WinStones();

    void OnStart() override;

    DESCRIBE(SpoilsBench, base(engine::Component),
             fields(Challenge, Medals, Battles, Creature, Task, Film, Team, Kinds, Egg, Nest, Welcome),
             method(FillBars, Grow, Win, GoOn, WinStones))

private:
    engine::Ref<EggReward> won_;
};

}  // namespace game

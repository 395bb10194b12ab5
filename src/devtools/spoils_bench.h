#pragma once
// For developers: displays that no screen of the game uses, for results of battles. They need a player in the game:
// ./play --screen Map --do "scene spoils"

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
    engine::Ref<engine::Object> Egg;   // template of the animation for a creature that was won
    engine::Ref<engine::Object> Nest;  // parent of that animation
    engine::Ref<engine::Object> Welcome;

    void FillBars();
    void Grow();             // shows the team gaining two levels
    void Win(bool new_one);  // shows a creature being won; a new one stays until the player welcomes it
    void GoOn();             // welcomes the creature, so that the animation continues
    void WinStones();

    void OnStart() override;

    DESCRIBE(SpoilsBench, base(engine::Component),
             fields(Challenge, Medals, Battles, Creature, Task, Film, Team, Kinds, Egg, Nest, Welcome),
             method(FillBars, Grow, Win, GoOn, WinStones))

private:
    engine::Ref<EggReward> won_;
};

}  // namespace game

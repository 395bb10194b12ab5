#pragma once
// Who fought, on the screens that come after a battle: one creature on a panel, or the whole team with its levels.

#include <memory>

#include "battle/results/fill_bar.h"
#include "engine/anim/animator.h"
#include "monsters/view/monster_widgets.h"

namespace game {

class MonsterData;

class BattleResultPlayerMonsterPanel final : public engine::Component {
public:
    engine::Ref<engine::Object> Root;
    engine::Ref<engine::Text> MonsterName, Level;
    engine::Ref<BattleResultMonsterXPBar> XPBar;
    engine::Ref<RarityStars> Rarity;
    engine::Ref<engine::Image> Element, Picture;

    void Initialise(const MonsterData& monsterData, int xpReward);
    void SetStanding(bool standing);  // the others sat down before the end

    DESCRIBE(BattleResultPlayerMonsterPanel, base(engine::Component),
             fields(Root, MonsterName, Level, XPBar, Rarity, Element, Picture))
};

// A bar with a film of its own.
class BattleResultTimeline final : public engine::Component {
public:
    engine::Ref<engine::Director> Director;
    engine::Ref<FillBar> PlayerFillBar;

    void SetPlayerXPToAdd(float cxp, std::vector<float> rxpValues, float xp);
    void OnStart() override;

    DESCRIBE(BattleResultTimeline, base(engine::Component), fields(Director, PlayerFillBar))
};

// ---- The team with its levels ----

class MonsterExpPanel final : public engine::Component {
public:
    engine::Ref<engine::Image> monsterExpBar, monsterType, monsterImage;
    engine::Ref<engine::Text> monsterName, monsterLevel, monsterExpName, monsterExpLevel;
    engine::Ref<engine::Object> levelUpText, levelUpIcon;
    engine::Ref<engine::Animator> LevelUpAnimator;
    float FullBarFillTime = 1;  // lengths of the bar a second
    int MonsterDataUID = -1;    // whose it is
    int InitialLevel = 0;       // that it shows

    void InitialisePanel(const MonsterData* data);
    engine::Routine IncreaseXPBar();  // a round for each level that the creature has gained since

    DESCRIBE(MonsterExpPanel, base(engine::Component),
             fields(monsterExpBar, monsterType, monsterImage, monsterName, monsterLevel, monsterExpName,
                    monsterExpLevel, levelUpText, levelUpIcon, LevelUpAnimator, FullBarFillTime))
};

class ExperienceScreen final : public engine::Component {
public:
    engine::Ref<MonsterExpPanel> monster1, monster2, monster3;
    engine::Ref<engine::Object> monsterFriend;
    engine::Ref<engine::Text> totalExpValue;
    float XPAwardAnimationWait = 0.5f;  // seconds

    void Initialise(int XP);
    engine::Routine IncreaseXPBars();

    DESCRIBE(ExperienceScreen, base(engine::Component),
             fields(monster1, monster2, monster3, monsterFriend, totalExpValue, XPAwardAnimationWait))
};

}  // namespace game

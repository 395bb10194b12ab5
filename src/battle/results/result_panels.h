#pragma once
// Panels for the results of a battle: for one creature that fought, and for the whole team with its levels. At present,
// screens of the game use only the first.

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
    void SetStanding(bool standing);  // false: the creature was defeated, and is drawn darker and flatter

    DESCRIBE(BattleResultPlayerMonsterPanel, base(engine::Component),
             fields(Root, MonsterName, Level, Element, Picture), optional(XPBar, Rarity))
};

// A bar with a timeline of its own.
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
    float FullBarFillTime = 1;  // bar lengths per second
    int MonsterDataUID = -1;
    int InitialLevel = 0;  // the level that is shown

    void InitialisePanel(const MonsterData* data);
    engine::Routine IncreaseXPBar();  // fills the bar once for each level gained since InitialisePanel

    DESCRIBE(MonsterExpPanel, base(engine::Component),
             fields(monsterExpBar, monsterType, monsterImage, monsterName, monsterLevel, LevelUpAnimator,
                    FullBarFillTime),
             optional(monsterExpName, monsterExpLevel, levelUpText, levelUpIcon))
};

class ExperienceScreen final : public engine::Component {
public:
    engine::Ref<MonsterExpPanel> monster1, monster2, monster3;
    engine::Ref<engine::Object> monsterFriend;
    engine::Ref<engine::Text> totalExpValue;
    float XPAwardAnimationWait = 0.5f;  // seconds

    void Initialise(int XP);
    engine::Routine IncreaseXPBars();

    DESCRIBE(ExperienceScreen, base(engine::Component), fields(monster1, monster2, monster3, XPAwardAnimationWait),
             optional(monsterFriend, totalExpValue))
};

}  // namespace game

#pragma once
// The animated scene in which a creature hatches: an egg lands in a nest on the lake, cracks three times, and opens. In
// a hatchery, eggs roll past first, and one of them stops for the player. If several creatures hatch at once, the best
// one is shown large, and all of them in a list below it.
//
// A tap skips to the end of the current part. The template is "hatch/hatch".

#include "core/base/singleton.h"
#include "data/monsters/monster_data.h"
#include "engine/core/sequence.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/long_list.h"
#include "engine/ui/tap_to_hurry.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class EggHatch final : public engine::Component {
public:
    using Monster = std::shared_ptr<MonsterData>;

    // Both end when the player leaves the scene. `otherMons` contains all hatched creatures, also mainMon.
    engine::Routine HatchEgg(Monster m, unsigned eggPID);
    engine::Routine HatchMega(Monster mainMon, std::vector<Monster> otherMons, unsigned eggPID);
    void ResetGacha();  // resets the scene, so that it can play again

    bool Finished = false;    // the player has left the scene
    bool CanExitNow = false;  // false while the scene is still playing
    void Exit();
    void Reroll();  // only plays the scene again, with the same creature; costs nothing and rolls nothing
    void MonsterTapped(int index);  // shows another creature of the group

    // Tool tips for the icons below the creature's name.
    void ShowClassToolTip();
    void ShowCategoryToolTip();
    void ShowRarityToolTip();
    void ShowElementToolTip();

    void OnStart() override;
    void OnDisable() override { StopLoops(); }  // the screen can be closed before the end

    DESCRIBE(EggHatch, base(engine::Component),
             fields(Ground, Rays, Halo, Inner, White, Hint, Egg, Shell, Cracks, CrackLights, Nest, NestBack, Nests,
                    LowerShell, UpperShell, MonsterHolder, MonsterName, Line, ElementIcon, ElementName, RarityName,
                    RStars, CategoryIcon, ClassIcon, Stats, MonsterLevel, MonsterMaxLevel, StatClassIcon,
                    HealthValueText, AttackValueText, AbilityValueText, RatingValueText, StatBoost, Story, GachaEggs,
                    OtherMonsters, Onwards, Effects, GachaRerollButton, GachaRerollCostText, GachaRerollCurrencyIcon),
             method(Exit, Reroll, ShowClassToolTip, ShowCategoryToolTip, ShowRarityToolTip, ShowElementToolTip))

private:
    engine::Routine Hatch(unsigned egg_pid);
    void SetMonster(unsigned egg_pid);
    bool OffersReroll() const;
    void Dress();  // adapts colours and texts to the creature that is shown
    void ShowStats(const MonsterData& monster);
    engine::Routine ShowPlus();
    void PlayLoops();
    void StopLoops();
    std::vector<engine::Ref<engine::Object>> Parts() const;  // all but the ground
    engine::Routine ShowEgg(bool from_gacha);
    engine::Routine RollEggs();
    engine::Routine Crack(int index);
    engine::Routine Reveal();
    engine::Routine Introduce();
    engine::Routine ShowOthers();
    engine::Routine SwitchMonster(Monster to);
    engine::Routine LeaveScreen();
    engine::Routine LoadModel(Monster monster);
    void ClearModel();
    void Burst(const char* effect, engine::Vec2 at);

    engine::Ref<engine::Image> Rays, Halo, Inner, White;
    engine::Ref<engine::Text> Hint, MonsterName, ElementName, RarityName, Story;
    engine::Ref<engine::Text> MonsterLevel, MonsterMaxLevel, HealthValueText, AttackValueText, AbilityValueText,
        RatingValueText, StatBoost;
    engine::Ref<engine::Object> Ground, Egg, Nest, MonsterHolder, Line, RStars, Stats, GachaEggs, Onwards, Effects;
    engine::Ref<engine::Image> NestBack;
    std::vector<engine::Color> Nests;  // of the twigs, by MonsterCategory
    engine::Ref<engine::Image> Shell, LowerShell, UpperShell, ElementIcon, CategoryIcon, ClassIcon, StatClassIcon;
    std::vector<engine::Ref<engine::Image>> Cracks, CrackLights;
    engine::Ref<engine::LongList> OtherMonsters;

    // Shown only if the hatchery has a price for rerolls, and never for a group.
    engine::Ref<engine::Object> GachaRerollButton;
    engine::Ref<engine::Text> GachaRerollCostText;
    engine::Ref<engine::Image> GachaRerollCurrencyIcon;

    Monster MemberMonsterData;    // the creature that is shown
    std::vector<Monster> group_;  // all creatures that hatch now; empty if there is only one
    int EggTier = 0;              // rarity of the shell
    engine::Ref<engine::Object> MonsterObject;
    bool Exiting = false;
    TimerManager::TimerHandle EggSFXLoopTimer;
};

}  // namespace game

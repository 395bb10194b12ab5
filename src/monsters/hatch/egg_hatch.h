#pragma once
// How a creature comes: an egg lands in a nest on the lake, cracks three times, holds its breath, and there he is. Eggs
// of a hatchery roll past first, and one of them is the player's. Several creatures come from one egg: the best of them
// first, with the others below him.
//
// A tap takes each part of it to its end. The template is "hatch/hatch".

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

    // Over when the player has left it.
    engine::Routine HatchEgg(Monster m, unsigned eggPID);
    engine::Routine HatchMega(Monster mainMon, std::vector<Monster> otherMons, unsigned eggPID);
    void ResetGacha();  // as if nothing had hatched

    bool Finished = false;    // the player has left
    bool CanExitNow = false;  // the player may leave now
    void Exit();
    void Reroll();                  // shows the same one once more; takes nothing and rolls nothing
    void MonsterTapped(int index);  // of a group: shows that one

    // What the signs beside his name mean.
    void ShowClassToolTip();
    void ShowCategoryToolTip();
    void ShowRarityToolTip();
    void ShowElementToolTip();

    void OnStart() override;
    void OnDisable() override { StopLoops(); }  // also of a screen that is left in the middle

    DESCRIBE(EggHatch, base(engine::Component),
             fields(Ground, Rays, Halo, Inner, White, Hint, Egg, Shell, Cracks, CrackLights, Nest, LowerShell,
                    UpperShell, MonsterHolder, MonsterName, Line, ElementIcon, ElementName, RarityName, RStars,
                    CategoryIcon, ClassIcon, Stats, MonsterLevel, MonsterMaxLevel, StatClassIcon, HealthValueText,
                    AttackValueText, AbilityValueText, RatingValueText, StatBoost, Story, GachaEggs, OtherMonsters,
                    Onwards, Effects, GachaRerollButton, GachaRerollCostText, GachaRerollCurrencyIcon),
             method(Exit, Reroll, ShowClassToolTip, ShowCategoryToolTip, ShowRarityToolTip, ShowElementToolTip))

private:
    engine::Routine Hatch(unsigned egg_pid);
    void SetMonster(unsigned egg_pid);
    bool OffersReroll() const;
    void Dress();  // in the colours and words of who is shown
    void ShowStats(const MonsterData& monster);
    engine::Routine ShowPlus();
    void PlayLoops();
    void StopLoops();
    std::vector<engine::Ref<engine::Object>> Parts() const;  // all but the ground
    engine::Routine ShowEgg(bool from_hatchery);
    engine::Routine RollEggs();
    engine::Routine Crack(int time);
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
    engine::Ref<engine::Image> Shell, LowerShell, UpperShell, ElementIcon, CategoryIcon, ClassIcon, StatClassIcon;
    std::vector<engine::Ref<engine::Image>> Cracks, CrackLights;
    engine::Ref<engine::LongList> OtherMonsters;

    // Only where the hatchery has a price for it, and for one creature alone.
    engine::Ref<engine::Object> GachaRerollButton;
    engine::Ref<engine::Text> GachaRerollCostText;
    engine::Ref<engine::Image> GachaRerollCurrencyIcon;

    Monster MemberMonsterData;    // who is shown
    std::vector<Monster> group_;  // all who came, if several
    int EggTier = 0;              // rarity of the shell
    engine::Ref<engine::Object> MonsterObject;
    bool Exiting = false;
    TimerManager::TimerHandle EggSFXLoopTimer;
};

}  // namespace game

/*
 * Declares the parts of the growth screen and the components that react on it. EnhanceContent is
 * mostly a set of references that the EnhanceSystem writes to, with button handlers that lead back
 * to that system. MaxGradePreviewButton sends press and hover events to its EnhanceContent, which
 * keeps the state of the preview. EnhanceAnimator lets animations trigger steps such as the change
 * of skin at the right moment.
 */
#pragma once
// The content of the screen on which a creature gains levels: assets/templates/creatures/growth.json. Most parts may be
// missing there. The EnhanceSystem fills it, and handles its buttons.

#include "engine/anim/animator.h"
#include "engine/anim/particles.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "monsters/view/monster_widgets.h"
#include "navigation/state_components.h"
#include "ui/popups/tool_tip_manager.h"

namespace game {

class EnhanceContent final : public StateContentComponent<> {
public:
    // Shortens the long lists below. It belongs to this class, so the other classes here write
    // engine::Ref in full.
    template <class T>
    using Ref = engine::Ref<T>;

    // ---- The creature ----
    Ref<engine::Text> MonsterName, MonsterLevel, MonsterGradeText;
    // Set up with the number of the creature's rarity at each Refresh.
    Ref<RarityStars> MonsterRarity;
    // The display code changes just the MessageKey of these: Refresh for element, rarity and
    // category, SetStats for class and ability.
    Ref<ToolTipComponent> MonsterElementTooltip, MonsterRarityTooltip, ClassToolTip, CategoryToolTip, AbilityToolTip;
    Ref<engine::Image> MonsterElement, MonsterCategory, MonsterGradeImage, Class, Ground;
    Ref<engine::Object> MonsterLevelHeader;

    // ---- The model ----
    Ref<engine::Object> TargetMonsterRoot, TargetMonsterObject, LoadingWidget, MaxGradeContainer;
    // The first says that the model wears the look of the best grade, the second that the press on
    // the preview button hasn't ended. They differ while the pointer has slid off the held button.
    // UnloadMonster clears both, so the next creature starts in its own look.
    bool ShowingMaxPreview = false, MaxPreviewButtonDown = false;

    // ---- Strength, and by how much it would grow ----
    Ref<engine::Object> MonsterRatingRoot, IncreasedHealth, IncreasedAttack, IncreasedAbility;
    // Rating and RatingInSpecial get the same number, as do RatingIncrease and
    // RatingIncreaseSpecial, so either layout can show it.
    Ref<engine::Text> Health, Attack, Ability, AbilityName, Rating, RatingInSpecial, HealthIncrease, AttackIncrease,
        AbilityIncrease, RatingIncrease, RatingIncreaseSpecial;
    Ref<engine::Image> AbilityIcon;
    Ref<engine::Animator> StatIncreaseAnimator;

    // ---- The next level ----
    Ref<engine::Object> LevelRoot, LevelLocked, MaxMonster, DefaultEnhance, SpecialEnhance;
    // EnhanceButton shows while the stones suffice. Otherwise NotEnoughManaStonesButton takes its
    // place, or ManastoneNodeLockedText if there is nowhere to send the player.
    Ref<engine::Button> EnhanceButton, NotEnoughManaStonesButton;
    Ref<engine::Animator> EnhanceButtonAnimator;
    Ref<engine::Text> EnhanceButtonText, NotEnoughManaStonesButtonText, ManastoneNodeLockedText;
    Ref<engine::Text> ProjectedLevel, ProjectedLevelCurrentLevel, ProjectedLevelNormalCost, ProjectedLevelWildcardCost;
    // Each is hidden when the chosen level can't go further that way.
    Ref<engine::Object> ProjectedLevelDown, ProjectedLevelUp;
    // EnhanceCostColor is read from ProjectedLevelNormalCost when the screen awakes, so it isn't
    // listed in DESCRIBE; the colour for too few stones is.
    engine::Color EnhanceCostColor, EnhanceCostInsufficientColor;
    Ref<engine::Object> LevelUpFX;
    // ShowEnhanceUI gives them the picture of the stone of the creature's element.
    Ref<engine::Particles> Stones;  // fly to the creature when it gains a level

    // ---- The price, and the player's stones ----
    Ref<engine::Object> ManaStoneBar;
    // Parts with InSpecial in their name, here and below, belong to the layout for levels that
    // cost wild stones, the others to the usual one. UseWildTokens of the EnhanceSystem decides
    // between them.
    Ref<engine::Image> ManaStoneSprite, ManastoneCostImage, ManastoneCostFillImage, ManastoneCostImageInSpecial,
        ManastoneCostFillImageInSpecial;
    Ref<engine::Text> ManaStoneCount, ManaStoneCountInSpecial, WildcardManaStoneCount, ManaStoneCostText,
        ManaStoneCostTextInSpecial, WildManaStoneCostTextInSpecial, EnhanceCostSC;
    // Filled from 0 to 1 by the share of the price that the player can pay.
    Ref<engine::Slider> ManaStoneCostSlider, ManaStoneCostSliderInSpecial, WildManaStoneCostSlider, EnhanceCostSCSlider;
    // One for each element. A further element needs a colour here, a case in ManaStoneColour and
    // an entry in DESCRIBE; without the case it would look like Water.
    engine::Color DarkManaStoneColour, LightManaStoneColour, EarthManaStoneColour, FireManaStoneColour,
        WaterManaStoneColour;
    engine::Color ManaStoneColour(ElementType element) const;

    // ---- The special attack, which some levels of the creature raise, too ----
    Ref<engine::Object> SpecialParent;
    Ref<engine::Image> CurrentSpecialImage, UpgradedSpecialImage;
    // The upgraded level is written as the current one plus 1.
    Ref<engine::Text> CurrentSpecialLevel, UpgradedSpecialLevel;

    // ---- The next grade ----
    Ref<engine::Object> UpgradeRequired, UpgradeRequiredUnavailable, StaticUpgradeButton, StaticUpgradeReadyButton;

    // ---- Team and lock ----
    Ref<engine::Object> SetLeaderButton, IsLeaderButton, NextMonsterButton, PrevMonsterButton, LockButton;
    Ref<engine::Image> LockImage;
    engine::Sprite LockedSprite, UnlockedSprite;

    // ---- Runes ----
    std::vector<Ref<InfoRuneSlot>> RuneSlots;

    // ---- Called by the buttons ----
    void EnhancePressed();
    void NotEnoughManaStonesButtonPressed();
    void ProjectLevelIncrementButtonPressed();
    void ProjectLevelDecrementButtonPressed();
    void UpgradeButtonPressed();
    void NotEnoughTokensButtonPressed();
    void NextMonsterPressed();
    void PrevMonsterPressed();
    void TeamLeaderButtonPressed();
    void ShowMonsterInfo();
    void ShopPressed();
    void ManaStonePressed();
    void ToggleLock();
    void ShowCurrentSpecialLevelToolTip() { ShowSpecialToolTip(CurrentSpecialImage); }
    // UpgradedSpecialImage is optional; without it there is no place for the tooltip, and none is
    // shown.
    void ShowUpgradedLevelToolTip() { ShowSpecialToolTip(UpgradedSpecialImage); }

    // Show the creature as it looks at its best grade, while MaxGradePreviewButton is held.
    void MaxGradePreviewDown();
    void MaxGradePreviewUp();
    // Enter and exit matter only between Down and Up.
    void MaxGradePreviewPointerEnter();
    void MaxGradePreviewPointerExit();

    // TargetMonsterObject, ShowingMaxPreview, MaxPreviewButtonDown and EnhanceCostColor are left
    // out, since code sets them while the screen runs.
    DESCRIBE(EnhanceContent, base(engine::Component), base(StateCameras),
             fields(MonsterName, MonsterLevel, MonsterGradeText, MonsterRarity, MonsterRarityTooltip, ClassToolTip,
                    CategoryToolTip, AbilityToolTip, MonsterElement, MonsterCategory, MonsterGradeImage, Class, Ground,
                    MonsterLevelHeader, TargetMonsterRoot, LoadingWidget, MaxGradeContainer, MonsterRatingRoot, Health,
                    Attack, Ability, AbilityName, Rating, HealthIncrease, AttackIncrease, AbilityIncrease,
                    RatingIncrease, RatingIncreaseSpecial, AbilityIcon, StatIncreaseAnimator, MonsterElementTooltip),
             fields(LevelRoot, LevelLocked, MaxMonster, DefaultEnhance, SpecialEnhance, EnhanceButton,
                    NotEnoughManaStonesButton, EnhanceButtonAnimator, EnhanceButtonText, NotEnoughManaStonesButtonText,
                    ManastoneNodeLockedText, ProjectedLevel, ProjectedLevelDown, ProjectedLevelUp,
                    EnhanceCostInsufficientColor, LevelUpFX, Stones, ManaStoneBar, ManastoneCostImage,
                    ManastoneCostFillImage, ManastoneCostImageInSpecial, ManastoneCostFillImageInSpecial,
                    ManaStoneCount, ManaStoneCountInSpecial, WildcardManaStoneCount, ManaStoneCostText,
                    ManaStoneCostTextInSpecial, WildManaStoneCostTextInSpecial, EnhanceCostSC, ManaStoneCostSlider,
                    ManaStoneCostSliderInSpecial, WildManaStoneCostSlider, EnhanceCostSCSlider),
             fields(DarkManaStoneColour, LightManaStoneColour, EarthManaStoneColour, FireManaStoneColour,
                    WaterManaStoneColour, SpecialParent, CurrentSpecialImage, CurrentSpecialLevel, UpgradedSpecialLevel,
                    UpgradeRequired, UpgradeRequiredUnavailable, StaticUpgradeButton, StaticUpgradeReadyButton,
                    SetLeaderButton, IsLeaderButton, NextMonsterButton, PrevMonsterButton, LockButton, LockImage,
                    LockedSprite, UnlockedSprite, RuneSlots),
             optional(IncreasedHealth, IncreasedAttack, IncreasedAbility, RatingInSpecial, ProjectedLevelCurrentLevel,
                      ProjectedLevelNormalCost, ProjectedLevelWildcardCost, ManaStoneSprite, UpgradedSpecialImage),
             method(EnhancePressed, NotEnoughManaStonesButtonPressed, ProjectLevelIncrementButtonPressed,
                    ProjectLevelDecrementButtonPressed, UpgradeButtonPressed, NotEnoughTokensButtonPressed,
                    NextMonsterPressed, PrevMonsterPressed, TeamLeaderButtonPressed, ShowMonsterInfo, ShopPressed,
                    ManaStonePressed, ToggleLock, ShowCurrentSpecialLevelToolTip, ShowUpgradedLevelToolTip,
                    MaxGradePreviewDown, MaxGradePreviewUp, MaxGradePreviewPointerEnter, MaxGradePreviewPointerExit))

private:
    void OnListenerAwake() override;
    void ShowSpecialToolTip(const Ref<engine::Image>& at) const;
    // Returns at once if the preview is already in that state or there is no creature.
    void SetPreview(bool shown);
};

// While this button is held, the creature looks as it does at its best grade.
class MaxGradePreviewButton final : public engine::Component,
                                    public engine::IPressHandler,
                                    public engine::IHoverHandler {
public:
    // Every handler below uses it unchecked, so it must be set before the first pointer event.
    engine::Ref<EnhanceContent> Content;

    void OnPress(const engine::PointerEventData&) override;
    void OnRelease(const engine::PointerEventData&) override;
    // Hover events are passed on even when nothing is pressed; EnhanceContent ignores those.
    void OnEnter(const engine::PointerEventData&) override { Content->MaxGradePreviewPointerEnter(); }
    void OnExit(const engine::PointerEventData&) override { Content->MaxGradePreviewPointerExit(); }

    DESCRIBE(MaxGradePreviewButton, base(engine::Component), fields(Content))

private:
    // When the press began, by Clock::RealNow in seconds. OnRelease measures from it whether the
    // press was a tap.
    double pressed_at_ = 0;
};

// Functions that the screen's animations can call.
class EnhanceAnimator final : public engine::Component {
public:
    // Brings back the bar at the top if it is hidden at that moment.
    void OnFinishUpdateAnimation();
    void OnAnimFinished();     // at the end of "LevelUp"
    // Uses the creature's real grade, even during a preview.
    void TriggerSkinChange();  // gives the model the look of its grade
    void TriggerMonsterHop();

    DESCRIBE(EnhanceAnimator, base(engine::Component),
             method(OnFinishUpdateAnimation, OnAnimFinished, TriggerSkinChange, TriggerMonsterHop))

private:
    // States that "LevelUp" has to call OnAnimFinished, which makes the system check its draft
    // targets. Being inline, it is one object for the whole program, however many sources include
    // this header.
    static inline const engine::Expects<EnhanceAnimator> expects_{{"LevelUp", {"OnAnimFinished"}}};
};

}  // namespace game

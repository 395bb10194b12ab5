#pragma once
// The content of the smithy's screen: a tab for each kind of rune, the five strengths of that kind, and the rune that
// would be crafted. The CraftingSystem runs it; the template is "smithy/smithy".

#include "content/catalogue/items.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "navigation/state_components.h"

namespace game {

// The player's runes of one strength, in the open tab. A tap selects this strength as the one to craft, or deselects
// it. The weakest runes can't be crafted.
class RuneInventoryItem final : public engine::Component {
public:
    ContentRarity Rarity = ContentRarity::Common;
    bool IsCraftable() const { return _isCraftable; }
    bool WasCraftable() const { return _isCraftable; }

    void PopulateFromState();
    void Select();
    void SelectDefault();       // selects this strength for the player, as a suggestion
    void SelectNonCraftRune();  // only tells the player that this rune can't be crafted
    void SetCost(int cost);
    void SetCraftState();
    bool CheckIfCraftable() const;
    void Reset() { _sawNotification = false; }
    void HideEffect();
    void PlayIncrementRuneCountEffect();
    void SetNotification() const;
    void ClearNotification() const;

    DESCRIBE(RuneInventoryItem, base(engine::Component),
             fields(Rarity, IconFrame, RuneIcon, RuneAffinityIcon, Count, CraftingCost, Selected, Animator,
                    CraftReadyEffect, UnCraftColor),
             optional(IconBGRarity), method(Select, SelectNonCraftRune))

private:
    engine::Ref<engine::Image> IconFrame, IconBGRarity, RuneIcon, RuneAffinityIcon;
    engine::Ref<engine::Text> Count, CraftingCost;
    engine::Ref<engine::Object> Selected, CraftReadyEffect;
    engine::Ref<engine::Animator> Animator;
    engine::Color UnCraftColor{0.5f, 0.5f, 0.5f, 1};
    int _runeCount = 0;
    bool _isCraftable = false, _sawNotification = false;
};

// The tab of one kind of runes.
class RuneTab final : public engine::Component {
public:
    RuneType Type = RuneType::Invalid;
    int LocalizationId = 0;  // part of the keys of its texts

    void PopulateFromState();
    void SetType();
    void GetRuneType(bool isDefaultRuneTypeSet);  // updates the tab's badge; false: the tab is open and needs none
    void SendNotification(RuneType runeType) const;
    void ClearNotification() const;

    DESCRIBE(RuneTab, base(engine::Component),
             fields(Type, SelectedSprite, UnselectedSprite, SelectedFontColor, UnselectedFontColor, BG, Text,
                    LocalizationId),
             method(SetType))

private:
    engine::Sprite SelectedSprite, UnselectedSprite;
    engine::Color SelectedFontColor, UnselectedFontColor;
    engine::Ref<engine::Image> BG;
    engine::Ref<engine::Text> Text;
    int _craftableRuneCounts = 0;
};

class CraftingContent final : public StateContentComponent<> {
public:
    template <class T>
    using Ref = engine::Ref<T>;

    std::vector<Ref<RuneInventoryItem>> RuneInventoryItems;  // weakest first
    std::vector<Ref<RuneTab>> RuneTabs;
    std::vector<Ref<engine::Image>> SourceRuneImages, DesiredRuneImages;  // the runes that are used up; the crafted one
    Ref<engine::Text> CraftText, RuneCostText, RuneCostDisabledText, CurrentSourceCount, DesiredRuneCount,
        ChargeRarityText, RuneInfoText, AffinityBonusText;
    Ref<engine::Image> MonsterAffinityImage;
    Ref<engine::Object> DecrementButton, IncrementButton, InformationPanel, EmptyRuneContainer;
    Ref<engine::Button> CraftButton, CraftButtonDisabled;
    Ref<engine::Animator> CraftedRuneAnimator;

    void SetCraftInformation();
    void ShowHighestCraftableItem();
    RuneInventoryItem* CellOf(ContentRarity rarity) const;  // null if there is none

    void CraftPressed();
    void CraftUnavailable();
    void IncrementPressed();
    void DecrementPressed();

    DESCRIBE(CraftingContent, base(engine::Component), base(StateCameras),
             fields(RuneInventoryItems, RuneTabs, SourceRuneImages, DesiredRuneImages, RuneCostText, CurrentSourceCount,
                    ChargeRarityText, RuneInfoText, AffinityBonusText, MonsterAffinityImage, InformationPanel,
                    EmptyRuneContainer, CraftButton, CraftButtonDisabled, CraftedRuneAnimator),
             optional(CraftText, RuneCostDisabledText, DesiredRuneCount, DecrementButton, IncrementButton),
             method(CraftPressed, CraftUnavailable, IncrementPressed, DecrementPressed))
};

}  // namespace game

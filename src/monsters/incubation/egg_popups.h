#pragma once
// The pop-ups for eggs on the screen of the nests: one puts an egg into a nest or hatches it at once, one skips the
// time that an egg still needs in its nest, and one sells eggs. Their templates are in assets/templates/nests/.

#include "data/records/player_incubator_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class ContentSubCurrencyData;
class GachaDropRate;

// Shows how likely each rarity is for the creature in an egg.
class EggInfoItem final : public engine::Component {
public:
    void Initialise(const ContentSubCurrencyData* egg);

    DESCRIBE(EggInfoItem, base(engine::Component), fields(Rarities))

private:
    std::vector<engine::Ref<GachaDropRate>> Rarities;  // by ContentRarity
};

class HatchOptionsPopUp final : public engine::Component {
public:
    unsigned EggPID = 0;
    int HatchingCost = 0;       // gems, to hatch the egg at once
    bool TutorialSkip = false;  // asks the server to hatch the egg for free in a tutorial; at present never true

    void Show(unsigned eggPID);
    void RefreshPopUp();
    void Close();
    void Incubate();
    void InstantHatch();

    void OnDisable() override { TimerManager::ClearTimer(std::exchange(RefreshHandle, {})); }

    DESCRIBE(HatchOptionsPopUp, base(engine::Component),
             fields(EggName, EggIcon, IncubateTimer, InstantHatchCost, EggInfoItem),
             method(Close, Incubate, InstantHatch))

private:
    void DoInstantHatching() const;

    engine::Ref<engine::Text> EggName, IncubateTimer, InstantHatchCost;
    engine::Ref<engine::Image> EggIcon;
    engine::Ref<game::EggInfoItem> EggInfoItem;
    TimerManager::TimerHandle RefreshHandle;
};

class IncubatorSkipPopup final : public engine::Component {
public:
    int Cost = 0;  // gems; falls as the egg's time passes
    std::shared_ptr<PlayerIncubatorData> Incubator;

    void Show(std::shared_ptr<PlayerIncubatorData> incubator);
    void Refresh() { Show(Incubator); }
    void Close();
    void Skip();

    void OnDisable() override { TimerManager::ClearTimer(std::exchange(RefreshHandle, {})); }

    DESCRIBE(IncubatorSkipPopup, base(engine::Component), fields(CostText, EggIcon), method(Close, Skip))

private:
    engine::Ref<engine::Text> CostText;
    engine::Ref<engine::Image> EggIcon;
    TimerManager::TimerHandle RefreshHandle;
};

class EggSellPopup final : public engine::Component {
public:
    float ButtonHoldRate = 0.15f;  // seconds between two steps while a button is held
    unsigned SelectedEggPID = 0;
    int CurrentEggCount = 1, MaxEggCanSell = 0;
    bool IsSold = false;  // the player has confirmed the sale; the pop-up stays until the coins have flown

    void Show(unsigned eggPID);
    void Hide();
    void ConfirmPressed();
    void OnPointerDownIncrease() { Hold(1); }
    void OnPointerUpIncrease() { Hold(0); }
    void OnPointerDownDecrease() { Hold(-1); }
    void OnPointerUpDecrease() { Hold(0); }
    void SoftCurrecnyTooltip(const engine::Component* target);
    void ManastoneTooltip(const engine::Component* target);
    const engine::Ref<engine::Text>& Amount() const { return SoftCurrencyAmount; }

    void Update() override;
    void OnDisable() override { Hold(0); }

    DESCRIBE(EggSellPopup, base(engine::Component),
             fields(SoftCurrencyAmount, EggAmount, EggName, EggIcon, IncreaseButton, DecreaseButton, CoinRewardAnimator,
                    SellWarning, SellButton, ButtonHoldRate),
             optional(PopupAnim),
             method(Hide, ConfirmPressed, OnPointerDownIncrease, OnPointerUpIncrease, OnPointerDownDecrease,
                    OnPointerUpDecrease))

private:
    void Hold(int direction);
    void Step(int by);
    void ShowAmounts();

    engine::Ref<engine::Text> SoftCurrencyAmount, EggAmount, EggName;
    engine::Ref<engine::Image> EggIcon;
    engine::Ref<engine::Button> IncreaseButton, DecreaseButton, SellButton;
    engine::Ref<engine::Animator> PopupAnim, CoinRewardAnimator;
    engine::Ref<engine::Object> SellWarning;
    int direction_ = 0;    // of the button that is held: 1 or -1; 0: none
    float UpdateRate = 0;  // seconds since the last step
};

}  // namespace game

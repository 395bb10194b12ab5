#pragma once
// The screen of a seasonal event. Invitations (SeasonalSummon) summon the guest, charms (SeasonalBoost) make it
// stronger. After the end of the event there is a last chance: the guest costs fewer invitations, and missing ones can
// be replaced with gems.

#include "data/messages/events.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/popup.h"
#include "engine/ui/slider.h"
#include "meta/events/guest_screen.h"

namespace game {

class ContentSeasonalEventData;

class SeasonalEventUI final : public GuestScreen {
public:
    void Show();
    void Hide();
    void UpdateUI();

    // ---- Buttons ----
    void OnBoostPressed();
    void OnBoostAnimFinished();  // called by the animation
    void OnSummonPressed();
    void OnLastChancePressed();
    void Back();  // after the event, may first ask whether the guest should leave, with the player's tokens
    void ExitConfirmed();
    void ExitCanceled();
    void ShowEventTooltip();
    void ShowTooltipAttack();
    void ShowTooltipHealth();
    void ShowTooltipTime();
    void ShowTooltipSummon();
    void ShowTooltipBoost();

    void HandleBoost(const MBoostSeasonalEvent::SMsg& reply);

    DESCRIBE(SeasonalEventUI, base(GuestScreen),
             fields(title, headline, description, SeasonTimeRemaing, Foreground, summonLabel, summonTotal, summonBar,
                    boostLabel, boostTotal, boostCost, Steps, BoostedAttack, BoostedHealth, attackNext, healthNext,
                    boostCurrentText, summonIcons, boostIcons, ActiveStateObjects, LastChanceObjects, disableOnMaxBoost,
                    lcFullCost, lcCost, lcDiscountObj, lcFree, lcDesc, exitWarning, exitWarningText, InfoPopup,
                    InfoPopupText, animator, insufficentColor, summonButton, boostButton),
             optional(MonsterName),
             method(OnBoostPressed, OnBoostAnimFinished, OnSummonPressed, OnLastChancePressed, Back, ExitConfirmed,
                    ExitCanceled, ShowEventTooltip, ShowTooltipAttack, ShowTooltipHealth, ShowTooltipTime,
                    ShowTooltipSummon, ShowTooltipBoost))

private:
    static const ContentSeasonalEventData* CurrentSeasonalData();
    std::shared_ptr<MonsterData> Guest() const override;
    void OnBackground(engine::Object& background) override;
    static int BoostIndex();
    static bool MaxBoosted();
    int BoostCurrent(int steps) const;  // per cent
    std::string Held(int held, int cost) const;
    void UpdateTime();
    void CountDown();
    void UpdateSteps();
    void UpdateStrength();
    void UpdateInvitations();
    void UpdateLastChance();
    void Summon();

    Ref<engine::Text> title, headline, description, SeasonTimeRemaing, summonLabel, summonTotal, boostLabel, boostTotal,
        boostCost, BoostedAttack, BoostedHealth, attackNext, healthNext, boostCurrentText, lcFullCost, lcCost, lcDesc,
        exitWarningText, InfoPopupText;
    std::vector<Ref<engine::Image>> summonIcons, boostIcons;
    Ref<engine::Object> Foreground;  // the part of the background that is in front of the guest
    Ref<engine::Slider> summonBar;
    Ref<engine::Button> summonButton, boostButton;
    // The last-chance button shows lcDiscountObj with the price in gems, or lcFree if the player needs no gems.
    Ref<engine::Object> Steps, lcDiscountObj, lcFree;
    Ref<engine::Popup> exitWarning, InfoPopup;
    std::vector<Ref<engine::Object>> ActiveStateObjects, LastChanceObjects, disableOnMaxBoost;
    Ref<engine::Animator> animator;
    std::string insufficentColor = "#ff9a8a";

    std::vector<RewardData> pendingRewards;  // for the chest that opens after the animation
    std::string pendingRewardChest;
    bool boostPending = false;

    static inline const engine::Expects<SeasonalEventUI> expects{{"BoostReady", {"OnBoostAnimFinished"}}};
};

}  // namespace game

#pragma once
// An entry on the screen of boosters: one that is active, that the player owns, or that is for sale.

#include "content/types/vocabulary.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class ContentBoosterData;

enum class BoosterState { Active, Available, Purchasable };

class BoosterItem final : public engine::Component {
public:
    unsigned BoosterPId = 0;
    BoosterState CurrentBoosterState = BoosterState::Active;
    double TimeRemaining = 0;  // seconds; only in the section of active boosters

    void InitItem(unsigned boosterPID, BoosterState boosterState);
    void SetBoosterState(BoosterState state);
    void UpdateAvailability();  // shows whether a booster that the player owns can be used
    void ClearTimer() { TimerManager::ClearTimer(activeBoosterTimerHandle); }

    void OnClickBooster();
    void OnClickInfoButton();

    void OnDestroy() override { ClearTimer(); }

    DESCRIBE(BoosterItem, base(engine::Component),
             fields(BoosterTitle, Effect, Duration, BoosterImage, ActiveStateObj, BoosterTime, AvailableStateObj,
                    CardBackground, Quantity, Status, StatusPlate, PurchasableObj, CurrencyIcon, CurrencyCost,
                    BoosterButton),
             method(OnClickBooster, OnClickInfoButton))

private:
    void ShowTimeRemaining();
    std::string Description() const;  // what it does, and for how long
    std::string TextId(const char* end = "") const;
    void Buy();
    void Activate();

    engine::Ref<engine::Text> BoosterTitle, Effect, Duration, BoosterTime, Quantity, Status, CurrencyCost;
    engine::Ref<engine::Image> BoosterImage, CurrencyIcon, StatusPlate;
    engine::Ref<engine::Object> ActiveStateObj, AvailableStateObj, PurchasableObj, CardBackground;
    engine::Ref<engine::Button> BoosterButton;
    const ContentBoosterData* boosterData = nullptr;
    TimerManager::TimerHandle activeBoosterTimerHandle;
};

}  // namespace game

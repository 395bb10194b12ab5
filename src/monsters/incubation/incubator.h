#pragma once
// A nest on the screen of the nests: it holds an egg, is free, can be bought, or is hidden (Locked). Its animator shows
// which of these (assets/animations/nest.json); its buttons are in assets/templates/nests/nest.json.

#include "data/records/player_incubator_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

DESCRIBED_ENUM(IncubatorState, Locked, Purchasable, Unoccupied, Incubating, ReadyToHatch)

class Incubator final : public engine::Component {
public:
    IncubatorState State = IncubatorState::Locked;
    std::shared_ptr<PlayerIncubatorData> Data;  // null if the player doesn't own this nest

    void Reset();
    void Setup(std::shared_ptr<PlayerIncubatorData> data);
    void SetPurchaseable();
    void PopulateFromState() const;  // makes the animator show State
    void PopulateNotificationFromState() { EnableNotification(State == IncubatorState::ReadyToHatch); }
    void EnableNotification(bool enable);
    void UpdateIncubationTimeRemaining();
    void SetInviting(bool inviting);  // true: a free nest shows a golden plus

    void Tap();  // hatches an egg that is ready; if the nest is free, points to the eggs in the basket
    void Skip();
    void Buy();

    void OnDestroy() override { TimerManager::ClearTimer(TimerTextHandle); }

    DESCRIBE(Incubator, base(engine::Component),
             fields(Animator, TimerText, TimerSkipCostText, CostText, LevelText, EggImage, TimerFill,
                    EggHatchedNotification, Plus),
             optional(Highlight), method(Tap, Skip, Buy))

private:
    void AskForEgg();
    void OnPurchaseConfirmed();

    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Text> TimerText, TimerSkipCostText, CostText, LevelText;  // LevelText: the heading
    engine::Ref<engine::Image> EggImage;
    engine::Ref<engine::Slider> TimerFill;
    engine::Ref<engine::Object> Highlight, EggHatchedNotification, Plus;
    TimerManager::TimerHandle TimerTextHandle;
};

}  // namespace game

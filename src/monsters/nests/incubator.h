#pragma once
// A nest on the screen of the nests: with an egg, waiting for one, or waiting for a buyer. Its animator shows which
// (assets/animations/nest.json); its buttons are in assets/templates/nests/nest.json.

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
    std::shared_ptr<PlayerIncubatorData> Data;  // null: not the player's

    void Reset();
    void Setup(std::shared_ptr<PlayerIncubatorData> data);
    void SetPurchaseable();
    void PopulateFromState() const;  // the picture follows the state
    void PopulateNotificationFromState() { EnableNotification(State == IncubatorState::ReadyToHatch); }
    void EnableNotification(bool enable);
    void UpdateIncubationTimeRemaining();
    void SetInviting(bool inviting);  // a free one has a golden plus, while there is an egg for it

    void Tap();  // looks whether somebody is there
    void Skip();
    void Buy();

    void OnDestroy() override { TimerManager::ClearTimer(TimerTextHandle); }

    DESCRIBE(Incubator, base(engine::Component),
             fields(Animator, TimerText, TimerSkipCostText, CostText, LevelText, EggImage, TimerFill, Highlight,
                    EggHatchedNotification, Plus),
             method(Tap, Skip, Buy))

private:
    void AskForEgg();
    void OnPurchaseConfirmed();

    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Text> TimerText, TimerSkipCostText, CostText, LevelText;  // the last one: whose nest it is
    engine::Ref<engine::Image> EggImage;
    engine::Ref<engine::Slider> TimerFill;
    engine::Ref<engine::Object> Highlight, EggHatchedNotification, Plus;
    TimerManager::TimerHandle TimerTextHandle;
};

}  // namespace game

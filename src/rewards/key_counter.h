#pragma once
// How many keys the player has, how many he can have, and when the next one comes. Without end while a booster gives
// him all that he wants.

#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "rewards/hud/presents.h"

namespace game {

class KeyCounter final : public engine::Component, public GainCounter {
public:
    bool Counts(const RewardData& reward) const override;
    void TapKeys();  // tells more

    void Update() override;

    DESCRIBE(KeyCounter, base(engine::Component), fields(KeyCount, RechargeTimer, InfiniteKey), method(TapKeys))

private:
    engine::Ref<engine::Text> KeyCount, RechargeTimer;
    engine::Ref<engine::Object> InfiniteKey;

    struct Shown {
        int keys = -1, capacity = 0;
        int seconds = -1;  // until the next one; -1: there are enough
        bool endless = false, boosted = false;
        bool operator==(const Shown&) const = default;
    } shown_;
    Shown Now() const;
    void ShowAmount() override {}  // with the next picture
    void Show(const Shown& now);
};

}  // namespace game

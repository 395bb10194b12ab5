#pragma once
// Shows the player's keys and the number up to which they recharge ("3/5"), and the time until the next key. While a
// booster gives endless keys, a sign for that replaces the two numbers.

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class KeyCounter final : public engine::Component {
public:
    void TapKeys();  // shows a tooltip

    void Update() override;

    DESCRIBE(KeyCounter, base(engine::Component), fields(KeyCount, RechargeTimer, InfiniteKey), method(TapKeys))

private:
    engine::Ref<engine::Text> KeyCount, RechargeTimer;
    engine::Ref<engine::Object> InfiniteKey;

    struct Shown {
        int keys = -1, capacity = 0;
        int seconds = -1;  // until the next key; -1: none is missing
        bool endless = false, boosted = false;
        bool operator==(const Shown&) const = default;
    } shown_;
    Shown Now() const;
    void Show(const Shown& now);
};

}  // namespace game

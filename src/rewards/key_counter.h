#pragma once
// How many keys the player has, and how many he can have.

#include "engine/scene/reference.h"
#include "engine/ui/text.h"

namespace game {

class KeyCounter final : public engine::Component {
public:
    void TapKeys();  // tells more

    void Update() override;

    DESCRIBE(KeyCounter, base(engine::Component), fields(KeyCount, RechargeTimer), method(TapKeys))

private:
    engine::Ref<engine::Text> KeyCount, RechargeTimer;
    std::pair<int, int> shown_{-1, -1};  // how many, and of how many
};

}  // namespace game

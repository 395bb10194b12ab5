#pragma once
// Mrs Tuck behind her counter. She says something to everything that is sold.

#include "bodies/figure.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class Stall final : public engine::Component {
public:
    void OnEnable() override;
    void OnSold(bool for_signature);
    static bool IsAnythingLeftToSign();  // a box, or the paper: both cost nothing
    static int GemsLeftToSign();         // that are in them

    DESCRIBE(Stall, base(engine::Component), fields(tuck, words, bubble))

private:
    void Say(const std::string& id, const std::string& face);

    engine::Ref<bodies::Figure> tuck;
    engine::Ref<engine::Text> words;
    engine::Ref<engine::Object> bubble;
    TimerManager::TimerHandle calm_again_;
    int sold_ = 0;
};

}  // namespace game

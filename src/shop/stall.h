#pragma once
// Mrs Tuck, who runs the market, behind her counter. She comments on what is sold.

#include "bodies/figure.h"
#include "engine/scene/reference.h"
#include "engine/ui/text.h"
#include "online/clock/timer_manager.h"

namespace game {

class Stall final : public engine::Component {
public:
    void OnEnable() override;
    void OnSold(bool for_signature);     // bundles and subscriptions cost only a signature
    static bool IsAnythingLeftToSign();  // whether a subscription or a bundle is left to buy, personal offers aside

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

#pragma once
// The screen of the daily wheel: the tokens to choose from, the wheel, and the buttons that turn it. Its template is
// "wheel/wheel".

#include "engine/ui/button.h"
#include "meta/calendars/daily_wheel.h"
#include "navigation/state_components.h"

namespace game {

class DailyBonus final : public StateContentComponent<> {
public:
    void Show(const DailyWheel& wheel);
    void ShowVote(size_t chosen, const DailyWheel& wheel);
    void ShowNextTurn();  // the button for a free turn, the one for an ad, or how long to wait
    engine::Async<void> Turn(size_t prize);
    void ShowPrize(size_t prize, const std::vector<RewardData>& rewards);

    void Spin();
    void WatchFilm();

    DESCRIBE(DailyBonus, base(engine::Component), base(StateCameras), fields(votes, places, disc, pointer),
             method(Spin, WatchFilm))

private:
    void OnListenerAwake() override;

    std::vector<engine::Ref<engine::Button>> votes;
    std::vector<engine::Ref<engine::Object>> places;  // the fields, clockwise from the top
    engine::Ref<engine::Object> disc, pointer;
    std::vector<RewardData> tokens_;
};

}  // namespace game

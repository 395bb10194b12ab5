#pragma once
// What is seen of the wheel: who could be on it, its fields, and what there is to press. The template is "wheel/wheel".

#include "engine/ui/button.h"
#include "meta/calendars/daily_wheel.h"
#include "navigation/state_components.h"

namespace game {

class DailyBonus final : public StateContentComponent<> {
public:
    void Show(const DailyWheel& wheel);
    void ShowVote(size_t chosen, const DailyWheel& wheel);
    void ShowWhatIsLeft();  // a free turn, one for a film, or none until tomorrow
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

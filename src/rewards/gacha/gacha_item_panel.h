#pragma once
// An entry in the list of hatcheries. It shows whether something can hatch now for free, for an ad or for a ticket, and
// the time until the next free hatching, or until the hatchery closes.

#include "content/catalogue/gachas.h"
#include "content/types/states.h"
#include "data/rules/feature_controller.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"
#include "ui/bundle_picture.h"

namespace game {

class GachaItemPanel final : public engine::Component {
public:
    unsigned GachaPID = 0;
    const ContentGachaData* GachaData = nullptr;

    void Refresh();
    void Cleanup();  // releases the picture

    // ---- Called by buttons ----
    void PannelPressed();
    void ShowGachaDropWeightPanel();
    void ShowElementalGachaSchedule();

    bool HasFreeGachaAvailable() const;
    bool HasGachaAvailableViaTicket() const;
    bool HasGachaAvailable() const { return HasFreeGachaAvailable() || HasGachaAvailableViaTicket(); }

    void OnDestroy() override { StopTimers(); }

    DESCRIBE(GachaItemPanel, base(engine::Component),
             fields(Background, Title, SubTitle, FreeText, TimerRoot, TimerValue, TimerInfo, LoadingSpinner,
                    PremiumEffect, PanelButton, CalendarButton),
             method(PannelPressed, ShowGachaDropWeightPanel, ShowElementalGachaSchedule))

private:
    engine::Async<void> ShowPicture();
    void UpdateDailyGachaTime();
    void UpdateElementalGachaTime();
    void ShowTime(double seconds);
    void StopTimers();

    engine::Ref<engine::Image> Background;
    engine::Ref<engine::Text> Title, SubTitle, TimerValue, TimerInfo;
    engine::Ref<engine::Object> FreeText, TimerRoot, LoadingSpinner, PremiumEffect, PanelButton, CalendarButton;
    BundlePicture picture_;
    TimerManager::TimerHandle TimerHandle, DayTimerHandle;
};

// A panel of the news screen that leads to the hatcheries. It can also offer a bundle of the market.
class GachaPanel final : public LandingViewPanel, public IStateHandler<State::Shop> {
public:
    struct BundleOTPIDToContent {
        int OTPID = 0;  // one-time purchase id of a bundle
        engine::Ref<engine::Object> Content;
        DESCRIBE(GachaPanel::BundleOTPIDToContent, fields(OTPID, Content))
    };

    void Initialise() override;
    void OnEnterLanding() override;
    bool IsSelfValid() const override { return FeatureController::IsFeatureUnlocked(Feature::Gacha); }
    void OnEnterState(State::Shop, State::Type previousState) override;

    DESCRIBE(GachaPanel, base(LandingViewPanel), fields(BundleContent), optional(DailyGacha, RegularGacha))

protected:
    void OnListenerAwake() override { IStateHandler<State::Shop>::Register(this); }
    void OnListenerDestroy() override;

private:
    engine::Ref<engine::Object> DailyGacha, RegularGacha;
    std::vector<BundleOTPIDToContent> BundleContent;
};

}  // namespace game

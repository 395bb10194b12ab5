#pragma once
// The panels of the news that every game has: the way on, what is new, and the gifts of the first players.

#include "core/base/dispatcher.h"
#include "data/messages/rewards.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"
#include "navigation/state_handlers.h"

namespace game {

// Back to the map, or to the hub once that is open: one of two such panels shows.
class ContinuePanel final : public LandingViewPanel {
public:
    bool IsActiveWhenHubLocked = false;

    bool IsValidPanel() const override;
    void GoToHub();
    void GoToMap();

    DESCRIBE(ContinuePanel, base(LandingViewPanel), fields(IsActiveWhenHubLocked), method(GoToHub, GoToMap))
};

// What this version brings. Its area holds still while the player reads.
class WhatsNewPanel final : public LandingViewPanel {
public:
    void Initialise() override;
    void OnEnterLanding() override;
    void OnExitLanding() override;
    void OnIndexChange(int index) override;
    void HandleScroll(engine::Vec2 delta);

    void Update() override;

    DESCRIBE(WhatsNewPanel, base(LandingViewPanel),
             fields(Version, ScrollRect, DelayBeforeResumingParent, HeightToCancelAutoScroll))

private:
    void OnListenerDestroy() override;
    bool IsAtTop() const;
    void HoldParent(bool hold);

    engine::Ref<engine::Text> Version;
    engine::Ref<engine::ScrollView> ScrollRect;
    float DelayBeforeResumingParent = 1;     // seconds after the last touch
    float HeightToCancelAutoScroll = 0.85f;  // from there on it counts as its top
    float TimeSinceLastInteraction = 0;
    bool IsPausingParent = false;
};

// For players from before: what the server has put into their stash.
class FounderGiftPanel final : public LandingViewPanel, public IMessageHandler<MClaimPendingReward, MsgSender::Server> {
public:
    void Initialise() override;
    void OnEnterLanding() override { Setup(); }
    void Setup();
    void Claim();

    DESCRIBE(FounderGiftPanel, base(LandingViewPanel), fields(Root))

private:
    void OnListenerDestroy() override;
    engine::Routine Handle(MClaimPendingReward::SMsg reply) override;

    engine::Ref<engine::Object> Root;  // the gifts; without any there is something else to read
};

}  // namespace game

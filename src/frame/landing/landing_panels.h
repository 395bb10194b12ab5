#pragma once
// Panels of the news: the way back into the game, what is new, and gifts for the first players.

#include "core/base/dispatcher.h"
#include "data/messages/rewards.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"
#include "navigation/state_handlers.h"

namespace game {

// Leads back to the map, or to the hub once that is open. There is a panel for each, and only one of them is shown.
class ContinuePanel final : public LandingViewPanel {
public:
    bool IsActiveWhenHubLocked = false;

    bool IsValidPanel() const override;
    void GoToHub();
    void GoToMap();

    DESCRIBE(ContinuePanel, base(LandingViewPanel), fields(IsActiveWhenHubLocked), method(GoToHub, GoToMap))
};

// Tells what is new in this version. While the player reads, the panel's area stays on its page.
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
    float DelayBeforeResumingParent = 1;     // seconds after the last scrolling
    float HeightToCancelAutoScroll = 0.85f;  // normalised; from here on, the text counts as scrolled to its top
    float TimeSinceLastInteraction = 0;
    bool IsPausingParent = false;
};

// For the first players (founders): gifts that the server has put into their stash.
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

    engine::Ref<engine::Object> Root;  // shows the gifts; hidden if there are none, which reveals a note
};

}  // namespace game

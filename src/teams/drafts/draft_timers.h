#pragma once
// Ways to the notice board, and countdowns: a button on the map and in the town while a notice is up for a few days
// only, panels in the news, and the countdowns beside "Today" and "This week".

#include "content/catalogue/drafts.h"
#include "content/catalogue/row_number.h"
#include "core/base/listeners.h"
#include "engine/ui/text.h"
#include "frame/landing/landing_view_panel.h"
#include "navigation/state_handlers.h"
#include "online/clock/timer_manager.h"

namespace game {

class PlayerTBDraftData;

class DraftButtonController final
    : public ListenerHandlerComponent<IStateHandler<State::Hub>, IStateHandler<State::Map>> {
public:
    engine::Ref<engine::Object> ButtonReference;
    engine::Ref<engine::Text> ButtonText;
    TimerManager::TimerHandle TimerTextHandle;
    std::shared_ptr<PlayerTBDraftData> CurrentDraft;  // the notice that expires first; null hides the button

    void OnClick();
    void Refresh();
    void UpdateBundleText();
    void Cleanup();

    void OnStart() override;
    void OnEnterState(State::Hub, State::Type) override { Refresh(); }
    void OnEnterState(State::Map, State::Type) override { Refresh(); }
    void OnExitState(State::Hub, State::Type) override { Cleanup(); }
    void OnExitState(State::Map, State::Type) override { Cleanup(); }

    DESCRIBE(DraftButtonController, base(engine::Component), fields(ButtonReference, ButtonText), method(OnClick))

protected:
    void OnListenerDestroy() override;
};

// A panel in the news. It is shown while the player has one of the notices in DraftPIDs, or, if IsDraftingLockedPanel
// is set, as long as the notice board is locked.
class TBPanel final : public LandingViewPanel {
public:
    bool IsDraftingLockedPanel = false;
    std::vector<RowNumber> DraftPIDs;

    void Initialise() override;
    void OnEnterLanding() override { Setup(); }
    void Setup();
    bool IsSelfValid() const override;

    DESCRIBE(TBPanel, base(LandingViewPanel), fields(IsDraftingLockedPanel, DraftPIDs))
};

class DraftHeadingTimer final : public engine::Component {
public:
    engine::Ref<engine::Text> timer, heading;
    DraftType draftType = DraftType::Normal;  // Normal: no countdown
    TimerManager::TimerHandle timerHandle;

    void UpdateTimedText();
    void ShowTooltip();

    void OnEnable() override;
    void OnDisable() override { TimerManager::ClearTimer(timerHandle); }

    DESCRIBE(DraftHeadingTimer, base(engine::Component), fields(timer, heading, draftType), method(ShowTooltip))
};

}  // namespace game

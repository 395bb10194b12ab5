#pragma once
// The notice board, with notices for today, for this week, and all others. The screen is State::TeamBuildingDrafts, its
// template "drafts/board"; each notice is a DraftPanel. A notice leads to its letter (see
// teams/team_building_system_select.h), and the way back from the letter ends at that notice.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "engine/ui/scroll_view.h"
#include "navigation/state_components.h"
#include "navigation/state_handlers.h"
#include "teams/drafts/draft_panel.h"

namespace game {

class SafeZoneRectScaler;

class DraftView final : public StateContentComponent<> {
public:
    engine::Ref<DraftPanel> DraftPrefab;
    engine::Ref<engine::Object> DraftChallengeContentPrefab;
    engine::Ref<engine::RectTransform> SafeZone;
    std::vector<engine::Ref<engine::Object>> ListHeadingRoots, ListRoots;  // indexed by DraftType
    engine::Ref<engine::ScrollView> DraftScroll;
    engine::Ref<engine::Object> ComingSoonObject;  // shown below the notices if there are only a few, or none
    engine::Ref<DraftRewardPopup> RewardPopup;

    std::vector<engine::Ref<DraftPanel>> Drafts;
    const ContentTBDraftData* CurrentDraft = nullptr;  // the notice that was tapped last

    engine::Routine Initialise();
    void Cleanup();
    void Show(bool preserveCurrentDraft);
    void Hide() { GetObject()->SetActive(false); }
    void RefreshPanels();
    bool ShowsAllHeld() const;  // all notices that the player has are on the board, with their current expiry
    void OnDraftPressed(DraftPanel& panel, bool forceOn);
    void GoToDraft(const engine::Object* section) { Center(section); }
    void GoToChallenge(const engine::Object* section) { Center(section); }
    void AlignScroll();  // scrolls to CurrentDraft
    engine::Routine AddNewDraft(std::shared_ptr<PlayerTBDraftData> held);

    DESCRIBE(DraftView, base(engine::Component), base(StateCameras),
             fields(DraftPrefab, DraftChallengeContentPrefab, SafeZone, ListHeadingRoots, ListRoots, DraftScroll,
                    ComingSoonObject, RewardPopup))

private:
    DraftPanel* AddPanel(const ContentTBDraftData& content);
    engine::Routine AddLocked(const ContentTBDraftData& content);
    void Center(const engine::Object* section);
    bool GoBackTo(const ContentTBDraftData* draft);

    int turn_ = 0;  // changes at each Initialise() and Cleanup(); an older Initialise() stops then
};

class TeamBuildingSystemDrafts final
    : public ListenerHandlerSingleton<TeamBuildingSystemDrafts, IStateHandler<State::TeamBuildingDrafts>,
                                      IStateDataHandler<State::TeamBuildingDrafts>,
                                      IStateReloadHandler<State::TeamBuildingDrafts>> {
public:
    engine::Ref<DraftView> ContentComponent;  // null while the screen isn't loaded
    bool ReloadTriggered = false;
    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;

    bool NeedsRefresh() const;                      // a notice has expired, or a new one is due
    void CheckForReloadDrafts(bool useTransition);  // call this when a notice expires
    void RefreshContent();
    void ShowRewards(DraftPanel& panel);

    bool ShouldReload() override;
    engine::Routine Reload() override;
    engine::Routine LoadStateData() override { return LoadDrafts(); }
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::TeamBuildingDrafts, State::Type previousState) override;
    void OnExitState(State::TeamBuildingDrafts, State::Type nextState) override;

    DESCRIBE(TeamBuildingSystemDrafts, base(engine::Component), optional(SafeZoneScaler))

private:
    engine::Routine LoadDrafts();
    engine::Routine ReloadDrafts(bool useTransition);
};

}  // namespace game

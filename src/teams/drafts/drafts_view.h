#pragma once
// The notice board: what hangs there today, this week, and until somebody answers. The screen is
// State::TeamBuildingDrafts, its template "drafts/board"; a notice is a DraftPanel. From there the player comes to a
// letter (see teams/team_building_system_select.h), and back to where he was.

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
    std::vector<engine::Ref<engine::Object>> ListHeadingRoots, ListRoots;  // by DraftType
    engine::Ref<engine::ScrollView> DraftScroll;
    engine::Ref<engine::Object> ComingSoonObject;  // where there is much room left
    engine::Ref<DraftRewardPopup> RewardPopup;

    std::vector<engine::Ref<DraftPanel>> Drafts;
    const ContentTBDraftData* CurrentDraft = nullptr;  // that was tapped last, or that the player comes back from

    engine::Routine Initialise();
    void Cleanup();
    void Show(bool preserveCurrentDraft);
    void Hide() { GetObject()->SetActive(false); }
    void RefreshPanels();
    bool ShowsAllHeld() const;  // each notice of the player hangs there, as it is now
    void OnDraftPressed(DraftPanel& panel, bool forceOn);
    void GoToDraft(const engine::Object* section) { Center(section); }
    void GoToChallenge(const engine::Object* section) { Center(section); }
    void AlignScroll();  // to the current one
    engine::Routine AddNewDraft(std::shared_ptr<PlayerTBDraftData> held);

    DESCRIBE(DraftView, base(engine::Component), base(StateCameras),
             fields(DraftPrefab, DraftChallengeContentPrefab, SafeZone, ListHeadingRoots, ListRoots, DraftScroll,
                    ComingSoonObject, RewardPopup))

private:
    DraftPanel* AddPanel(const ContentTBDraftData& content);
    engine::Routine AddLocked(const ContentTBDraftData& content);
    void Center(const engine::Object* section);
    bool GoBackTo(const ContentTBDraftData* draft);

    int turn_ = 0;  // of those that hang up notices
};

class TeamBuildingSystemDrafts final
    : public ListenerHandlerSingleton<TeamBuildingSystemDrafts, IStateHandler<State::TeamBuildingDrafts>,
                                      IStateDataHandler<State::TeamBuildingDrafts>,
                                      IStateReloadHandler<State::TeamBuildingDrafts>> {
public:
    engine::Ref<DraftView> ContentComponent;  // while it is loaded
    bool ReloadTriggered = false;
    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;

    bool NeedsRefresh() const;                      // some notices have gone, or others have come
    void CheckForReloadDrafts(bool useTransition);  // to be called when the time of one is over
    void RefreshContent();
    void ShowRewards(DraftPanel& panel);

    bool ShouldReload() override;
    engine::Routine Reload() override;
    engine::Routine LoadStateData() override { return LoadDrafts(); }
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::TeamBuildingDrafts, State::Type previousState) override;
    void OnExitState(State::TeamBuildingDrafts, State::Type nextState) override;

    DESCRIBE(TeamBuildingSystemDrafts, base(engine::Component), fields(SafeZoneScaler))

private:
    engine::Routine LoadDrafts();
    engine::Routine ReloadDrafts(bool useTransition);
};

}  // namespace game

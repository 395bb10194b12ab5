/*
 * Builds the notice board from the notices that the player holds and those locked behind others,
 * and keeps it in step with the player's data. TeamBuildingSystemDrafts runs the screen: it renews
 * the player's notices if needed, then DraftView::Initialise() creates the panels, and Show()
 * brings them up to date when the screen is entered. CurrentDraft remembers the notice to go back
 * to after a letter. Loading suspends, so turn_ and repeated tests of ContentComponent catch a
 * screen that was left or reloaded meanwhile.
 */
#include "teams/drafts/drafts_view.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise.h"
#include "core/optional_parts.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_data.h"
#include "engine/base/contains.h"
#include "engine/scene/template.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/layout.h"
#include "frame/nav_bar_view.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "teams/drafts/draft_rules.h"
#include "teams/team_building_system_select.h"
#include "ui/controls/screen_fitting.h"

namespace game {

using engine::Ref;
using engine::Routine;

SYSTEM(TeamBuildingSystemDrafts)
REGISTER(DraftView)

namespace {

const auto& Held() {
    return DataLayer::Instance()->PlayerDrafts;
}

// Whether the board shows this notice as locked, because the player has to answer other ones first.
bool MustAnswerOthersFirst(const ContentTBDraftData& draft, const UserData& user) {
    // Just normal notices that are available and not persistent can be locked. With Prerequisites
    // {4, 7} and only 4 in CompletedDrafts, 7 is still missing and the result is true. Without
    // prerequisites, any_of finds nothing and the result is false.
    if (draft.DraftType != DraftType::Normal || draft.Persistent || !draft.Available()) return false;
    return std::ranges::any_of(draft.Prerequisites,
                               [&](unsigned pid) { return !engine::Contains(*user.CompletedDrafts, pid); });
}

}  // namespace

// ---- Notices on the board ----

DraftPanel* DraftView::AddPanel(const ContentTBDraftData& content) {
    // The type picks the list and its heading by index. Initialise() has hidden them, so a section
    // appears when it gets its first notice and stays hidden without one. A type without a list
    // gives null, and the callers then skip the notice.
    const size_t type = size_t(content.DraftType);
    if (!DraftPrefab || type >= ListRoots.size()) return nullptr;
    SetShown(ListRoots[type], true);
    if (type < ListHeadingRoots.size()) SetShown(ListHeadingRoots[type], true);
    return engine::Copy(DraftPrefab, ListRoots[type].Get());
}

// The record is taken by value, so it stays alive while pictures load, even if the player loses
// the notice meanwhile.
Routine DraftView::AddNewDraft(std::shared_ptr<PlayerTBDraftData> held) {
    const ContentTBDraftData* content = held->Content();
    const Ref<DraftPanel> panel = content ? AddPanel(*content) : nullptr;
    if (!panel) co_return;
    const Ref<engine::Object> challenges = engine::Copy(DraftChallengeContentPrefab, panel->GetObject()->Parent());
    // The panel is listed before Setup() can suspend, so a Cleanup() during the loading finds and
    // destroys it.
    Drafts.push_back(panel);
    if (panel->Button) panel->Button->Clicked.Add(this, [this, panel] { OnDraftPressed(*panel, false); });
    co_await panel->Setup(held, challenges);
}

Routine DraftView::AddLocked(const ContentTBDraftData& content) {
    const Ref<DraftPanel> panel = AddPanel(content);
    if (!panel) co_return;
    Drafts.push_back(panel);
    co_await panel->SetupLocked(content);
}

// While pictures are loading, this function may be called again, or the player may leave. The older call stops then.
Routine DraftView::Initialise() {
    const Ref<DraftView> self = this;
    const int turn = ++turn_;
    for (const auto* roots : {&ListRoots, &ListHeadingRoots})
        for (const Ref<engine::Object>& root : *roots) SetShown(root, false);
    for (const auto& [pid, content] : ContentLayer::GetTableContents<ContentTBDraftData>()) {
        // Tested after each wait, before the view is used again. self comes first because turn_
        // belongs to the view, which may be gone. If one call holds turn 1 and a later one raises
        // turn_ to 2, the first ends here.
        if (!self || turn != turn_) co_return;
        if (const auto held = Held().Find(pid))
            co_await AddNewDraft(held);
        else if (MustAnswerOthersFirst(*content, *DataLayer::Instance()->UserGameData))
            co_await AddLocked(*content);
    }
}

void DraftView::Cleanup() {
    // Raising turn_ ends an Initialise() that is still waiting. The list is emptied before the
    // panels are destroyed, so Drafts doesn't hold dead ones in between.
    ++turn_;
    for (const Ref<DraftPanel>& panel : std::exchange(Drafts, {})) {
        if (!panel) continue;
        panel->Cleanup();
        panel->GetObject()->Destroy();
    }
}

void DraftView::RefreshPanels() {
    std::erase_if(Drafts, [](const Ref<DraftPanel>& panel) {
        // A panel goes if it or its content is missing, or if the player no longer holds its
        // notice. A panel without player data has nothing to lose and stays.
        const bool is_gone =
            !panel || !panel->DraftContent || (panel->PlayerDraftData && !Held().ContainsKey(panel->DraftContent->PID));
        if (is_gone && panel) {
            panel->Cleanup();
            panel->GetObject()->Destroy();
        }
        return is_gone;
    });
    // Runs after the removal, because it uses the panels without testing them.
    for (const Ref<DraftPanel>& panel : Drafts) panel->Refresh();
}

// New notices may have come while the player read a letter: with a new day, or because they have answered that letter.
bool DraftView::ShowsAllHeld() const {
    // A notice that comes back with another expiry counts as not shown, though its content is the
    // same. Held notices without content are passed over, as AddNewDraft() makes no panel for
    // them.
    return std::ranges::all_of(Held().List(), [this](const auto& held) {
        return !held->Content() || std::ranges::any_of(Drafts, [&held](const Ref<DraftPanel>& panel) {
            const auto& shown = panel->PlayerDraftData;
            return shown && panel->DraftContent == held->Content() && shown->Expiry == held->Expiry;
        });
    });
}

// ---- Opening, folding and scrolling ----

void DraftView::Show(bool preserveCurrentDraft) {
    GetObject()->SetActive(true);
    // Comes before the count below, so that removed notices no longer count.
    RefreshPanels();
    if (!preserveCurrentDraft && DraftScroll) DraftScroll->SetNormalizedPosition({0, 1});
    if (ComingSoonObject) {
        constexpr size_t kMinDraftsWithoutNote = 3;
        ComingSoonObject->SetSiblingIndex(int(ComingSoonObject->Parent()->Children().size()) - 1);
        ComingSoonObject->SetActive(Drafts.size() < kMinDraftsWithoutNote);
        const std::string words = Drafts.empty() ? "LOC_DRAFTS_EMPTY" : "LOC_DRAFTS_MORE";
        ComingSoonObject->Part<engine::Text>("Title").SetContent(Localise(words));
        ComingSoonObject->Part<engine::Text>("Message").SetContent(Localise(words + "_INFO"));
    }
    SetBadge(IGNType::NewDraftAvailable, false);
    // After a letter, the board returns to the notice tapped last; a newly loaded board has none
    // yet and takes the letter's. If that notice is gone, or the player came another way,
    // CurrentDraft is forgotten.
    if (preserveCurrentDraft &&
        GoBackTo(CurrentDraft ? CurrentDraft : TeamBuildingSystemSelect::Instance()->CurrentDraft))
        return;
    CurrentDraft = nullptr;
}

// Scrolls to the task whose letter the player has just closed. Returns false if its notice is no longer on the board.
bool DraftView::GoBackTo(const ContentTBDraftData* draft) {
    const auto found = std::ranges::find_if(
        Drafts, [draft](const Ref<DraftPanel>& panel) { return draft && panel->DraftContent == draft; });
    if (found == Drafts.end()) return false;
    DraftPanel& panel = **found;
    // With a single task, OnDraftPressed() would open the letter again, so the notice is just
    // scrolled to. Otherwise the tasks are unfolded first, so that the one to scroll to has its
    // place in the layout; forceOn keeps an open list from folding.
    if (draft->ChallengePIDS.size() != 1) {
        OnDraftPressed(panel, true);
        const auto* challenge = TeamBuildingSystemSelect::Instance()->CurrentChallenge;
        for (const Ref<DraftChallengePanel>& task : panel.Challenges)
            if (task->ChallengeContent == challenge) return GoToChallenge(task->GetObject()), true;
    }
    GoToDraft(panel.GetObject());
    return true;
}

void DraftView::OnDraftPressed(DraftPanel& panel, bool forceOn) {
    if (!panel.DraftChallenges) return;
    CurrentDraft = panel.DraftContent;
    if (CurrentDraft->ChallengePIDS.size() == 1) return panel.OpenLetter();
    // The second tap of a double tap is dropped, as it would undo the first.
    if (!forceOn && engine::Input::IsDoubleTap()) return;
    panel.DraftChallenges->SetActive(forceOn || !panel.DraftChallenges->ActiveSelf());
    if (DraftScroll && DraftScroll->Content()) engine::Layout::RebuildNow(DraftScroll->Content().Get());
}

// Scrolls the section to the middle of the screen, or as near to it as the ends of the list allow.
void DraftView::Center(const engine::Object* section) {
    const auto* rect = section ? engine::RectTransform::Of(section) : nullptr;
    if (!DraftScroll || !DraftScroll->Content()) return;
    engine::RectTransform& content = *DraftScroll->Content();
    engine::Layout::RebuildNow(&content);
    const float window = DraftScroll->Viewport()->Size().y;
    float offset = 0;
    if (rect) {
        const float middle = content.LocalPoint(rect->OnScreen() * rect->Area().Center()).y;
        // The distance from the top of the content to the middle of the section, less half the
        // window. With a content of 2000 and a window of 800, a middle at 900 gives 500; one at
        // 150 gives 0, and one at 1900 gives 1200, the furthest possible. Without a section, the
        // offset stays 0.
        offset =
            std::clamp(content.Area().Top() - middle - window / 2, 0.0f, std::max(content.Size().y - window, 0.0f));
    }
    content.SetAnchoredPosition({content.AnchoredPosition().x, offset});
    DraftScroll->StopMovement();
    if (!NavBarView::IsNull()) SetShown(NavBarView::Instance()->ScrollBG, offset > 0);
}

void DraftView::AlignScroll() {
    const auto current = std::ranges::find_if(
        Drafts, [this](const Ref<DraftPanel>& panel) { return panel->DraftContent == CurrentDraft; });
    if (current != Drafts.end() && DraftScroll) DraftScroll->ScrollTo((*current)->GetObject());
}

// ---- The screen ----

Routine TeamBuildingSystemDrafts::LoadDrafts() {
    ContentComponent = ScreenContent<DraftView>(State::TeamBuildingDrafts());
    if (!ContentComponent) co_return;
    if (SafeZoneScaler && ContentComponent->SafeZone) {
        SafeZoneScaler->SafeRect = ContentComponent->SafeZone;
        SafeZoneScaler->ManualStart();
    }
    // Renewed first, since Initialise() builds the panels from the player's notices. The screen
    // may be unloaded during the wait, hence the second test of ContentComponent.
    if (NeedsRefresh()) co_await DataLayer::Instance()->RefreshDrafts();
    if (ContentComponent) co_await ContentComponent->Initialise();
}

Routine TeamBuildingSystemDrafts::UnloadStateData() {
    if (ContentComponent) ContentComponent->Cleanup();
    ContentComponent = nullptr;
    co_return;
}

Routine TeamBuildingSystemDrafts::Reload() {
    // The old panels stay until the new data is there. NeedsRefresh() isn't asked, because
    // ShouldReload() also wants a reload when the data is right but the board lags behind it.
    co_await DataLayer::Instance()->RefreshDrafts();
    if (!ContentComponent) co_return;
    ContentComponent->Cleanup();
    co_await ContentComponent->Initialise();
}

void TeamBuildingSystemDrafts::OnEnterState(State::TeamBuildingDrafts, State::Type previousState) {
    if (ContentComponent) ContentComponent->Show(previousState == State::TeamBuildingSelect());
}

void TeamBuildingSystemDrafts::OnExitState(State::TeamBuildingDrafts, State::Type) {
    if (ContentComponent) ContentComponent->Hide();
}

// ---- Expired and new notices ----

bool TeamBuildingSystemDrafts::NeedsRefresh() const {
    const auto& held = Held().List();
    if (std::ranges::any_of(held, [](const auto& draft) { return !draft->Content() || !draft->Available(); }))
        return true;
    return std::ranges::any_of(ContentLayer::GetTableContents<ContentTBDraftData>(), [](const auto& entry) {
        return !Held().ContainsKey(entry.first) &&
               TeamBuildingSystemUtils::IsOnOffer(*entry.second, *DataLayer::Instance()->UserGameData);
    });
}

bool TeamBuildingSystemDrafts::ShouldReload() {
    return NeedsRefresh() || (ContentComponent && !ContentComponent->ShowsAllHeld());
}

void TeamBuildingSystemDrafts::CheckForReloadDrafts(bool useTransition) {
    if (!StateManager::IsState<State::TeamBuildingDrafts>() || StateManager::IsChangingState()) return;
    if (ReloadTriggered || !NeedsRefresh()) return;
    // Set before the reload starts, so that several countdowns ending together start one reload,
    // not several.
    ReloadTriggered = true;
    Start(ReloadDrafts(useTransition));
}

Routine TeamBuildingSystemDrafts::ReloadDrafts(bool useTransition) {
    if (useTransition) co_await ScreenTransition::Instance()->StartIntro();
    co_await Reload();
    // If the player has left during the wait, the board must not appear over the next screen. The
    // outro still runs, to end the transition that was begun.
    if (ContentComponent && StateManager::IsState<State::TeamBuildingDrafts>()) ContentComponent->Show(false);
    if (useTransition) co_await ScreenTransition::Instance()->StartOutro();
    ReloadTriggered = false;
}

void TeamBuildingSystemDrafts::RefreshContent() {
    if (ContentComponent) ContentComponent->RefreshPanels();
}

void TeamBuildingSystemDrafts::ShowRewards(DraftPanel& panel) {
    if (!panel.DraftContent || !ContentComponent) return;
    if (!panel.IsMonster) {
        if (ContentComponent->RewardPopup)
            ContentComponent->RewardPopup->Show(*panel.DraftContent, panel.PlayerDraftData);
        return;
    }
    NoteMonsterSeen(panel.MonsterData->TID);
    if (MonsterInfoPanel* info = GlobalMonsterInfo::Panel())
        info->Show(panel.MonsterData, MonsterInfoPanel::InfoState::MonsterCollection,
                   InfoRuneSlot::SlotMode::FakeMonster, false, nullptr);
}

}  // namespace game

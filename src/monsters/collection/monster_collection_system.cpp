/*
 * Runs the content that five screens share: it is loaded once, counted by loads_, and torn down
 * when the last of them unloads. Each OnEnterState() opens the parts its screen needs, sets the
 * filters where it uses the grid, and ends in SetState(), which switches between creatures and
 * register and can rebuild the list. The matching OnExitState() closes the view and undoes what
 * would disturb the next screen. Changes of teams, stash and collection arrive through observers
 * and events that Initialise() registers. The last part checks for room and leads the player to a
 * screen where creatures can be given up.
 */
#include "monsters/collection/monster_collection_system.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/stash.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/filter_bits.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"
#include "engine/scene/template.h"
#include "frame/action_wait_system.h"
#include "map/hub/hub_controller.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/view/monster_dex.h"
#include "monsters/view/monster_info_panel.h"
#include "navigation/busy.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "notify/message_system.h"
#include "teams/team_panels.h"
#include "ui/popups/generic_popup_canvas.h"
#include "ui/popups/information_pop_up.h"

namespace game {

using engine::Routine;
using engine::Until;

SYSTEM(MonsterCollectionSystem)

// ---- Loading: once for all five screens ----

Routine MonsterCollectionSystem::LoadStateData() {
    // Counted before the first wait, so that another screen unloading in the meantime doesn't tear
    // down what this one is loading.
    ++loads_;
    const engine::Ref<StateRootComponent> root = StateManager::Instance()->GetRoot(State::MonsterCollection());
    if (root) co_await root->LoadAsync(false);
    // Another of the five screens may have begun to load the same root, so the flag is checked as
    // well. A missing root doesn't block the wait.
    co_await Until([root] { return !root || !root->IsLoading; });
    ContentComponent = ScreenContent<MonsterCollectionView>(State::MonsterCollection());
    co_await Until([] { return DataLayer::Instance()->DataLoadFinished<MonsterInitData>(); });
    // Screens can load at overlapping times. The first one starts Initialise(), which sets
    // Initialising before its first wait; the others skip it and wait below for the same result.
    if (!Initialised && !Initialising) Start(Initialise());
    co_await Until([this] { return Initialised; });
}

Routine MonsterCollectionSystem::Initialise() {
    if (Initialised) co_return;
    Initialising = true;
    // The observers and the first list need the player's records, so nothing is registered before
    // these exist.
    co_await Until([] { return DataLayer::UserDataInitialised; });
    // Whatever is registered from here on must be removed in UnloadStateData(), or a second load
    // would register it twice.
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    DataLayer::Instance()->RegisterDataTypeObserver<UserPvPData>(this);
    MonsterCollection::Instance()->JoinedEvent.Add(this, [this] {
        UpdateFilteredList();
        if (ICollectionGuest* guest = Guest()) guest->OnLockChanged();  // the guest has lists of its own
    });
    // New stones and tokens only change what the tiles show, so the list keeps its scroll position.
    StashClaimed.Add(this, [this] {
        HideSelecters();  // the marks on their buttons depend on the stones
        if (State == CollectionState::MonsterDex)
            UpdateFilteredList();
        else if (ContentComponent && ContentComponent->ConveyorGrid)
            ContentComponent->ConveyorGrid->RefreshContent();
        CheckMonsterDexHatchAvailable();
        if (TeamsPanelComponent && TeamsPanelComponent->TeamPanel)
            for (const auto& place : TeamsPanelComponent->TeamPanel->TeamMemberPanels)
                if (place) place->UpdateInfo();
    });
    if (MonsterCollectionView* view = ContentComponent.Get()) {
        if (view->SelecterTemplate) {
            // Two copies of one template, so that a creature in the list and a member of the team
            // each have a selecter of their own. UnloadStateData() destroys both.
            Selecter = engine::Copy(view->SelecterTemplate, view->GetObject());
            TeamMemberSelecter = engine::Copy(view->SelecterTemplate, view->GetObject());
            Selecter->GetObject()->SetName("MonSelecter");
            TeamMemberSelecter->GetObject()->SetName("TeamSelecter");
            HideSelecters();
        }
        // The grid is given its number of items when it is initialised, so the list must be built
        // first.
        FilteredList = GetFilteredList();
        if (view->ConveyorGrid) view->ConveyorGrid->Initialise(int(FilteredList.size()));
        if (view->DexContent) view->DexContent->Initialise();
        DexList = GetEncyclopediaList();
        view->RefreshMonsterDexCount(int(DexList.size()));
        if (view->MonsterFilterBar) view->MonsterFilterBar->Initialise();
    }
    // Set at the very end, since LoadStateData() waits for it. It is set without a view too, or
    // that wait would never finish.
    Initialised = true;
    Initialising = false;
}

Routine MonsterCollectionSystem::UnloadStateData() {
    // Only the last screen tears down. With two screens loaded, the first call takes loads_ from 2
    // to 1 and returns; the second takes it to 0 and goes on. Each load therefore needs exactly
    // one unload.
    if (--loads_ > 0) co_return;
    // The singletons may already be gone, for instance when the game shuts down, so each is
    // checked before it is used.
    if (!DataLayer::IsNull()) {
        DataLayer::Instance()->DeregisterDataTypeObserver<UserData>(this);
        DataLayer::Instance()->DeregisterDataTypeObserver<UserPvPData>(this);
        StashClaimed.RemoveAll(this);
    }
    if (!MonsterCollection::IsNull()) MonsterCollection::Instance()->JoinedEvent.RemoveAll(this);
    for (const auto& selecter : {Selecter, TeamMemberSelecter})
        if (selecter) selecter->GetObject()->Destroy();
    // Both flags are cleared so that the next load runs Initialise() again for the new content.
    Initialised = Initialising = false;
    TeamsPanelComponent = nullptr;
    ContentComponent = nullptr;
    if (StateRootComponent* root = StateManager::Instance()->GetRoot(State::MonsterCollection())) root->Unload();
    MonsterFactory::Instance()->ClearUnreferencedMonsters();
    // Set directly, not through SetState(): the view has been let go, and no listener needs an
    // event for it.
    State = CollectionState::OwnedMonsters;
    co_return;
}

// ---- The two views: the player's creatures and the register ----

void MonsterCollectionSystem::SetState(CollectionState state, bool updateList) {
    // State comes first because listeners of the event and UpdateFilteredList() below read it.
    // Both steps happen even without a view.
    State = state;
    CollectionStateChangedEvent.Raise();
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    const bool owned = state == CollectionState::OwnedMonsters,
               is_home = StateManager::IsState<State::MonsterCollection>();
    if (view->MonsterCount) view->MonsterCount->GetObject()->SetActive(owned);
    if (view->MonsterDexCount) view->MonsterDexCount->GetObject()->SetActive(!owned);
    if (view->CollectionViewBG) view->CollectionViewBG->SetColor(owned ? view->CollectionColor : view->DexColor);
    // Hidden for now; UpdateFilteredList() shows it again if the new list is empty.
    SetShown(view->SortResultsEmpty, false);
    HideSelecters();
    // Drafts show lists of their own, so the grid stays hidden there even for the player's
    // creatures.
    if (view->ScrollView)
        view->ScrollView->GetObject()->SetActive(owned && !StateManager::IsState<State::TeamBuildingSelect>());
    if (view->DexContent) view->DexContent->GetObject()->SetActive(!owned);
    // Only these two screens show the filter bar and a team beside a list that can give way to the
    // register. On the others, the parts chosen by Open() are left alone.
    if (is_home || StateManager::IsState<State::TeamBuildingPvP>()) {
        SetShown(view->FilterBarAnchor, owned);
        SetShown(is_home ? view->TeamAnchor : view->PvPAnchor, owned);
    }
    view->PlaceList();
    if (owned) {
        MonsterCollectionShownEvent.Raise();
    } else {
        if (view->DexContent) view->DexContent->Refresh();
        MonsterDexShownEvent.Raise();
    }
    if (TeamsPanelComponent && TeamsPanelComponent->TeamPanel)
        for (const auto& place : TeamsPanelComponent->TeamPanel->TeamMemberPanels)
            if (place) place->ShowInstructionText(owned);
    // Screens that fill their own lists pass false. For the others this comes after State and the
    // visible parts are set, as the rebuild depends on State.
    if (updateList) UpdateFilteredList();
    if (view->MonsterCollectionCapacity) view->MonsterCollectionCapacity->SetActive(owned && is_home);
}

// ---- The five screens that use the collection ----

void MonsterCollectionSystem::ShowTeam(const engine::Ref<engine::Object>& anchor) {
    // If there is no anchor, or no panel below it, the reference becomes null and HasTeam()
    // returns false.
    TeamsPanelComponent = anchor ? anchor->GetInChildren<TeamsPanel>(true) : nullptr;
    if (!TeamsPanelComponent) return;
    // The panel may still hold the places of an earlier visit, so it is emptied before it is
    // filled again.
    TeamsPanelComponent->CleanUp();
    Start(TeamsPanelComponent->Initialise());
}

void MonsterCollectionSystem::EnterTeamScreen(const engine::Ref<engine::Object>& anchor, CollectionState state) {
    // Drops what the last screen excluded and what the player had chosen in the filter bar; only
    // the tutorial's bits remain. ContentComponent isn't checked here, so callers must have done
    // it.
    StateFilter = 0;
    ExclusionFilterBits = PersistentFilter;
    if (ContentComponent->MonsterFilterBar) ContentComponent->MonsterFilterBar->Refresh(PersistentFilter);
    // Must come before SetState(), which goes through the places of TeamsPanelComponent.
    ShowTeam(anchor);
    SetState(state, true);
}

// The content may be gone by the time a screen is left, hence the checks. TeamsPanelComponent is
// emptied but not reset to null.
void MonsterCollectionSystem::LeaveTeamScreen() {
    HideSelecters();
    CancelMonsterToken();
    ResetContentRect();
    if (TeamsPanelComponent) TeamsPanelComponent->CleanUp();
    if (ContentComponent) ContentComponent->Close();
}

void MonsterCollectionSystem::OnEnterState(State::MonsterCollection, State::Type previousState) {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    view->Open({&view->TeamAnchor, &view->TabsAnchor, &view->FilterBarAnchor});
    SetShown(view->GachaBanner, IsGachaOpen());
    // After hatching outside a tutorial, for tokens from the bag, and on the way back from where the map has tokens,
    // the register opens. Otherwise the player's creatures are shown, even if the register was open last.
    const int searched = StateManager::Page();  // the species whose tokens the player was looking for; -1: none
    if (searched != -1) InventoryItemPID = unsigned(searched);
    // The page is used up here, or the next visit would open the same species again.
    StateManager::SetPage(-1);
    // std::exchange stands first in the || so that it always runs and clears IsFromBag; after a
    // true operand it would be skipped. Species 0 needs the test of searched: page 0 gives
    // InventoryItemPID 0, yet has_species is true because 0 isn't -1.
    const bool from_egg = previousState == State::Hatch() && !IsTutorialRunning(),
               has_species = std::exchange(IsFromBag, false) || InventoryItemPID != 0 || searched != -1;
    EnterTeamScreen(view->TeamAnchor,
                    from_egg || has_species ? CollectionState::MonsterDex : CollectionState::OwnedMonsters);
    // Opens the species only after EnterTeamScreen() has switched to the register and filled
    // DexList.
    if (has_species) OpenMonsterDex();
}

void MonsterCollectionSystem::OnExitState(State::MonsterCollection, State::Type) {
    // The screens share State, so the register must not stay chosen for the next one.
    State = CollectionState::OwnedMonsters;
    LeaveTeamScreen();
}

void MonsterCollectionSystem::OnEnterState(State::TeamBuildingPvP, State::Type) {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    view->Open({&view->PvPAnchor, &view->TabsAnchor, &view->FilterBarAnchor});
    UserPvPData& arena = *DataLayer::Instance()->PvPData;
    // Set before EnterTeamScreen() starts the team panel, so that the visit begins with the active
    // team and not with the one looked at last.
    arena.PvPTeamData.CurrentTeamIndex = arena.active_team;
    EnterTeamScreen(view->PvPAnchor, CollectionState::OwnedMonsters);
}

void MonsterCollectionSystem::OnExitState(State::TeamBuildingPvP, State::Type) {
    LeaveTeamScreen();
}

void MonsterCollectionSystem::OnEnterState(State::Conversion, State::Type) {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    view->Open({&view->FactionAnchor, &view->FilterBarAnchor});
    // This screen has its own words for an empty list. OnExitState() puts the usual ones back,
    // since the view is shared.
    view->SayWhenEmpty("LOC_SORT_NODONATE");
    if (view->MonsterFilterBar) view->MonsterFilterBar->Refresh(0);
    // The masks are joined, so one matching bit is enough to leave a creature out: a member of an
    // arena team can't be donated even if it is in no other team.
    StateFilter = UtilityMethods::GetTeamBitAsFilter() | UtilityMethods::GetPvPTeamBitAsFilter() |
                  UtilityMethods::GetNonConsumableBitAsFilter() | UtilityMethods::GetEnlistedBitAsFilter();
    // StateFilter is kept apart from the full mask, so that these bits can be added again when the
    // player changes the filter.
    ExclusionFilterBits = StateFilter | PersistentFilter;
    SetState(CollectionState::OwnedMonsters, true);
}

void MonsterCollectionSystem::OnExitState(State::Conversion, State::Type) {
    StateFilter = 0;  // otherwise the list for upgrades would leave out members of teams
    if (!ContentComponent) return;
    ContentComponent->SayWhenEmpty("LOC_SORT_NOMATCH");
    ContentComponent->Close();
}

// The screen of a draft has lists of its own, so SetState() hides the grid. If no draft is open,
// TeamBuildingSystemSelect sends the player back.
void MonsterCollectionSystem::OnEnterState(State::TeamBuildingSelect, State::Type) {
    MonsterCollectionView* view = ContentComponent.Get();
    // With a guest but no draft, the content isn't even opened.
    if (!view || (guest_ && !guest_->Challenge())) return;
    view->Open({&view->DraftsAnchor});
    view->SayWhenEmpty("LOC_CHALLENGE_EMPTY");
    ShowTeam(view->DraftsAnchor);
    // No update: the guest supplies the lists, and rebuilding the hidden grid would be wasted
    // work.
    SetState(CollectionState::OwnedMonsters, false);
}

void MonsterCollectionSystem::OnExitState(State::TeamBuildingSelect, State::Type) {
    if (ContentComponent) ContentComponent->SayWhenEmpty("LOC_SORT_NOMATCH");
    LeaveTeamScreen();
}

// The lists of this screen are filled by the UpgradeSystem.
void MonsterCollectionSystem::OnEnterState(State::Upgrade, State::Type) {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    view->Open({&view->FilterBarAnchor});
    // The grid's list isn't rebuilt here, for the same reason as with drafts. No team is shown
    // either, so TeamsPanelComponent keeps its last value.
    SetState(CollectionState::OwnedMonsters, false);
}

void MonsterCollectionSystem::OnExitState(State::Upgrade, State::Type) {
    ResetContentRect();
    if (ContentComponent) ContentComponent->Close();
}

void MonsterCollectionSystem::ResetContentRect() {
    MonsterCollectionView* view = ContentComponent.Get();
    if (!view) return;
    // The braces hold the creatures' list and the register's. Either may be null and is then
    // skipped.
    for (engine::ScrollView* list :
         {view->ScrollView.Get(), view->DexContent ? view->DexContent->Get<engine::ScrollView>() : nullptr}) {
        if (!list) continue;
        // Stopped first, or a list that is still gliding would move away from the top again.
        list->StopMovement();
        list->SetNormalizedPosition({0, 1});
    }
    // The grid reuses its tiles while scrolling, so it must be reset along with the scroll
    // position.
    if (view->ConveyorGrid) view->ConveyorGrid->ResetConveyor();
}

void MonsterCollectionSystem::ScrollToTop() {
    ResetContentRect();
}

Routine MonsterCollectionSystem::RefreshTeamPanel() {
    if (!TeamsPanelComponent) co_return;
    TeamsPanelComponent->CleanUp();
    // Unlike ShowTeam(), this waits for the panel, so a caller that awaits the routine goes on
    // with the places filled.
    if (TeamsPanelComponent->TeamPanel) co_await TeamsPanelComponent->TeamPanel->Initialise();
}

void MonsterCollectionSystem::ShowTeamMonsters(bool show) {
    if (!TeamsPanelComponent || !TeamsPanelComponent->TeamPanel) return;
    for (const auto& place : TeamsPanelComponent->TeamPanel->TeamMemberPanels)
        if (place) place->GetObject()->SetActive(show);
}

bool MonsterCollectionSystem::IsGachaOpen() {
    return FeatureController::IsPlaceOpen(State::Gacha());
}

void MonsterCollectionSystem::GoToGacha() {
    // Asks again, so a call while the place is closed does nothing.
    if (IsGachaOpen()) StateManager::ChangeState<State::Gacha>();
}

// ---- Changes of the player's records ----

void MonsterCollectionSystem::OnTeamChanged() {
    HideSelecters();  // their buttons depend on the team
    UpdateSelectedOnMonsters();
    if (TeamsPanelComponent) TeamsPanelComponent->UpdateTeamRating();
}

void MonsterCollectionSystem::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Other players' records can raise this event too. Comparing addresses lets only the player's
    // own record through.
    if (&e.Data != UtilityMethods::User().get()) return;
    if (e.Property == "monster_count" && ContentComponent && ContentComponent->ConveyorGrid)
        ContentComponent->ConveyorGrid->TotalItems = e.Data.monster_count;  // until the list is rebuilt
    // The names must match exactly: it is "teams" here but "Teams" in UserPvPData. A name that
    // differs only in case would be ignored without an error.
    if (e.Property == "teams" || e.Property == "active_team") OnTeamChanged();
}

void MonsterCollectionSystem::HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) {
    if (e.Property == "Teams" || e.Property == "active_team") OnTeamChanged();
}

// ---- Room for more creatures ----

// The message waits until the game is idle on the map or in the town.
void ShowCollectionFull(const std::string& name) {
    // A free function has no component of its own to run the routine, so MonsterCollection runs
    // it. The name is captured by value, because the caller's string may be gone when the message
    // appears.
    MonsterCollection::Instance()->Start(ActionWaitSystem::WaitForOption(
        ActionWaitSystem::Option::All_MapOrHub,
        [name] {
            InformationPopUp::ShowInfoPopUp("LOC_MONSTERCOLLECTIONFULL_TITLE",
                                            Localise("LOC_MONSTERCOLLECTIONFULL_WAITS", name), InformationType::Neutral,
                                            false);
        },
        0));
}

bool MonsterCollectionSystem::IsMonsterCollectionSpaceAvailable(int monsterCount) {
    // The limit itself is still allowed: with a limit of 100 and 98 creatures, 2 more fit but 3
    // don't.
    return monsterCount + UtilityMethods::User()->monster_count <= Global::GConfig->MonsterStorageLimit;
}

bool MonsterCollectionSystem::CanAddMonster(bool showPopup, int monsterCount, std::function<void()> OnClosePopup) {
    // OnClosePopup is not called on this path or the next; it belongs to the pop-up's button
    // alone.
    if (IsMonsterCollectionSpaceAvailable(monsterCount)) return true;
    if (!showPopup) return false;
    const int room = UtilityMethods::GetMonsterCollectionSpace();  // above 0: enough for some of the creatures
    // With room for 2 and 5 creatures to add, the title speaks of 2 and the text of the 3 that are
    // too many. Without any room both use the general words.
    GenericPopupCanvas::Instance()->Show(
        room > 0 ? LocaliseCount("LOC_BARN_HAS_ROOM", room) : Localise("LOC_MONSTERCOLLECTIONFULL_TITLE"),
        room > 0 ? LocaliseCount("LOC_BARN_TOO_MANY", monsterCount - room) : Localise("LOC_MONSTERCOLLECTIONFULL_BODY"),
        Localise("LOC_MONSTERCOLLECTIONFULL_BUTTON"),
        [this, OnClosePopup] {
            // Letters and the info panel may cover the very screen that opens below, so close them first.
            MessageSystem::Instance()->Leave();
            if (MonsterInfoPanel* panel = GlobalMonsterInfo::Panel()) panel->Hide();
            // If possible, open a screen where the player can give up creatures: as donations, or for an upgrade.
            const bool has_factions = FeatureController::IsPlaceOpen(State::Conversion());
            // Donations need both the place and the feature. If the place is open but the feature
            // still locked, upgrades are tried next, and then the house in the town is shown
            // instead of its screen.
            if (has_factions && FeatureController::IsFeatureUnlocked(Feature::Faction)) {
                StateManager::ChangeState<State::Conversion>();
            } else if (FeatureController::IsPlaceOpen(State::Upgrade())) {
                StateManager::ChangeState<State::Upgrade>();
            } else if (has_factions) {
                StateManager::ChangeState<State::Hub>();
                // Can start at once, since MoveToHub() itself waits for the change of state to
                // finish.
                Start(MoveToHub());
            } else {
                StateManager::ChangeState<State::MonsterCollection>();
            }
            if (OnClosePopup) OnClosePopup();
        },
        eButtonColorType::Blue);
    // Returned while the pop-up is still open, whatever the player does with it later. The caller
    // must not add the creatures now.
    return false;
}

// Moves the camera to the house that takes donations, and taps it for the player.
Routine MonsterCollectionSystem::MoveToHub() {
    // Both tests are needed: the state may already be the town while the change to it is still
    // running.
    co_await Until([] { return StateManager::IsState<State::Hub>() && !StateManager::IsChangingState(); });
    constexpr float kCameraSpeed = 20, kTapDelay = 0.2f;
    // Waits for the camera to arrive, so that the tap comes when the player can see the house.
    co_await HubController::Instance()->FocusCameraOnBuilding(BuildingType::Faction, kCameraSpeed);
    co_await engine::Seconds(kTapDelay);
    HubController::Instance()->OnTapBuilding(BuildingType::Faction);
}

}  // namespace game

/*
 * Shows one of three panels, sends the player's pick to the server and writes the reply into the
 * player's data. QueuedSelection has to be set before the state is entered, because it decides
 * which panel is visible. The confirm methods all go through Take(), which blocks the input and
 * starts the wait for an answer. The Handle() for the reply stores the result and calls Release(),
 * which ends both.
 */
#include "start/user_selection.h"

#include "content/global.h"
#include "content/loader/data_loader.h"
#include "content/localisation/localise.h"
#include "content/util/object_extensions.h"
#include "core/input_gate.h"
#include "core/record/serialisable_data_list.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "monsters/hatch_system.h"
#include "navigation/busy.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "ui/popups/generic_popup_canvas.h"

using engine::Routine;

namespace game {

SYSTEM(UserSelection)

namespace {

constexpr const char* kCanvas = "SelectionCanvas";

engine::Button& ConfirmButtonOf(const SelectionPanelManager* panels) {
    return *panels->ConfirmButton->Get<engine::Button>();
}

}  // namespace

// ---- The screen ----

Routine UserSelection::LoadStateData() {
    co_await CreateAsync();
}

engine::Async<void> UserSelection::CreateAsync() {
    // This component can be destroyed while the bundle loads. The reference is then null, and no
    // member may be touched after the wait.
    const engine::Ref<UserSelection> self = this;
    const engine::Ref<engine::Object> original =
        co_await DataLoader::LoadAsync<engine::Object>(kCanvas, "SelectionCanvas_bundle", AssetBundleLoadType::Cached);
    if (!original) co_return;
    // The asset has arrived but its owner is gone. It is returned here, since UnloadStateData()
    // does that only when a Canvas was made.
    if (!self) co_return DataLoader::ReturnAsset(kCanvas, true, true, false);
    Canvas = engine::Copy(original, GetObject());
    Canvas->SetActive(true);
    Canvas->Get<engine::Canvas>()->SetWorldCamera(StateManager::Instance()->CurrentUICamera);
    // From here on panel_ is set, which the other methods take as the sign that the screen has
    // been loaded.
    panel_ = Canvas->Get<UserSelectionPanel>();
    ConfirmButtonOf(panel_->CharSelect).Clicked.Add(this, &UserSelection::ConfirmCharSelection);
    ConfirmButtonOf(panel_->MonsterSelect).Clicked.Add(this, &UserSelection::ConfirmSelections);
    ConfirmButtonOf(panel_->FactionSelect).Clicked.Add(this, &UserSelection::ConfirmFactionSelection);
    panel_->Loading->SetActive(false);
    ExtensionMethods::LocaliseAllTexts(Canvas);
}

void UserSelection::OnEnterState(State::UserSelect, State::Type) {
    if (panel_)
        ShowChoice();
    else
        Start(OfferAnotherTry());
}

// The player can't continue without this choice. So the screen is loaded again, however the message is closed.
Routine UserSelection::OfferAnotherTry() {
    // Ends when a load has succeeded or when the player has left the state in some other way.
    while (!panel_ && StateManager::IsState<State::UserSelect>()) {
        GenericPopupCanvas* message = GenericPopupCanvas::Instance();
        message->Show(Localise("LOC_NETWORK_ERROR_HEADER"), Localise("LOC_SELECTION_MISSING"),
                      Localise("LOC_TRY_AGAIN"), {});
        // Gives the message a frame to appear, because the next wait ends as soon as IsShown() is
        // false.
        co_await engine::NextFrame();
        co_await engine::Until([] { return !GenericPopupCanvas::Instance()->IsShown(); });
        co_await CreateAsync();
    }
    if (panel_) ShowChoice();
}

void UserSelection::ShowChoice() {
    // With Mode::Invalid all three panels stay hidden.
    panel_->CharSelect->GetObject()->SetActive(QueuedSelection == Mode::Character);
    panel_->MonsterSelect->GetObject()->SetActive(QueuedSelection == Mode::Monster);
    panel_->FactionSelect->GetObject()->SetActive(QueuedSelection == Mode::Faction);
}

Routine UserSelection::UnloadStateData() {
    if (Canvas) {
        DataLoader::ReturnAsset(kCanvas, true, true, false);
        Canvas->Destroy();
    }
    // Without this, the next visit could show the old choice again if nothing new was queued.
    QueuedSelection = Mode::Invalid;
    co_return;
}

// ---- The choices ----

// Ignores further taps on the button, and all input until the server answers. Returns the index of the chosen panel.
int UserSelection::Take(SelectionPanelManager* panels, void (UserSelection::*confirm)()) {
    // The handler goes first, so a second tap can't send a second request. It isn't added again
    // here: CreateAsync() connects the buttons whenever it makes a new copy of the screen.
    ConfirmButtonOf(panels).Clicked.Remove(this, confirm);
    panels->HideSelection();
    EventSystemSingleton::LimitInput({});
    is_waiting_ = true;
    Start(WaitForAnswer());
    // A panel has to be selected by now, as its index is what the server gets.
    return panels->SelectedPanel()->Index;
}

Routine UserSelection::WaitForAnswer() {
    // Release() ends this wait by clearing is_waiting_.
    co_await WaitForServerResponse([this] { return !is_waiting_; }, "a choice", Global::NetworkTimeOut);
}

void UserSelection::Release() {
    is_waiting_ = false;
    EventSystemSingleton::AllowInput();
}

void UserSelection::ConfirmCharSelection() {
    const int index = Take(panel_->CharSelect, &UserSelection::ConfirmCharSelection);
    DataLayer::Instance()->Start(ScreenTransition::Instance()->StartIntro());
    Dispatcher::Send(MUserSelection::CMsg{.UserID = OrvaneAccounts::UserID(), .GenderIndex = index});
}

Routine UserSelection::Handle(MUserSelection::SMsg reply) {
    DataLayer::Instance()->UserGameData->gender = reply.Gender;
    Release();
    AnalyticsSystem::TrackTutorialStep("CharacterSelect", {{"Gender", std::string(engine::EnumName(reply.Gender))}});
    co_return;
}

void UserSelection::ConfirmSelections() {
    const int index = Take(panel_->MonsterSelect, &UserSelection::ConfirmSelections);
    Dispatcher::Send(MMonsterSelection::CMsg{.UserID = OrvaneAccounts::UserID(), .MonsterIndex = index});
}

Routine UserSelection::Handle(MMonsterSelection::SMsg reply) {
    const std::shared_ptr<UserData> user = DataLayer::Instance()->UserGameData;
    MonsterCollection* collection = MonsterCollection::Instance();
    // Removals come before the additions below, so a creature that the reply both removes and
    // grants is in the collection at the end.
    for (const int muid : reply.MonstersRemoved) collection->RemoveMonsterData(muid);
    for (const unsigned pid : reply.MonsterPIDsRemoved) user->encyclopediaOwned->ClearBit(int(pid));

    const std::string& starters = reply.StartingMonsters.RewardMetaData;
    const auto list = engine::FromJson<SerialisableDataList<MonsterInitData>>(starters, "the first creature");
    // Null if the text can't be read or lists no creature. The rest of the reply is still applied,
    // but the player goes straight to the map.
    const std::shared_ptr<MonsterInitData> first = list && !list->DataList.empty() ? list->DataList.front() : nullptr;
    if (first) {
        for (const auto& monster : list->DataList) collection->AddMonsterData(monster);
        AnalyticsSystem::TrackTutorialStep("MonsterSelect", {{"MonsterPID", unsigned(first->tid)}});
    }

    user->starter_pid = reply.StarterPID;
    // The old teams are cleared before DeserializeTeams() rebuilds them from the reply's data.
    user->UserTeamData.Teams.clear();
    user->teams = reply.Team;
    user->DeserializeTeams();
    // Input has to be back before the wait below, since a running dialogue may need taps to end.
    Release();

    co_await engine::Until([] { return !IsDialogueOrTutorialRunning(); });
    if (!first) co_return StateManager::ChangeState<State::Map>();
    HatchSystem& hatch = *HatchSystem::Instance();
    // All granted creatures are in the collection by now, but only the first one is hatched. These
    // fields have to be filled before the state changes.
    hatch.PendingMonsters = {MonsterFactory::Instance()->GenerateMonsterData(first)};
    hatch.PendingEggPID = 0;
    hatch.SourceStateOverride = State::Map();
    StateManager::ChangeState<State::Hatch>();
}

void UserSelection::ConfirmFactionSelection() {
    const int index = Take(panel_->FactionSelect, &UserSelection::ConfirmFactionSelection);
    // Stays visible until the reply to this choice arrives and hides it again.
    panel_->Loading->SetActive(true);
    Dispatcher::Send(MFactionSelection::CMsg{.UserID = OrvaneAccounts::UserID(), .FactionIndex = index});
}

Routine UserSelection::Handle(MFactionSelection::SMsg reply) {
    AnalyticsSystem::TrackTutorialStep("FactionSelect", {{"FactionPID", reply.FactionPID}});
    // The screen may have been unloaded before the reply comes. The house is stored in any case.
    if (panel_) panel_->Loading->SetActive(false);
    DataLayer::Instance()->UserGameData->faction = reply.FactionPID;
    Release();
    co_return;
}

}  // namespace game

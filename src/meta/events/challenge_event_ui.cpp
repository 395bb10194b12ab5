/*
 * Fills the screen of a guest's event from the event's content and the player's record. Show
 * starts loading the grid and LoadGrid sets up its cards; after that RefreshGrid and UpdateButtons
 * draw the state again when the record changes, a claim is answered or time moves on. Claiming,
 * summoning and sending the guest away go to the server as messages, and ServerWait keeps a second
 * one from going out meanwhile. UpdateTimerText keeps the countdown going by setting its own timer
 * again.
 */
#include "meta/events/challenge_event_ui.h"

#include <algorithm>
#include <utility>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/motion.h"
#include "engine/scene/template.h"
#include "meta/events/asset_place.h"
#include "meta/events/guest_stage.h"
#include "meta/quests/quest.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_widgets.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/presents.h"
#include "shop/missing_money.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(ChallengeTaskUI, ChallengeEventUIGridItem, ChallengeEventUIGrid, ChallengeUI, ChallengeEventLastChanceUI,
         ChallengeEventUI)

namespace {

using Challenge = ChallengeEventSystem::Challenge;
using Task = ChallengeEventSystem::Task;

ChallengeEventSystem& System() {
    return *ChallengeEventSystem::Instance();
}

std::string TimeUntil(double time) {
    return UtilityMethods::TimeLeft(time - TimerManager::GetTime());
}

std::string GuestName() {
    const auto* event = System().ActiveChallengeEventData;
    const auto* guest = event ? ContentLayer::GetDataObject<ContentMonsterData>(event->ChallengeMonster) : nullptr;
    return guest ? guest->InterfaceName : "";
}

std::vector<RewardData> PresentsOf(const Challenge& challenge) {
    return challenge.ChallengeReward.GetRewards(RewardSourceType::ChallengeEvent);
}

void Open(engine::Component& panel) {
    panel.GetObject()->SetActive(true);
    if (auto* popup = panel.Get<engine::Popup>()) popup->Open();
}
void Close(engine::Component& panel) {
    if (auto* popup = panel.Get<engine::Popup>(); popup && panel.GetObject()->ActiveInHierarchy())
        popup->Close();
    else
        panel.GetObject()->SetActive(false);
}
template <class Panel>
bool IsOpen(const engine::Ref<Panel>& panel) {
    return panel && panel->GetObject()->ActiveSelf();
}

}  // namespace

// ---- A task ----

void ChallengeTaskUI::Show(const Task& shown, bool isRunning) {
    task = &shown;
    const auto quest = ChallengeEventSystem::QuestOf(shown);
    // Progress stops at the goal, so 7 of 5 reads as 5 of 5. A task without a quest stands at 0.
    const int goal = shown.CompletionAmount, progress = quest ? std::min(int(quest->Progress), goal) : 0;
    SetWords(Title, LocaliseCount(shown.Description, goal));
    SetWords(Progeress, Localise("LOC_CHALLENGEEVENT_CHALLENGE_PROGRESS", progress, goal));
    // With 3 of 4 done the bar stands at 0.75. A goal of 0 can't be divided by, so the bar is then
    // full.
    if (Bar) Bar->SetQuietly(goal > 0 ? float(progress) / float(goal) : 1);
    // Completion comes from the quest's own flag, not from the numbers above. The button also goes
    // if the task's type has no screen to lead to.
    const bool is_done = quest && quest->Completed;
    SetShown(Completed, is_done);
    SetShown(Button, !is_done && GetScreenOf(shown.Type));
    if (Button) Button->SetInteractable(isRunning);
}

void ChallengeTaskUI::Awake() {
    if (Button) Button->Clicked.Add(this, &ChallengeTaskUI::GoToTask);
}

void ChallengeTaskUI::DisableButton() {
    if (Button) Button->SetInteractable(false);
}

void ChallengeTaskUI::GoToTask() {
    if (task) System().GotoQuest(*task);
}

// ---- A challenge ----

void ChallengeEventUIGridItem::Setup(const Challenge& shown, int number, bool nextToUnlock) {
    constexpr float kHigh = 152, kHead = 96, kTask = 100;
    challenge = &shown;
    SetWords(Number, std::to_string(number));
    SetWords(Name, Localise(shown.ChallengeTitle));
    if (Gift) Gift->Show(PresentsOf(shown));
    const bool is_open = shown.Available(), is_claimed = ChallengeEventSystem::IsClaimed(shown);
    const bool is_ready = is_open && !is_claimed && ChallengeEventSystem::ChallengeReadyToClaim(shown);
    if (is_open) ReadyToClaim = is_ready;
    // The first match wins: a claimed challenge doesn't look ready, and one that is open but
    // neither claimed nor ready is still in progress. Only a challenge that isn't open can look
    // next or locked.
    const char* look = is_claimed && is_open ? "Completed"
                       : is_ready            ? "GetReward"
                       : is_open             ? "Unlocked"
                       : nextToUnlock        ? "Next"
                                             : "Locked";
    if (Animator) Animator->Trigger(look);

    size_t tasks = 0;
    const bool is_running = !System().HasEventEnded();
    // Only a challenge in progress lists its tasks. Ignored tasks take no slot, and tasks beyond
    // the card's slots appear only in the details that ShowChallenge opens.
    if (is_open && !is_claimed && !is_ready)
        for (const Task& task : shown.Tasks)
            if (tasks < Tasks.size() && !ChallengeEventSystem::IsIgnored(task)) Tasks[tasks++]->Show(task, is_running);
    for (size_t i = 0; i < Tasks.size(); ++i) SetShown(Tasks[i], i < tasks);
    // Two tasks make the card 96 + 2 * 100 = 296 high; a card without tasks gets the fixed 152.
    if (Room) Room->SetPreferredHeight(tasks > 0 ? kHead + float(tasks) * kTask : kHigh);
    SetShown(Note, tasks == 0);
    SetWords(Note, Localise(is_claimed ? "LOC_CHALLENGEEVENT_PAID" : "LOC_CHALLENGEEVENT_DONE"));
    // Has to come last: for a challenge that isn't open yet, it replaces the note just written
    // with the time until it opens.
    ShowTime();
}

void ChallengeEventUIGridItem::Awake() {
    if (Fetch) Fetch->Clicked.Add(this, &ChallengeEventUIGridItem::OnPressed);
}

void ChallengeEventUIGridItem::Refresh(const Challenge& shown, int number, bool nextToUnlock) {
    if (Animator) Animator->Trigger("Reset");
    Setup(shown, number, nextToUnlock);
}

// Runs from Setup and on the ticks of UpdateTimerText. Once the challenge is open it writes
// nothing, so the note from Setup stays.
void ChallengeEventUIGridItem::ShowTime() {
    if (challenge && !challenge->Available())
        SetWords(Note, Localise("LOC_CHALLENGEEVENT_OPENS", TimeUntil(challenge->AvailableBegin)));
}

void ChallengeEventUIGridItem::OnPressed() {
    if (!challenge) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    if (!ReadyToClaim) return OnIconPressed.Raise(challenge, this);
    // ReadyToClaim stays true until the next Setup, so this check is what stops a second press
    // from sending the claim twice.
    if (ServerWait::Showing()) return;
    ServerWait::Show();
    Dispatcher::Send(
        MClaimChallengeEventChallenge::CMsg{.UserID = OrvaneAccounts::UserID(), .ChallengePID = challenge->PID});
}

// ---- The screen ----

const ContentChallengeEventData* ChallengeEventUI::CurrentChallengeData() {
    return System().ActiveChallengeEventData;
}

std::shared_ptr<MonsterData> ChallengeEventUI::Guest() const {
    return CurrentChallengeData() ? GuestStage::Make(CurrentChallengeData()->ChallengeMonster) : nullptr;
}

// Takes the first in list order, which is the next to open only if the content lists the
// challenges by day. The pointer leads into the event's own list, so ForTiles can compare
// addresses.
const Challenge* ChallengeEventUI::NextSubChallenge() const {
    const ContentChallengeEventData* event = CurrentChallengeData();
    if (!event) return nullptr;
    const auto next = std::ranges::find_if(event->Challenges, [](const Challenge& each) { return !each.Available(); });
    return next == event->Challenges.end() ? nullptr : &*next;
}

void ChallengeEventUI::OnListenerAwake() {
    DataLayer::Instance()->RegisterDataTypeObserver<UserChallengeEventData>(this);
}

void ChallengeEventUI::HandlePropertyChange(const PropertyChangedEventArgs<UserChallengeEventData>& e) {
    // The server changes this property last, so the record is complete by now.
    if (e.Property != "ActiveChallengeEvent" || !GetObject()->ActiveInHierarchy()) return;
    RefreshGrid();
    UpdateButtons();
}

void ChallengeEventUI::Show() {
    // HasLoaded stays false until LoadGrid sets the flag again, so a grid from an earlier visit
    // doesn't count. A wish to leave from that visit is forgotten too.
    LoadedGrid = is_leaving_ = false;
    const ContentChallengeEventData* event = CurrentChallengeData();
    Appear(event && !event->EventBackground.empty() ? event->EventBackground : "EventBackground_Christmas");
    if (challengeUI) challengeUI->GetObject()->SetActive(false);
    if (LastChanceUI) LastChanceUI->GetObject()->SetActive(false);
    SetShown(TimeRemainingRoot, false);
    SetWords(Title, event ? Localise(event->EventName) : "");
    if (!event) return;
    SetWords(Description, Localise(event->EventTitle, int(event->Challenges.size()), GuestName()));
    SetWords(Words, event->InterfaceName);
    SetWords(NextChallenge, "");
    LoadGrid(event->EventGrid.empty() ? "EventGrid_Christmas" : event->EventGrid);
    UpdateButtons();
}

void ChallengeEventUI::Hide() {
    Disappear();
    if (LastChanceUI && LastChanceUI->MonsterRoot) LastChanceUI->MonsterRoot->Clear();
    if (GridRoot) GridRoot->Clear();
}

// The name is taken by value because the coroutine may go on after the caller's string is gone.
// The screen itself may also go during the wait, so the code after it uses self, once checked, and
// not this.
engine::Async<void> ChallengeEventUI::LoadGrid(std::string name) {
    const Ref<ChallengeEventUI> self = this;
    const Ref<engine::Object> grid = GridRoot ? co_await GridRoot->Show(std::move(name)) : nullptr;
    if (!self || !grid) co_return;
    self->ChallengeGrid = grid->Get<ChallengeEventUIGrid>();
    self->LoadedGrid = true;
    self->ForTiles([&](ChallengeEventUIGridItem& tile, const Challenge& challenge, int number, bool is_next) {
        tile.Setup(challenge, number, is_next);
        // Attached here and not in Refresh, which runs repeatedly on the same cards and would add
        // the handler each time.
        tile.OnIconPressed.Add(self.Get(), &ChallengeEventUI::ShowChallenge);
    });
    engine::Motion::ArriveInTurn(grid);
    self->UpdateSpinner();
}

// Pairs cards and challenges by position, numbered from 1. With 7 cards and 5 challenges, step
// runs for 1 to 5 and the last two cards are hidden; challenges beyond the last card are left out.
// Does nothing while there is no grid.
void ChallengeEventUI::ForTiles(
    const std::function<void(ChallengeEventUIGridItem&, const Challenge&, int, bool)>& step) const {
    const ContentChallengeEventData* event = CurrentChallengeData();
    if (!ChallengeGrid || !event) return;
    const Challenge* next = NextSubChallenge();
    const size_t count = std::min(ChallengeGrid->Items.size(), event->Challenges.size());
    for (size_t i = 0; i < count; ++i)
        step(*ChallengeGrid->Items[i], event->Challenges[i], int(i) + 1, next == &event->Challenges[i]);
    for (size_t i = count; i < ChallengeGrid->Items.size(); ++i) SetShown(ChallengeGrid->Items[i], false);
}

void ChallengeEventUI::RefreshGrid() {
    ForTiles([](ChallengeEventUIGridItem& tile, const Challenge& challenge, int number, bool is_next) {
        tile.Refresh(challenge, number, is_next);
    });
}

void ChallengeEventUI::HandleClaim(const MClaimChallengeEventChallenge::SMsg& reply) {
    ChestSystem::Instance()->ShowRewards(reply.Chest, reply.Rewards);
    RefreshGrid();
    UpdateButtons();
}

// Chooses between three stages. While the event runs, the description and the time show; once the
// guest can be summoned, the summon button replaces them; after the end, the last chance takes
// over, whether or not the guest could be summoned.
void ChallengeEventUI::UpdateButtons() {
    const ContentChallengeEventData* event = CurrentChallengeData();
    if (!event) return;
    const bool is_over = System().HasEventEnded(), is_done = System().IsReadyToSummon();
    SetShown(Description, !is_over && !is_done);  // it says what brings the guest
    SetShown(TimeRemainingRoot, !is_over && !is_done);
    SetShown(SummonBtn, !is_over && is_done);
    SetShown(LastChanceBtn, is_over);
    SetShown(Waiting, !is_over && !is_done);
    if (ChallengeGrid) SetShown(ChallengeGrid->BundleContainer, !is_over && !is_done);
    if (!is_over) {
        SetShown(LastChanceCost, false);
        if (!is_done) UpdateTimerText();
        return;
    }
    SetWords(NextChallenge, "");
    const int full = System().LastChanceCost(), due = System().LastChanceCostDiscounted();
    // If all challenges cost 500 and the incomplete ones 200, both prices show. If the two are
    // equal, the full price is hidden. At 0 the pop-up shows Free in place of Price.
    SetShown(LastChanceCost, full != due);
    SetShown(LastChancePrice, due > 0);
    SetWords(LastChanceCost, Localise("LOC_CHALLENGEEVENT_FULL_PRICE", full));
    SetWords(LastChanceCostDiscounted, UtilityMethods::LocaliseNumberSeperators(due));
    if (!LastChanceUI) return;
    SetShown(LastChanceUI->Price, due > 0);
    SetShown(LastChanceUI->Free, due == 0);
    SetWords(LastChanceUI->SummonCost, UtilityMethods::LocaliseNumberSeperators(due));
}

// UpdateButtons calls this as well as the timer, so the old timer is cleared first; otherwise each
// call would start another chain of ticks.
void ChallengeEventUI::UpdateTimerText() {
    TimerManager::ClearTimer(timerHandle);
    const ContentChallengeEventData* event = CurrentChallengeData();
    if (!event) return;
    const Challenge* next = NextSubChallenge();
    // A challenge has opened since the last tick, so the cards need new looks. If the third was
    // next and has opened, the fourth is next now; after the last one, next is null.
    if (PreviousChallenge && PreviousChallenge != next) RefreshGrid();
    PreviousChallenge = next;
    // The refresh makes Setup ask HasEventEnded again, which decides whether the task buttons can
    // be pressed. No new timer is set on this path.
    if (event->TimeRemaining() <= 0) {
        RefreshGrid();
        return UpdateButtons();
    }
    SetWords(NextChallenge, next ? Localise(event->EventDescription, TimeUntil(next->AvailableBegin))
                                 : Localise(event->EventEndsIn, TimeUntil(event->_AvailableEnd)));
    SetWords(TimeRemaining, TimeUntil(event->_AvailableEnd));
    ForTiles([](ChallengeEventUIGridItem& tile, const Challenge&, int, bool) { tile.ShowTime(); });
    timerHandle = TimerManager::AddTimer(1, 1, this, &ChallengeEventUI::UpdateTimerText);
}

// ---- Details of a challenge ----

void ChallengeEventUI::ShowChallenge(const Challenge* challenge, engine::Component* tooltipTarget) {
    const ContentChallengeEventData* event = CurrentChallengeData();
    if (!event || !challenge || !challengeUI) return;
    if (!challenge->Available())
        return ToolTipManager::Instance()->Show(
            Localise(event->EventChallengeLocked, TimeUntil(challenge->AvailableBegin)), tooltipTarget, {}, false);
    ChallengeUI& panel = *challengeUI;
    Open(panel);
    if (panel.HeaderContainer)
        panel.HeaderContainer->Show(challenge->CuteImage.empty() ? "HeaderDay_01" : challenge->CuteImage);
    SetWords(panel.Title, Localise(challenge->ChallengeTitle));
    panel.ChallengeContainer->DestroyChildren();
    for (const Task& task : challenge->Tasks) {
        if (ChallengeEventSystem::IsIgnored(task)) continue;
        engine::Object* row = engine::Copy(panel.MissionTemplate, panel.ChallengeContainer.Get());
        row->Get<ChallengeTaskUI>()->Show(task, !System().HasEventEnded());
    }
    if (panel.RewardContainer) panel.RewardContainer->Show(PresentsOf(*challenge));
}

void ChallengeEventUI::HideChallenge() {
    if (challengeUI) Close(*challengeUI);
}

// ---- The last chance ----

void ChallengeEventUI::ShowLastChance() {
    const ContentChallengeEventData* event = CurrentChallengeData();
    if (!event || !LastChanceUI || IsOpen(LastChanceUI)) return;
    Open(*LastChanceUI);
    std::vector<RewardData> lost;
    // Counts as lost only the rewards of unclaimed challenges that still have an open task. A
    // challenge with all its tasks done is left out, even if its reward is unclaimed.
    for (const Challenge& challenge : event->Challenges)
        if (!ChallengeEventSystem::IsClaimed(challenge) &&
            std::ranges::any_of(challenge.Tasks, ChallengeEventSystem::IsOpen))
            std::ranges::move(PresentsOf(challenge), std::back_inserter(lost));
    lost = RewardReceiver::MergeRewardsByObjectID(std::move(lost));
    SetShown(LastChanceUI->MissoutButtonRoot, !lost.empty());
    SetShown(LastChanceUI->RewardContainer, !lost.empty());
    SetWords(LastChanceUI->Description,
             Localise(lost.empty() ? event->EventLastChanceDescriptionNone : event->EventLastChanceDescription,
                      GuestName()));
    // Has to come after the checks for an empty list above, because the list is moved away here.
    if (LastChanceUI->RewardContainer) LastChanceUI->RewardContainer->Show(std::move(lost));
    if (LastChanceUI->MonsterRoot) LastChanceUI->MonsterRoot->Show(Guest());
}

// Closes the pop-up, but the guest still waits. If the player was about to leave when it opened, this also leaves the
// screen.
void ChallengeEventUI::HideLastChance() {
    if (std::exchange(is_leaving_, false)) return CloseChallengeEventUI();
    if (!LastChanceUI) return;
    Close(*LastChanceUI);
    if (LastChanceUI->MonsterRoot) LastChanceUI->MonsterRoot->Clear();
}

// ---- Buttons ----

void ChallengeEventUI::Summon(bool from_last_chance) {
    // The wait goes up before the message leaves, and both callers check for it, so a second press
    // can't ask for another summon meanwhile.
    ServerWait::Show();
    Dispatcher::Send(
        MSumonChallengeEvent::CMsg{.UserID = OrvaneAccounts::UserID(), .FromLastChance = from_last_chance});
}

void ChallengeEventUI::OnSummonPressed() {
    if (!CurrentChallengeData() || ServerWait::Showing()) return;
    if (MonsterCollectionSystem::Instance()->CanAddMonster(true, 1)) Summon(false);
}

void ChallengeEventUI::OnLastChancePressed() {
    if (!CurrentChallengeData() || ServerWait::Showing()) return;
    if (!MonsterCollectionSystem::Instance()->CanAddMonster(true, 1)) return;
    const PriceTag price{ZXObjectType::HardCurrency, System().LastChanceCostDiscounted()};
    // Nothing is sent if the offer is made. Its callback runs this method from the start, so the
    // wait, the room for the guest and the price are all checked again.
    if (!OfferMissingCurrency(price, this, [this] { OnLastChancePressed(); })) Summon(true);
}

void ChallengeEventUI::OnMissOutPressed() {
    if (!CurrentChallengeData() || ServerWait::Showing()) return;
    ServerWait::Show();
    Dispatcher::Send(MEndChallengeEvent::CMsg{.UserID = OrvaneAccounts::UserID()});
}

// Closes the details first if they are open. After the end of the event, the first press opens the
// last chance instead of leaving, and sets is_leaving_ so that closing the pop-up leaves the
// screen; a second press with it open leaves at once.
void ChallengeEventUI::Back() {
    if (IsOpen(challengeUI)) return HideChallenge();
    if (!System().HasEventEnded()) return CloseChallengeEventUI();
    if (IsOpen(LastChanceUI)) return CloseChallengeEventUI();
    is_leaving_ = true;
    ShowLastChance();
}

void ChallengeEventUI::CloseChallengeEventUI() {
    stateChanger->ChangeState();
}

}  // namespace game

/*
 * Runs the screen where the player picks creatures for one task of a draft and sends them to the
 * server. Open() stores the draft and the task and changes the state; entering it makes this
 * system the guest of the creature collection and starts a setup that restores the last team for
 * the task. Taps on tiles end in SetMonster(), which fills or frees a place and has the team
 * verified a frame later. QuerySubmit() and Submit() check the team before it is sent. Handle()
 * takes the reply, removes the creatures, applies the rewards and leaves the screen.
 */
#include "teams/team_building_system_select.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/promotion.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_data.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/core/sequence.h"
#include "engine/scene/atlas.h"
#include "engine/ui/deliberate.h"
#include "frame/pop_up_handler.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/hatch_system.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/upgrade/moving_out.h"
#include "navigation/state_manager.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "shop/purchase_confirmation.h"
#include "teams/drafts/draft_rules.h"
#include "teams/drafts/farewell.h"
#include "teams/drafts/letter.h"
#include "teams/team_panels.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;
using Rules = TeamBuildingSystemUtils;

SYSTEM(TeamBuildingSystemSelect)

unsigned TeamBuildingSystemSelect::GetMonsterPIDForRarity(ContentRarity rarity, int seed) {
    return SpeciesFor(rarity, seed);
}

namespace {

MonsterCollectionSystem& Collection() {
    return *MonsterCollectionSystem::Instance();
}

// Leaves out free places, so the result can be shorter than the team. IsTeamValid() therefore
// looks for a free place before it verifies the records.
Rules::Team RecordsOf(const TeamBuildingSystemSelect::Monsters& monsters) {
    Rules::Team records;
    for (const auto& monster : monsters)
        if (monster) records.push_back(monster->InitData);
    return records;
}

// Finds the creature again, or returns null if it has left. Comparing ids isn't enough: a new creature gets the highest
// id plus one, which may have belonged to the one that has left.
TeamBuildingSystemSelect::Monster FindAgain(const MonsterData& before) {
    const auto now = MonsterCollection::Instance()->GetMonsterData(before.MUID);
    const bool is_same = now && now->TID == before.TID && now->InitData->IsShiny == before.InitData->IsShiny;
    return is_same ? now : nullptr;
}

}  // namespace

// ---- The letter ----

void TeamBuildingSystemSelect::Open(const ContentTBDraftData& draft, const ContentTBChallengeData& challenge) {
    // Both pointers are set before the state changes, because OnEnterState() reads them. They
    // aren't copies: the draft and the task must outlive the screen.
    CurrentDraft = &draft;
    CurrentChallenge = &challenge;
    StateManager::ChangeState<State::TeamBuildingSelect>();
}

void TeamBuildingSystemSelect::OnEnterState(State::TeamBuildingSelect, State::Type previousState) {
    Collection().SetGuest(this);
    const auto& view = Collection().ContentComponent;
    Content = view ? view->GetObject()->GetInChildren<TeamBuildingSystemSelectContent>(true) : nullptr;
    // Submit() sets is_submitting_, and in this file only this line clears it, so after a team is
    // sent no other can go until the screen is entered again. ChallengeChanging may still be set
    // if the screen was left during a setup.
    is_submitting_ = ChallengeChanging = false;
    if (!CurrentDraft || !CurrentChallenge) {
        Start(GoBackWithoutLetter());
        return;
    }
    if (!Content) return;
    Content->Open();
    Start(SetupChallengeUI());
    // The player comes back from growing a creature, which may be ready to be sent now.
    if (previousState == State::Enhance() || previousState == State::Upgrade()) Choose();
}

// A screen can't be left while it is still being entered.
Routine TeamBuildingSystemSelect::GoBackWithoutLetter() {
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    // The player may have gone elsewhere during the wait, and then this must not replace their
    // screen.
    if (StateManager::IsState<State::TeamBuildingSelect>()) BackToChallenges();
}

void TeamBuildingSystemSelect::OnExitState(State::TeamBuildingSelect, State::Type) {
    if (CurrentChallenge) {
        // Undoes what CalculateSpecialParameters() wrote into the task, which is shared content
        // and not a copy owned by this screen.
        CurrentChallenge->ResetParams();
        RememberTeam();
    }
    if (Content) Content->Close();
    // Routines that are still waiting test Content when they go on, and stop or skip their display
    // work if it is null.
    Content = nullptr;
    Collection().SetGuest(nullptr);
}

Routine TeamBuildingSystemSelect::SetupChallengeUI() {
    // This comes before the wait: if the screen is left during it, OnExitState() stores
    // SelectedMonsters under the current task, so they must already belong to that task.
    InitSelectedMonsters();
    co_await engine::Until([] { return Collection().Initialised; });
    CalculateSpecialParameters();
    CalculateMonsterLists();
    // The screen may have closed during the wait. ChallengeChanging then stays set until
    // OnEnterState() clears it.
    if (!Content) co_return;
    Content->UpdateCompletedOverlay();
    Content->ShowCriteria();
    Content->ShowLists();
    co_await Collection().RefreshTeamPanel();
    Start(OnTeamChanged());
    co_await engine::Seconds(0.2f);  // so that a double tap goes one task further, not two
    ChallengeChanging = false;
}

void TeamBuildingSystemSelect::CalculateSpecialParameters() {
    Rules::ResolvePlaceholders(*CurrentChallenge, PlayerDraft().get());
}

void TeamBuildingSystemSelect::GoToChallenge(int step) {
    const auto& tasks = CurrentDraft->ChallengePIDS;
    const auto now = std::ranges::find(tasks, CurrentChallenge->PID) - tasks.begin();
    // Stops at both ends: with three tasks, a step of 1 from index 2 gives 3, which becomes 2
    // again. The signed type matters for a step of -1 from index 0, which must give -1 and not a
    // huge number.
    const auto then = std::clamp<std::ptrdiff_t>(now + step, 0, std::ssize(tasks) - 1);
    if (const auto* task = ContentLayer::GetDataObject<ContentTBChallengeData>(tasks[size_t(then)]))
        ShowChallenge(*task);
}

void TeamBuildingSystemSelect::ShowChallenge(const ContentTBChallengeData& challenge) {
    if (ChallengeChanging) return;
    ChallengeChanging = true;
    // The team is stored under the PID of CurrentChallenge, so this has to happen before the
    // pointer moves on to the new task.
    RememberTeam();
    CurrentChallenge = &challenge;
    Start(SetupChallengeUI());
}

void TeamBuildingSystemSelect::Choose() {
    // A finished task stays on its letter, as there is nothing left to choose for it.
    if (Content && !IsDone(*CurrentChallenge)) Content->Choose(true);
}

void TeamBuildingSystemSelect::BackToChallenges() {
    StateManager::ReplaceState(State::TeamBuildingDrafts());
}

// While the lists are open, going back only closes them and returns to the letter; the next time
// it leaves the screen. Both cases count as handled.
bool TeamBuildingSystemSelect::OnBack() {
    if (Content && Content->IsChoosing())
        Content->Choose(false);
    else
        BackToChallenges();
    return true;
}

void TeamBuildingSystemSelect::ShowHelp() {
    if (Content && Content->Help) Content->Help->Show(*CurrentChallenge, *CurrentDraft, PlayerDraft());
}

// Returns null if no draft is set or the player holds no record of it. IsDone() and IsLastTask()
// then return false, and LeaveIfGone() leaves the screen.
std::shared_ptr<PlayerTBDraftData> TeamBuildingSystemSelect::PlayerDraft() const {
    return CurrentDraft ? DataLayer::Instance()->PlayerDrafts.Find(CurrentDraft->PID) : nullptr;
}

bool TeamBuildingSystemSelect::IsDone(const ContentTBChallengeData& challenge) const {
    const auto held = PlayerDraft();
    return held && engine::Contains(*held->CompletedPIDS, challenge.PID);
}

bool TeamBuildingSystemSelect::IsLastTask() const {
    const auto held = PlayerDraft();
    // True while exactly one task is open: with three tasks and two completed, 2 + 1 equals 3. It
    // doesn't tell which task that is.
    return held && held->CompletedPIDS->size() + 1 == CurrentDraft->ChallengePIDS.size();
}

// ---- The chosen creatures ----

void TeamBuildingSystemSelect::RememberTeam() {
    CachedChallengeTeams[CurrentChallenge->PID] = SelectedMonsters;
}

// Restores the player's last choice for this task, without creatures that have left or can't be sent any more.
void TeamBuildingSystemSelect::InitSelectedMonsters() {
    const Monsters* before = CachedChallengeTeams.Find(CurrentChallenge->PID);
    // The team has one entry for each required creature, and null marks a free place. Later
    // changes replace entries but never add or erase them, so an index keeps meaning the same
    // place.
    SelectedMonsters = before ? *before : Monsters(size_t(CurrentChallenge->MonstersRequired));
    RemoveUnavailable();
}

void TeamBuildingSystemSelect::RemoveUnavailable() {
    for (Monster& monster : SelectedMonsters) {
        if (monster) monster = FindAgain(*monster);
        // FindAgain() may just have returned null, hence the second test of the pointer. The
        // reason to stay is read from the creature's present data, not from what was remembered.
        if (monster && UtilityMethods::GetStayReason(*monster) != StayReason::None) monster = nullptr;
    }
}

// Updates all places after RemoveUnavailable() has freed some. Closes the confirmation, which was about the old team.
void TeamBuildingSystemSelect::ShowRemainingTeam() {
    if (Content && Content->SubmitConfirm) Content->SubmitConfirm->Cancel();
    // Raises the event for all places, since RemoveUnavailable() doesn't report which ones it
    // freed.
    for (size_t i = 0; i < SelectedMonsters.size(); ++i) MonsterChangedEvent.Raise({int(i)});
    Start(OnTeamChanged());
}

TeamBuildingSystemSelect::Monster TeamBuildingSystemSelect::GetMonsterData(int index) const {
    // An index out of range gives null, just like a free place, so callers can't tell the two
    // apart.
    return index >= 0 && size_t(index) < SelectedMonsters.size() ? SelectedMonsters[size_t(index)] : nullptr;
}

int TeamBuildingSystemSelect::GetFreeIndex() const {
    const auto free = std::ranges::find(SelectedMonsters, nullptr);
    return free == SelectedMonsters.end() ? -1 : int(free - SelectedMonsters.begin());
}

int TeamBuildingSystemSelect::GetMonsterIndex(int muid) const {
    const auto found = std::ranges::find_if(
        SelectedMonsters, [muid](const Monster& monster) { return monster && *monster->MUID == muid; });
    return found == SelectedMonsters.end() ? -1 : int(found - SelectedMonsters.begin());
}

// Puts a creature in a place and returns false only if the place doesn't exist. OnTap() passes -1
// as the id to free a place.
bool TeamBuildingSystemSelect::SetMonster(int muid, int place) {
    if (place < 0 || size_t(place) >= SelectedMonsters.size()) return false;
    const Monster monster = MonsterCollection::Instance()->GetMonsterData(muid);
    const int before = monster ? GetMonsterIndex(muid) : -1;
    // If the creature already has another place, the two places swap, so it can't be in the team
    // twice. With A, B and a free place, putting B in place 0 moves A to place 1 and leaves the
    // third free.
    if (before >= 0) SelectedMonsters[size_t(before)] = SelectedMonsters[size_t(place)];
    SelectedMonsters[size_t(place)] = monster;
    MonsterChangedEvent.Raise({place});
    // A swap changes two places and so needs two events; if the creature was already in this
    // place, the first event is enough.
    if (before >= 0 && before != place) MonsterChangedEvent.Raise({before});
    Start(OnTeamChanged());
    return true;
}

bool TeamBuildingSystemSelect::IsTeamValid() const {
    return GetFreeIndex() < 0 && Rules::VerifyTeam(*CurrentChallenge, RecordsOf(SelectedMonsters));
}

Routine TeamBuildingSystemSelect::OnTeamChanged() {
    // The team counts as invalid until it has been verified in the next frame. By then the screen
    // may be closed, so both the content and the state are tested again.
    if (Content) Content->ShowTeam(false);
    co_await engine::NextFrame();
    if (!Content || !StateManager::IsState<State::TeamBuildingSelect>()) co_return;
    Content->ShowTeam(IsTeamValid());
    Content->UpdateSelectedOnMonsters();
}

// ---- Tiles ----

std::shared_ptr<MonsterData> TeamBuildingSystemSelect::GetMonster(MonsterCollectionItem::DataSource source, int index) {
    using enum MonsterCollectionItem::DataSource;
    if (source == DraftsReady) return GetReadyMonster(index);
    if (source == DraftsCompatible) return GetCompatibleMonster(index);
    return source == DraftsIncompatible ? GetIncompatibleMonster(index) : nullptr;
}

// An icon says why a creature can't be chosen: a heart for the player's first creature, a team, a lock, or an arrow if
// it has to grow first. There is none for creatures that just don't meet the criteria.
void TeamBuildingSystemSelect::UpdateSelected(MonsterCollectionItem& item) {
    using enum MonsterCollectionItem::DataSource;
    const bool is_chosen = GetMonsterIndex(item.ItemData->MUID) >= 0;
    item.SetItemState(is_chosen ? MonsterCollectionItem::eItemState::Selected
                                : MonsterCollectionItem::eItemState::Idle);
    engine::Object* why = item.GetObject()->Child("Why");
    if (!why) return;
    // A reason to stay comes before the arrow: a creature that could grow but is in a team shows
    // the team sign. Chosen creatures show no sign.
    const StayReason reason = UtilityMethods::GetStayReason(*item.ItemData);
    const char* sign = reason == StayReason::First       ? "painted:thing,heart"
                       : reason == StayReason::Team      ? "painted:thing,team"
                       : reason == StayReason::Locked    ? "painted:thing,lock"
                       : item.Source == DraftsCompatible ? "painted:arrow,up"
                                                         : nullptr;
    why->SetActive(sign && !is_chosen);
    if (sign) why->Part<engine::Image>("Sign").SetSprite(engine::FindSprite(sign));
}

bool TeamBuildingSystemSelect::MayJoin(const MonsterCollectionItem& item) const {
    // Says nothing about free places. OnTap() tests those separately, because a full team has its
    // own message.
    return item.Source == MonsterCollectionItem::DataSource::DraftsReady &&
           UtilityMethods::GetStayReason(*item.ItemData) == StayReason::None;
}

// Adds a suitable creature to the team, or removes it if it is already chosen. If a creature has to grow or to be
// unlocked first, returns false: then the buttons for that appear.
bool TeamBuildingSystemSelect::OnTap(MonsterCollectionItem& item) {
    const int muid = item.ItemData->MUID, place = GetMonsterIndex(muid);
    if (place >= 0) {
        // The first tap of a double tap may have just added this creature; without this line the
        // second would take it out again.
        if (engine::Input::IsDoubleTap()) return true;
        ZXAudioManager::PlayOneShot(SoundEvent::BtnBack);
        return SetMonster(-1, place);
    }
    const bool may_join = MayJoin(item);
    if (may_join && GetFreeIndex() >= 0) return OnUse(item);
    const StayReason reason = UtilityMethods::GetStayReason(*item.ItemData);
    const bool can_grow =
        item.Source == MonsterCollectionItem::DataSource::DraftsCompatible && reason == StayReason::None;
    // A locked creature gets false from any list, but one that has to grow gets it only if nothing
    // else makes it stay.
    if (can_grow || reason == StayReason::Locked) return false;
    ZXAudioManager::PlayOneShot(SoundEvent::TapInvalid);
    // If may_join is true here, the team must be full, because with a free place OnUse() would
    // have returned above. The other messages name the reason to stay, or the criteria if there is
    // none.
    ToolTipManager::Instance()->Show(may_join                      ? "LOC_DRAFT_FULL"
                                     : reason == StayReason::First ? "LOC_DRAFT_INCOMPATIBLE_TT_STARTER"
                                     : reason == StayReason::Team  ? "LOC_DRAFT_INCOMPATIBLE_TT_TEAM"
                                                                   : "LOC_DRAFT_INCOMPATIBLE_TT_GENERAL",
                                     &item);
    return true;
}

// Takes the first free place and returns false if there is none. It doesn't test whether the
// creature suits the task; OnTap() does that with MayJoin() before it calls this.
bool TeamBuildingSystemSelect::OnUse(MonsterCollectionItem& item) {
    const int place = GetFreeIndex();
    if (place < 0) return false;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    return SetMonster(item.ItemData->MUID, place);
}

void TeamBuildingSystemSelect::OnLockChanged() {
    CalculateMonsterLists();
    if (Content) Content->ShowLists();
    // Comparing the free places before and after shows whether the lock cost the team a creature:
    // 1 before and 2 after means one was removed. Otherwise the team display and an open
    // confirmation are left alone.
    const auto free = std::ranges::count(SelectedMonsters, nullptr);
    RemoveUnavailable();
    if (std::ranges::count(SelectedMonsters, nullptr) > free) ShowRemainingTeam();
}

// After a level-up, the growth screen closes if the creature then has exactly the level or the grade that the task asks
// for.
void TeamBuildingSystemSelect::OnEnhance(MonsterCollectionItem& item) {
    const auto wished = [this](StatParamKind kind) {
        const auto& criteria = CurrentChallenge->_Parameters;
        const auto criterion = std::ranges::find(criteria, kind, &Stats::ParamBase::Kind);
        // -1 means that the task has no criterion of this kind.
        return criterion == criteria.end() ? -1 : int(criterion->Value);
    };
    const MonsterGrade grade = MonsterGrade(wished(StatParamKind::Grade));
    // A grade that the creature already has is no longer a target. Otherwise its very next
    // level-up would meet that target and close the growth screen.
    const bool has_grade = grade == *item.ItemData->Grade;
    EnhanceSystem::Instance()->SetDraftTargets(wished(StatParamKind::Level), has_grade ? MonsterGrade::Unset : grade);
}

// ---- Sending the team ----

void TeamBuildingSystemSelect::QuerySubmit(bool ignoreLevel) {
    // IsTeamValid() also guarantees that no place is free, which is why the code below can use
    // each pointer without testing it.
    if (is_submitting_ || LeaveIfGone() || !IsTeamValid()) return;
    const auto& criteria = CurrentChallenge->_Parameters;
    const auto level = std::ranges::find(criteria, StatParamKind::Level, &Stats::ParamBase::Kind);
    // One creature above the asked level is enough for the question: if the task asks for level
    // 10, a team with levels 10, 10 and 12 gets it.
    const bool is_above = level != criteria.end() && std::ranges::any_of(SelectedMonsters, [&](const Monster& monster) {
                              return monster->Level > level->Value;
                          });
    if (is_above && !ignoreLevel) {
        // Agreeing calls this method again from the top, so all checks are repeated and just this
        // question is skipped. If no pop-up opens, nothing is sent.
        if (auto* question = PopUpHandler::Instance()->RequestPopUp(
                PopUpHandler::PopUpType::BasicConfirmation, "LOC_SUBMIT_LEVEL_WARNING_H", "LOC_SUBMIT_LEVEL_WARNING_B",
                "LOC_SUBMIT_LEVEL_ANYWAY"))
            question->WhenAnswered(this, [this] { QuerySubmit(true); });
        return;
    }
    const bool have_runes = std::ranges::any_of(SelectedMonsters, [](const Monster& monster) {
        const auto runes = monster->Runes();
        return std::ranges::any_of(runes, [](const ContentRuneData* rune) { return rune != nullptr; });
    });
    // Without runes there is no option to choose, so the team goes straight to Submit(). With at
    // least one, the confirmation opens and nothing is sent from here.
    if (!have_runes) return Submit(DonationOption::NoRunes);
    if (Content && Content->SubmitConfirm) Content->SubmitConfirm->Show(SelectedMonsters);
}

// Returns true if the draft or the open task no longer exists for the player, including a task
// that is already done. It has then begun to leave the screen, so the caller must stop.
bool TeamBuildingSystemSelect::LeaveIfGone() {
    if (PlayerDraft() && !IsDone(*CurrentChallenge)) return false;
    BackToChallenges();
    Start(SayItIsGone());
    return true;
}

// A banner disappears with its screen, so this one waits for the next.
Routine TeamBuildingSystemSelect::SayItIsGone() {
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    InformationPopUp::ShowInfoPopUp("LOC_DRAFT_GONE_H", "LOC_DRAFT_GONE_B", InformationType::Neutral, false);
}

// If the server refuses a team, the game reloads. So check again what may have changed while the confirmation was open.
void TeamBuildingSystemSelect::Submit(DonationOption option) {
    if (is_submitting_ || LeaveIfGone()) return;
    RemoveUnavailable();
    if (!IsTeamValid()) {
        ShowRemainingTeam();
        return InformationPopUp::ShowInfoPopUp("LOC_DONATE_LOCKED_HEADER", "LOC_DRAFT_STAYED", InformationType::Neutral,
                                               false);
    }
    // Set before the message goes out, so that another tap can't send the same team twice while
    // the reply is on its way.
    is_submitting_ = true;
    std::vector<int> ids;
    for (const Monster& monster : SelectedMonsters) ids.push_back(monster->MUID);
    ServerWait::Show();
    Dispatcher::Send(MSubmitTeam::CMsg{.UserID = OrvaneAccounts::UserID(),
                                       .MonsterIDs = std::move(ids),
                                       .DraftPID = CurrentDraft->PID,
                                       .ChallengePID = CurrentChallenge->PID,
                                       .Option = option});
}

void TeamBuildingSystemSelect::NoteProgress(const MSubmitTeam::SMsg& reply) {
    if (!reply.CompletedDraftData) return;
    TeamBuildingSystemUtils::NoteAnswer(*DataLayer::Instance()->UserGameData, *reply.CompletedDraftData);
}

// If one set of rewards is just a creature, prepares the hatching screen for it and returns true.
bool TeamBuildingSystemSelect::PrepareHatch() {
    // Only a set with exactly one reward counts, and only the first such set; a creature among
    // other rewards is shown with them.
    const auto found = std::ranges::find_if(PendingResults, [](const SetData& set) {
        return set.Rewards.size() == 1 && set.Rewards[0].RewardType == ZXObjectType::Monster;
    });
    if (found == PendingResults.end()) return false;
    const auto record = engine::FromJson<MonsterInitData>(found->Rewards[0].RewardMetaData);
    // The new creature is looked up in the collection, so Handle() must have applied the rewards
    // first. If it isn't found, its set stays in PendingResults and is shown like the others.
    const Monster monster = record ? MonsterCollection::Instance()->GetMonsterData(record->mid) : nullptr;
    if (!monster) return false;
    HatchSystem::Instance()->PendingMonsters = {monster};
    HatchSystem::Instance()->PendingEggPID = 0;
    HatchSystem::Instance()->SourceStateOverride = State::TeamBuildingDrafts();
    // Takes the set out, so that the creature isn't shown a second time with the remaining
    // rewards.
    PendingResults.erase(found);
    return true;
}

Routine TeamBuildingSystemSelect::PlayFarewell() {
    // Without content this ends at once, so Handle() can wait for it even if the screen has
    // closed.
    if (Content) co_await Content->PlayFarewell();
}

Routine TeamBuildingSystemSelect::Handle(MSubmitTeam::SMsg reply) {
    NoteProgress(reply);
    AnalyticsSystem::TrackDonation(reply.Option, reply.RunesDestroyed, int(reply.RemovedMonsterIDs.size()));
    ZXAudioManager::PlayOneShot(SoundEvent::EnlistBegin);
    std::vector<RewardData> found;
    for (const SetData& set : reply.Results) found.insert(found.end(), set.Rewards.begin(), set.Rewards.end());
    // Emptied before the creatures are removed, so that leaving the screen stores an empty team
    // for this task.
    std::ranges::fill(SelectedMonsters, nullptr);
    // The creatures leave before the rewards arrive: a new creature may need their room, or reuse one of their ids.
    for (const int removed : reply.RemovedMonsterIDs) MonsterCollection::Instance()->RemoveMonsterData(removed);
    RewardReceiver::ApplyRewards(found);
    RewardReceiver::ApplyRewards(reply.RuneResults);
    co_await DataLayer::Instance()->RefreshDrafts();  // the server has recorded the finished task
    ServerWait::Hide();
    if (Content && Content->SubmitConfirm) Content->SubmitConfirm->Cancel();
    engine::Sequence farewell(this, PlayFarewell());
    // During the animation, input only hurries it. AllowInput() has to follow once it ends, or the
    // limit would remain.
    EventSystemSingleton::LimitInput({}, [farewell]() mutable { farewell.Hurry(); });
    co_await farewell;
    EventSystemSingleton::AllowInput();

    PendingResults = reply.Results;
    const bool has_new_monster = PrepareHatch();
    // The exchange empties the member before the wait, so no sets are left there for later.
    if (!PendingResults.empty())
        co_await ChestSystem::Instance()->ShowRewardsForSets(std::exchange(PendingResults, {}));
    if (has_new_monster)
        StateManager::ReplaceState(State::Hatch());
    else
        BackToChallenges();
    // Both ways lead to the drafts screen, directly or after hatching through SourceStateOverride.
    // The message about the runes waits until that screen is fully entered.
    co_await engine::Until(
        [] { return StateManager::IsState<State::TeamBuildingDrafts>() && !StateManager::IsChangingState(); });
    SayRunesStayed(reply.RuneResults);
}

}  // namespace game

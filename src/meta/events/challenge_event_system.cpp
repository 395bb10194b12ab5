/*
 * Follows the guest of the active challenge event and answers questions about the player's
 * progress with it. A status check looks up the active event; if there is none, it asks the server
 * to begin one, and the reply repeats the lookup and sets the badges. Progress is read from the
 * DataLayer at each question, while ActiveChallengeEventData is kept here and is null without a
 * guest, so the questions about the guest test it first. Replies to claiming, summoning and ending
 * lift the server wait before anything else, and the latter two let go of the guest.
 */
#include "meta/events/challenge_event_system.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/messages/player.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/guests.h"
#include "engine/base/contains.h"
#include "engine/base/text.h"
#include "engine/platform/preferences.h"
#include "meta/events/challenge_event_ui.h"
#include "meta/events/event_buttons.h"
#include "meta/quests/quest.h"
#include "monsters/hatch_system.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"

using engine::Routine;

namespace game {

SYSTEM(ChallengeEventSystem)

namespace {

const UserChallengeEventData& Progress() {
    return *DataLayer::Instance()->UserChallengeEventData;
}

}  // namespace

bool ChallengeEventSystem::IsUnlocked() {
    return FeatureController::IsFeatureUnlocked(Feature::ChallengeEvents);
}

// ---- The current guest ----

void ChallengeEventSystem::CheckChallengeEventStatus(bool fromLoad) {
    // An ID of 0 means that no event is active. The pointer is then null, which leads to the
    // request for a new event below.
    const unsigned active = Progress().ActiveChallengeEvent;
    ActiveChallengeEventData = active ? ContentLayer::GetDataObject<ContentChallengeEventData>(active) : nullptr;
    if (ActiveChallengeEventData && fromLoad)
        Dispatcher::Send(MChallengeEventVerify::CMsg{.UserID = OrvaneAccounts::UserID()});
    // After the end of its event, the guest stays until the player summons it or sends it away.
    if (!ActiveChallengeEventData) Dispatcher::Send(MBeginChallengeEvent::CMsg{.UserID = OrvaneAccounts::UserID()});
}

Routine ChallengeEventSystem::Handle(MBeginChallengeEvent::SMsg) {
    // The reply's own content isn't used: the active event is read from Progress() again, and may
    // still be 0.
    if (const unsigned active = Progress().ActiveChallengeEvent)
        ActiveChallengeEventData = ContentLayer::GetDataObject<ContentChallengeEventData>(active);
    if (!ChallengeEventButtonController::IsNull()) ChallengeEventButtonController::Instance()->Refresh();
    ShowBadges();
    co_return;
}

// Sets all four badges each time, also to false. Without a guest every one of these conditions is
// false, so the badges of a guest that has left don't stay lit.
void ChallengeEventSystem::ShowBadges() const {
    SetBadge(IGNType::ChallengeEventChallengeToClaim, HasPendingChallengeEventClaim());
    SetBadge(IGNType::ChallengeEventNewChallengeAvaliable, HasNewUnlockedChallenge());
    SetBadge(IGNType::ChallengeEventReadyToSummon, IsReadyToSummon());
    SetBadge(IGNType::ChallengeEventEnd, HasEventEnded());
}

// ---- The player's progress ----

std::shared_ptr<const PlayerQuestData> ChallengeEventSystem::QuestOf(const Task& task) {
    return UtilityMethods::GetChallengeQuest(Progress(), task.PID);
}

bool ChallengeEventSystem::IsIgnored(const Task& task) {
    return engine::Contains(*Progress().IgnoredChallengeTasks, task.PID);
}

bool ChallengeEventSystem::IsClaimed(const Challenge& challenge) {
    return UtilityMethods::ChallengeClaimed(challenge, Progress());
}

// A task that is ignored, completed or without a quest record isn't open. Callers that look for no
// open task therefore count all three as settled.
bool ChallengeEventSystem::IsOpen(const Task& task) {
    const auto quest = IsIgnored(task) ? nullptr : QuestOf(task);
    return quest && !quest->Completed;
}

bool ChallengeEventSystem::ChallengeReadyToClaim(const Challenge& challenge) {
    return UtilityMethods::ChallengeReadyToClaim(challenge, Progress());
}

bool ChallengeEventSystem::HasPendingChallengeEventClaim() const {
    return ActiveChallengeEventData &&
           std::ranges::any_of(ActiveChallengeEventData->Challenges, [](const Challenge& challenge) {
               // With three tasks, two completed and one ignored, none is open and the challenge
               // can be claimed. A challenge without tasks passes as well.
               return challenge.Available() && !IsClaimed(challenge) && std::ranges::none_of(challenge.Tasks, IsOpen);
           });
}

// Neither availability nor claims matter here: an open task holds the summoning back even in a
// challenge that isn't available yet, while an unclaimed reward doesn't.
bool ChallengeEventSystem::IsReadyToSummon() const {
    return ActiveChallengeEventData &&
           std::ranges::all_of(ActiveChallengeEventData->Challenges, [](const Challenge& challenge) {
               return std::ranges::none_of(challenge.Tasks, IsOpen);
           });
}

bool ChallengeEventSystem::HasEventEnded() const {
    return ActiveChallengeEventData && !ActiveChallengeEventData->Available();
}

// The full price, whatever the player has done: challenges that cost 100, 150 and 200 make 450.
// LastChanceCostDiscounted takes the progress into account.
int ChallengeEventSystem::LastChanceCost() const {
    int cost = 0;
    if (ActiveChallengeEventData)
        for (const Challenge& challenge : ActiveChallengeEventData->Challenges) cost += challenge.Cost;
    return cost;
}

int ChallengeEventSystem::LastChanceCostDiscounted() const {
    return ActiveChallengeEventData ? UtilityMethods::LastChancePrice(*ActiveChallengeEventData, Progress()) : 0;
}

// ---- Challenges that the player has seen ----

void ChallengeEventSystem::UpdateSeenChallenges() const {
    if (!ActiveChallengeEventData) return;
    std::vector<std::string> open;
    for (const Challenge& challenge : ActiveChallengeEventData->Challenges)
        if (challenge.Available()) open.push_back(engine::ToText(challenge.PID));
    // Replaces the stored list, so challenges of earlier events drop out. PIDs 12 and 15 are
    // stored as "12|15"; HasNewUnlockedChallenge must split at the same character.
    engine::Preferences::SetText(PlayerPref_SeenChallenges, engine::Join(open, "|"));
}

bool ChallengeEventSystem::HasNewUnlockedChallenge() const {
    if (!ActiveChallengeEventData) return false;
    std::vector<int> seen;
    for (const std::string& pid :
         engine::Split(engine::Preferences::GetText(PlayerPref_SeenChallenges), '|', engine::Empty::Drop))
        if (const auto number = engine::ParseNumber<int>(pid)) seen.push_back(*number);
    // With nothing stored, as before the first UpdateSeenChallenges, the answer is true without a
    // look at the challenges. Parts that aren't numbers were skipped above.
    return seen.empty() || std::ranges::any_of(ActiveChallengeEventData->Challenges, [&](const Challenge& challenge) {
               return challenge.Available() && !engine::Contains(seen, challenge.PID);
           });
}

// ---- Going to a task ----

void ChallengeEventSystem::GotoQuest(const Task& task) const {
    // A guest can outstay its event, so having one isn't enough: once the event has ended, its
    // tasks open no screen.
    if (ActiveChallengeEventData && !HasEventEnded()) OpenScreenOf(task.Type, task.BattleTier);
}

// ---- The server's replies to buttons of the screen ----

Routine ChallengeEventSystem::Handle(MClaimChallengeEventChallenge::SMsg reply) {
    ServerWait::Hide();
    if (!reply.Success) co_return;
    if (challengeEventUI) challengeEventUI->HandleClaim(reply);
}

Routine ChallengeEventSystem::Handle(MSumonChallengeEvent::SMsg reply) {
    ServerWait::Hide();
    if (!reply.Success) co_return;
    // The guest is dropped before the wait for the rewards, so whatever runs during that wait
    // already finds none.
    ActiveChallengeEventData = nullptr;
    if (!reply.Rewards.empty())
        co_await ChestSystem::Instance()->ShowRewards(reply.Chest,
                                                      RewardReceiver::MergeRewardsByObjectID(std::move(reply.Rewards)));
    // Both fields are set before the change of state, so that they are in place when the hatching
    // screen opens. Setting the egg to 0 leaves no earlier one behind.
    HatchSystem& hatch = *HatchSystem::Instance();
    hatch.PendingMonsters = {reply.MonsterData};
    hatch.PendingEggPID = 0;
    StateManager::ChangeState<State::Hatch>();
}

Routine ChallengeEventSystem::Handle(MEndChallengeEvent::SMsg) {
    ServerWait::Hide();
    ActiveChallengeEventData = nullptr;
    // The player may have left the screen before the reply came; it is closed only while its state
    // is the current one.
    if (challengeEventUI && StateManager::IsState<State::ChallengeEvent>()) challengeEventUI->CloseChallengeEventUI();
    co_return;
}

}  // namespace game

/*
 * Sends claims for quests and achievements to the server and applies the replies. The Fetch
 * methods send their request through Ask, which shows the wait; the matching Handle hides it,
 * presents the rewards, applies them and updates the badges. ContentComponent is set while the
 * screen is loaded and null otherwise, so a reply that arrives after the screen was unloaded is
 * still applied, without the screen's animation. ActiveAchievements holds the order in which the
 * screen shows its rows. The handler for single claims is registered by FetchQuest and removed by
 * the reply.
 */
#include "meta/quests/quest_achievement_system.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/feature_controller.h"
#include "meta/quests/achievements_menu.h"
#include "navigation/state_root_component.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "shop/shop_user_interface.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(QuestAchievementSystem)

namespace {

using OneClaim = IMessageHandler<MClaimPendingReward, MsgSender::Server>;

RewardSourceType SourceOf(QuestGroupType type) {
    return type == QuestGroupType::Daily    ? RewardSourceType::DailyQuest
           : type == QuestGroupType::Weekly ? RewardSourceType::WeeklyQuest
                                            : RewardSourceType::Quest;
}

// Lists all collected rewards together, without coins and gems: the player sees those fly to their counters.
void SumUp(const std::vector<RewardData>& rewards) {
    std::vector<RewardData> things;
    std::ranges::copy_if(rewards, std::back_inserter(things), [](const RewardData& reward) {
        return reward.RewardType != ZXObjectType::SoftCurrency && reward.RewardType != ZXObjectType::HardCurrency;
    });
    // Coins and gems alone leave nothing to list, so no panel opens.
    if (!things.empty())
        ShopUserInterface::Instance()->ShowRewardPanels(RewardReceiver::MergeRewardsByObjectID(std::move(things)));
}

template <class Request>
void Ask(Request request) {
    // Pairs with ServerWait::Hide in the Handle methods. A new kind of request needs a handler
    // that does the same.
    ServerWait::Show();
    Dispatcher::Send(std::move(request));
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
}

}  // namespace

// ---- The screen ----

Routine QuestAchievementSystem::LoadStateData() {
    ContentComponent = ScreenContent<AchievementsMenu>(State::Quest());
    // While quests are locked, ShowPage would turn the default daily page away, so the screen
    // starts with the achievements.
    if (ContentComponent && !FeatureController::IsFeatureUnlocked(Feature::Quests))
        ContentComponent->CurrentPage = AchievementsCurrentPage::PageAchievements;
    RefreshAchievementsList();
    co_return;
}

Routine QuestAchievementSystem::UnloadStateData() {
    ContentComponent = nullptr;
    co_return;
}

void QuestAchievementSystem::OnEnterState(State::Quest, State::Type) {
    if (ContentComponent) ContentComponent->EnterState();
}
void QuestAchievementSystem::OnExitState(State::Quest, State::Type) {
    if (ContentComponent) ContentComponent->OnExitState();
}

// Asks the server for quests if the player has none. This is the case when the feature has just been unlocked.
Routine QuestAchievementSystem::PostLoadMajorStateData() {
    const DataLayer& data = *DataLayer::Instance();
    // An empty collection means that the player has no quests only once loading has finished.
    // Before that, the records may just not have arrived.
    if (!FeatureController::IsFeatureUnlocked(Feature::Quests) || !data.DataLoadFinished<PlayerQuestData>() ||
        data.PlayerQuests.Count() > 0)
        co_return;
    if (ContentComponent) ContentComponent->CurrentPage = AchievementsCurrentPage::PageDailyQuests;
    Dispatcher::Send(MUserQuests::CMsg{.UserID = OrvaneAccounts::UserID()});
}

void QuestAchievementSystem::OnSingletonDestroy() {
    // A claim may still be waiting for its reply, and its handler must not outlive this object.
    OneClaim::Remove(this);
    ListenerHandlerSingleton::OnSingletonDestroy();
}

void QuestAchievementSystem::RefreshAchievementsList() {
    ActiveAchievements.clear();
    using enum AchievementState;
    // One pass per state gives the order: rewards to collect, in progress, collected, each in
    // table order. An achievement in another state is left out.
    for (const AchievementState state : {CompleteReward, InProgress, CompleteCollected})
        for (const auto& [pid, achievement] : ContentLayer::GetTableContents<ContentAchievementData>())
            if (achievement->CurrentState() == state) ActiveAchievements.push_back(&*achievement);
}

// ---- Quests ----

void QuestAchievementSystem::FetchQuest(const Quest& quest) {
    // Checked before registering, so that a quest without rewards leaves no handler behind with no
    // reply to remove it.
    if (quest.State() != QuestPanelState::CompleteReward) return;
    OneClaim::Register(this);  // only until the reply, because other systems send this message, too
    Ask(MClaimPendingReward::CMsg{.UserID = OrvaneAccounts::UserID(),
                                  .RewardOwnerID = quest.Record->PID,
                                  .RewardSource = SourceOf(quest.Record->Type)});
}

void QuestAchievementSystem::FetchAllQuests(QuestGroupType type, const std::vector<Quest>& quests) {
    std::vector<unsigned> owners;
    // The headline is left out, since its chest is shown by the reply to a single claim. One
    // RewardSource covers the whole request, so the quests passed in have to be of the given type.
    for (const Quest& quest : quests)
        if (quest.State() == QuestPanelState::CompleteReward && !quest.IsHeadline())
            owners.push_back(quest.Record->PID);
    if (owners.empty()) return;
    Ask(MClaimAllPendingRewards::CMsg{
        .UserID = OrvaneAccounts::UserID(), .RewardOwnerIDs = std::move(owners), .RewardSource = SourceOf(type)});
}

// The headline's reward is a chest. Its contents are added to the counters only after the player has seen them.
Routine QuestAchievementSystem::Handle(MClaimPendingReward::SMsg reply) {
    // Removed before the chest is shown, so that a reply to another system's claim doesn't land
    // here in the meantime.
    OneClaim::Remove(this);
    ServerWait::Hide();
    const QuestObjective* objective = QuestObjectiveDataTable::Instance()->GetQuest(int(reply.RewardOwnerID));
    // Without results there is nothing to put in a chest, and SumUp then shows nothing either.
    if (objective && objective->QuestType == QuestType::Completion && !reply.Results.empty()) {
        const std::string chest = objective->Reward.GetChestName();
        // Waiting here delays Take until the chest is done. A reward without a chest name uses the
        // default one.
        co_await ChestSystem::Instance()->ShowRewards(chest.empty() ? "ChestBaseCommon" : chest, reply.Results);
    } else {
        SumUp(reply.Results);
    }
    Take(reply.PendingRewardPIDsToRemove, reply.Results, {reply.RewardOwnerID});
}

Routine QuestAchievementSystem::Handle(MClaimAllPendingRewards::SMsg reply) {
    ServerWait::Hide();
    SumUp(reply.Results);
    Take(reply.PendingRewardPIDsToRemove, reply.Results, std::move(reply.RewardOwnerIDs));
    co_return;
}

void QuestAchievementSystem::Take(const std::vector<std::string>& fetched, const std::vector<RewardData>& rewards,
                                  std::vector<unsigned> quests) {
    // The screen is told before the fetched entries leave the stash. The badges come last, because
    // their counts depend on Quest::State, which looks for pending rewards: before the removal,
    // these quests could still count as waiting.
    RewardReceiver::ApplyRewards(rewards);
    if (ContentComponent) ContentComponent->ShowQuestsFetched(std::move(quests));
    RemoveFromStash(fetched);
    AchievementsMenu::HandleNotifies();
}

// ---- Achievements ----

void QuestAchievementSystem::FetchAchievements(std::vector<unsigned> achievements) {
    // An empty claim would show the wait and ask the server for nothing.
    if (achievements.empty()) return;
    Ask(MAchievementClaimRewards::CMsg{.UserID = OrvaneAccounts::UserID(), .AchievementPIDs = std::move(achievements)});
}

Routine QuestAchievementSystem::Handle(MAchievementClaimRewards::SMsg reply) {
    ServerWait::Hide();
    RewardReceiver::ApplyRewards(reply.Rewards);
    // The flag ends the match in HasRewardToCollect, so it must be set before the badges are
    // counted. A PID without a record is skipped.
    for (const unsigned pid : reply.AchievementPIDs)
        if (const auto own = DataLayer::Instance()->PlayerAchievements.Find(pid)) own->RewardsCollected = true;
    if (ContentComponent) ContentComponent->ShowAchievementsFetched(reply.AchievementPIDs);
    AchievementsMenu::HandleNotifies();
    co_return;
}

}  // namespace game

/*
 * Lists expired pending rewards, claims them through the server and shows the gains.
 * PopulateItems() sends waiting developer gifts, refreshes the records and calls Show(), which
 * builds rewards_. Rows find their reward by its index in rewards_, so code that changes that
 * vector must also give the list its new count. A claim goes out through Request(), and its reply
 * is applied in Handle(), which also drops the settled rows. Meanwhile a timer refreshes the rows
 * and drops rewards that are due for removal.
 */
#include "rewards/stash_content.h"

#include <algorithm>

#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/dev_broadcasts.h"
#include "data/records/pending_rewards_data.h"
#include "data/rules/prices.h"
#include "engine/base/contains.h"
#include "engine/ui/image.h"
#include "engine/ui/rect_transform.h"
#include "engine/ui/text.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_widgets.h"
#include "notify/ig_notification_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/stashed_reward.h"
#include "shop/shop_user_interface.h"

using engine::Routine;
using engine::Text;

namespace game {

REGISTER(StashContent)

namespace {

template <class M>
using FromServer = IMessageHandler<M, MsgSender::Server>;

bool IsMonster(const PendingRewardsData& reward) {
    return reward.PendingReward.RewardType == ZXObjectType::Monster;
}

void FillRow(engine::Object& row, const PendingRewardsData& reward) {
    const StashedReward shown(reward);
    const bool is_token = reward.PendingReward.RewardType == ZXObjectType::MonsterToken;
    auto& picture = row.Part<engine::Image>("Picture");
    auto& coin = row.Part<MonsterCoin>("Coin");
    picture.SetSprite(shown.RewardIcon);
    // Either the picture or the coin is visible. Both are set each time, so a row that showed a
    // token changes back when it is filled with another kind.
    picture.GetObject()->SetActive(!is_token);
    coin.GetObject()->SetActive(is_token);
    if (is_token) coin.SetToken(reward.PendingReward.ObjectId);
    row.Part<Text>("Value").SetContent(shown.RewardValue);
    row.Part<Text>("Name").SetContent(shown.RewardTitle);
    row.Part<Text>("Note").SetContent(shown.Description);
    const std::string time = StashedReward::TimeTillExpiry(reward.PendingReward);
    row.Part<Text>("Time").SetContent(time);
    // Most rewards are never removed. Their rows show no time, so the other two lines move to the middle.
    const float down = time.empty() ? 28 : 0;
    // The heights start from fixed numbers and not from the present position, so filling a row
    // again doesn't move its lines further. Without a time, "Name" goes to 62 - 28 = 34 and "Note"
    // to -2 - 28 = -30.
    for (const auto& [line, height] : {std::pair("Name", 62.0f), {"Note", -2.0f}}) {
        auto& rect = row.Part<engine::RectTransform>(line);
        rect.SetAnchoredPosition({rect.AnchoredPosition().x, height - down});
    }
}

}  // namespace

void StashContent::OnStart() {
    list->WhenTapped("Action", [this](int index) { ClaimReward(rewards_[size_t(index)]->PID); });
}

void StashContent::OnEnable() {
    // Runs only while the page is enabled, as OnDisable() clears it.
    countdown_ = TimerManager::AddTimer(1, 0, this, &StashContent::Count);
}

void StashContent::OnDestroy() {
    FromServer<MClaimPendingReward>::Remove(this);
    FromServer<MDevPendingRewardsWrite>::Remove(this);
}

// ---- The rows ----

Routine StashContent::PopulateItems() {
    DataLayer& layer = *DataLayer::Instance();
    if (layer.DevPendingRewards.Count() > 0) {
        // Reset before sending, because an earlier round may have left it true, and the wait below
        // would then end at once. The handler is also registered before the message goes out, so
        // that it is there for the reply.
        HasRefreshedDevRewards = false;
        FromServer<MDevPendingRewardsWrite>::Register(this);
        Dispatcher::Send(MDevPendingRewardsWrite::CMsg{.RewardsToWrite = layer.DevPendingRewards.List()});
        layer.DevPendingRewards.Clear();
        co_await engine::Until([this] { return HasRefreshedDevRewards; });
    }
    // Comes after the server's reply to the write, so that the refreshed records can include the
    // gifts.
    co_await DataLayer::Instance()->RefreshPendingRewards();
    Show();
}

Routine StashContent::Handle(MDevPendingRewardsWrite::SMsg) {
    // Ends the wait in PopulateItems().
    HasRefreshedDevRewards = true;
    co_return;
}

// Shows only rewards that have expired: before that, a reward is claimed where it was won, or isn't due yet.
void StashContent::Show() {
    rewards_.clear();
    for (const auto& [pid, reward] : DataLayer::Instance()->PendingRewards)
        if (reward->IsExpired() && !reward->IsToBeRemoved()) rewards_.push_back(reward);
    list->Show(PendingRewardsCount(),
               [this](engine::Object& row, int index) { FillRow(row, *rewards_[size_t(index)]); });
    ShowWhatIsThere();
}

void StashContent::ShowWhatIsThere() {
    if (nothing) nothing->SetActive(rewards_.empty());
    const bool can_claim = UpdateVisibilities();
    if (all) all->SetActive(can_claim);
}

void StashContent::Count() {
    // The count, the button and the empty sign need an update only if a reward was dropped. The
    // rows are refreshed either way, because the time on them runs on.
    if (std::erase_if(rewards_, [](const auto& reward) { return reward->IsToBeRemoved(); })) {
        list->SetCount(PendingRewardsCount());
        ShowWhatIsThere();
    }
    list->Refresh();
}

bool StashContent::UpdateVisibilities() {
    if (rewards_.empty()) {
        IGNotificationSystem& badges = *IGNotificationSystem::Instance();
        badges.Clear(IGNType::StashedReward);
        badges.Start(badges.RegisterStashedRewardListener());
        return false;
    }
    // One reward that isn't a creature is enough. With no space, two creatures and an egg give
    // true, while two creatures alone give false.
    return UtilityMethods::GetMonsterCollectionSpace() > 0 ||
           !std::ranges::all_of(rewards_, [](const auto& reward) { return IsMonster(*reward); });
}

// ---- Claiming ----

void StashContent::ClaimReward(const std::string& pID) {
    const std::shared_ptr<PendingRewardsData> reward = DataLayer::Instance()->PendingRewards.Find(pID);
    // Only a creature needs room. An id without a record skips this check and is sent as it is.
    if (reward && IsMonster(*reward) && !MonsterCollectionSystem::Instance()->CanAddMonster(true, 1)) return;
    Request({pID});
}

void StashContent::ClaimAllRewards() {
    int space = UtilityMethods::GetMonsterCollectionSpace();
    std::vector<std::string> ids;
    // Only creatures use up space, because the right side isn't evaluated for other kinds. With
    // space for 1 and the order creature, egg, creature, the first two are claimed and the last
    // one stays.
    for (const auto& reward : rewards_)
        if (!IsMonster(*reward) || space-- > 0) ids.push_back(reward->PID);
    // With nothing to claim, no request is sent and the wait sign doesn't appear.
    if (!ids.empty()) Request(std::move(ids));
}

void StashContent::Request(std::vector<std::string> ids) {
    FromServer<MClaimPendingReward>::Register(this);  // because other screens handle this reply, too
    ServerWait::Show();
    Dispatcher::Send(MClaimPendingReward::CMsg{
        .UserID = OrvaneAccounts::UserID(), .RequestingExpiredRewards = true, .PendingRewardIDs = std::move(ids)});
}

Routine StashContent::Handle(MClaimPendingReward::SMsg reply) {
    ServerWait::Hide();
    RewardReceiver::ApplyRewards(reply.Results);
    // The reply decides which rows go, not the request, so a reward that the server doesn't list
    // keeps its row.
    std::erase_if(rewards_,
                  [&](const auto& reward) { return engine::Contains(reply.PendingRewardPIDsToRemove, *reward->PID); });
    RemoveFromStash(reply.PendingRewardPIDsToRemove);
    if (rewards_.empty()) {
        Show();  // rewards may have arrived meanwhile
    } else {
        // The remaining rows move up in rewards_, so the list needs the smaller count before it
        // fills its rows again.
        list->SetCount(PendingRewardsCount());
        list->Refresh();
        ShowWhatIsThere();
    }
    // Moves the results away, so this must stay behind ApplyRewards(), which reads them.
    co_await ShowGains(std::move(reply.Results));
}

// Shows a row for each creature, and one for each kind of anything else. Coins and gems have none: they fly.
Routine StashContent::ShowGains(std::vector<RewardData> rewards) {
    std::vector<RewardData> rows, monsters;
    for (const RewardData& reward : rewards) {
        const bool flies =
            reward.RewardType == ZXObjectType::SoftCurrency || reward.RewardType == ZXObjectType::HardCurrency;
        if (!flies) (reward.RewardType == ZXObjectType::Monster ? monsters : rows).push_back(reward.Clone());
    }
    // Creatures are kept out of the merge, so that two of the same species still get two rows.
    // They follow after the other rewards.
    rows = RewardReceiver::MergeRewardsByObjectID(std::move(rows));
    rows.insert(rows.end(), monsters.begin(), monsters.end());
    ShopUserInterface& gains = *ShopUserInterface::Instance();
    gains.ShowRewardPanels(rows, 0.9f, true, 0);
    // Gets the whole list and not the rows, because coins and gems were left out of those.
    co_await gains.ShowCurrencyParticles(std::move(rewards), GetObject());
}

}  // namespace game

/*
 * Joins a stored quest record with its content row and derives state, target, rewards and screen
 * from the two. The pending rewards decide whether a completed quest still has something to
 * collect, so State changes when they do, without a write to the record. OfList supplies the lists
 * and badges: it drops expired quests and sorts the rest by State. RollQuestRewards steps in for
 * quests with nothing pending, and the screen functions at the end work from the quest type, not
 * from a record.
 */
#include "meta/quests/quest.h"

#include <algorithm>

#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_quest_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "map/farming.h"
#include "navigation/state_manager.h"
#include "shop/shop_user_interface.h"

namespace game {
namespace {

const QuestObjectiveDataTable& Objectives() {
    return *QuestObjectiveDataTable::Instance();
}

// Returns the rewards that can still be collected at the quest. Expired ones only remain in the stash.
std::vector<RewardData> WaitingFor(unsigned pid) {
    std::vector<RewardData> rewards;
    for (const auto& waiting : DataLayer::Instance()->PendingRewards.List())
        if (waiting->OwnerID == pid && !waiting->IsExpired() && !waiting->IsToBeRemoved())
            rewards.push_back(waiting->PendingReward);
    return rewards;
}

}  // namespace

bool Quest::IsHeadline() const {
    return Objective->QuestType == QuestType::Completion;
}

QuestPanelState Quest::State() const {
    // The order matters: an unfinished quest is InProgress even after its expiry, and a completed
    // one that expired is Invalid even with rewards in the stash. Otherwise, a completed quest
    // counts as Collected as soon as nothing is pending for it.
    if (!Record->Complete()) return QuestPanelState::InProgress;
    if (Record->Expired()) return QuestPanelState::Invalid;
    return WaitingFor(Record->PID).empty() ? QuestPanelState::Collected : QuestPanelState::CompleteReward;
}

int Quest::Target() const {
    if (!IsHeadline()) return Objective->CompletionAmount;
    // The headline's target is the number of other quests of its group among the player's records.
    // With a headline and three more daily quests, it is 3. Records without an objective are
    // skipped.
    return int(std::ranges::count_if(DataLayer::Instance()->PlayerQuests.List(), [this](const auto& other) {
        const QuestObjective* objective = Objectives().GetQuest(int(*other->PID));
        return objective && objective->QuestType != QuestType::Completion &&
               Objectives().GetQuestGroupType(objective->PID) == Objectives().GetQuestGroupType(Objective->PID);
    }));
}

int Quest::Progress() const {
    return std::min<int>(Record->Progress, Target());
}

std::vector<RewardData> Quest::Rewards() const {
    std::vector<RewardData> waiting = WaitingFor(Record->PID);
    // A quest in progress normally has nothing pending, so the list gets a preview from the roll.
    return waiting.empty() ? RollQuestRewards(*Record, *Objective) : waiting;
}

std::vector<Quest> Quest::OfList(QuestGroupType type) {
    // Quests in the same state are sorted by PID, like the stored records. Otherwise a restart would change the order.
    std::vector<std::pair<std::pair<int, unsigned>, Quest>> quests;
    for (const auto& record : DataLayer::Instance()->PlayerQuests.List()) {
        const QuestObjective* objective = Objectives().GetQuest(int(*record->PID));
        // A record whose quest isn't in the content has no objective, and IsHeadline and Target
        // would dereference null.
        if (record->Type != type || record->Expired() || !objective) continue;
        const Quest quest{record, objective};
        const QuestPanelState state = quest.State();
        // Collected goes last. Invalid can't get here, since expired records are skipped above.
        // PID 9 in progress, 5 collected and 12 with rewards come out as 12, 9, 5.
        const int order = state == QuestPanelState::CompleteReward ? 0 : state == QuestPanelState::InProgress ? 1 : 2;
        quests.push_back({{order, record->PID}, quest});
    }
    // Compares the keys alone, because Quest defines no order of its own.
    std::ranges::stable_sort(quests, {}, [](const auto& entry) { return entry.first; });
    std::vector<Quest> sorted;
    for (auto& [order, quest] : quests) sorted.push_back(std::move(quest));
    return sorted;
}

// A quest whose rewards can't be read gives none. An exception would make the server refuse the victory that completes
// the quest, and the list couldn't show the other quests.
std::vector<RewardData> RollQuestRewards(const PlayerQuestData& record, const QuestObjective& objective) try {
    // Counts whole days, so that expiries of 172800 and 259199 seconds both give day 2 and the
    // same seed.
    const auto day = std::uint32_t(std::int64_t(*record.Expiry) / 86400);
    // Unsigned arithmetic wraps around in a defined way, where signed overflow would be undefined.
    // The shift drops one bit, so the result fits a non-negative int.
    engine::Random chance(int((std::uint32_t(objective.PID) * 2654435761u ^ day * 40503u) >> 1));
    const bool daily = Objectives().GetQuestGroupType(objective.PID) == QuestGroupType::Daily;
    return objective.Reward.GetRewards(
        {.rewardSource = daily ? RewardSourceType::DailyQuest : RewardSourceType::WeeklyQuest,
         .rng = &chance,
         .conditionData = {DataLayer::Instance()->UserGameData}});
} catch (const std::exception& error) {
    engine::LogError("Quest " + engine::ToText(objective.PID) +
                     " gives no rewards, because they can't be read: " + error.what());
    return {};
}

// ---- Where quests are done ----

State::Type GetScreenOf(QuestType type) {
    using enum QuestType;
    // A type that isn't listed has no screen. Two types can share the shop, so OpenScreenOf has to
    // pick the section.
    static const engine::OrderedMap<QuestType, State::Type> kScreens = {
        {DailySpin, State::Shop()},
        {DailyHatch, State::Gacha()},
        {PremiumHatch, State::Gacha()},
        {Battle, State::Map()},
        {WatchAds, State::Map()},
        {UseBattleItems, State::Map()},
        {SpecialAttacks, State::Map()},
        {DefeatMonsters, State::Map()},
        {DestroyBlocks, State::Map()},
        {DefeatBattle, State::Map()},
        {IncubateEgg, State::Incubation()},
        {HatcheryHatch, State::Incubation()},
        {CraftRunes, State::Crafting()},
        {EquipRunes, State::MonsterCollection()},
        {LevelUpMonsters, State::MonsterCollection()},
        {CompleteDraftChallenge, State::TeamBuildingDrafts()},
        {ArenaBattle, State::PvPArena()},
        {BuyDailyItem, State::Shop()},
        {UpgradeMonsters, State::Upgrade()},
        {FactionDonate, State::Conversion()},
    };
    const State::Type* screen = kScreens.Find(type);
    if (screen && FeatureController::IsPlaceOpen(*screen)) return *screen;
    // The daily wheel opens before the market. Until the market is open, the wheel is reached directly.
    if (type == DailySpin && FeatureController::IsPlaceOpen(State::DailyLogin())) return State::DailyLogin();
    return {};
}

void OpenScreenOf(QuestType type, BattleTier tier) {
    const State::Type screen = GetScreenOf(type);
    // Leaves before the tier or the shop section is touched, so a quest without an open screen has
    // no side effects.
    if (!screen) return;
    if (type == QuestType::Battle) UtilityMethods::ChooseTier(tier);
    // The section is queued before the change of state, so that it is there when the shop opens. A
    // spin that leads to DailyLogin skips this.
    if (screen == State::Shop())
        ShopUserInterface::Instance()->QueuedShopSection =
            type == QuestType::DailySpin ? ShopSection::DailySpin : ShopSection::DailyStore;
    StateManager::ChangeState(screen);
}

}  // namespace game

// Handles a victory: the rewards, the player's progress on the map, and what counts for quests. All of that is stored
// in one write. Letters, achievements and the reputation with a house are stored after it.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/player_effects_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/types/object_type.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_rules.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "loot/loot_time.h"
#include "server/battle/battle_stats.h"
#include "server/battle/dev_server_battle.h"
#include "server/battle/won_battle.h"
#include "server/core/dev_server_rewards.h"
#include "server/factions/dev_server_faction.h"
#include "server/quests/dev_server_quests.h"
#include "server/users/letters.h"

namespace game {
namespace {

using Kind = ZXObjectType;

void Append(Rewards& rewards, Rewards more) {
    std::ranges::move(more, std::back_inserter(rewards));
}

// Returns whether the booster was active when the battle began. It then counts for the whole battle.
bool WasActive(const MBattleResult::CMsg& request, BoosterType booster) {
    const std::vector<unsigned>& all = request.AppliedBoostersInBattle;
    return !all.empty() && engine::Contains(all, UtilityMethods::GetBoosterPID(booster));
}

// ---- Rewards ----

// Multiplies the experience, and the coins, gems and mana stones in the chest. Call this if the player has the effect
// Battle_RewardBoost.
void AddBonus(Rewards& rewards) {
    const PlayerEffect* bonus = PlayerEffectsDataTable::Instance()->GetEffectData("ConsumableReward");
    if (!bonus) return;
    for (RewardData& reward : rewards)
        for (const int kind : {Kind::SoftCurrency, Kind::HardCurrency, Kind::PlayerXP, Kind::ManaStone})
            if (reward.RewardType == kind) reward.Quantity = engine::ToInt(bonus->Value * float(reward.Quantity));
}

// Returns whether the chest opens, and adds the key that it takes to `costs`. The booster for endless keys replaces
// this key. If a creature is certain to be in the chest, a player without keys needs none.
bool OpensChest(const MBattleResult::CMsg& request, const std::string& chest, int keys, Rewards& costs) {
    if (WasActive(request, BoosterType::EndlessKeys)) return true;
    if (keys < 1 && UtilityMethods::OpensWithoutKey(chest)) return true;
    if (!request.Key) return false;
    if (keys < 1) throw Refusal(ErrorType::BattleInsufficientKeys);
    costs.push_back({.RewardType = Kind::Key, .Quantity = -1, .TrackingSource = RewardSourceType::Battle});
    return true;
}

void RollRewards(const MBattleResult::CMsg& request, const WonBattle& battle, int seed, int keys,
                 MBattleResult::SMsg& reply) {
    // Keep this order: the client rolls the same two tables with the same seed.
    engine::Random chance(seed);
    const RollArguments how = battle.HowToRoll(RewardSourceType::Battle, &chance);
    Rewards chest = UtilityMethods::GetRewardsFromBattleRollableTable(battle.ChestTable(), how).Rewards;
    Rewards common = UtilityMethods::GetRewardsFromBattleRollableTable(battle.CommonTable(), how).Rewards;

    Rewards& rewards = reply.BattleRewards;
    if (const auto xp = battle.XP()) rewards.push_back(*xp);
    if (OpensChest(request, battle.ChestTable(), keys, reply.CurrencyDecrements)) Append(rewards, std::move(chest));
    if (WasActive(request, BoosterType::GoldFromBattle))
        UtilityMethods::ApplyBooster(rewards, BoosterType::GoldFromBattle);
    if (request.RewardBonus) AddBonus(rewards);
    MakeSomeShiny(rewards);

    reply.CanGetMonsterTokenFromAd = !FindReward(common, Kind::MonsterToken);
    reply.MonsterTokenOnNode = battle.CountMonsterToken(common);
    reply.CanDoubleManaStoneFromBooster = WasActive(request, BoosterType::DoubleManaStoneInBattle) &&
                                          UtilityMethods::ApplyBooster(common, BoosterType::DoubleManaStoneInBattle);
    reply.CommonBattleRewards = std::move(common);
}

// ---- What counts for quests and achievements ----

BattleStats DeedsOf(const MBattleResult::CMsg& request, const BattleTableEntry& battle) {
    BattleStats deeds = {.user = request.UserID};
    for (const unsigned pid : request.MonstersDefeated)
        if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid))
            deeds.Add(StatType::DefeatMonster, 1,
                      {Stats::PID(pid), Stats::Element(species->Element), Stats::Category(species->Category)});
    deeds.Add(
        StatType::DefeatBattle, 1,
        {Stats::Battle(battle.BattleType), Stats::SubchapterPID(SubchaptersDataTable::GetSubchapterPID(battle.PID)),
         Stats::TeamElement(request.TeamElement), Stats::TeamCategory(request.TeamCategory),
         Stats::Tier(request.DifficultyTier)});
    deeds.AddFight(request);
    return deeds;
}

// Returns whether this is the last battle on the main path of its part of the chapter. The difficulty doesn't matter.
// GetLastBattlePIDInSubChapter doesn't help here: it may return a battle beside the path.
bool ClearsCavern(int battle) {
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    const NodeDataTableEntry* here = nodes.GetNodeForBattle(battle);
    const int first_side_battle = Global::GConfig->StartingSidePathID;
    if (!here || here->Subsection <= 0 || battle >= first_side_battle) return false;
    int last = -1;
    for (const NodeDataTableEntry* node : nodes.GetNodesForChapter(here->Chapter))
        if (node->Subsection == here->Subsection && node->BattlePID < first_side_battle) last = node->BattlePID;
    return battle == last;
}

// ---- The player's progress ----

void Raise(Property<int>& furthest, int reached) {
    if (reached > furthest) furthest = reached;
}

void AdvanceStory(UserData& user, int next_battle) {
    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    if (next_battle < 0 || !battles.IsCampaignBattle(next_battle)) return;
    Raise(user.CurrentChapterIndex, battles.GetBattleChapter(next_battle));
    Raise(user.CurrentSubchapterIndex, SubchaptersDataTable::GetSubchapterPID(next_battle));
    Raise(user.ccb, next_battle);
}

// Each challenge is rewarded only once.
Rewards CompleteChallenges(UserData& user, const MBattleResult::CMsg& request) {
    Rewards rewards;
    for (const int id : request.CompleteChallengeIDs) {
        const ChallengeTableEntry* challenge = ChallengesDataTable::Instance()->GetValue(id);
        if (!challenge || user.IsChallengeComplete(id)) continue;
        user.SetChallengeComplete(id);
        Append(rewards, UtilityMethods::GetRewardsFromString(challenge->Rewards, RewardSourceType::Challenge,
                                                             engine::ToText(request.BattleID)));
    }
    return rewards;
}

// Runs in a transaction of its own, so that the reply doesn't wait for the cloud.
engine::Async<void> AddReputation(std::string user, int amount) {
    const PlayerRecords player(user);
    co_await DevServerFaction::AddFactionReputation(player, amount);
    co_await player.PushData();
}

}  // namespace

Reply<MBattleResult> DevServerBattle::Serve(MBattleResult::CMsg request, PlayerRecords player) {
    co_await engine::Until(WonBattle::TablesAreLoaded);
    MBattleResult::SMsg reply;
    const int seed = GetCachedBattleRewardSeed(request.UserID, false);  // kept, since an ad may use it again
    const auto entry = BattlesDataTable::Instance()->GetEntry(request.BattleID);
    if (seed < 0 || !entry) {
        engine::LogError(entry ? "no reward seed for this user!"
                               : "There is no battle " + engine::ToText(request.BattleID));
        co_return reply;
    }
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto user = co_await player.LoadData<UserData>();
    const WonBattle battle(entry, request.DifficultyTier, request.UserDisplayedRating, user);
    {
        // Some loot depends on the day. What counts is the day on which the battle began.
        const LootTime then(begun_[request.UserID]);
        RollRewards(request, battle, seed, keys->keys, reply);
    }
    last_spoils_[request.UserID] = reply.CommonBattleRewards;

    BattleStats deeds = DeedsOf(request, *entry);
    if (ClearsCavern(request.BattleID))
        deeds.Add(StatType::ClearCavern, 1,
                  {Stats::SubchapterPID(SubchaptersDataTable::GetSubchapterPID(request.BattleID))});
    reply.MedalAchieved = std::max(request.MedalAchieved, entry->MinimumMedalQuality());
    user->SetBattleProgressBit(request.BattleID, request.DifficultyTier, battle.IsOnMainPath(), reply.MedalAchieved);
    AdvanceStory(*user, request.NextBattleID);
    reply.CurrentChapterIndex = user->CurrentChapterIndex;
    reply.CurrentSubchapterIndex = user->CurrentSubchapterIndex;
    reply.CurrentStoryBattleIndex = user->ccb;

    Append(reply.BattleRewards, CompleteChallenges(*user, request));
    if (const RewardData* xp = FindReward(reply.BattleRewards, Kind::PlayerXP))
        Append(reply.BattleRewards,
               battle.LevelUpRewards(xp->Quantity, WasActive(request, BoosterType::GoldFromBattle)));
    for (Rewards* list : {&reply.BattleRewards, &reply.CommonBattleRewards, &reply.CurrencyDecrements})
        *list = co_await DevServerRewards::ApplyRewards(player, std::move(*list));
    co_await DevServerQuests::Count(player, std::move(deeds.all), DevServerQuests::ReportMode::All);
    co_await player.PushData();

    reply.Quests = engine::ToJson(*co_await player.LoadData<PlayerQuestData>());
    for (const RewardData& reward : reply.BattleRewards)
        if (reward.RewardType == Kind::FactionRep) AddReputation(request.UserID, reward.Quantity);
    co_await WriteDueLetters(player);
    reply.Keys = (co_await player.LoadData<UserKeyData>())->keys;
    reply.CompleteChallengeIDs = std::move(request.CompleteChallengeIDs);
    reply.Success = true;
    co_return reply;
}

}  // namespace game

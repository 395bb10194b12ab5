/*
 * Works out the separate parts of what a won battle gives, from the battle's table entry, the
 * difficulty and the player's record. The caller picks a loot table by name, rolls it with the
 * arguments from HowToRoll, and then adjusts the resulting list with the token and shiny steps.
 * Most answers depend on whether the battle was won before, which is read from the live record at
 * each call, so ask for them before the victory is recorded there.
 */
#include "server/battle/won_battle.h"

#include <algorithm>

#include "content/config/global_config.h"
#include "content/config/server_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "content/util/extension_methods.h"
#include "data/rules/player_levels.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_rules.h"
#include "engine/base/number.h"
#include "loot/rollable_managers.h"
#include "map/farming.h"

namespace game {

WonBattle::WonBattle(std::shared_ptr<BattleTableEntry> battle, BattleTier tier, int displayed_rating,
                     std::shared_ptr<UserData> user)
    : battle_(std::move(battle)), tier_(tier), user_(std::move(user)) {
    // Use the member here, because the parameter has been moved from and is null. The entry is
    // shared, so other holders of it also see this tier and rating.
    battle_->SetUserSelectedTier(tier);
    battle_->UserDisplayedRating = displayed_rating;
}

// This is static so that it can be asked before a battle's entry is looked up.
bool WonBattle::TablesAreLoaded() {
    return BattlesDataTable::Instance()->IsInitialised && BattleRewardsRollableManager::Instance()->IsInitialised;
}

bool WonBattle::IsOnMainPath() const {
    return ExtensionMethods::IsMainNode(battle_->BattleType);
}

bool WonBattle::WasWonBefore() const {
    return user_->GetBattleProgressBit(battle_->PID, tier_, IsOnMainPath());
}

std::optional<RewardData> WonBattle::XP() const {
    if (user_->IsMaxPlayerLevel()) return {};
    const GlobalConfig& config = *Global::GConfig;
    int xp = battle_->XP;
    // With a modifier of 0.25 and a minimum of 10, a repeated battle worth 100 gives 25, and one
    // worth 20 gives 10 instead of 5.
    if (WasWonBefore())
        xp = std::max(config.MinXPForCompletedBattles,
                      engine::ToInt(config.XPModifierForCompletedBattles * float(battle_->XP)));
    return RewardData{.RewardType = ZXObjectType::PlayerXP,
                      .Quantity = xp,
                      .TrackingSource = RewardSourceType::Battle,
                      .TrackingSourceData = engine::ToText(battle_->PID)};
}

// ---- Loot ----

bool WonBattle::IsFirstChest() const {
    // A battle without a first-time table for this tier counts as having no first chest, so
    // ChestTable uses the secondary table even for the first victory.
    return !WasWonBefore() && !ForTier(battle_->FirstTimeRewards, tier_).empty();
}

std::string WonBattle::ChestTable() const {
    return ForTier(IsFirstChest() ? battle_->FirstTimeRewards : battle_->SecondaryRewards, tier_);
}

std::string WonBattle::CommonTable() const {
    return ForTier(battle_->CommonRewards, tier_);
}

// The generator is only passed on, and may be null. Nothing is drawn from it here.
RollArguments WonBattle::HowToRoll(RewardSourceType source, engine::Random* chance) const {
    return {.rewardSource = source,
            .rewardSourceData = engine::ToText(battle_->PID),
            .rng = chance,
            .valueData = {battle_},
            .conditionData = {user_, battle_}};
}

// ---- Extra rewards ----

Rewards WonBattle::LevelUpRewards(int xp, bool has_gold_booster) const {
    Rewards rewards = UtilityMethods::GetLevelUpRewards(*user_, xp);
    if (has_gold_booster) UtilityMethods::ApplyBooster(rewards, BoosterType::GoldFromBattle);
    return rewards;
}

bool WonBattle::GivesToken(const RewardData& token) const {
    return UtilityMethods::HasTokensLeft(*user_, tier_, battle_->PID, token.ObjectId);
}

// Although const, this changes the player's record through the shared pointer. Only the first
// token in the list is looked at.
std::optional<MonsterTokenOnNode> WonBattle::CountMonsterToken(Rewards& rewards) const {
    const RewardData* token = FindReward(rewards, ZXObjectType::MonsterToken);
    if (!token) return {};
    // A token whose creature has no valid rarity stays among the rewards and isn't counted.
    if (UtilityMethods::GetMonsterRarity(token->ObjectId) == ContentRarity::Invalid) return {};
    if (!GivesToken(*token)) {
        // Subtracting the start of the array turns the pointer into an index. The pointer is
        // invalid after the erasure, so the token isn't used again.
        rewards.erase(rewards.begin() + (token - rewards.data()));
        return {};
    }
    const MonsterTokenOnNode won = {.BattleTier = tier_, .BattleId = battle_->PID, .Quantity = token->Quantity};
    user_->MonsterTokensProgression->AddMonsterToken(won);
    // The progression was changed in place, so the notification follows separately.
    user_->MonsterTokensProgression.Notify();
    return won;
}

// The pointer leads into the list itself, and adding or removing rewards can invalidate it.
RewardData* FindReward(Rewards& rewards, int kind) {
    const auto found = std::ranges::find(rewards, kind, &RewardData::RewardType);
    return found == rewards.end() ? nullptr : &*found;
}

void MakeSomeShiny(Rewards& rewards) {
    for (RewardData& reward : rewards) {
        if (reward.RewardType != ZXObjectType::Monster) continue;
        const std::shared_ptr<MonsterInitData> monster = engine::FromJson<MonsterInitData>(reward.RewardMetaData);
        if (!monster || monster->IsShiny) continue;
        // With a chance of 0.05, a roll of 0.03 makes the creature shiny and 0.4 leaves it as it
        // was.
        if (engine::RandomFloat(0, 1) > Global::SConfig->MonsterRewardBattlePlusChance) continue;
        monster->IsShiny = true;
        // The creature was parsed into an object of its own, so the change must be written back as
        // text.
        reward.RewardMetaData = engine::ToJson(*monster);
    }
}

}  // namespace game

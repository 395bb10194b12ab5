/*
 * Converts rolled creatures and tokens into RewardData. The ToReward methods settle which species
 * is meant and pass it to RolledReward, which fills in the fields that all rewards share. If there
 * is nothing to give, because a creature can't be made or no species fits, the result is a reward
 * of the kind Ignore, so the caller still gets one reward for each object.
 */
#include "loot/reward_rollables.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/records/user_currency_data.h"
#include "data/rules/reward_strings.h"
#include "engine/data/formats.h"
#include "loot/rollable_metas.h"

namespace game {

REGISTER(SoftCurrencyRollableObject, HardCurrencyRollableObject, KeyRollableObject, RaidTicketRollableObject,
         FactionTokenRollableObject, SeasonalSummonCurrencyRollableObject, SeasonalBoostCurrencyRollableObject,
         EggRollableObject, GachaTicketRollableObject)
REGISTER(ConsumableRollableObject, ManaStoneRollableObject, RuneRollableObject, IncubatorRollableObject,
         BoosterRollableObject, ArenaSeasonRollableObject, SeasonLeaderboardRollableObject, FreemiumPackRollableObject,
         ConsumableRangeRollableObject, ManaStoneRangeRollableObject, RuneRangeRollableObject)
REGISTER(PercentageChanceMeta, DailyStoreItemRollableMetaData, LuckyChestRollableMetaData)
REGISTER(MonsterRollableObject, MonsterTokenRollableObject, WildcardMonsterTokenRollableObject,
         RandomByRarityMonsterTokenRollableObject, SeededRarityMonsterTokenRollableObject)

namespace {

// Gives 0 if the upgrade table is absent, not loaded yet, or has no value for the rarity, so a
// creature can still be handed out, just without the extra boost. IsNull has to be asked before
// Instance is used.
float ShinyBoost(unsigned pid) {
    if (MonsterUpgradeDataTable::IsNull() || !MonsterUpgradeDataTable::Instance()->IsLoaded) return 0;
    const auto& boosts = MonsterUpgradeDataTable::Instance()->ConfigData.MonsterShinyBoostByRarity;
    const float* boost = boosts.Find(UtilityMethods::GetMonsterRarity(pid));
    return boost ? *boost : 0;
}

}  // namespace

// The source data goes into two fields. RewardMetaData may be replaced later, as for creatures,
// while TrackingSourceData keeps the origin.
RewardData RolledReward(int kind, unsigned objectId, int quantity, RewardSourceType source,
                        const std::string& sourceData) {
    return {.RewardType = kind,
            .Quantity = quantity,
            .ObjectId = objectId,
            .RewardMetaData = sourceData,
            .TrackingSource = source,
            .TrackingSourceData = sourceData};
}

RewardData TokenReward(const std::optional<ContentPIDRollableResult>& tokens, RewardSourceType source,
                       const std::string& sourceData) {
    // A PID with all bits set stands for no species. It must not get into a token reward, where it
    // would look like a real PID.
    if (!tokens || tokens->PID == ~0u) return {.RewardType = ZXObjectType::Ignore};
    return RolledReward(ZXObjectType::MonsterToken, tokens->PID, tokens->Quantity, source, sourceData);
}

RewardData MonsterRollableObject::ToReward(RewardSourceType source, const std::string& sourceData) {
    const auto monster = UtilityMethods::GenerateMonsterInitialistionData(PID, Level, int(Grade), false);
    if (!monster) return {.RewardType = ZXObjectType::Ignore};
    // The boost for the rarity is added to all three values. If it is 2 and BoostAttackPercentage
    // is 3, BoostAttack becomes 5; without PlusVersion it stays 3.
    const float boost = PlusVersion ? ShinyBoost(PID) : 0;
    monster->BackgroundOverride = BackgroundOverride;
    monster->IsShiny = PlusVersion;
    monster->BoostAttack = boost + BoostAttackPercentage;
    monster->BoostHealth = boost + BoostHealthPercentage;
    monster->BoostAbility = boost + BoostAbilityPercentage;
    RewardData reward = RolledReward(ZXObjectType::Monster, PID, 1, source, sourceData);
    // Replaces the source data that RolledReward has put here with the complete creature. Changes
    // to the creature must come before this line, or the reward won't contain them.
    reward.RewardMetaData = engine::ToJson(*monster);
    return reward;
}

RewardData MonsterTokenRollableObject::ToReward(RewardSourceType source, const std::string& sourceData) {
    return RolledReward(ZXObjectType::MonsterToken, unsigned(PID), Quantity(), source, sourceData);
}

RewardData WildcardMonsterTokenRollableObject::ToReward(RewardSourceType source, const std::string& sourceData) {
    // A wildcard is an ordinary MonsterToken reward; only its PID, which depends on the rarity,
    // sets it apart.
    return RolledReward(ZXObjectType::MonsterToken, UserCurrencyData::GetWCTokenPID(Rarity), Quantity, source,
                        sourceData);
}

// Draws the species during the conversion, not during the roll, so converting the same object
// twice can give two different species. Bosses and species that aren't available are left out.
RewardData RandomByRarityMonsterTokenRollableObject::ToReward(RewardSourceType source, const std::string& sourceData) {
    std::vector<unsigned> species;
    for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!monster->IsBoss && monster->Available() && monster->Rarity == Rarity) species.push_back(pid);
    if (species.empty()) return {.RewardType = ZXObjectType::Ignore};
    // Three species give the indexes 0 to 2. The check for an empty list has to come first, since
    // the upper limit would otherwise be -1.
    const unsigned drawn = species[size_t(DrawBetween(0, int(species.size()) - 1))];
    return RolledReward(ZXObjectType::MonsterToken, drawn, Quantity, source, sourceData);
}

std::optional<ContentPIDRollableResult> SeededRarityMonsterTokenRollableObject::GetValueInternal(
    const SeededRarityData& data) const {
    // Takes the species from the rarity and the seed in the data, with no draw here, unlike the
    // random variant above.
    return ContentPIDRollableResult{SpeciesFor(Rarity, data.Seed), Quantity()};
}

RewardData SeededRarityMonsterTokenRollableObject::ToReward(RewardSourceType source, const std::string& sourceData) {
    // The value can be empty; TokenReward then returns a reward of the kind Ignore.
    return TokenReward(Value(), source, sourceData);
}

}  // namespace game

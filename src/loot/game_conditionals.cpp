/*
 * Tests the loot conditions that need a lookup, a comparison rule or the clock. Battle conditions
 * get the entry of the battle, player conditions the player's record, and one gets the purse. Some
 * go on from there to the player's current team or to the content's data on species. Data that
 * can't be found mostly counts as a condition that doesn't hold. The tests change nothing
 * themselves: what follows from a result is up to the handlers in the class. Conditions on the
 * time read LootTime::Now, so a LootTime in force governs them all.
 */
#include "loot/game_conditionals.h"

#include <algorithm>

#include "content/catalogue/events.h"
#include "content/catalogue/monsters.h"
#include "content/config/cohort_value.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "content/util/parsing.h"
#include "data/monsters/monster_collection.h"
#include "data/rules/lookup.h"
#include "loot/loot_time.h"

namespace game {

REGISTER(BattleTierRollableConditional, BattleTierRollableConditionalAddQuantity,
         BattleTierRollableConditionalModQuantity, BattleTierRollableWeightConditional, BattlePIDRollableConditonal,
         BattlePIDRangeRollableConditonal, BattlePIDRangeRollableConditonalAddQuantity,
         BattlePIDRangeRollableConditonalQuantityModification, BattleRatingRollableConditional,
         BattleRatingLevelRollableConditonal, BattleRatingLevelRollableWeightConditonal,
         BattleMonsterTokenRarityRollableConditionalModWeight, RarityInTeamRollableConditional,
         RarityOfOpponentRollableConditional)
REGISTER(BattleCompleteRollableConditional, FeatureUnlockedRollableConditional, MonstersHatchedLimitRollableConditional,
         IsOwnedMonsterRollableConditonal, StarterMonsterRollableConditional, CohortRollableConditional,
         HasSeasonalEventRollableConditional, HasCurrencyAmountRollableConditional, DateRangeRollableConditional,
         DayOfWeekRollableConditonal)

namespace {

// Null while there is no user, so callers have to check it before they ask for a team or a rating.
const TeamData* PlayerTeams() {
    const auto user = UtilityMethods::User();
    return user ? &user->UserTeamData : nullptr;
}

// An unknown species has no rarity, so the result is false whichever rarity is asked for.
bool IsOfRarity(unsigned pid, ContentRarity rarity) {
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid);
    return species && species->Rarity == rarity;
}

}  // namespace

// ---- The battle ----

bool BattlePIDRollableConditonal::HoldsFor(const BattleTableEntry& battle) const {
    // The field is the left operand. With BattlePID 10, GreaterThan holds for battle 9, but not
    // for 10 or 11. Swapping the arguments would reverse the existing tables.
    return UtilityMethods::CheckConditional(BattlePID, battle.PID, Operator);
}

bool BattleRatingRollableConditional::HoldsFor(const BattleTableEntry& battle) const {
    return UtilityMethods::CheckConditional(Rating, battle.Rating(), Operator);
}

bool BattleRatingLevelRollableConditonal::HoldsFor(const BattleTableEntry& battle) const {
    const TeamData* teams = PlayerTeams();
    // Without a user the rating counts as 0, so a level still comes out and can match.
    const int rating = teams ? teams->GetCurrentTeamRating() : 0;
    return UtilityMethods::CompareTeamRatingToBattleRating(rating, battle) == Level;
}

bool BattleMonsterTokenRarityRollableConditionalModWeight::HoldsFor(const BattleTableEntry& battle) const {
    // The chosen tier is the index into MonsterTokens. If the list has three entries, tier 2 reads
    // the last one and tier 3 fails the size test, which must stay in front of the access. A
    // negative tier would become a huge size_t and fail as well.
    const size_t tier = size_t(battle.UserSelectedTier());
    return tier < battle.MonsterTokens.size() && IsOfRarity(unsigned(battle.MonsterTokens[tier]), Rarity);
}

bool RarityInTeamRollableConditional::HoldsFor(const BattleTableEntry&) const {
    const TeamData* teams = PlayerTeams();
    const UserTeamData* team = teams ? teams->GetCurrentTeamData() : nullptr;
    return team && std::ranges::any_of(team->Members, [&](int muid) {
               // The team lists its members by number. A number without a creature in the
               // collection is passed over, and one match is enough.
               const auto monster = MonsterCollection::Instance()->GetMonsterData(muid);
               return monster && monster->Rarity == Rarity;
           });
}

bool RarityOfOpponentRollableConditional::HoldsFor(const BattleTableEntry& data) const {
    // Takes the rounds from the table's own entry for this PID, not from the entry passed in. A
    // single enemy of the rarity in any round is enough; a PID that the table doesn't know gives
    // false.
    const auto battle = BattlesDataTable::Instance()->GetEntry(data.PID);
    return battle && std::ranges::any_of(battle->Rounds, [&](const BattleTableRoundEntry& round) {
               return std::ranges::any_of(round.Monsters(),
                                          [&](const auto& enemy) { return IsOfRarity(unsigned(enemy.PID), Rarity); });
           });
}

// ---- The player ----

bool BattleCompleteRollableConditional::HoldsFor(const UserData& user) const {
    return user.GetBattleProgressBit(Node, Tier, true);
}

bool FeatureUnlockedRollableConditional::HoldsFor(const UserData& user) const {
    return FeatureController::IsFeatureUnlocked(UnlockedFeature, &user);
}

bool MonstersHatchedLimitRollableConditional::HoldsFor(const UserData& user) const {
    // Reaching the limit already counts as full. With a limit of 50, a player with 50 creatures
    // passes only if EnableAboveLimit is true, and one with 49 only if it is false.
    return (user.monster_count >= Global::GConfig->MonsterStorageLimit) == EnableAboveLimit;
}

bool IsOwnedMonsterRollableConditonal::HoldsFor(const UserData& user) const {
    return user.encyclopediaOwned->GetBit(int(TargetMonster));
}

bool StarterMonsterRollableConditional::HoldsFor(const UserData& user) const {
    // An empty optional compares as less than 0, so the first test also protects the dereference.
    // It keeps negative numbers out of the cast too, which would turn them into large PIDs.
    return user.starter_pid >= 0 && unsigned(*user.starter_pid) == PID;
}

bool CohortRollableConditional::HoldsFor(const UserData& user) const {
    const std::vector<std::string> parts = engine::Split(Cohort, '/');
    // A text without a slash has one part and never holds. For "a/b/c" only "a" and "b" count. A
    // player without a group for the name doesn't match either.
    const std::string* group = parts.size() > 1 ? CohortGroupOf(user, parts[0]) : nullptr;
    return group && *group == parts[1];
}

bool HasSeasonalEventRollableConditional::HoldsFor(const UserData& user) const {
    const auto* event =
        ContentLayer::GetDataObject<ContentSeasonalEventData>(user.SeasonalEventData->ActiveSeasonalEvent);
    const double now = LootTime::Now();
    // Both ends are exclusive: an event from 100 to 200 runs at 101 and 199, but not at 100 or
    // 200. With no active event the right side is false, so the condition holds exactly if
    // HasSeasonal is false.
    return HasSeasonal == (event && event->_AvailableBegin < now && now < event->_AvailableEnd);
}

bool HasCurrencyAmountRollableConditional::HoldsFor(const UserCurrencyData& purse) const {
    // 0 means that no currency is set. Without this line the default limits could let such a
    // condition hold.
    if (Currency == 0) return false;
    const int amount = purse.GetCurrency(Currency, 0);
    return MinCurrency <= amount && amount <= MaxCurrency;
}

// ---- The time ----

std::optional<bool> DateRangeRollableConditional::Holds(const RollableObjectBase&) const {
    const double now = LootTime::Now();
    // The dates are read in the local time zone, so the same text can mean different moments for
    // two players. Both ends are inclusive, unlike those of the seasonal event.
    const auto from = engine::ParseDate(AvailableFrom, engine::Zone::Local),
               end = engine::ParseDate(AvaliableEnd, engine::Zone::Local);
    return (!from || from->TotalSeconds() <= now) && (!end || now <= end->TotalSeconds());
}

std::optional<bool> DayOfWeekRollableConditonal::Holds(const RollableObjectBase&) const {
    // While a LootTime from Sunday exists, this still matches Sunday, even if the clock has moved
    // on to Monday.
    return engine::DateTime::FromSeconds(LootTime::Now()).DayOfWeek() == Day;
}

}  // namespace game

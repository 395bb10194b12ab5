/*
 * Works out loot from the battle that was fought. The overrides turn its rating, its enemies or
 * the player's team into a kind and an amount; the amounts by rating share the helpers for
 * dividing, rounding and limiting, and take their scale from the global config. The roll for
 * several mana stones first chooses the kinds and then splits one total among them. ForPreview()
 * takes another path: it passes the battle to the table's group, checks the conditions on copies,
 * and replaces the randomly chosen stones with the kinds that are certain.
 */
#include "loot/battle_rollables.h"

#include <algorithm>

#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battles_data_table.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/contains.h"
#include "engine/base/number.h"
#include "loot/rollable_table.h"
#include "loot/rollable_table_group.h"

namespace game {

REGISTER(BattleDataMonsterTokenRollableObject, BattleDataTeamMonsterTokenRollableObject,
         BattleRatingSoftCurrencyRollableObject, BattleRatingHardCurrencyRollableObject,
         BattleRatingManaStoneRollableObject, BattleRatingManaStonesRollableObject)

namespace {

// Returns the value for the player's cohort, or the base value while there is no user.
float OfPlayer(const CohortValue<float>& value) {
    const auto user = UtilityMethods::User();
    return user ? value.GetValue(*user) : value.Base;
}

// Returns 0 for a divider of 0: the rating is worth nothing then.
float Divided(float value, float by) {
    return by > 0 ? value / by : 0;
}
float Rounded(float value) {
    return float(engine::RoundToInt(value));
}

// Returns the multiplied amount, but no more than `most` if that is at least 1. If the multiplier would lower the
// amount, returns the plain amount, even above `most`. The amount for a very easy battle can be negative, and becomes
// 0: otherwise the player would have to pay.
int Raised(float amount, float multiplier, int most) {
    // For an amount of 40, a multiplier of 1.5 and a limit of 50, raised is 60 and the result 50.
    // With a multiplier of 0.5, raised is 20, so the result is the plain 40. An amount of -3
    // doubled gives -6, which is below the plain 0, so the result is 0.
    const int raised = engine::RoundToInt(amount * multiplier), plain = std::max(0, engine::RoundToInt(amount));
    if (raised < plain) return plain;
    return most >= 1 ? std::min(raised, most) : raised;
}

}  // namespace

// ---- Tokens ----

std::optional<ContentPIDRollableResult> BattleDataMonsterTokenRollableObject::GetValueInternal(
    const BattleTableEntry& battle) const {
    // A battle that isn't in the table drops nothing, nor does one without tokens. The second
    // check also keeps ForTier() from getting an empty list.
    if (!BattlesDataTable::Instance()->GetEntry(battle.PID) || battle.MonsterTokens.empty()) return std::nullopt;
    return ContentPIDRollableResult{unsigned(ForTier(battle.MonsterTokens, battle.UserSelectedTier())), Quantity()};
}

std::optional<ContentPIDRollableResult> BattleDataTeamMonsterTokenRollableObject::GetValueInternal(
    const BattleTableEntry&) const {
    const auto user = UtilityMethods::User();
    const UserTeamData* team = user ? user->UserTeamData.GetCurrentTeamData() : nullptr;
    // Holds one entry for each matching team member, not for each species. With the species 7, 7
    // and 9, two of the three places to draw from belong to 7.
    std::vector<unsigned> species;
    for (const int muid : team ? team->Members : std::vector<int>())
        if (const auto monster = MonsterCollection::Instance()->GetMonsterData(muid);
            monster && monster->Rarity == TokenRarity)
            species.push_back(monster->TID);
    if (species.empty()) return std::nullopt;
    return ContentPIDRollableResult{species[size_t(DrawBetween(0, int(species.size()) - 1))], Quantity()};
}

// ---- Amounts by the battle's rating ----

int BattleRatingSoftCurrencyRollableObject::CalculateQuantityInternal(const BattleTableEntry& battle) const {
    // The amount is a multiple of the factor. For a rating of 1290, a difference of 50, a divider
    // of 4 and a factor of 25: 1240 / 4 = 310, 310 / 25 = 12.4, rounded to 12 steps, which makes
    // 300. A rating below the difference gives negative steps, which Raised() turns into 0.
    const GlobalConfig& config = *Global::GConfig;
    const float rating = float(battle.UserDisplayedRating) - config.SoftCurrencyRatingDifference;
    const float steps =
        Divided(Divided(rating, OfPlayer(config.SoftCurrencyRatingDivider)), config.SoftCurrencyRatingFactor);
    return Raised(config.SoftCurrencyRatingFactor * Rounded(steps), QuantityMultiplier, QuantityMax);
}

// Here the amount is a multiple of the divider, and nothing is subtracted from the rating. A
// rating of 1000 with a factor of 30 and a divider of 5 gives about 6.67 steps, rounded to 7, and
// so 35.
int BattleRatingHardCurrencyRollableObject::GetValueInternal(const BattleTableEntry& battle) const {
    const GlobalConfig& config = *Global::GConfig;
    const float steps = Divided(Divided(float(battle.UserDisplayedRating), config.HardCurrencyRatingFactor),
                                config.HardCurrencyRatingDivider);
    return Raised(config.HardCurrencyRatingDivider * Rounded(steps), ValueMultiplier, MaxValue);
}

int BattleRatingManaStoneRollableObject::CalculateQuantityInternal(const BattleTableEntry& battle) const {
    const float stones = Divided(float(battle.UserDisplayedRating), OfPlayer(Global::GConfig->ManaStoneRatingDivider));
    return Raised(Rounded(stones), QuantityMultiplier, QuantityMax);
}

// ---- Mana stones by the enemies' elements ----

namespace {

// Counts enemies of all rounds, so an element ranks by its number of enemies. An enemy whose PID
// has no content data is left out.
engine::OrderedMap<ElementType, int> CountElements(const BattleTableEntry& battle) {
    engine::OrderedMap<ElementType, int> counts;
    for (const BattleTableRoundEntry& round : battle.Rounds)
        for (const auto& enemy : round.Monsters())
            if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(enemy.PID)))
                ++counts[species->Element];
    return counts;
}

// Returns up to `most` kinds of stones, those of the enemies' elements, with the most common element first. They aren't
// drawn at random, so a preview can name them.
std::vector<unsigned> StonesOfEnemies(const BattleTableEntry& battle, size_t most) {
    std::vector<unsigned> stones;
    auto elements = CountElements(battle);
    while (stones.size() < most && !elements.Empty()) {
        // Among equally common elements, max_element() takes the one that comes first in the map,
        // so no chance is involved.
        const auto commonest = std::ranges::max_element(elements, {}, [](const auto& entry) { return entry.second; });
        // Copied before the removal, because the iterator can't be used after its entry is gone.
        const ElementType element = (*commonest).first;
        elements.Remove(element);
        const unsigned stone = ContentManaStoneData::GetManaStonePID(element);
        // An element without a stone, or with one that is already in the list, uses up no place:
        // the loop goes on with the next element.
        if (stone != 0 && !engine::Contains(stones, stone)) stones.push_back(stone);
    }
    return stones;
}

}  // namespace

std::vector<unsigned> BattleRatingManaStonesRollableObject::ChooseStones(const BattleTableEntry& battle,
                                                                         size_t count) const {
    std::vector<unsigned> chosen = StonesOfEnemies(battle, count), rest;
    // The stone for all elements is kept out of the random draw.
    const unsigned for_all = ContentManaStoneData::GetManaStonePID(ElementType::All);
    for (const unsigned pid : ContentPIDs)
        if (pid != 0 && pid != for_all && !engine::Contains(chosen, pid)) rest.push_back(pid);
    while (chosen.size() < count && !rest.empty()) {
        const auto drawn = rest.begin() + DrawBetween(0, int(rest.size()) - 1);
        chosen.push_back(*drawn);
        // A drawn entry leaves the pool, so it can't be drawn again.
        rest.erase(drawn);
    }
    return chosen;
}

std::vector<ContentPIDRollableResult> BattleRatingManaStonesRollableObject::GetValueInternal(
    const BattleTableEntry& data) const {
    // The table's entry supplies the enemies, while the passed data supplies the rating.
    const auto battle = BattlesDataTable::Instance()->GetEntry(data.PID);
    if (!battle) return {};
    // There can't be more kinds than ContentPIDs has entries, and least can't exceed most, so the
    // range to draw from is valid. With MinDrop 3, MaxDrop 5 and four entries, the roll draws 3 or
    // 4.
    const int most = std::clamp(MaxDrop, 0, int(ContentPIDs.size())), least = std::clamp(MinDrop, 0, most);
    const size_t count = size_t(DrawBetween(least, most));
    int left =
        engine::RoundToInt(Divided(float(data.UserDisplayedRating), OfPlayer(Global::GConfig->ManaStoneRatingDivider)));
    std::vector<ContentPIDRollableResult> stones;
    for (const unsigned pid : ChooseStones(*battle, count)) {
        const double part = RNG ? RNG->NextDouble() * double(MaxPercentage - MinPercentage) + double(MinPercentage)
                                : double(engine::RandomFloat(MinPercentage, MaxPercentage));
        // Each share is taken from what is left, not from the total. With 100 stones, three kinds
        // and shares of 50 and 40 percent, the kinds get 50, then 20 of the other 50, then the
        // last 30. A share of very few stones can round down to 0.
        const int quantity = stones.size() + 1 == count ? left : engine::FloorToInt(part * 0.01 * left);
        stones.push_back({pid, quantity});
        left -= quantity;
    }
    return stones;
}

std::vector<RewardData> BattleRatingManaStonesRollableObject::ToRewardList(RewardSourceType source,
                                                                           const std::string& sourceData) {
    std::vector<RewardData> rewards;
    for (const ContentPIDRollableResult& stones : Value()) {
        rewards.push_back(RolledReward(ZXObjectType::ManaStone, stones.PID, stones.Quantity, source, sourceData));
        rewards.back().TrackingSourceData.clear();
    }
    return rewards;
}

// ---- Previews before the battle ----

namespace {

// Has to run before the conditions are checked, as they may depend on the battle or the user. A
// table without a group has nowhere to keep this data.
void PassBattle(const RollableTable& table, const std::shared_ptr<BattleTableEntry>& battle) {
    if (!table.OwningGroup) return;
    table.OwningGroup->SetValueData(battle);
    table.OwningGroup->SetConditionalData(battle);
    table.OwningGroup->SetConditionalData(UtilityMethods::User());
}

// Checks the conditions on copies of the objects, and returns the copies that can drop now.
Rollables Possible(const Rollables& rollables) {
    Rollables possible;
    for (const auto& rollable : rollables) {
        const std::shared_ptr<RollableObjectBase> copy = rollable->ToCopy();
        // The outcome is read from the copy's flags, so the table's own object keeps its state.
        copy->CheckConditionals();
        if (copy->Enabled && !copy->TreatAsNullValue) possible.push_back(copy);
    }
    return possible;
}

// Returns how many kinds of stones are certain to drop: fewer than MinDrop if a weak battle has too few stones for all.
size_t SureKinds(const BattleRatingManaStonesRollableObject& stones, const BattleTableEntry& battle) {
    // Assumes the worst case: each kind gets the smallest share, after the earlier ones took the
    // largest. With 12 stones, shares of 20 to 50 percent, MinDrop 3 and MaxDrop 4, the first kind
    // gets at least 2 and leaves 6, the second gets at least 1 and leaves 3, and the third may get
    // 0. So 2 kinds are sure.
    int left = engine::RoundToInt(Divided(float(battle.Rating()), OfPlayer(Global::GConfig->ManaStoneRatingDivider)));
    for (int kind = 0; kind < stones.MinDrop; ++kind) {
        // If MaxDrop is above MinDrop, this is never true: the roll may choose more kinds, so even
        // the last one checked here can count on no more than a share.
        const bool is_last = kind + 1 == stones.MaxDrop;  // the last kind gets all that is left
        if ((is_last ? left : engine::FloorToInt(stones.MinPercentage * 0.01 * left)) < 1) return size_t(kind);
        left -= engine::FloorToInt(stones.MaxPercentage * 0.01 * left);
    }
    return size_t(std::max(stones.MinDrop, 0));
}

}  // namespace

Rollables ForPreview(const RollableTable& table, const std::shared_ptr<BattleTableEntry>& battle) {
    PassBattle(table, battle);
    Rollables promised;
    for (const auto& rollable : Possible(table.DropAll())) {
        const auto* stones = dynamic_cast<const BattleRatingManaStonesRollableObject*>(rollable.get());
        if (!stones) {
            promised.push_back(rollable);
            continue;
        }
        // Some kinds of stones are drawn at random. Only the others can be promised.
        for (const unsigned pid : StonesOfEnemies(*battle, SureKinds(*stones, *battle))) {
            // Stands for one certain kind. Only its PID is set, since the amount is still open
            // before the roll.
            const auto stone = std::make_shared<ManaStoneRollableObject>();
            stone->PID = {pid};
            promised.push_back(stone);
        }
    }
    return promised;
}

}  // namespace game

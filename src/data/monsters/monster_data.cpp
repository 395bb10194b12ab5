/*
 * Answers questions about one creature by combining its own values with the upgrade table, the
 * player's purse and dex, and the unlocked features. The growth checks build on each other: the
 * stones still lacking decide whether a level is possible, then coins and access to the screen are
 * added, then the chance of a new grade. Results aren't stored, so the next call sees a changed
 * purse or dex without any update. The values taken from the record are only read here, and the
 * filter bits are the one thing that a method changes after construction.
 */
#include "data/monsters/monster_data.h"

#include <limits>

#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/effect_type.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/promotion.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/filter_bits.h"
#include "data/rules/lookup.h"
#include "data/rules/prices.h"

namespace game {
namespace {

bool IsNoted(Property<BitArrayWrapper> UserData::* dex, unsigned species) {
    const auto user = UtilityMethods::User();
    return user && ((*user).*dex)->GetBit(int(species));
}

int StonesHeld(ElementType element) {
    const UserCurrencyData* purse = DataLayer::IsNull() ? nullptr : DataLayer::Instance()->UserCurrencyData.get();
    return purse ? purse->GetCurrency(ZXObjectType::ManaStone, ContentManaStoneData::GetManaStonePID(element)) : 0;
}

}  // namespace

// The header only declares EffectType, without its values, so Invalid can't be named there as a
// default. It is set here instead.
MonsterData::MonsterData() : SpecialCombatEffect(EffectType::Invalid), AbilityCombatEffect(EffectType::Invalid) {}

// ---- Growth ----

int MonsterData::MaxLevel() const {
    // The limit goes through the grade: the rarity gives the highest grade, and that grade gives
    // the level.
    const MonsterUpgradeDataTable& upgrades = *MonsterUpgradeDataTable::Instance();
    return upgrades.GetMaxLevelForGrade(upgrades.GetMaximumGradeForRatity(Rarity));
}
int MonsterData::MaxLevelForGrade() const {
    return MonsterUpgradeDataTable::Instance()->GetMaxLevelForGrade(Grade);
}
bool MonsterData::IsAtMaxGrade() const {
    return Grade == MonsterUpgradeDataTable::Instance()->GetMaximumGradeForRatity(Rarity);
}

// A surplus counts as 0, not as a negative number. If a level costs 50 stones and the player holds
// 30, the result is 20; with 80 it is 0. The largest int keeps CanLevelUp() false when a limit or
// a locked feature stands in the way, whatever the player holds.
int MonsterData::NeededToLevelUp() const {
    if (IsAtMaxLevel() || IsAtMaxLevelForGrade() || !FeatureController::IsFeatureUnlocked(Feature::LevelUp))
        return std::numeric_limits<int>::max();
    const MonsterUpgradeDataTable& upgrades = *MonsterUpgradeDataTable::Instance();
    const auto lacking = [&](LevelUpCostType type, ElementType stones) {
        return std::max(0, upgrades.CalculateLevelUpManaStoneCost(Level, Rarity, type) - StonesHeld(stones));
    };
    // Some levels also need wild stones. These only matter once there are enough stones of the creature's own element.
    const int needed = lacking(LevelUpCostType::Elemental, Element);
    // The two shortages are never added up: with 20 own stones and 5 wild ones lacking, the result
    // is 20. The 5 is returned once the 20 have been collected.
    if (needed > 0 || !upgrades.IsWildManastoneLevel(Level, Rarity)) return needed;
    return lacking(LevelUpCostType::Wild, ElementType::All);
}

bool MonsterData::CanLevelNow() const {
    return CanLevelUp() && FeatureController::IsPlaceOpen(State::Enhance()) &&
           UtilityMethods::GetMonsterLevelUpCostSoftCurrency(*InitData) <=
               DataLayer::Instance()->UserCurrencyData->SoftCurrency;
}

bool MonsterData::CanGrowNow() const {
    return CanLevelNow() || UtilityMethods::CanRiseNow(*this);
}

// The next level is taken as given and its price isn't checked, so ask CanLevelNow() first. At the
// grade's limit the loop doesn't run, and the result would be one level above that limit. Each
// price is compared with the whole purse, with nothing deducted for earlier steps.
int MonsterData::HighestLevelNow() const {
    const MonsterUpgradeDataTable& upgrades = *MonsterUpgradeDataTable::Instance();
    const int coins = DataLayer::Instance()->UserCurrencyData->SoftCurrency;
    int level = Level + 1;
    for (; level < MaxLevelForGrade(); ++level) {
        // From level 5 with a limit of 10, the first price is the one for level 7. If that can be
        // paid but level 8 can't, the result is 7.
        const auto price = UtilityMethods::GetLevelUpPrice(*InitData, level + 1);
        const bool can_pay = price.ElementStones <= StonesHeld(Element) &&
                             price.OddStones <= StonesHeld(ElementType::All) && price.Coins <= coins;
        // The wild check takes the level that the step starts from, as NeededToLevelUp() does. If
        // the step from 6 to 7 needs wild stones, the result stays at 6 even if the player has
        // them.
        if (!can_pay || upgrades.IsWildManastoneLevel(level, Rarity)) break;
    }
    return level;
}

// ---- Runes ----

int MonsterData::MaxRuneSlots() const {
    // Without the table, the size of the rune array stands in for the limit, here and in
    // CurrentRuneSlots().
    return MonsterUpgradeDataTable::IsNull() ? int(Runes().size())
                                             : MonsterUpgradeDataTable::Instance()->GetMaxTotalRunesForRarity(Rarity);
}
int MonsterData::CurrentRuneSlots() const {
    return MonsterUpgradeDataTable::IsNull()
               ? int(Runes().size())
               : std::min(MaxRuneSlots(), MonsterUpgradeDataTable::Instance()->GetMaxRunesForGrade(Grade));
}
bool MonsterData::HasOpenRuneSlot() const {
    const auto runes = Runes();
    // Limits the search to slots that are both unlocked and present in the array, so that the end
    // of the range can't lie past it. With two slots unlocked and both filled, an empty third one
    // doesn't count.
    const int open = std::min(CurrentRuneSlots(), int(runes.size()));
    return std::find(runes.begin(), runes.begin() + open, nullptr) != runes.begin() + open;
}
// Creatures at level 1 get no hint about runes: the player hasn't begun to raise them.
bool MonsterData::WantsRune() const {
    return HasOpenRuneSlot() && Level > 1 && FeatureController::IsPlaceOpen(State::Crafting());
}

// ---- In the player's dex ----

bool MonsterData::Owned() const {
    return IsNoted(&UserData::encyclopediaOwned, TID);
}
bool MonsterData::OwnedPlus() const {
    return IsNoted(&UserData::encyclopediaOwnedPlus, TID);
}
bool MonsterData::Seen() const {
    return IsNoted(&UserData::encyclopediaSeen, TID);
}

// ---- Pictures ----

engine::Sprite MonsterData::Thumbnail() const {
    return MonsterFactory::Instance()->GetMonsterHead(*BaseData, Grade);
}
engine::Sprite MonsterData::ElementIcon() const {
    return MonsterFactory::Instance()->GetMonsterElementIcon(Element);
}
engine::Sprite MonsterData::ClassIcon() const {
    return MonsterFactory::Instance()->GetMonsterClassIcon(BaseData->Class);
}
engine::Sprite MonsterData::MonsterCategoryIcon() const {
    return MonsterFactory::Instance()->GetMonsterCategoryIcon(Category, false);
}
engine::Sprite MonsterData::GradeIcon() const {
    return MonsterFactory::Instance()->GetGradeIcon(Grade);
}
engine::Sprite MonsterData::CollectionRarityIcon() const {
    return MonsterFactory::Instance()->GetMonsterCollectionRarirtyIcon(Rarity);
}

void MonsterData::ResetNonConsumableBit() {
    const std::uint64_t bit = UtilityMethods::GetNonConsumableBitAsFilter();
    // Id 0 is the player's first creature, which they always keep, or one that they don't own.
    const bool is_consumable = BaseData->IsConsumable && MUID != 0;
    // Changes this one bit in either direction and keeps the others, so repeated calls do no harm.
    FilterBits = is_consumable ? FilterBits & ~bit : FilterBits | bit;
}

}  // namespace game

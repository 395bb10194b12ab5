// Rolls of tables that are made here. For the shipped ones, see shipped_tables_test.cpp.

#include "loot/rollable_table.h"

#include <gtest/gtest.h>

#include <set>

#include "engine/base/log.h"
#include "loot/game_conditionals.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_metas.h"

using namespace game;

namespace {

// Rolls small tables built in code and compares what drops as plain lists of numbers. The helpers
// make objects, wrap them in a table and, if needed, nest that table in another through a
// reference; ValuesOf then turns the result of a roll back into integers. Conditions and data come
// from tiny types defined here, one of which is steered through a static value that has to be set
// before each roll. Tests that depend on chance use a fixed seed, weights that leave one outcome,
// or enough draws.
std::shared_ptr<IntegerRollableObject> Item(int value, float weight = 1) {
    auto item = std::make_shared<IntegerRollableObject>();
    item->Value = value;
    item->DropWeight = weight;
    return item;
}

// Keeps the weight of 1 from Item, but the object comes once per roll instead of taking part in
// the draws.
std::shared_ptr<IntegerRollableObject> Always(int value) {
    auto item = Item(value);
    item->AlwaysDrop = true;
    return item;
}

// The default name matters to the test of nested tables, which looks for it in the log.
std::shared_ptr<RollableTable> Table(game::Rollables objects, const std::string& name = "pond") {
    auto table = std::make_shared<RollableTable>();
    table->TableName = name;
    table->Rollables = std::move(objects);
    return table;
}

// `rolls` is how often the inner table is rolled each time the reference drops. The table may be
// null, which one test uses on purpose.
std::shared_ptr<TableReferenceRollableObject> Inside(std::shared_ptr<RollableTable> table, int rolls) {
    auto reference = std::make_shared<TableReferenceRollableObject>();
    reference->Table = std::move(table);
    reference->RollCount = rolls;
    return reference;
}

using Values = std::vector<int>;
// An object that isn't an integer, such as a reference, becomes -1. It thus still shows up in its
// place, and so does a null pointer.
Values ValuesOf(const game::Rollables& rolled) {
    Values values;
    for (const auto& object : rolled) {
        const auto* item = dynamic_cast<const IntegerRollableObject*>(object.get());
        values.push_back(item ? item->Value : -1);
    }
    return values;
}

// Holds if `shines` is true. If it has no value, the data for the decision is missing.
class Sunshine final : public RollableConditionalBase {
public:
    // Static, so it applies to all instances and keeps its value between rolls and tests. Set it
    // before each roll that uses the condition.
    static inline std::optional<bool> shines;

protected:
    std::optional<bool> Holds(const RollableObjectBase&) const override { return shines; }
};

// Implements both data interfaces, so the same type can be stored in a group as value data and as
// conditional data.
struct Weather final : IRollableConditionalData, IRollableValueData {
    explicit Weather(int drops) : drops(drops) {}
    int drops;
    DESCRIBE(Weather)
};
// Its value isn't stored but read from the Weather in the group of its table each time Value is
// called.
class Rain final : public RollableKind<Rain, DataDrivenValueRollableObject<int, Weather>> {
    int GetValueInternal(const Weather& weather) const override { return weather.drops; }
};

}  // namespace

TEST(RollableTableTest, ReturnsObjectsThatAlwaysDropBeforeDrawnOnes) {
    const auto table = Table({Item(1), Always(2)});
    // The object that always drops comes first although it is second in the table, and it uses up
    // no draw: one roll gives two objects. The older RollTableBase counts it as a draw by default.
    EXPECT_EQ(ValuesOf(table->Roll(1)), Values({2, 1}));
    EXPECT_EQ(ValuesOf(table->Roll(0)), Values({2}));
    EXPECT_EQ(ValuesOf(table->Roll(3)), Values({2, 1, 1, 1}));
    // Returns the front of the result, so an object that always drops wins over a drawn one.
    EXPECT_EQ(ValuesOf({table->RollOnce()}), Values({2}));
    // Enabled is stronger than AlwaysDrop: a disabled object doesn't come at all.
    table->Rollables[1]->Enabled = false;
    EXPECT_EQ(ValuesOf(table->Roll(1)), Values({1}));
    EXPECT_FALSE(Table({})->RollOnce());
}

TEST(RollableTableTest, DrawsCopiesByWeight) {
    // The weights add up to 4, so of 4000 draws about 1000 should give 1 and 3000 give 2. Weight 0
    // is never drawn.
    const auto table = Table({Item(1, 1), Item(2, 3), Item(3, 0)});
    int counts[4] = {};
    engine::Random rng(5);
    for (int i = 0; i < 4000; ++i) ++counts[ValuesOf(table->Roll(1, &rng)).at(0)];
    // The standard deviation is about 27, so a margin of 100 is wide enough for correct weights
    // yet narrow enough to notice wrong ones.
    EXPECT_NEAR(counts[1], 1000, 100);
    EXPECT_NEAR(counts[2], 3000, 100);
    EXPECT_EQ(counts[3], 0);

    const auto drawn = table->Roll(2, &rng);
    // The copy keeps a pointer to the generator, which therefore has to outlive any use of it by
    // the result.
    EXPECT_EQ(drawn[0]->RNG, &rng);
    EXPECT_EQ(table->IndexOf(drawn[0].get()), -1) << "the result has to be a copy";
    EXPECT_FALSE(table->Rollables[1]->RNG);
    const auto lonely = Table({Item(1)})->Roll(3);
    // Equal pointers mean that a change made through one result also shows in the other.
    EXPECT_EQ(lonely[0], lonely[2]) << "each object is copied only once in a roll";
    // With a total weight of 0 there is nothing to draw, even if the table has just one object
    // left.
    EXPECT_TRUE(Table({Item(1, 0)})->Roll(5).empty());
}

TEST(RollableTableTest, UniqueObjectsDropOnceAndBlanksGiveNothing) {
    const auto table = Table({Item(1), Item(2)});
    for (const auto& object : table->Rollables) object->IsUnique = true;
    // Each object can drop once, so the roll ends after two of the five draws.
    EXPECT_EQ(table->Roll(5).size(), 2u);
    EXPECT_TRUE(Table({std::make_shared<NullRollableObject>()})->Roll(5).empty());
}

TEST(RollableTableTest, ReferencesAreReplacedByRollsOfTheirTables) {
    const auto inner = Table({Item(7), Always(8)}, "puddle");
    const auto table = Table({Inside(inner, 2)});
    // One draw picks the reference, which is replaced by two rolls of puddle. 8 comes once for
    // both rolls together and 7 once for each.
    EXPECT_EQ(ValuesOf(table->Roll(1)), Values({8, 7, 7}));
    // With the last argument true, the reference stays in the result, ahead of what its table
    // gave.
    EXPECT_EQ(ValuesOf(table->Roll(1, nullptr, true)), Values({-1, 8, 7, 7}));
    // DropAll ignores roll counts and keeps table order: each object comes once, and 8 isn't moved
    // to the front.
    EXPECT_EQ(ValuesOf(table->DropAll()), Values({7, 8}));
    EXPECT_EQ(table->GetRollablesOfType<IntegerRollableObject>().size(), 2u);
    // Without a table the reference gives nothing in a roll, while DropAll below lists the
    // reference itself.
    EXPECT_TRUE(Table({Inside(nullptr, 2)})->Roll(1).empty());
    EXPECT_EQ(ValuesOf(Table({Inside(nullptr, 2)})->DropAll()), Values({-1}));

    // Tables that contain each other must not hang the game.
    const engine::LogCapture log;
    inner->Rollables.push_back(Inside(table, 1));
    // Dropping always makes sure that each roll of puddle runs into the loop.
    inner->Rollables.back()->AlwaysDrop = true;
    // Same result as before the loop was added: the way back into pond is cut off and adds
    // nothing.
    EXPECT_EQ(ValuesOf(table->Roll(1)), Values({8, 7, 7}));
    EXPECT_EQ(ValuesOf(table->DropAll()), Values({7, 8}));
    EXPECT_TRUE(log.Has("pond contains itself"));
    // The tables now own each other through shared pointers. Emptying one breaks the cycle so that
    // both can be freed.
    inner->Rollables.clear();
}

TEST(RollableTableTest, FailedConditionsExcludeObjectsOrMakeThemBlanks) {
    // With a weight of a million against 1, the second object wins practically any draw it takes
    // part in. Getting 1 therefore means that it was excluded.
    const auto table = Table({Item(1), Item(2, 1000000)});
    const auto condition = std::make_shared<Sunshine>();
    table->Rollables[1]->Conditionals = {condition};
    // Sets all three inputs anew and starts from the same seed, so the calls don't affect each
    // other.
    const auto drawn = [&](std::optional<bool> shines, ComparisonMode mode, bool nulled) {
        Sunshine::shines = shines;
        condition->comparisonMode = mode;
        table->Rollables[1]->NulledByConditionals = nulled;
        engine::Random rng(1);
        return ValuesOf(table->Roll(1, &rng));
    };
    EXPECT_EQ(drawn(true, ComparisonMode::Equal, false), Values({2}));
    EXPECT_EQ(drawn(false, ComparisonMode::Equal, false), Values({1}));
    // Not reverses the answer, so a condition that doesn't hold lets the object through.
    EXPECT_EQ(drawn(false, ComparisonMode::Not, false), Values({2}));
    // A nulled object keeps its weight in the draw but gives nothing. The result is empty, where
    // plain exclusion would have given 1.
    EXPECT_EQ(drawn(true, ComparisonMode::Not, true), Values());
    EXPECT_EQ(drawn(std::nullopt, ComparisonMode::Not, true), Values({2}))
        << "without data for the condition, the object stays as it is";
    // The outcome of a condition belongs to the roll and must not be written back to the table.
    EXPECT_TRUE(table->Rollables[1]->Enabled);
}

TEST(RollableTableTest, HandlersCanChangeOneRoll) {
    const engine::SubscriptionOwner guard;
    const auto table = Table({Item(1), Item(2)});
    int asked = 0;
    table->RegisterRollablesPreRollEventCallback<IntegerRollableObject>(&guard, [&](RollableTable&) { ++asked; });
    // Edits the list of candidates for the roll, not the table, which still has both objects
    // afterwards.
    table->PreRollEvent.Add(&guard, [](RollableTable&, RollableTable::RollableTableEventArgs& args) {
        args.PotentialDrops.erase(args.PotentialDrops.begin());
    });
    EXPECT_EQ(ValuesOf(table->Roll(2)), Values({2, 2}));
    EXPECT_EQ(asked, 2);
    table->Rollables.pop_back();
    // The handlers are gone after the first roll. If the erasing one had stayed, it would have
    // removed the only candidate and left the result empty.
    EXPECT_EQ(ValuesOf(table->Roll(1)), Values({1}));
    EXPECT_EQ(asked, 2);
}

TEST(RollableTableTest, ObjectsReadTheDataOfTheirOwnTable) {
    const auto puddle = Table({std::make_shared<Rain>()}, "puddle"), table = Table({std::make_shared<Rain>()});
    // Puts the Rain of pond at index 0 of the result. The one from puddle follows at index 1,
    // through the reference.
    table->Rollables[0]->AlwaysDrop = true;
    table->Rollables.push_back(Inside(puddle, 1));
    table->OwningGroup = std::make_shared<RollableTableGroup>();
    puddle->OwningGroup = std::make_shared<RollableTableGroup>();
    // Only the group of pond gets data at first, so a value of 5 at index 1 would mean that the
    // groups were mixed up.
    table->OwningGroup->SetValueData(std::make_shared<Weather>(5));
    const auto rolled = table->Roll(1);
    const auto drops = [&](size_t i) { return dynamic_cast<const Rain&>(*rolled.at(i)).Value(); };
    EXPECT_EQ(drops(0), 5) << "the object must keep the data of its table when another one is rolled";
    const engine::LogCapture log;
    // Missing data gives 0 and a log entry instead of stopping the game.
    EXPECT_EQ(drops(1), 0);
    EXPECT_TRUE(log.Has("Value Data not found for type: Weather  data must be set"));
    puddle->OwningGroup->SetValueData(std::make_shared<Weather>(9));
    // The same rolled object now gives 9 without a new roll, because data is looked up when the
    // value is read.
    EXPECT_EQ(drops(1), 9);
    // Rolling puddle on the way must not leave its group as the current one.
    EXPECT_EQ(RollableTableGroup::CurrentGroup(), table->OwningGroup);
}

TEST(RollableTableTest, ObjectsAndDataCanBeRemoved) {
    const auto tagged = [](int value, ContentRarity rarity) {
        const auto item = Item(value);
        const auto meta = std::make_shared<PercentageChanceMeta>();
        meta->Rarity = rarity;
        item->MetaDatas = {meta};
        return item;
    };
    const auto frog = tagged(1, ContentRarity::Common), newt = tagged(2, ContentRarity::Rare);
    // The same frog object is in the table twice, which is what the deletion below depends on.
    const auto inner = Table({newt}, "puddle"), table = Table({frog, Inside(inner, 1), frog});
    const auto rarities = [&] {
        std::vector<ContentRarity> found;
        for (const auto& meta : table->GetRollableMetas())
            found.push_back(dynamic_cast<const PercentageChanceMeta&>(*meta).Rarity);
        return found;
    };
    using enum ContentRarity;
    // Metas are listed per place in the table, with inner tables in between, so frog counts twice.
    EXPECT_EQ(rarities(), (std::vector{Common, Rare, Common}));
    table->DeleteRollable(newt.get());  // does nothing: the object is in another table
    // Removes just the first of the two places that hold this pointer.
    table->DeleteRollable(frog.get());
    EXPECT_EQ(rarities(), (std::vector{Rare, Common}));

    RollableTableGroup group;
    group.SetConditionalData(std::make_shared<Weather>(5));
    EXPECT_TRUE(group.GetConditionalData<Weather>());
    group.ClearConditionalData();
    const engine::LogCapture log;
    EXPECT_FALSE(group.GetConditionalData<Weather>());
    for (int i = 0; i < 2; ++i) {  // the second time, nothing is added
        group.AddRequiredValueDataType(typeid(Weather));
        group.AddRequiredConditionalDataType(typeid(Weather));
    }
    group.AddRequiredValueDataType(typeid(int));
    group.RemoveRequiredValueDataType(typeid(Weather));
    // Value and conditional types are kept in separate lists: removing Weather here leaves it in
    // the other.
    EXPECT_EQ(group.RequiredValueDataTypes, std::vector<std::type_index>{typeid(int)});
    EXPECT_EQ(group.RequiredConditionalDataTypes, std::vector<std::type_index>{typeid(Weather)});
    group.RemoveRequiredConditionalDataType(typeid(Weather));
    group.ClearRequiredValueDataTypes();
    EXPECT_TRUE(group.RequiredValueDataTypes.empty() && group.RequiredConditionalDataTypes.empty());
}

TEST(RollableTableTest, ListsTheHighestChancesFirst) {
    const auto inner = Table({Item(7), Item(8)}, "puddle"), table = Table({Item(1), Inside(inner, 1), Always(2)});
    inner->Rollables[0]->DropPercentage = 0.25f;
    inner->Rollables[1]->DropPercentage = 0.75f;
    table->Rollables[0]->DropPercentage = 0.2f;
    table->Rollables[1]->DropPercentage = 0.8f;
    std::vector<std::pair<int, float>> chances;
    // Chances multiply along references: 8 gets 0.8 * 0.75 and 7 gets 0.8 * 0.25, while an object
    // that always drops counts as 1. 1 and 7 tie at 0.2 and stay in table order. The tie is exact,
    // because a quarter of a float changes only its exponent.
    for (const auto& chance : GetRollableDropPercentages<IntegerRollableObject>(*table))
        chances.emplace_back(ValuesOf({chance.RollableObject})[0], chance.PercentageChance);
    EXPECT_EQ(chances, (std::vector<std::pair<int, float>>{{2, 1}, {8, 0.8f * 0.75f}, {1, 0.2f}, {7, 0.2f}}));
}

TEST(RollableTableTest, ChestIsAmongTheResultsOfItsTable) {
    RollableTableChest table;
    table.ChestPrefab = "gold";
    table.Rollables = {Item(1)};
    // An empty string means that the object isn't a chest reference.
    const auto chest = [](const std::shared_ptr<RollableObjectBase>& object) {
        const auto* reference = dynamic_cast<const ChestReferenceRollableObject*>(object.get());
        return reference ? reference->Value : "";
    };
    // Roll puts the chest last, while DropAll puts it first.
    EXPECT_EQ(chest(table.Roll(1, nullptr, false).back()), "gold");
    EXPECT_EQ(chest(table.DropAll().front()), "gold");
}

TEST(RollableKinds, AmountsAreRoundedHalfToEven) {
    // 4.5 goes down to 4 and 2.5 below goes down to 2. Rounding halves up would give 5 and 3.
    EXPECT_EQ(EffectiveQuantity(3, 1.5f, 0), 4);
    EXPECT_EQ(EffectiveQuantity(5, 0.5f, 0), 2);
    // The last argument is an upper limit, and 0, as above, means no limit. A negative product is
    // raised to 0.
    EXPECT_EQ(EffectiveQuantity(10, 1, 3), 3);
    EXPECT_EQ(EffectiveQuantity(10, -1, 3), 0);

    ConsumableRollableObject tea;
    tea.SetQuantity(3);
    tea.QuantityMultiplier = 0.5f;
    tea.QuantityMax = 1;
    // 3 * 0.5 is 1.5, whose even neighbour is 2, so here the half goes up.
    EXPECT_EQ(tea.Value().Quantity, 2) << "QuantityMax doesn't limit items";

    ConsumableRangeRollableObject range;
    range.QuantityMin = 2;
    range.QuantityMax = 4;
    std::set<int> seen;
    for (int i = 0; i < 100; ++i) seen.insert(range.GetValueInRange());
    // Both ends belong to the range. A hundred draws are ample to meet all three values.
    EXPECT_EQ(seen, (std::set<int>{2, 3, 4}));
}

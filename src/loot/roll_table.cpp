/*
 * Builds the entries of weighted loot tables and rolls them. Roll() raises the entries' handlers,
 * takes the entries that always drop, and leaves the remaining number to Draw(), which picks by
 * weight. Both hand their choice to Offer(), which adds it to the result or, if it stands for
 * another table, rolls that table with the same generator. What one roll has taken is kept in its
 * Run, but changed weights and handlers are kept in the entries themselves and last until
 * ResetObjects().
 */
#include "loot/roll_table.h"

#include <algorithm>

#include "engine/base/contains.h"
#include "engine/base/log.h"
#include "engine/base/number.h"
#include "engine/scene/template.h"

namespace game {
namespace {

// A name's position is its number in RollType and ZXRollType, so the order must match these
// constants: Rune is at position 17. The empty name at 21 stands in for Fuel and keeps the later
// names in place.
constexpr std::string_view kRollTypes[] = {
    "",           "NullValue",    "Value",        "Prefab",       "Table",      "Base",      "Monster",
    "GachaTable", "MonsterDrop",  "SoftCurrency", "HardCurrency", "Consumable", "Quest",     "Chest",
    "Egg",        "EnlistTable",  "ManaStone",    "Rune",         "SP",         "Incubator", "FactionRep",
    "",           "MonsterToken", "Key",          "RaidTicket",   "Trophy"};

int FindType(std::string_view text, int last) {
    const auto* end = kRollTypes + last + 1;
    const auto* found = std::find(kRollTypes, end, text);
    return text.empty() || found == end ? RollType::Invalid : int(found - kRollTypes);
}

// Marks a table while it is being rolled or searched. Otherwise a table that contains itself would hang the game.
class Entrance {
public:
    explicit Entrance(const RollTableBase& table, bool& is_open) : is_open_(is_open), is_first_(!is_open) {
        if (!is_first_) engine::LogError("The loot table " + table.TableID + " contains itself");
        is_open = true;
    }
    ~Entrance() {
        // An inner entrance leaves the flag alone, because the outer roll or search is still
        // running.
        if (is_first_) is_open_ = false;
    }
    Entrance(const Entrance&) = delete;
    explicit operator bool() const { return is_first_; }

private:
    bool& is_open_;
    const bool is_first_;
};

}  // namespace

int RollType::FromString(std::string_view text) {
    return FindType(text, Base);
}
int ZXRollType::FromString(std::string_view text) {
    return FindType(text, Trophy);
}

// ---- Entries ----

RollTableObjectBase::RollTableObjectBase(const RollTableObjectBaseData& data)
    : ParentTableID(data.ParentTableID),
      ObjectID(data.ObjectID),
      DropWeight(data.DropWeight),
      StartingDropWeight(data.DropWeight),
      DropEnabled(data.DropEnabled),
      StartingDropEnabled(data.DropEnabled),
      IsUnique(data.IsUnique),
      AlwaysDrop(data.AlwaysDrop),
      Type(ZXRollType::FromString(data.ObjectType)) {}

void RollTableObjectBase::Reset() {
    DropEnabled = StartingDropEnabled;
    DropWeight = StartingDropWeight;
    PreResultEvaluationEvent.Clear();
    PostResultEvaluationSuccessEvent.Clear();
}

IntegerValueObject::IntegerValueObject(const RollTableObjectBaseData& data)
    : RollTableObjectBase(data),
      ValueMin(engine::ToInt(data.ObjectValueMin)),
      ValueMax(engine::ToInt(data.ObjectValueMax)) {}

// The generators exclude their upper bound, hence the + 1: for 2 and 5 they get 2 and 6, and
// return 2 to 5. If the maximum is below the minimum, as with 3 and 0, the result is the minimum,
// 3.
int IntegerValueObject::GetRandomValueInRange(engine::Random* rng) const {
    if (ValueMax < ValueMin) return ValueMin;
    return rng ? rng->Next(ValueMin, ValueMax + 1) : engine::RandomInt(ValueMin, ValueMax + 1);
}

MonsterRewardTableObject::MonsterRewardTableObject(const ZXRollTableMonsterObjectData& data)
    : IntegerValueObject(data),
      Level(std::max(data.Level, 1)),
      Grade(engine::ParseEnum(data.Grade, MonsterGrade::D)),
      StartHatched(data.StartHatched),
      IsPlus(data.PlusVersion) {}

QuestTableObject::QuestTableObject(const ZXRollTableQuestObjectData& data)
    : RollTableObjectBase(data), FeatureRequired(engine::ParseEnum(data.FeatureRequired, Feature::None)) {}

TemplateObject::TemplateObject(const RollTableObjectBaseData& data) : RollTableObjectBase(data) {
    const std::string path = "Prefabs/" + ObjectID;
    if (engine::Template::Exists(path)) TemplateToInstantiate = engine::Template::Load(path);
    if (!TemplateToInstantiate)
        engine::LogError("Could not load the specified prefab: " + ObjectID + " from resources");
}

RollTableReferenceObject::RollTableReferenceObject(const RollTableObjectBaseData& data,
                                                   std::shared_ptr<RollTableBase> table)
    : RollTableObjectBase(data),
      LootTable(std::move(table)),
      RollCount(data.SubTableRollCount),
      StartingRollCount(data.SubTableRollCount) {
    if (LootTable) LootTable->TableReferenceObject = this;
}

void RollTableReferenceObject::Reset() {
    RollTableObjectBase::Reset();
    RollCount = StartingRollCount;
}

// ---- Rolling ----

struct RollTableBase::Run {
    engine::Random* rng;
    bool drop_all;
    Objects result = {};
    std::vector<const RollTableObjectBase*> uniques = {};  // entries that have dropped and can't drop again

    bool CanTake(const RollTableObjectBase& entry) const {
        return !dynamic_cast<const NullValueObject*>(&entry) && !engine::Contains(uniques, &entry);
    }
};

RollTableBase::Objects RollTableBase::Roll(int rollCount, engine::Random* rng, bool dropAll) {
    // An inner table's roll has a Run of its own. If the entry for that table is drawn twice, a
    // unique entry inside it can therefore appear twice in the whole result.
    Run run{rng, dropAll};
    const Entrance entrance(*this, is_open_);
    if (!entrance) return {};
    // All these handlers run before any entry is chosen, so a handler can also change the weight
    // or DropEnabled of other entries.
    for (const Entry& entry : Contents) entry->PreResultEvaluationEvent.Raise(*entry);
    for (const Entry& entry : Contents) {
        if (!entry->DropEnabled || (!dropAll && !entry->AlwaysDrop)) continue;
        Offer(entry, run);
        // An entry that always drops uses up one roll, even if it stands for a table that gives
        // several results or none. With a count of 3 and two such entries, one draw is left; with
        // four, all four are offered and nothing is drawn.
        --rollCount;
    }
    if (dropAll) return std::move(run.result);
    if (rollCount > 0) {
        const auto can_be_drawn = [](const Entry& entry) { return entry->DropEnabled && !entry->AlwaysDrop; };
        if (std::ranges::none_of(Contents, can_be_drawn)) return std::move(run.result);
        Draw(rollCount, run);
    }
    // The handlers must run before the reset, which removes them. An entry that was drawn twice is
    // reported twice.
    for (const Entry& entry : run.result) entry->PostResultEvaluationSuccessEvent.Raise(*entry);
    ResetObjects();
    return std::move(run.result);
}

void RollTableBase::Draw(int count, Run& run) {
    RollTableEventArgs candidates;
    for (const Entry& entry : Contents)
        if (entry->DropEnabled && !entry->AlwaysDrop) candidates.TableObjects.push_back(entry);
    PreRollEvent.Raise(*this, candidates);
    const Objects& entries = candidates.TableObjects;
    // Summed after the event, so that changes its handlers make to the candidates or their weights
    // still count.
    float total = 0;
    for (const Entry& entry : entries) total += entry->DropWeight;

    // If the drawn entry can't be taken again, the draw is repeated, as long as there is another entry to take.
    const auto is_left = [&](const Entry& entry) { return entry->DropWeight > 0 && run.CanTake(*entry); };
    // Unique entries that were taken keep their weight in the total. Without the check for a
    // remaining entry, asking for 3 from two unique entries would loop forever.
    while (count > 0 && total > 0 && std::ranges::any_of(entries, is_left)) {
        // Each entry covers a stretch as long as its weight. For weights 1, 0 and 3 the total is
        // 4: a point of 0.5 draws the first entry and 2.5 the third. The second has an empty
        // stretch and is never drawn.
        const double point = run.rng ? run.rng->NextDouble() * double(total) : double(engine::RandomFloat(0, total));
        double passed = 0;
        const auto drawn = std::ranges::find_if(
            entries, [&](const Entry& entry) { return point < (passed += double(entry->DropWeight)); });
        // Rounding can put the point at or beyond the last sum, so that no entry is found. Such a
        // draw isn't counted, and neither is one that Offer() refuses.
        if (drawn != entries.end() && Offer(*drawn, run)) --count;
    }
}

// Returns whether the entry was taken, not whether it gave anything. A table that returns nothing
// still uses up a draw, or Draw() could repeat it endlessly.
bool RollTableBase::Offer(const Entry& entry, Run& run) {
    if (!run.CanTake(*entry)) return false;
    if (entry->IsUnique) run.uniques.push_back(entry.get());
    const auto* reference = dynamic_cast<const RollTableReferenceObject*>(entry.get());
    if (!reference) {
        run.result.push_back(entry);
    } else if (reference->LootTable) {
        std::ranges::move(reference->LootTable->Roll(reference->RollCount, run.rng, run.drop_all),
                          std::back_inserter(run.result));
    }
    return true;
}

// If an entry always drops, it uses up the single roll, and nothing is drawn by weight.
RollTableBase::Entry RollTableBase::RollOnce(engine::Random* rng) {
    const Objects rolled = Roll(1, rng);
    return rolled.empty() ? nullptr : rolled.front();
}

// Covers only this table's own entries. After a roll with `dropAll`, inner tables need a call of
// their own.
void RollTableBase::ResetObjects() {
    for (const Entry& entry : Contents) entry->Reset();
    PreRollEvent.Clear();
}

// ---- The table's contents ----

void RollTableBase::RemoveEntry(const RollTableObjectBase* entry) {
    const auto found = std::ranges::find(Contents, entry, &Entry::get);
    if (found != Contents.end()) Contents.erase(found);
}

void RollTableBase::ForAll(bool with_inner, const std::function<void(const Entry&)>& visit) const {
    // Roll() uses the same flag, so a search that a handler starts while this table is being
    // rolled logs an error and finds nothing.
    const Entrance entrance(*this, is_open_);
    if (!entrance) return;
    for (const Entry& entry : Contents) {
        const auto* reference = dynamic_cast<const RollTableReferenceObject*>(entry.get());
        // An inner table that two entries stand for is visited twice, so its entries are found
        // twice.
        if (reference && with_inner && reference->LootTable) reference->LootTable->ForAll(true, visit);
        visit(entry);
    }
}

RollTableBase::Objects RollTableBase::GetLootObjectsByRollType(int rollType, bool includeSubTables) const {
    Objects found;
    ForAll(includeSubTables, [&](const Entry& entry) {
        if (entry->Type == rollType) found.push_back(entry);
    });
    return found;
}

}  // namespace game

/*
 * Rolls loot tables: draws objects by weight and follows references into other tables, whose
 * results join the same list. Roll takes a short path that copies only what drops, unless there
 * are conditions or handlers; RollWithConditions then copies the whole table first, so that
 * changes stay in the copies. Both paths end in Draw, which hands what it draws to Add, where
 * blanks vanish and references start a nested Roll. DropAll, ForAll and GetRollableDropPercentages
 * walk the same tables without drawing. A Visit guards these walks against circles; its chain is
 * static, so they must stay on one thread.
 */
#include "loot/rollable_table.h"

#include <algorithm>
#include <array>
#include <numeric>

namespace game {

REGISTER(RollableTableGroup, RollableTable, RollableTableChest)

namespace {

// The tables that are being rolled or searched, each one inside the previous one. This finds tables that contain
// themselves, which would otherwise hang the game.
class Visit {
public:
    // Compares the table with those of all visits that are still open. If A refers to B and B to
    // A, the second visit of A is the circle. Two visits of A one after the other are fine, since
    // the first has ended by then.
    explicit Visit(const RollableTable& table) : table_(table), outer_(innermost_) {
        for (const Visit* visit = outer_; visit; visit = visit->outer_) is_circle_ |= &visit->table_ == &table;
        if (is_circle_) engine::LogError("The loot table " + table.TableName + " contains itself");
        innermost_ = this;
        // Conditions and data-driven objects without a group of their own use the current one.
        RollableTableGroup::SetCurrentGroup(table.OwningGroup);
    }
    ~Visit() {
        // The outer table's roll goes on after the nested one, so it needs its own group back. The
        // outermost visit leaves its group set.
        innermost_ = outer_;
        if (outer_) RollableTableGroup::SetCurrentGroup(outer_->table_.OwningGroup);
    }
    Visit(const Visit&) = delete;
    explicit operator bool() const { return !is_circle_; }

private:
    static inline const Visit* innermost_ = nullptr;
    const RollableTable& table_;
    const Visit* outer_;
    bool is_circle_ = false;
};

const TableReferenceRollableObject* AsReference(const RollableObjectBase& object) {
    return dynamic_cast<const TableReferenceRollableObject*>(&object);
}

}  // namespace

// The weights for the draws of a roll, in one array. Objects that can't be drawn have weight 0.
class RollableTable::Weights {
public:
    explicit Weights(const game::Rollables& pool)
        : count_(pool.size()),
          more_(count_ > few_.size() ? count_ : 0),
          all_(more_.empty() ? few_.data() : more_.data()) {
        float sum = 0;
        bool any_always = false, any_conditions = false;
        for (size_t i = 0; i < count_; ++i) {
            const RollableObjectBase& object = *pool[i];
            any_always |= object.AlwaysDrop;
            any_conditions |= !object.Conditionals.empty() || object.PreRollEvent.HasSubscribers();
            // Objects that can't be drawn keep their slot, so that an index means the same here
            // and in the pool.
            sum += all_[i] = object.Enabled && !object.AlwaysDrop ? object.DropWeight : 0;
        }
        sum_ = sum;
        AnyAlways = any_always;
        AnyConditions = any_conditions;
    }
    // all_ can point into few_, so a copy would use the array of the original.
    Weights(const Weights&) = delete;

    void Remove(size_t index) {
        all_[index] = 0;
        // Adds up again instead of subtracting: a rounding error could leave a sum above 0 with no
        // weights left, and Draw would never end.
        sum_ = std::accumulate(all_, all_ + count_, 0.0f);
    }

    // Whether an object in the pool always drops, and whether one has conditions or handlers.
    bool AnyAlways, AnyConditions;

    float Sum() const { return sum_; }
    // With weights 2, 0 and 3, the point 1.9 gives index 0 and the point 2 gives index 2. As the
    // comparison is strict, a weight of 0 is never hit.
    size_t Find(double point) const {  // returns the pool's size if the point is past all weights
        double passed = 0;
        for (size_t i = 0; i < count_; ++i)
            if (point < (passed += double(all_[i]))) return i;
        return count_;
    }

private:
    // The order of these members matters: more_ is initialised from count_, and all_ from more_.
    size_t count_;
    std::array<float, 64> few_;  // enough for most tables, so that their rolls don't allocate memory here
    std::vector<float> more_;    // replaces few_ in larger tables
    float* all_;
    float sum_ = 0;
};

// ---- Rolling ----

game::Rollables RollableTable::Roll(int rollCount, engine::Random* rng, bool includeTableRollables) {
    Run run{rng, includeTableRollables, {}};
    const Visit visit(*this);
    if (!visit) return {};

    // Without conditions and handlers, only the objects that drop have to be copied.
    Weights weights(Rollables);
    // These weights are dropped then, because conditions and handlers can change the objects.
    if (weights.AnyConditions || PreRollEvent.HasSubscribers()) return RollWithConditions(rollCount, run);
    // Objects that always drop come before the drawn ones, and even if rollCount is 0.
    for (size_t i = 0; weights.AnyAlways && i < Rollables.size(); ++i)
        if (const RollableObjectBase& object = *Rollables[i]; object.Enabled && object.AlwaysDrop)
            Add(Copy(object, run), run);
    Draw(Rollables, weights, rollCount, run);
    return std::move(run.result);
}

game::Rollables RollableTable::RollWithConditions(int count, Run& run) {
    game::Rollables copies;
    for (const auto& object : Rollables) copies.push_back(Copy(*object, run));
    // Done for all copies before the first condition is checked, so that conditions see the
    // handlers' changes.
    for (const auto& copy : copies) copy->PreRollEvent.Raise(*this);
    for (const auto& copy : copies) {
        copy->CheckConditionals();
        if (copy->Enabled && copy->AlwaysDrop) Add(copy, run);
    }

    RollableTableEventArgs candidates;
    std::ranges::copy_if(copies, std::back_inserter(candidates.PotentialDrops),
                         [](const auto& copy) { return copy->Enabled && !copy->AlwaysDrop; });
    if (count > 0 && !candidates.PotentialDrops.empty()) PreRollEvent.Raise(*this, candidates);
    // Built only after the event, so that the weights include what its handlers changed.
    Weights weights(candidates.PotentialDrops);
    Draw(candidates.PotentialDrops, weights, count, run);

    // The short path needs no such step, because it is only taken if there are no handlers.
    PreRollEvent.Clear();
    for (const auto& object : Rollables) object->Reset();
    return std::move(run.result);
}

// `pool` has either copies, or the table's own objects. The latter are copied when they are drawn for the first time.
void RollableTable::Draw(const game::Rollables& pool, Weights& weights, int count, Run& run) const {
    const bool is_own = &pool == &Rollables;
    std::vector<std::pair<size_t, std::shared_ptr<RollableObjectBase>>> copies;
    // The draws end early if nothing is left: three unique objects and a count of 5 give three
    // draws.
    while (count > 0 && weights.Sum() > 0) {
        const float sum = weights.Sum();
        const size_t drawn =
            weights.Find(run.rng ? run.rng->NextDouble() * double(sum) : double(engine::RandomFloat(0, sum)));
        // Sum() is added up in float but Find adds in double, so the point can lie just past the
        // last weight. Such a draw is repeated and doesn't count.
        if (drawn == pool.size()) continue;
        --count;
        const RollableObjectBase& object = *pool[drawn];
        if (object.IsUnique) weights.Remove(drawn);
        // A blank or an unlisted reference never gets into the result, so it needs no copy.
        if (!is_own || object.TreatAsNullValue || (AsReference(object) && !run.with_references)) {
            Add(pool[drawn], run);
            continue;
        }
        // Spares a roll with a single draw the list of copies.
        if (count == 0 && copies.empty()) return Add(Copy(object, run), run);
        // An object that is drawn twice is in the result twice as the same copy, so a change to
        // one shows in both.
        auto known = std::ranges::find(copies, drawn, [](const auto& copy) { return copy.first; });
        if (known == copies.end()) known = copies.insert(copies.end(), {drawn, Copy(object, run)});
        Add(known->second, run);
    }
}

void RollableTable::Add(std::shared_ptr<RollableObjectBase> object, Run& run) const {
    if (object->TreatAsNullValue) return;
    if (const TableReferenceRollableObject* reference = AsReference(*object)) {
        if (run.with_references) run.result.push_back(object);
        // Passes false, so that only references of the outermost table can be listed. A reference
        // without a loaded table adds no rewards.
        if (reference->Table)
            std::ranges::move(reference->Table->Roll(reference->RollCount, run.rng, false),
                              std::back_inserter(run.result));
    } else {
        run.result.push_back(std::move(object));
    }
}

std::shared_ptr<RollableObjectBase> RollableTable::Copy(const RollableObjectBase& object, const Run& run) const {
    std::shared_ptr<RollableObjectBase> copy = object.ToCopy();
    // Values that are computed after the roll need the generator and the group.
    copy->RNG = run.rng;
    copy->OwningGroup = OwningGroup;
    return copy;
}

std::shared_ptr<RollableObjectBase> RollableTable::RollOnce(engine::Random* rng) {
    const game::Rollables rolled = Roll(1, rng);
    // An object that always drops comes first and so hides the drawn one.
    return rolled.empty() ? nullptr : rolled.front();
}

// ---- All that can drop ----

game::Rollables RollableTable::DropAll() const {
    game::Rollables all;
    const Visit visit(*this);
    if (!visit) return all;
    for (const auto& object : Rollables) {
        if (!object->Enabled) continue;
        // These are the table's own objects, not copies, so they get their group here, and changes
        // to them would change the table.
        object->OwningGroup = OwningGroup;
        const TableReferenceRollableObject* reference = AsReference(*object);
        if (reference && reference->Table) {
            std::ranges::move(reference->Table->DropAll(), std::back_inserter(all));
        } else {
            all.push_back(object);
        }
    }
    return all;
}

// Does nothing for copies from a roll, because IndexOf compares addresses.
void RollableTable::DeleteRollable(const RollableObjectBase* rollable) {
    if (const int index = IndexOf(rollable); index >= 0) Rollables.erase(Rollables.begin() + index);
}

int RollableTable::IndexOf(const RollableObjectBase* rollable) const {
    const auto found = std::ranges::find(Rollables, rollable, &std::shared_ptr<RollableObjectBase>::get);
    return found == Rollables.end() ? -1 : int(found - Rollables.begin());
}

void RollableTable::ForAll(
    const std::function<void(const std::shared_ptr<RollableObjectBase>& rollable)>& visit_object) const {
    const Visit visit(*this);
    if (!visit) return;
    // Disabled objects and blanks are visited too, and a reference comes before the contents of
    // its table. The function must not add or remove objects of the table, which would break this
    // loop.
    for (const auto& object : Rollables) {
        visit_object(object);
        const TableReferenceRollableObject* reference = AsReference(*object);
        if (reference && reference->Table) reference->Table->ForAll(visit_object);
    }
}

std::vector<std::shared_ptr<RollableMetaDataBase>> RollableTable::GetRollableMetas() const {
    std::vector<std::shared_ptr<RollableMetaDataBase>> metas;
    ForAll([&](const std::shared_ptr<RollableObjectBase>& object) {
        std::ranges::copy(object->MetaDatas, std::back_inserter(metas));
    });
    return metas;
}

std::vector<RollableObjectChanceData> GetRollableDropPercentages(const RollableTable& table, float runningPercentage) {
    std::vector<RollableObjectChanceData> chances;
    const Visit visit(table);
    if (!visit) return chances;
    for (const auto& object : table.Rollables) {
        // runningPercentage is the chance of getting to this table. If a reference has 0.5 and an
        // object in its table 0.2, the object's chance is 0.1.
        const float chance = object->AlwaysDrop ? runningPercentage : object->DropPercentage * runningPercentage;
        const TableReferenceRollableObject* reference = AsReference(*object);
        if (!reference) {
            chances.push_back({object, &table, chance});
        } else if (reference->Table) {
            std::ranges::move(GetRollableDropPercentages(*reference->Table, chance), std::back_inserter(chances));
        }
    }
    // The lists of nested tables are sorted already, but have to be merged with this table's
    // objects. Equal chances keep their order.
    std::ranges::stable_sort(chances, std::ranges::greater(), &RollableObjectChanceData::PercentageChance);
    return chances;
}

// ---- Chests ----

std::shared_ptr<RollableObjectBase> RollableTableChest::Chest() const {
    auto chest = std::make_shared<ChestReferenceRollableObject>();
    chest->Value = ChestPrefab;
    return chest;
}

game::Rollables RollableTableChest::Roll(int rollCount, engine::Random* rng, bool includeTableRollables) {
    game::Rollables rolled = RollableTable::Roll(rollCount, rng, includeTableRollables);
    // Added even if nothing was drawn.
    rolled.push_back(Chest());
    return rolled;
}

game::Rollables RollableTableChest::DropAll() const {
    game::Rollables all = RollableTable::DropAll();
    // First here, but last in a roll.
    all.insert(all.begin(), Chest());
    return all;
}

}  // namespace game

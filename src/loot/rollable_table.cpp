#include "loot/rollable_table.h"

#include <algorithm>

namespace game {

REGISTER(RollableTableGroup, RollableTable, RollableTableChest)

namespace {

// The tables in which the game is, one inside the other. Content with a circle must not hang it.
class Visit {
public:
    explicit Visit(const RollableTable& table) : table_(table), outer_(innermost_) {
        for (const Visit* visit = outer_; visit; visit = visit->outer_) is_circle_ |= &visit->table_ == &table;
        if (is_circle_) engine::LogError("The loot table " + table.TableName + " leads back to itself");
        innermost_ = this;
        Enter(table);
    }
    ~Visit() {
        innermost_ = outer_;
        if (outer_) Enter(outer_->table_);
    }
    Visit(const Visit&) = delete;
    explicit operator bool() const { return !is_circle_; }

private:
    static void Enter(const RollableTable& table) {
        if (RollableTableGroup::CurrentGroup != table.OwningGroup) RollableTableGroup::CurrentGroup = table.OwningGroup;
    }

    static inline const Visit* innermost_ = nullptr;
    const RollableTable& table_;
    const Visit* outer_;
    bool is_circle_ = false;
};

const TableReferenceRollableObject* AsReference(const RollableObjectBase& object) {
    return dynamic_cast<const TableReferenceRollableObject*>(&object);
}

// Whether anybody has a say before it can be drawn. Most objects are simply drawn, and need no copy before that.
bool HasConditions(const std::shared_ptr<RollableObjectBase>& object) {
    return !object->Conditionals.empty() || object->PreRollEvent.HasSubscribers();
}

bool CanBeDrawn(const std::shared_ptr<RollableObjectBase>& object) {
    return object->Enabled && !object->AlwaysDrop;
}

}  // namespace

// ---- Rolling ----

game::Rollables RollableTable::Roll(int rollCount, engine::Random* rng, bool includeTableRollables) {
    Run run{rng, includeTableRollables, {}};
    const Visit visit(*this);
    if (!visit) return {};

    if (!PreRollEvent.HasSubscribers() && std::ranges::none_of(Rollables, HasConditions)) {
        for (const auto& object : Rollables)
            if (object->Enabled && object->AlwaysDrop) Add(Copy(*object, run), run);
        Draw(Rollables, rollCount, run);
        return std::move(run.result);
    }

    RollableTableEventArgs candidates;
    game::Rollables copies;
    for (const auto& object : Rollables) copies.push_back(Copy(*object, run));
    for (const auto& copy : copies) copy->PreRollEvent.Raise(*this);
    for (const auto& copy : copies) {
        copy->CheckConditionals();
        if (copy->Enabled && copy->AlwaysDrop) Add(copy, run);
    }
    std::ranges::copy_if(copies, std::back_inserter(candidates.PotentialDrops), CanBeDrawn);
    if (rollCount > 0 && !candidates.PotentialDrops.empty()) PreRollEvent.Raise(*this, candidates);
    Draw(candidates.PotentialDrops, rollCount, run);

    PreRollEvent.Clear();
    for (const auto& object : Rollables) object->Reset();
    return std::move(run.result);
}

// The pool holds copies, or the table's own objects: these are copied when they are drawn for the first time.
void RollableTable::Draw(const game::Rollables& pool, int count, Run& run) const {
    const bool is_own = &pool == &Rollables;
    std::vector<std::pair<const RollableObjectBase*, std::shared_ptr<RollableObjectBase>>> drawn;
    std::vector<const RollableObjectBase*> gone;  // those that can be drawn only once
    const auto is_there = [&](const std::shared_ptr<RollableObjectBase>& object) {
        return CanBeDrawn(object) && (gone.empty() || std::ranges::find(gone, object.get()) == gone.end());
    };
    while (count > 0) {
        float sum = 0;
        for (const auto& object : pool)
            if (is_there(object)) sum += object->DropWeight;
        if (!(sum > 0)) return;

        const double point = run.rng ? run.rng->NextDouble() * double(sum) : double(engine::RandomFloat(0, sum));
        double passed = 0;
        const auto picked = std::ranges::find_if(pool, [&](const std::shared_ptr<RollableObjectBase>& object) {
            return is_there(object) && point < (passed += double(object->DropWeight));
        });
        if (picked == pool.end()) continue;  // right at the end, where nobody is

        const RollableObjectBase& object = **picked;
        --count;
        if (object.IsUnique) gone.push_back(&object);
        if (!is_own || object.TreatAsNullValue || (AsReference(object) && !run.with_references)) {
            Add(*picked, run);
            continue;
        }
        auto known = std::ranges::find(drawn, &object, [](const auto& entry) { return entry.first; });
        if (known == drawn.end()) {
            if (count == 0) return Add(Copy(object, run), run);
            known = drawn.insert(drawn.end(), {&object, Copy(object, run)});
        }
        Add(known->second, run);
    }
}

void RollableTable::Add(const std::shared_ptr<RollableObjectBase>& object, Run& run) const {
    if (object->TreatAsNullValue) return;
    const TableReferenceRollableObject* reference = AsReference(*object);
    if (!reference || run.with_references) run.result.push_back(object);
    if (reference && reference->Table)
        std::ranges::move(reference->Table->Roll(reference->RollCount, run.rng, false), std::back_inserter(run.result));
}

std::shared_ptr<RollableObjectBase> RollableTable::Copy(const RollableObjectBase& object, const Run& run) const {
    std::shared_ptr<RollableObjectBase> copy = object.ToCopy();
    copy->RNG = run.rng;
    copy->OwningGroup = OwningGroup;
    return copy;
}

std::shared_ptr<RollableObjectBase> RollableTable::RollOnce(engine::Random* rng) {
    const game::Rollables rolled = Roll(1, rng);
    return rolled.empty() ? nullptr : rolled.front();
}

// ---- All that can drop ----

game::Rollables RollableTable::DropAll() const {
    game::Rollables all;
    const Visit visit(*this);
    if (!visit) return all;
    for (const auto& object : Rollables) {
        if (!object->Enabled) continue;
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
        const float chance = object->AlwaysDrop ? runningPercentage : object->DropPercentage * runningPercentage;
        const TableReferenceRollableObject* reference = AsReference(*object);
        if (!reference) {
            chances.push_back({object, &table, chance});
        } else if (reference->Table) {
            std::ranges::move(GetRollableDropPercentages(*reference->Table, chance), std::back_inserter(chances));
        }
    }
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
    rolled.push_back(Chest());
    return rolled;
}

game::Rollables RollableTableChest::DropAll() const {
    game::Rollables all = RollableTable::DropAll();
    all.insert(all.begin(), Chest());
    return all;
}

}  // namespace game

#pragma once
// The loot tables for most rewards. A roll draws from the table's objects by their weights, and returns copies of them.
//
//   const auto table = GachaRewardsRollableManager::Instance()->GetTable("good_hatch");
//   const Rollables rolled = table->Roll(1, &rng);
//
// Most callers want rewards, and use data/rules/loot_rewards.h.

#include "loot/rollable_kinds.h"
#include "loot/rollable_object.h"
#include "loot/rollable_table_group.h"

namespace game {

class RollableTable {
public:
    virtual ~RollableTable() = default;

    std::string TableName;
    game::Rollables Rollables;
    float TotalWeight = 0;                            // present in the tables, but has no effect
    std::shared_ptr<RollableTableGroup> OwningGroup;  // the group with which the table was loaded

    // Raised before the draws of a roll, with the objects that can be drawn. Handlers can change this list. They are
    // removed after the roll.
    struct RollableTableEventArgs {
        game::Rollables PotentialDrops;
    };
    engine::Event<RollableTable&, RollableTableEventArgs&> PreRollEvent;

    // Returns the objects that always drop, and the results of `rollCount` draws. References to other tables are
    // replaced by rolls of these tables; with `includeTableRollables`, this table's references are also returned.
    // Without `rng`, the shared random generator is used.
    virtual game::Rollables Roll(int rollCount, engine::Random* rng = nullptr, bool includeTableRollables = false);
    std::shared_ptr<RollableObjectBase> RollOnce(engine::Random* rng = nullptr);  // null if nothing drops

    // Returns all enabled objects, also from inner tables, without checking conditions. They are originals, not copies.
    virtual game::Rollables DropAll() const;

    void AddRollable(std::shared_ptr<RollableObjectBase> rollable) { Rollables.push_back(std::move(rollable)); }
    void DeleteRollable(const RollableObjectBase* rollable);  // only its first occurrence
    int IndexOf(const RollableObjectBase* rollable) const;    // -1 if it isn't in this table

    // The next three functions also search the tables inside this one.
    std::vector<std::shared_ptr<RollableMetaDataBase>> GetRollableMetas() const;
    template <class T>
    std::vector<std::shared_ptr<T>> GetRollablesOfType() const {
        std::vector<std::shared_ptr<T>> found;
        ForAll([&](const std::shared_ptr<RollableObjectBase>& rollable) {
            if (auto wanted = std::dynamic_pointer_cast<T>(rollable)) found.push_back(std::move(wanted));
        });
        return found;
    }
    template <class T, class Meta>
    std::vector<std::shared_ptr<T>> GetRollableWithMeta() const {  // returns an object once for each of its Meta tags
        std::vector<std::shared_ptr<T>> found;
        for (const std::shared_ptr<T>& rollable : GetRollablesOfType<T>())
            for (const auto& meta : rollable->MetaDatas)
                if (dynamic_cast<const Meta*>(meta.get())) found.push_back(rollable);
        return found;
    }
    // Calls the handler for each object of type T before the next roll, but not for objects of tables inside this one.
    template <class T>
    void RegisterRollablesPreRollEventCallback(const engine::RefTarget* owner,
                                               std::function<void(RollableTable&)> handler) {
        for (const auto& rollable : Rollables)
            if (dynamic_cast<const T*>(rollable.get())) rollable->PreRollEvent.Add(owner, handler);
    }

    DESCRIBE(RollableTable, full_name("Stellmoor.Core.RollableTables.RollableTable"),
             fields(TableName, Rollables, TotalWeight))

private:
    void ForAll(const std::function<void(const std::shared_ptr<RollableObjectBase>& rollable)>& visit) const;

    class Weights;
    // The state of one roll.
    struct Run {
        engine::Random* rng;
        bool with_references;
        game::Rollables result;
    };
    game::Rollables RollWithConditions(int count, Run& run);
    void Draw(const game::Rollables& pool, Weights& weights, int count, Run& run) const;
    void Add(std::shared_ptr<RollableObjectBase> object, Run& run) const;
    std::shared_ptr<RollableObjectBase> Copy(const RollableObjectBase& object, const Run& run) const;
};

// A table that also says in which chest its rewards are shown.
class RollableTableChest final : public RollableTable {
public:
    std::string ChestPrefab;  // the name of its template

    game::Rollables Roll(int rollCount, engine::Random* rng, bool includeTableRollables) override;
    game::Rollables DropAll() const override;

    DESCRIBE(RollableTableChest, full_name("Stellmoor.Core.RollableTables.RollableTableChest"), base(RollableTable),
             fields(ChestPrefab))

private:
    std::shared_ptr<RollableObjectBase> Chest() const;
};

// The chance of an object in one draw. For an object of an inner table, this includes the chance of that table.
struct RollableObjectChanceData {
    std::shared_ptr<RollableObjectBase> RollableObject;
    const RollableTable* OwningTable = nullptr;
    float PercentageChance = 0;  // 1 is certain
};
// Returns the chances that are stored in the tables (DropPercentage), the highest first.
std::vector<RollableObjectChanceData> GetRollableDropPercentages(const RollableTable& table,
                                                                 float runningPercentage = 1);
template <class T>
std::vector<RollableObjectChanceData> GetRollableDropPercentages(const RollableTable& table,
                                                                 float runningPercentage = 1) {
    auto chances = GetRollableDropPercentages(table, runningPercentage);
    std::erase_if(chances, [](const auto& chance) { return !dynamic_cast<const T*>(chance.RollableObject.get()); });
    return chances;
}

}  // namespace game

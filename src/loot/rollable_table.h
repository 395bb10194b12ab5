#pragma once
// The loot tables behind most rewards: a roll draws from weighted objects and gives what it drew.
//
//   const auto table = GachaRewardsRollableManager::Instance()->GetTable("warm_egg");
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
    float TotalWeight = 0;                            // part of the files; a roll adds up for itself
    std::shared_ptr<RollableTableGroup> OwningGroup;  // through which it was loaded

    // Raised before each draw with those that can be drawn, which the handler may change. Lasts for one roll.
    struct RollableTableEventArgs {
        game::Rollables PotentialDrops;
    };
    engine::Event<RollableTable&, RollableTableEventArgs&> PreRollEvent;

    // All that always drops, then so many draws. Tables inside this one are rolled, too; with includeTableRollables the
    // objects that stand for them are among the results. Without a generator, chance is the shared one.
    virtual game::Rollables Roll(int rollCount, engine::Random* rng = nullptr, bool includeTableRollables = false);
    std::shared_ptr<RollableObjectBase> RollOnce(engine::Random* rng = nullptr);  // null when nothing drops

    // All that can drop, tables inside this one included: their own objects, no copies.
    virtual game::Rollables DropAll() const;

    void AddRollable(std::shared_ptr<RollableObjectBase> rollable) { Rollables.push_back(std::move(rollable)); }
    void DeleteRollable(const RollableObjectBase* rollable);  // the first one
    int IndexOf(const RollableObjectBase* rollable) const;    // -1 when it isn't in this table

    // Also of tables inside this one.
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
    std::vector<std::shared_ptr<T>> GetRollableWithMeta() const {  // once for each tag of that kind
        std::vector<std::shared_ptr<T>> found;
        for (const std::shared_ptr<T>& rollable : GetRollablesOfType<T>())
            for (const auto& meta : rollable->MetaDatas)
                if (dynamic_cast<const Meta*>(meta.get())) found.push_back(rollable);
        return found;
    }
    // Until the end of the next roll of this table. Not in tables inside it.
    template <class T>
    void RegisterRollablesPreRollEventCallback(const engine::Mortal* owner,
                                               std::function<void(RollableTable&)> handler) {
        for (const auto& rollable : Rollables)
            if (dynamic_cast<const T*>(rollable.get())) rollable->PreRollEvent.Add(owner, handler);
    }

    DESCRIBE(RollableTable, full_name("Stellmoor.Core.RollableTables.RollableTable"),
             fields(TableName, Rollables, TotalWeight))

private:
    void ForAll(const std::function<void(const std::shared_ptr<RollableObjectBase>& rollable)>& visit) const;

    class Weights;
    // One roll.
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

// One that says in which chest its rewards are shown.
class RollableTableChest final : public RollableTable {
public:
    std::string ChestPrefab;  // a template

    game::Rollables Roll(int rollCount, engine::Random* rng, bool includeTableRollables) override;
    game::Rollables DropAll() const override;

    DESCRIBE(RollableTableChest, full_name("Stellmoor.Core.RollableTables.RollableTableChest"), base(RollableTable),
             fields(ChestPrefab))

private:
    std::shared_ptr<RollableObjectBase> Chest() const;
};

// How likely an object is in one draw, tables on the way to it included.
struct RollableObjectChanceData {
    std::shared_ptr<RollableObjectBase> RollableObject;
    const RollableTable* OwningTable = nullptr;
    float PercentageChance = 0;  // 1 is certain
};
// As the files say it, the likeliest first.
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

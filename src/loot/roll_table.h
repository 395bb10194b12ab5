#pragma once
// The older loot tables: a list of entries with weights, where an entry can stand for another table. The board's
// blocks, sets and the rewards of the houses come from these tables. A roll returns the table's own entries, not
// copies. Callers can change their weights for a single roll:
//
//   table->RegisterObjectPreRoll<RollTableObjectBase>(this, [](RollTableObjectBase& entry) { entry.DropWeight = 2; });
//   for (const auto& entry : table->Roll(3)) ...          // the old weights are back afterwards

#include <functional>
#include <memory>
#include <string>
#include <vector>

#include "content/types/vocabulary.h"
#include "data/rules/feature_controller.h"
#include "engine/base/random.h"
#include "engine/core/event.h"
#include "engine/core/object.h"

namespace game {

class RollTableBase;

// What an entry stands for: nothing, a value, a template, another table, or itself.
struct RollType {
    static constexpr int Invalid = 0, NullValue = 1, Value = 2, Prefab = 3, Table = 4, Base = 5;
    static int FromString(std::string_view text);  // Invalid if no type has exactly this name
};
struct ZXRollType : RollType {
    static constexpr int Monster = 6, GachaTable = 7, MonsterDrop = 8, SoftCurrency = 9, HardCurrency = 10,
                         Consumable = 11, Quest = 12, Chest = 13, Egg = 14, EnlistTable = 15, ManaStone = 16, Rune = 17,
                         SP = 18, Incubator = 19, FactionRep = 20, Fuel = 21, MonsterToken = 22, Key = 23,
                         RaidTicket = 24, Trophy = 25, Booster = 26, NewGachaTicket = 27;
    // Also knows the types of RollType, but not Fuel, Booster and NewGachaTicket.
    static int FromString(std::string_view text);
};

// An entry as it is stored in the files. The structs below have more fields for some types.
struct RollTableObjectBaseData {
    virtual ~RollTableObjectBaseData() = default;
    std::string ParentTableID;
    std::string ObjectID;  // of an item, table, template or chest, or the name of a block
    std::string ObjectType;
    float DropWeight = 0;
    bool IsUnique = false, AlwaysDrop = false, DropEnabled = false;
    float ObjectValueMin = 0, ObjectValueMax = 0;
    int SubTableRollCount = 0;
    DESCRIBE(RollTableObjectBaseData, fields(ParentTableID, ObjectID, ObjectType, DropWeight, IsUnique, AlwaysDrop,
                                             DropEnabled, ObjectValueMin, ObjectValueMax, SubTableRollCount))
};
struct ZXRollTableMonsterObjectData final : RollTableObjectBaseData {
    int Level = 0;
    std::string Grade;
    bool StartHatched = false, PlusVersion = false;
    DESCRIBE(ZXRollTableMonsterObjectData, base(RollTableObjectBaseData),
             fields(Level, Grade, StartHatched, PlusVersion))
};
struct ZXRollTableGachaObjectData final : RollTableObjectBaseData {
    int SubchapterMin = 0, SubchapterMax = 0, DailyRollsMin = 0, DailyRollsMax = 0;
    DESCRIBE(ZXRollTableGachaObjectData, base(RollTableObjectBaseData),
             fields(SubchapterMin, SubchapterMax, DailyRollsMin, DailyRollsMax))
};
struct ZXRollTableQuestObjectData final : RollTableObjectBaseData {
    std::string FeatureRequired;
    DESCRIBE(ZXRollTableQuestObjectData, base(RollTableObjectBaseData), fields(FeatureRequired))
};
struct ZXRollTableEnlistObjectData final : RollTableObjectBaseData {
    std::string Grade;
    DESCRIBE(ZXRollTableEnlistObjectData, base(RollTableObjectBaseData), fields(Grade))
};

// ---- Entries ----

class RollTableObjectBase {
public:
    RollTableObjectBase() = default;
    explicit RollTableObjectBase(const RollTableObjectBaseData& data);
    virtual ~RollTableObjectBase() = default;

    // Raised before a roll, and after a roll that has returned this entry (but not with `dropAll`).
    engine::Event<RollTableObjectBase&> PreResultEvaluationEvent;
    engine::Event<RollTableObjectBase&> PostResultEvaluationSuccessEvent;

    std::string ParentTableID, ObjectID;
    float DropWeight = 0, StartingDropWeight = 0;
    bool DropEnabled = true, StartingDropEnabled = true;
    bool IsUnique = false;  // at most once in a roll
    bool AlwaysDrop = false;
    int Type = 0;  // a ZXRollType

    virtual void Reset();  // restores the loaded values, and removes all handlers
};

// Never the result of a roll: if it is drawn, the draw is repeated. The loader creates none: it reads a NullValue as a
// plain entry.
struct NullValueObject final : RollTableObjectBase {
    using RollTableObjectBase::RollTableObjectBase;
};

struct IntegerValueObject : RollTableObjectBase {
    IntegerValueObject() = default;
    explicit IntegerValueObject(const RollTableObjectBaseData& data);
    int ValueMin = 0, ValueMax = 0;
    int GetRandomValueInRange(engine::Random* rng = nullptr) const;  // both ends included
};

struct MonsterRewardTableObject final : IntegerValueObject {
    MonsterRewardTableObject() = default;
    explicit MonsterRewardTableObject(const ZXRollTableMonsterObjectData& data);
    int Level = 1;
    MonsterGrade Grade = MonsterGrade::D;
    bool StartHatched = false, IsPlus = false;
};

struct QuestTableObject final : RollTableObjectBase {
    explicit QuestTableObject(const ZXRollTableQuestObjectData& data);
    Feature FeatureRequired{};
};

// Names a template, assets/templates/Prefabs/<ObjectID>.json.
struct TemplateObject final : RollTableObjectBase {
    explicit TemplateObject(const RollTableObjectBaseData& data);
    engine::Ref<engine::Object> TemplateToInstantiate;  // null if it doesn't exist, which is logged as an error
};

struct RollTableReferenceObject : RollTableObjectBase {
    RollTableReferenceObject() = default;
    RollTableReferenceObject(const RollTableObjectBaseData& data, std::shared_ptr<RollTableBase> table);
    std::shared_ptr<RollTableBase> LootTable;
    int RollCount = 1, StartingRollCount = 1;
    void Reset() override;
};
struct GachaTableReferenceObject final : RollTableReferenceObject {
    using RollTableReferenceObject::RollTableReferenceObject;
};

// ---- Tables ----

class RollTableBase {
public:
    explicit RollTableBase(std::string id = {}) : TableID(std::move(id)) {}
    virtual ~RollTableBase() = default;
    using Entry = std::shared_ptr<RollTableObjectBase>;
    using Objects = std::vector<Entry>;

    std::string TableID;
    float TotalWeight = 0;  // of all entries that can be drawn, as loaded
    Objects Contents;
    const Objects& GetContents() const { return Contents; }
    void AddEntry(Entry entry) { Contents.push_back(std::move(entry)); }
    void RemoveEntry(const RollTableObjectBase* entry);  // only its first occurrence

    // The entry of another table that stands for this table. If there are several, it is the one that was created last.
    const RollTableReferenceObject* TableReferenceObject = nullptr;

    // Returns all entries that always drop, and then draws others until there are `rollCount`, if possible. Entries for
    // other tables are replaced by rolls of these tables. Without `rng`, the shared random generator is used.
    // `dropAll`: returns everything that can drop.
    virtual Objects Roll(int rollCount, engine::Random* rng = nullptr, bool dropAll = false);
    Entry RollOnce(engine::Random* rng = nullptr);  // null if nothing drops

    // `includeSubTables`: also returns entries of inner tables, each before the entry that stands for the inner table.
    Objects GetLootObjectsByRollType(int rollType, bool includeSubTables) const;
    template <class T>
    std::vector<std::shared_ptr<T>> GetLootObjectsByType(bool includeSubTables) const {
        std::vector<std::shared_ptr<T>> found;
        ForAll(includeSubTables, [&](const Entry& entry) {
            if (auto wanted = std::dynamic_pointer_cast<T>(entry)) found.push_back(std::move(wanted));
        });
        return found;
    }
    template <class T>
    Objects GetLootObjectsExcludingType() const {
        Objects found;
        ForAll(true, [&](const Entry& entry) {
            if (!dynamic_cast<const T*>(entry.get())) found.push_back(entry);
        });
        return found;
    }

    // ---- Changes for the next roll ----
    // Each table removes its own changes and handlers after a roll, except after one with `dropAll` or with nothing to
    // draw from. Call ResetObjects() then.

    struct RollTableEventArgs {
        Objects TableObjects;  // the entries that can be drawn
    };
    engine::Event<RollTableBase&, RollTableEventArgs&> PreRollEvent;

    using EntryHandler = std::function<void(RollTableObjectBase&)>;
    // Calls the handler for each entry of type T before the next roll. First removes all handlers of these entries, and
    // restores their loaded values.
    template <class T>
    void RegisterObjectPreRoll(const engine::RefTarget* owner, const EntryHandler& handler) {
        for (const auto& entry : GetLootObjectsByType<T>(true)) {
            entry->Reset();
            entry->PreResultEvaluationEvent.Add(owner, handler);
        }
    }
    template <class T>
    void UnregisterObjectPreRoll() {
        for (const auto& entry : GetLootObjectsByType<T>(true)) entry->Reset();
    }
    template <class T>
    void RegisterObjectsPostRollSuccess(const engine::RefTarget* owner, const EntryHandler& handler) {
        for (const auto& entry : GetLootObjectsByType<T>(true))
            entry->PostResultEvaluationSuccessEvent.Add(owner, handler);
    }
    template <class T>
    void UnregisterObjectsPostRollSuccess(const engine::RefTarget* owner) {
        for (const auto& entry : GetLootObjectsByType<T>(true))
            entry->PostResultEvaluationSuccessEvent.RemoveAll(owner);
    }
    void ResetObjects();

private:
    struct Run;
    bool Offer(const Entry& entry, Run& run);
    void Draw(int count, Run& run);
    void ForAll(bool with_inner, const std::function<void(const Entry&)>& visit) const;

    mutable bool is_open_ = false;  // is being rolled or searched, see Entrance in roll_table.cpp
};

struct RollTableItemChanceData {
    std::string ItemObjectID;
    float ItemDropChance = 0;
    bool operator==(const RollTableItemChanceData&) const = default;
};

}  // namespace game

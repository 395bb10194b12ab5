#pragma once
// The older loot tables: a flat list of entries with weights, where an entry can stand for another table.

#include <memory>
#include <string>
#include <vector>

#include "data/vocabulary.h"
#include "engine/base/not_built.h"
#include "engine/base/random.h"

namespace game {

class RollTableBase;

// What an entry stands for. Those below 6 are the table's own business: nothing, a value, another table.
struct ZXRollType {
    static constexpr int Monster = 6, GachaTable = 7, MonsterDrop = 8, SoftCurrency = 9, HardCurrency = 10,
                         Consumable = 11, Quest = 12, Chest = 13, Egg = 14, EnlistTable = 15, ManaStone = 16, Rune = 17,
                         SP = 18, Incubator = 19, FactionRep = 20, Fuel = 21, MonsterToken = 22, Key = 23,
                         RaidTicket = 24, Trophy = 25, Booster = 26, NewGachaTicket = 27;
};

struct RollTableObjectBase {
    virtual ~RollTableObjectBase() = default;
    std::string ObjectID;
    float DropWeight = 0;
    bool AlwaysDrop = false;
    int Type = 0;  // a ZXRollType
};

// So many of something.
struct IntegerValueObject : RollTableObjectBase {
    int ValueMin = 0, ValueMax = 0;
    int GetRandomValueInRange() const { return engine::RandomInt(ValueMin, ValueMax + 1); }  // both ends included
};

struct MonsterRewardTableObject : IntegerValueObject {
    int Level = 1;
    MonsterGrade Grade = MonsterGrade::D;
    bool StartHatched = false, IsPlus = false;
};

struct RollTableReferenceObject : RollTableObjectBase {
    std::shared_ptr<RollTableBase> LootTable;
};

class RollTableBase {
public:
    virtual ~RollTableBase() = default;
    using Objects = std::vector<std::shared_ptr<RollTableObjectBase>>;
    float TotalWeight = 0;  // of all entries that don't always drop
    Objects Contents;
    const Objects& GetContents() const { return Contents; }

    // So many entries, those that always drop among them. Without a generator, chance is the shared one.
    virtual Objects Roll(int rollCount, engine::Random* rng = nullptr, bool dropAll = false) {
        NOT_BUILT("the older loot tables are not rolled");
        return {};
    }
};

// How likely an item is in one roll.
struct RollTableItemChanceData {
    std::string ItemObjectID;
    float ItemDropChance = 0;
    bool operator==(const RollTableItemChanceData&) const = default;
};

}  // namespace game

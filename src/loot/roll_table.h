#pragma once
// The older loot tables: a flat list of entries with weights, where an entry can stand for another table.

#include <memory>
#include <string>
#include <vector>

namespace game {

class RollTableBase;

struct RollTableObjectBase {
    virtual ~RollTableObjectBase() = default;
    std::string ObjectID;
    float DropWeight = 0;
    bool AlwaysDrop = false;
    int Type = 0;  // a roll type
};

struct RollTableReferenceObject : RollTableObjectBase {
    std::shared_ptr<RollTableBase> LootTable;
};

class RollTableBase {
public:
    virtual ~RollTableBase() = default;
    float TotalWeight = 0;  // of all entries that don't always drop
    std::vector<std::shared_ptr<RollTableObjectBase>> Contents;
    const std::vector<std::shared_ptr<RollTableObjectBase>>& GetContents() const { return Contents; }
};

// How likely an item is in one roll.
struct RollTableItemChanceData {
    std::string ItemObjectID;
    float ItemDropChance = 0;
    bool operator==(const RollTableItemChanceData&) const = default;
};

}  // namespace game

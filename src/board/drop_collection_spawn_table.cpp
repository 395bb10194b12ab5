/*
 * Turns the text cells of each row into lists of blocks or into weights, as the row's spawn type
 * says. Parsing happens when a sub-table has loaded and writes into the entries themselves, keyed
 * by column from 0.
 */
#include "board/drop_collection_spawn_table.h"

#include "content/util/extension_methods.h"
#include "engine/base/text.h"

namespace game {

SYSTEM(DropCollectionSpawnTable)

namespace {

std::vector<BlockType> ReadBlocks(const DropCollectionSpawnTableEntry& entry, const std::string& cell) {
    std::vector<BlockType> blocks;
    for (const std::string& piece : ExtensionMethods::SplitToStrings(cell, '|')) {
        const BlockType type = engine::ParseEnum(piece, BlockType::Inactive);
        // Ice needs an earlier block in the same cell: "Fire|Ice" passes, while "Ice|Fire" logs an
        // error for its first piece.
        const bool has_block = std::ranges::any_of(blocks, [](BlockType made) { return made != BlockType::Inactive; });
        if (type == BlockType::Inactive || (type == BlockType::Ice && !has_block))
            engine::LogError("Spawn row " + engine::ToText(entry.PID) + ": \"" + piece + "\" isn't a block" +
                             (type == BlockType::Ice ? " unless it follows another one" : "") + ", in: " + cell);
        // A reported piece is still added, so the pieces after it keep their positions.
        blocks.push_back(type);
    }
    return blocks;
}

}  // namespace

void DropCollectionSpawnTable::ParseEntry(DropCollectionSpawnTableEntry& entry) {
    entry.SpawnType = engine::ParseEnum(entry.FixedSpawnType, FixedSpawnType::BlockType);
    int column = 0;
    for (const std::string* cell : entry.Cells()) {
        // A weight that isn't a number adds no entry for its column, but the column still counts.
        if (entry.SpawnType == FixedSpawnType::BlockType)
            entry.SpawnValues[column] = ReadBlocks(entry, *cell);
        else if (const auto weight = engine::ParseNumber<int>(*cell))
            entry.SpawnWeights[column] = *weight;
        ++column;
    }
}

void DropCollectionSpawnTable::OnSubTableLoadComplete(SubTable& subtable) {
    for (const auto& [pid, entry] : subtable.Data) ParseEntry(*entry);
}

}  // namespace game

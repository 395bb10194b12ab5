#pragma once
// Publishes loot tables. The files in loot/ are named after the part of the game that uses them; a table can refer to
// others in its file.

#include "publication.h"
#include "rules.h"
#include "sources.h"

namespace builder {

void PublishLoot(Sources& sources, const Names& names, Publication& publication);

// Publishes loot tables of the older kind, with all entries of all tables in one list. Blocks that fall onto boards use
// it.
void PublishRollTables(Sources& sources, const Names& names, Publication& publication);

// Publishes blocks that fall onto a board in a fixed order, without any chance.
void PublishFixedBlocks(Sources& sources, Publication& publication);

std::unordered_set<std::string> LootTableNames(Sources& sources);  // of the first kind, in all files

}  // namespace builder

#pragma once
// Publishes loot tables. The files in loot/ are named after the part of the game that uses them. A table can refer to
// other tables of its file.

#include "publication.h"
#include "rules.h"
#include "sources.h"

namespace builder {

void PublishLoot(Sources& sources, const Names& names, Publication& publication);

// Publishes loot tables of the older kind, which are stored as one list of entries for each file. Boards draw their
// blocks from such tables, too.
void PublishRollTables(Sources& sources, const Names& names, Publication& publication);

// Publishes blocks that fall onto a board in a fixed order, without any chance.
void PublishFixedBlocks(Sources& sources, Publication& publication);

std::unordered_set<std::string> LootTableNames(Sources& sources);  // the tables that PublishLoot() publishes

}  // namespace builder

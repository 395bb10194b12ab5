#pragma once
// Loot tables. Those in loot/ are named after who rolls them; a table can stand for draws from another one of its file.

#include "publication.h"
#include "rules.h"
#include "sources.h"

namespace builder {

void PublishLoot(Sources& sources, const Names& names, Publication& publication);

// The older kind: all entries of all tables in one list. The blocks that fall onto boards are such.
void PublishRollTables(Sources& sources, const Names& names, Publication& publication);

// Blocks that fall onto a board whatever chance would say.
void PublishFixedBlocks(Sources& sources, Publication& publication);

std::unordered_set<std::string> LootTableNames(Sources& sources);  // of the first kind, in all files

}  // namespace builder

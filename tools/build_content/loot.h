#pragma once
// Loot tables, and the tables of blocks that fall onto boards.

#include "publication.h"
#include "rules.h"
#include "sources.h"

namespace builder {

// A file for each of the game's sets of loot tables: loot/egghatching.json and its kin.
void PublishLoot(Sources& sources, const Names& names, Publication& publication);

// The older kind: all entries of all tables in one list.
void PublishRollTable(Sources& sources, const std::string& source, const std::string& path, Publication& publication);

// Of all sets.
std::unordered_set<std::string> LootTableNames(Sources& sources);

}  // namespace builder

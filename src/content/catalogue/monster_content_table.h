#pragma once
// The table of species. After loading, it finds out which hatcheries and drafts give each species.

#include "content/catalogue/content_table.h"
#include "content/catalogue/monsters.h"
#include "engine/core/task.h"

namespace game {

class MonsterContentTable final : public ContentTable<ContentMonsterData> {
    void PostLoad() override;
    engine::Routine SetupLocationInfo();
    void AddPlace(std::string_view kind, unsigned place, const std::vector<unsigned>& species) const;
};

}  // namespace game

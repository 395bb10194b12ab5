#pragma once
// The species of the catalogue. Once they are loaded, each learns where players find it.

#include "content/catalogue/content_table.h"
#include "content/catalogue/creatures.h"
#include "engine/core/task.h"

namespace game {

class MonsterContentTable final : public ContentTable<ContentMonsterData> {
    void PostLoad() override;
    engine::Routine SetupLocationInfo();
    void AddPlace(std::string_view kind, unsigned place, const std::vector<unsigned>& species) const;
};

}  // namespace game

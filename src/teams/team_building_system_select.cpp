#include "teams/team_building_system_select.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "engine/base/random.h"

namespace game {

unsigned TeamBuildingSystemSelect::GetMonsterPIDForRarity(ContentRarity rarity, int seed) {
    std::vector<unsigned> species;
    for (const auto& [pid, monster] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (!monster->IsBoss && !monster->IsExcludedFromSeededMonster && monster->Rarity == rarity)
            species.push_back(pid);
    return species.empty() ? ~0u : species[size_t(engine::Random(seed).Next(int(species.size())))];
}

}  // namespace game

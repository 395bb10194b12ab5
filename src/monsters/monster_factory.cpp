/*
 * Makes a text key from the rarity's number, so 3 asks for FILTER_RARITY_3; without a manager or
 * an entry, the result is empty.
 */
#include "monsters/monster_factory.h"

#include "content/localisation/localisation_manager.h"
#include "engine/base/text.h"

namespace game {

std::string MonsterFactory::GetMonsterRarityText(int rarity) {
    if (LocalisationManager::IsNull()) return {};
    return LocalisationManager::Instance()->LocaliseTextFromId("FILTER_RARITY_" + engine::ToText(rarity)).value_or("");
}

}  // namespace game

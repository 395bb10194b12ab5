/*
 * Lists the player's creatures, filtered by element, and opens a popup with the name, story and
 * tile of one that is tapped.
 */
#include "monsters/creature_list.h"

#include "content/catalogue/creatures.h"
#include "content/localisation/localise.h"
#include "engine/ui/text.h"
#include "monsters/monster_collection.h"
#include "ui/creature_tile.h"

namespace game {

REGISTER(CreatureList)

void CreatureList::OnStart() {
    // A tile's index is also its index in shown_, so ShowElement fills both together.
    list->WhenTapped("", [this](int index) { ShowDetails(*shown_[size_t(index)]); });
}

void CreatureList::ShowElement(int tab) {
    shown_ = MonsterCollection::Instance()->GetMonstersList();
    // Tab 0 keeps all. The elements start at tab 1, so tab 3 keeps only those of ElementType(2).
    if (tab > 0) std::erase_if(shown_, [tab](const auto& one) { return *one->Element != ElementType(tab - 1); });
    nobody->SetActive(shown_.empty());
    list->Show(int(shown_.size()),
               [this](engine::Object& tile, int index) { tile.Get<CreatureTile>()->Show(*shown_[size_t(index)]); });
}

void CreatureList::ShowDetails(const MonsterData& creature) {
    const engine::Object& panel = *details->GetObject()->Child("Panel");
    panel.Part<engine::Text>("Title").SetContent(creature.BaseData->InterfaceName);
    panel.Part<engine::Text>("Content/Story").SetContent(Localise(creature.BaseData->MonsterID + "_desc"));
    details->Open();
    panel.Part<CreatureTile>("Content/Stage/Tile").Show(creature);
}

}  // namespace game

/*
 * Once the creatures are loaded, starts a routine that has each of them process its location
 * string.
 */
#include "monsters/monster_content_table.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/gachas.h"
#include "engine/base/not_built.h"

namespace game {

void MonsterContentTable::PostLoad() {
    ContentLayer::Instance()->Start(SetupLocationInfo());
}

engine::Routine MonsterContentTable::SetupLocationInfo() {
    // The tables of gachas and drafts may arrive after this one, so the routine waits until both
    // are there.
    co_await engine::Until([] {
        return ContentLayer::IsTableLoaded<ContentGachaData>() && ContentLayer::IsTableLoaded<ContentTBDraftData>();
    });
    NOT_BUILT("creatures don't tell which hatcheries and drafts give them");
    for (const auto& [pid, creature] : ContentData) creature->ProcessLocationString();
}

}  // namespace game

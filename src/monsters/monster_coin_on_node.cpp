/*
 * Shows a creature's picture on the coin, with a frame and a background for its rarity.
 */
#include "monsters/monster_coin_on_node.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"

namespace game {

REGISTER(MonsterCoinOnNode)

void MonsterCoinOnNode::SetMonster(const ContentMonsterData* mon) {
    // For null, the coin keeps its last creature and stays shown or hidden as it was.
    if (!mon) return;
    SetActive(true);
    Content = mon;
    // The sprites are named by rarity in lower case, so renaming an enumerator breaks the lookup.
    const std::string rarity = engine::ToLower(engine::EnumName(mon->Rarity));
    Monster->SetSprite(engine::FindSprite(mon->InterfaceImageName));
    FrameImage->SetSprite(engine::FindSprite("monster_thumbnails_atlas/token_frame_" + rarity));
    BGImage->SetSprite(engine::FindSprite("monster_thumbnails_atlas/token_bg_" + rarity));
}

void MonsterCoinOnNode::SetMonster(unsigned pid) {
    SetMonster(ContentLayer::GetDataObject<ContentMonsterData>(pid));
}

}  // namespace game

/*
 * Resolves the stored ids of a creature's species and runes to catalogue entries, with a new
 * lookup on each call.
 */
#include "data/records/monster_init_data.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"

namespace game {

const ContentMonsterData* MonsterInitData::Content() const {
    return ContentLayer::GetDataObject<ContentMonsterData>(tid);
}

std::array<const ContentRuneData*, 3> MonsterInitData::Runes() const {
    // 0 is an empty slot, which gives null without a lookup.
    const auto rune = [](unsigned pid) { return pid ? ContentLayer::GetDataObject<ContentRuneData>(pid) : nullptr; };
    return {rune(rune_1), rune(rune_2), rune(rune_3)};
}

}  // namespace game

/*
 * Looks up the entry of a block type by linear search; the first match wins, and an unlisted type
 * gives null.
 */
#include "board/fx/elemental_data_table.h"

#include <algorithm>

namespace game {

REGISTER(ElementalDataTable)

const ElementalDataTable::ElementData* ElementalDataTable::GetElementalData(BlockType type) const {
    const auto found = std::ranges::find(ElementDataList, type, &ElementData::BlockType);
    return found == ElementDataList.end() ? nullptr : &*found;
}

}  // namespace game

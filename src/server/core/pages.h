#pragma once
// Long lists are sent in pages.

#include "core/record/serialisable_data_list.h"

namespace game {

// Returns the reply with the next page: up to kPageSize items, beginning at `index`.
template <class M, class T>
M::SMsg PageOf(const SerialisableDataList<T>& list, int index) {
    constexpr size_t kPageSize = 5;
    const size_t count = list.DataList.size(), first = std::min(size_t(std::max(index, 0)), count);
    const size_t end = std::min(first + kPageSize, count);
    return {
        .Data = engine::ToJson(SerialisableDataList<T>({list.DataList.begin() + first, list.DataList.begin() + end})),
        .IsLastMessage = end == count};
}

}  // namespace game

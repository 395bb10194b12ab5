#pragma once
// Long lists travel in pages.

#include "core/record/serialisable_data_list.h"

namespace game {

// The reply with those that follow from `index` on, so many at most.
template <class M, class T>
M::SMsg PageOf(const SerialisableDataList<T>& list, int index) {
    constexpr size_t kSize = 5;
    const size_t count = list.DataList.size(), first = std::min(size_t(std::max(index, 0)), count);
    const size_t end = std::min(first + kSize, count);
    return {
        .Data = engine::ToJson(SerialisableDataList<T>({list.DataList.begin() + first, list.DataList.begin() + end})),
        .IsLastMessage = end == count};
}

}  // namespace game

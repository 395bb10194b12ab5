/*
 * Keeps counts by PID, where a missing entry stands for 0.
 */
#include "data/records/pid_map.h"

#include <algorithm>
#include <cstdint>
#include <limits>

namespace game {

int GetCount(const PIDCounts& counts, unsigned pid) {
    const PIDToCount* entry = counts.Find(pid);
    return entry ? entry->Count : 0;
}

void AddCount(PIDCounts& counts, unsigned pid, int count) {
    constexpr std::int64_t kMaxInt = std::numeric_limits<int>::max();
    PIDToCount& entry = counts[pid];
    // Adds in 64 bits, as an int would overflow before the cap could apply: 2147483647 + 5 stays
    // 2147483647. An entry that was just created also gets its PID here.
    entry = {pid, int(std::min(std::int64_t(entry.Count) + count, kMaxInt))};
}

void RemoveCount(PIDCounts& counts, unsigned pid, int count) {
    PIDToCount* entry = counts.Find(pid);
    if (!entry) return;
    entry->Count -= count;
    // Removing 5 from 3 leaves -2, so the whole entry goes.
    if (entry->Count <= 0) counts.Remove(pid);
}

bool HasCount(const PIDCounts& counts, unsigned pid, int count) {
    const PIDToCount* entry = counts.Find(pid);
    return entry && entry->Count >= count;
}

}  // namespace game

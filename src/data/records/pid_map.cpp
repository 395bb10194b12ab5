#include "data/records/pid_map.h"

namespace game {

int GetCount(const PIDCounts& counts, unsigned pid) {
    const PIDToCount* entry = counts.Find(pid);
    return entry ? entry->Count : 0;
}

void AddCount(PIDCounts& counts, unsigned pid, int count) {
    PIDToCount& entry = counts[pid];
    entry = {pid, entry.Count + count};
}

void RemoveCount(PIDCounts& counts, unsigned pid, int count) {
    PIDToCount* entry = counts.Find(pid);
    if (!entry) return;
    entry->Count -= count;
    if (entry->Count <= 0) counts.Remove(pid);
}

bool HasCount(const PIDCounts& counts, unsigned pid, int count) {
    const PIDToCount* entry = counts.Find(pid);
    return entry && entry->Count >= count;
}

}  // namespace game

#pragma once
// Maps by product id, as records have them: each entry knows its PID, and files hold them as a plain list.

#include "engine/base/ordered_map.h"
#include "engine/data/describe.h"

namespace game {

template <class Entry>
class PIDMap : public engine::OrderedMap<unsigned, Entry> {};

struct PIDToCount {
    unsigned PID = 0;
    int Count = 0;
    DESCRIBE(PIDToCount, fields(PID, Count))
};
using PIDToCount_SubCurrency = PIDToCount;

// How many of each. What is used up has no entry.
using PIDCounts = PIDMap<PIDToCount>;
int GetCount(const PIDCounts& counts, unsigned pid);
void AddCount(PIDCounts& counts, unsigned pid, int count);
void RemoveCount(PIDCounts& counts, unsigned pid, int count);     // as far as there are any
bool HasCount(const PIDCounts& counts, unsigned pid, int count);  // never of what has no entry, not even 0

}  // namespace game

template <class Entry>
struct engine::Codec<game::PIDMap<Entry>> {
    static void Read(game::PIDMap<Entry>& map, Reader& in) {
        std::vector<Entry> entries;
        Codec<std::vector<Entry>>::Read(entries, in);
        map.Clear();
        for (Entry& entry : entries) map[entry.PID] = std::move(entry);
    }
    static void Write(const game::PIDMap<Entry>& map, Writer& out) {
        out.StartList(map.Size());
        for (const auto& [pid, entry] : map) {
            Entry stored = entry;
            stored.PID = pid;  // whoever added it may have said it only once
            Writer item = out.Item();
            Codec<Entry>::Write(stored, item);
        }
    }
};

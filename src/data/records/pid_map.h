#pragma once
// Maps by PID, as records use them. Each entry contains its own PID, so that files can hold the map as a plain list.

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

// Numbers of things, by PID. Things that are used up have no entry.
using PIDCounts = PIDMap<PIDToCount>;
int GetCount(const PIDCounts& counts, unsigned pid);
void AddCount(PIDCounts& counts, unsigned pid, int count);
void RemoveCount(PIDCounts& counts, unsigned pid, int count);     // removes no more than there are
bool HasCount(const PIDCounts& counts, unsigned pid, int count);  // false if there is no entry, even for 0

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
            stored.PID = pid;  // the code that added the entry may have set only the key
            Writer item = out.Item();
            Codec<Entry>::Write(stored, item);
        }
    }
};

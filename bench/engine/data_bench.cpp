// Measures reading and writing a described record, compared with the JSON library's own parse and dump of the same
// text.
#include <benchmark/benchmark.h>

#include <nlohmann/json.hpp>

#include "engine/data/describe.h"
#include "engine/data/formats.h"

using namespace engine;

namespace {

// The same 300 monsters are read and written in two ways: through the descriptions in these
// records, and with the JSON library alone. Both reading benchmarks use a text that ToJson makes
// before the timing starts. The library's parse stops at a generic tree, while FromJson delivers
// filled records. Both writing benchmarks start from the records and end with a string.
struct Monster {
    uint32_t id = 0;
    int level = 1, grade = 0;
    float boost = 0;
    double hatched = 0;
    bool locked = false;
    std::string name;
    std::vector<int> runes;
    // The quoted names are the keys in the text. LibraryWrites repeats them by hand, so a field
    // added or renamed here has to be changed there too, or the two no longer write the same.
    DESCRIBE(Monster, stored(id, "_id"), stored(level, "_lvl"), stored(grade, "_grd"), stored(boost, "_bst"),
             stored(hatched, "_eft"), stored(locked, "_locked"), stored(name, "_name"), stored(runes, "_runes"))
};

struct Collection {
    std::vector<Monster> monsters;
    DESCRIBE(Collection, stored(monsters, "DataList"))
};

// Built on the first call and then shared. All values follow from the index, so each run measures
// the same data: monster 7 has id 55433, level 7, grade 2, isn't locked and has the runes 7, 8 and
// 9.
const Collection& Sample() {
    static const Collection collection = [] {
        Collection made;
        for (int i = 0; i < 300; ++i)
            made.monsters.push_back({uint32_t(i) * 7919,
                                     i % 50,
                                     i % 5,
                                     0.1f * float(i),
                                     1.6e9 + i,
                                     i % 3 == 0,
                                     "A creature of some kind",
                                     {i, i + 1, i + 2}});
        return made;
    }();
    return collection;
}

void LibraryParse(benchmark::State& state) {
    const std::string text = ToJson(Sample());
    for (auto _ : state) benchmark::DoNotOptimize(Json::parse(text));
}
BENCHMARK(LibraryParse)->Name("Data/JSON library parses a collection");

void ReadRecord(benchmark::State& state) {
    const std::string text = ToJson(Sample());
    for (auto _ : state) benchmark::DoNotOptimize(FromJson<Collection>(text));
}
BENCHMARK(ReadRecord)->Name("Data/FromJson reads it into records (at most twice)");

void LibraryWrites(benchmark::State& state) {
    for (auto _ : state) {
        Json list = Json::array();
        for (const Monster& monster : Sample().monsters)
            list.push_back({{"_id", monster.id},
                            {"_lvl", monster.level},
                            {"_grd", monster.grade},
                            {"_bst", monster.boost},
                            {"_eft", monster.hatched},
                            {"_locked", monster.locked},
                            {"_name", monster.name},
                            {"_runes", monster.runes}});
        // The list is moved, so that the time doesn't include a copy of the whole tree.
        benchmark::DoNotOptimize(Json{{"DataList", std::move(list)}}.dump());
    }
}
BENCHMARK(LibraryWrites)->Name("Data/JSON library writes a collection, field by field");

void WriteRecord(benchmark::State& state) {
    for (auto _ : state) benchmark::DoNotOptimize(ToJson(Sample()));
}
BENCHMARK(WriteRecord)->Name("Data/ToJson writes it from its description");

}  // namespace

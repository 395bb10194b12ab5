// Measures what a save costs the frame in which it happens: for the whole record of a player, and for some creatures of
// a collection. Also measures reading a full collection at the start, and the backup that is made each midnight.
#include <benchmark/benchmark.h>

#include <filesystem>
#include <nlohmann/json.hpp>

#include "engine/platform/files.h"
#include "services/local/records_file.h"
#include "services/local/tree.h"

using engine::Json;
using namespace services;

namespace {

class PlayerFolder {
public:
    PlayerFolder() {
        std::filesystem::create_directories(root_);
        if (!engine::OpenPlayerData(root_)) std::abort();
    }
    ~PlayerFolder() {
        engine::ClosePlayerData();
        std::filesystem::remove_all(root_);
    }

private:
    // Not a temporary folder, which may be in memory.
    const std::filesystem::path root_ = std::filesystem::current_path() / "bench-player";
};
const PlayerFolder folder;

Json Record(int fields) {
    Json record;
    for (int i = 0; i < fields; ++i) record["field" + std::to_string(i)] = i;
    return record;
}

void WriteRecord(benchmark::State& state) {
    const Json record = Record(150);
    for (auto _ : state) tree::Set("records/user_data/7", record);
}
BENCHMARK(WriteRecord)->Unit(benchmark::kMicrosecond);

void WriteThreeCreatures(benchmark::State& state) {
    const Json monster = Record(25);
    const Json changes = {{"1", monster}, {"2", monster}, {"3", monster}};
    for (auto _ : state) tree::Update("records/user_monsters/7", changes);
}
BENCHMARK(WriteThreeCreatures)->Unit(benchmark::kMicrosecond);

void WriteOneNumber(benchmark::State& state) {
    int i = 0;
    for (auto _ : state) tree::Set("records/user_keys/7/_keys", ++i);
}
BENCHMARK(WriteOneNumber)->Unit(benchmark::kMicrosecond);

void ReadCollection(benchmark::State& state) {
    Json collection;
    for (int i = 0; i < 600; ++i) collection[std::to_string(i)] = Record(25);
    tree::Set("records/user_monsters/8", collection);
    for (auto _ : state) benchmark::DoNotOptimize(tree::Get("records/user_monsters/8"));
}
BENCHMARK(ReadCollection)->Unit(benchmark::kMicrosecond);

// Measures the backup after a day with a hundred saves.
void MakeDailyBackup(benchmark::State& state) {
    Json collection;
    for (int i = 0; i < 120; ++i) collection[std::to_string(i)] = Record(25);
    tree::Set("records", {{"user_monsters", {{"9", collection}}}});
    for (auto _ : state) {
        state.PauseTiming();
        for (int i = 0; i < 100; ++i) tree::Set("records/user_data/" + std::to_string(i), i);
        state.ResumeTiming();
        benchmark::DoNotOptimize(records_file::MakeDailyBackup());
    }
}
BENCHMARK(MakeDailyBackup)->Unit(benchmark::kMicrosecond);

}  // namespace

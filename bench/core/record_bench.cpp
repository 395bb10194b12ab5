// Shows that changing a property without observers allocates no memory.

#include <benchmark/benchmark.h>

#include "allocations.h"
#include "data/layer/data_layer.h"
#include "data/records/user_key_data.h"

namespace {

using namespace game;

// One benchmark counts the allocations around a single property change, the other times the making
// of a record. Both ask for the DataLayer first, so that its first use isn't measured.
void ChangeProperty(benchmark::State& state) {
    DataLayer::Instance();
    const auto keys = std::make_shared<UserKeyData>();
    size_t count = 0;
    for (auto _ : state) {
        // Read anew in each iteration, so that only allocations made by the change itself are
        // added up.
        const size_t before = allocations;
        keys->keys += 1;
        count += allocations - before;
    }
    state.counters["allocations"] = double(count);
}
BENCHMARK(ChangeProperty);

void MakeRecord(benchmark::State& state) {
    DataLayer::Instance();
    for (auto _ : state) benchmark::DoNotOptimize(std::make_shared<UserKeyData>());
}
BENCHMARK(MakeRecord);

}  // namespace

// A roll of a loot table, beside the bare weighted draw over the same weights. A roll may cost three times as much.
#include <benchmark/benchmark.h>

#include "loot/reward_rollables.h"
#include "loot/rollable_table.h"

using namespace game;

namespace {

void BareDraw(benchmark::State& state) {
    std::vector<float> weights(size_t(state.range(0)), 10.0f);
    engine::Random rng(1);
    for (auto _ : state) {
        float sum = 0;
        for (const float weight : weights) sum += weight;
        const double point = rng.NextDouble() * double(sum);
        double passed = 0;
        size_t drawn = 0;
        while (drawn + 1 < weights.size() && !(point < (passed += double(weights[drawn])))) ++drawn;
        benchmark::DoNotOptimize(drawn);
    }
}
BENCHMARK(BareDraw)->Arg(10)->Arg(30)->Arg(100);

std::shared_ptr<RollableTable> Table(int64_t size) {
    auto table = std::make_shared<RollableTable>();
    table->OwningGroup = std::make_shared<RollableTableGroup>();
    for (int64_t i = 0; i < size; ++i) {
        auto monster = std::make_shared<MonsterRollableObject>();
        monster->DropWeight = 10;
        table->Rollables.push_back(std::move(monster));
    }
    return table;
}

void Roll(benchmark::State& state) {
    const auto table = Table(state.range(0));
    engine::Random rng(1);
    for (auto _ : state) benchmark::DoNotOptimize(table->Roll(1, &rng));
}
BENCHMARK(Roll)->Arg(10)->Arg(30)->Arg(100);

}  // namespace

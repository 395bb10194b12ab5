// Measures a roll of a loot table, compared with a plain weighted draw from the same objects: without objects that
// always drop, conditions, tables inside of others, and a copy of what was drawn. A roll may cost at most three times
// as much.
#include <benchmark/benchmark.h>

#include "loot/reward_rollables.h"
#include "loot/rollable_table.h"

using namespace game;

namespace {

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

void BareDraw(benchmark::State& state) {
    const auto table = Table(state.range(0));
    engine::Random rng(1);
    for (auto _ : state) {
        float sum = 0;
        for (const auto& object : table->Rollables) sum += object->DropWeight;
        const double point = rng.NextDouble() * double(sum);
        double passed = 0;
        Rollables drawn;
        for (const auto& object : table->Rollables) {
            if (point >= (passed += double(object->DropWeight))) continue;
            drawn.push_back(object);
            break;
        }
        benchmark::DoNotOptimize(drawn);
    }
}
BENCHMARK(BareDraw)->Arg(3)->Arg(10)->Arg(30)->Arg(100);

void Roll(benchmark::State& state) {
    const auto table = Table(state.range(0));
    engine::Random rng(1);
    for (auto _ : state) benchmark::DoNotOptimize(table->Roll(1, &rng));
}
BENCHMARK(Roll)->Arg(3)->Arg(10)->Arg(30)->Arg(100);

}  // namespace

// Measures how long the opponent needs to try every move on a full board, with all cascades. This happens within one
// frame, so it may take at most 2 ms.
#include <benchmark/benchmark.h>

#include "allocations.h"
#include "board/ai/drop_opponent_collector.h"
#include "board/text_board.h"
#include "content/tables/opponent_collector_config.h"
#include "engine/base/random.h"
#include "engine/core/loop.h"

using namespace game;

namespace {

// Returns a board that is full except for the danger zone. Two blocks fit into a column from which one of them was
// taken.
std::string Blocks(std::string_view kinds) {
    std::string text = ".......\n-------\n";
    for (int row = 0; row < 8; ++row) {
        for (int column = 0; column < 7; ++column) text += kinds[size_t(engine::RandomInt(0, int(kinds.size())))];
        text += '\n';
    }
    return text;
}

void Search(benchmark::State& state, std::string_view kinds) {
    engine::Loop::Restart();
    engine::SeedSharedRandom(5);
    DropCollectionConfigTableEntry config;
    config.CheckPatterns = true;
    config.SquarePatternLength = 2;
    TextBoard board(Blocks(kinds), config);
    OpponentCollectorConfigEntry& opponent = OpponentCollectorConfig::Instance()->Add(0);
    opponent.NeutralWeight = 1;
    opponent.DangerZoneWeight = -1;
    auto* collector = board.board->GetObject()->Add<DropOpponentCollector>();
    collector->GameBoardInstance = board.board;
    simulating = true;
    collector->GetBestMatch();
    size_t before = allocations;
    for (auto _ : state) collector->GetBestMatch();
    state.counters["allocations"] = double(allocations - before);
    state.counters["moves"] = double(collector->MoveList.BestFirst().size());
    simulating = false;
}
BENCHMARK_CAPTURE(Search, five_colours, "FEWLD")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Search, with_healing, "FFFEEEWWWLLLDDDHC")->Unit(benchmark::kMillisecond);
BENCHMARK_CAPTURE(Search, three_colours, "FEW")->Unit(benchmark::kMillisecond);

}  // namespace

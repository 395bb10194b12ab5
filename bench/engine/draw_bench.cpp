// Measures how long it takes to draw a full screen in the size of a desktop window without a graphics card. At 60
// frames per second, each frame may take 16 ms.

#include <benchmark/benchmark.h>

#include "engine/draw/painter.h"

namespace {

using namespace engine;

// Moves everything by a pixel in each frame, because what stands still isn't drawn again.
void Draw(benchmark::State& state, const std::function<void(Painter&)>& content) {
    const auto painter = Painter::Offscreen(540, 960);
    float shift = 0;
    for (auto _ : state) {
        painter->Begin(Color(0.1f, 0.1f, 0.3f));
        shift = 2 - shift;
        painter->SetView(FitView({1080, 1920}, painter->PixelSize()) * Affine::Moved({0, shift}));
        content(*painter);
        painter->End();
    }
}

// A thousand emoji, each turned by the given angle.
void Sprites(benchmark::State& state) {
    std::vector<Sprite> sprites;
    for (const char* emoji : {"🐉", "🦊", "🐙", "🔥", "💧", "🌳", "🥚", "🔑"}) sprites.push_back(Sprite::Emoji(emoji));
    const Affine turned = Affine::Rotated(float(state.range(0))) * Affine::Scaled(0.6f, 0.6f);
    Draw(state, [&](Painter& painter) {
        for (int i = 0; i < 1000; ++i)
            painter.Draw(sprites[size_t(i) % sprites.size()],
                         Affine::Moved({float(i * 137 % 1000) + 40, float(i * 241 % 1800) + 60}) * turned);
    });
}
BENCHMARK(Sprites)->Arg(0)->Arg(10)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

void TextLines(benchmark::State& state) {
    std::vector<TextLayout> lines(300);
    for (TextLayout& line : lines) line.Set("Thirty letters make up one line", {.size = 28});
    Draw(state, [&](Painter& painter) {
        for (size_t i = 0; i < lines.size(); ++i)
            painter.Draw(lines[i], Affine::Moved({float(i % 2 * 540), 1920 - float(i / 2 * 12)}));
    });
}
BENCHMARK(TextLines)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

// Lights that grow, so that each frame shows them in another size than the previous one.
void BreathingGlows(benchmark::State& state) {
    const Sprite glow = Sprite::Parse("circle:#ffe08a glow:#ffcf70,160");
    float size = 300;
    Draw(state, [&](Painter& painter) {
        size = size < 600 ? size + 7 : 300;
        for (int i = 0; i < 20; ++i)
            painter.Draw(glow, Rect{float(i % 4) * 250, float(i / 4) * 350, size + float(i), size + float(i)});
    });
}
BENCHMARK(BreathingGlows)->Unit(benchmark::kMillisecond)->MeasureProcessCPUTime()->UseRealTime();

}  // namespace

// Measures copying a template, as a board does for its blocks, compared with creating the same objects and components
// by hand.
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

// Creates about as many blocks as a board has, and then destroys them together: stopping the clock for each would take
// as long as creating it.
void MakeBlocks(benchmark::State& state, const std::function<Object*()>& make) {
    constexpr int kBlocks = 64;
    std::vector<Object*> blocks(kBlocks);
    while (state.KeepRunningBatch(kBlocks)) {
        for (Object*& block : blocks) block = make();
        state.PauseTiming();
        for (Object* block : blocks) block->Destroy();
        Loop::Step();
        state.ResumeTiming();
    }
}

void MakeByHand(benchmark::State& state) {
    MakeBlocks(state, [sprite = Sprite::Parse("round:24 #1b2a4a")] {
        Object* block = Object::Create("Block");
        block->Add<RectTransform>()->SetSizeDelta({90, 90});
        block->Add<Image>()->SetSprite(sprite);
        block->Add<Button>();
        Object* label = Object::Create("Label", block);
        label->Add<RectTransform>()->SetDocked(Dock::Fill);
        label->Add<Text>()->SetContent("7");
        return block;
    });
}
BENCHMARK(MakeByHand)->Name("Scene/A block made by hand");

void CopyTemplate(benchmark::State& state) {
    const Object* original = Template::Define("block", R"({
        "rect": {"size": [90, 90]}, "Image": {"sprite": "round:24 #1b2a4a"}, "Button": {},
        "children": [{"name": "Label", "rect": {"dock": "Fill"}, "Text": {"text": "7"}}]})");
    MakeBlocks(state, [original] { return Copy(original); });
}
BENCHMARK(CopyTemplate)->Name("Scene/The same from a template");

}  // namespace

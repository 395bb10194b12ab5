// Copying a template as a board does with its blocks, beside making the same objects and components by hand.
#include <benchmark/benchmark.h>

#include "engine/core/loop.h"
#include "engine/scene/template.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

using namespace engine;

namespace {

void Bury(benchmark::State& state, Object* object) {
    state.PauseTiming();
    object->Destroy();
    Loop::Step();
    state.ResumeTiming();
}

void MakeByHand(benchmark::State& state) {
    const Sprite sprite = Sprite::Parse("round:24 #1b2a4a");
    for (auto _ : state) {
        Object* block = Object::Create("Block");
        block->Add<RectTransform>()->SetSizeDelta({90, 90});
        block->Add<Image>()->SetSprite(sprite);
        block->Add<Button>();
        Object* label = Object::Create("Label", block);
        label->Add<RectTransform>()->SetDocked(Dock::Fill);
        label->Add<Text>()->SetContent("7");
        Bury(state, block);
    }
}
BENCHMARK(MakeByHand)->Name("Scene/A block made by hand");

void CopyTemplate(benchmark::State& state) {
    const Object* original = Template::Define("block", R"({
        "rect": {"size": [90, 90]}, "Image": {"sprite": "round:24 #1b2a4a"}, "Button": {},
        "children": [{"name": "Label", "rect": {"dock": "Fill"}, "Text": {"text": "7"}}]})");
    for (auto _ : state) Bury(state, Copy(original));
}
BENCHMARK(CopyTemplate)->Name("Scene/The same from a template");

}  // namespace

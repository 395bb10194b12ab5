/*
 * Turns layer names from layers.json into numbers from 0 to 31, and reads and writes layers and
 * masks of them. The table of names is loaded at the first lookup and dropped at a reload, so that
 * the next lookup reads the file again. Named and the readers share Find, which answers -1 for a
 * name it can't use.
 */
#include "engine/scene/layers.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/core/loop.h"
#include "engine/data/formats.h"
#include "engine/platform/files.h"

namespace engine {
namespace {

using Names = OrderedMap<std::string, int>;
std::unique_ptr<Names> names;  // loaded when first needed
const bool reset = Loop::OnReload([] { names = nullptr; });

int Find(std::string_view name) {
    if (!names) names = FromAsset<Names>(Package().Read("layers.json").bytes, "layers.json");
    // An empty table stands in for a file that can't be used, so that later lookups don't read it
    // again.
    if (!names) names = std::make_unique<Names>();
    const int* number = names->Find(std::string(name));
    // A number outside 0 to 31 counts as unknown, since a mask has 32 bits.
    return number && *number >= 0 && *number < 32 ? *number : -1;
}

}  // namespace

Layer Layer::Named(std::string_view name) {
    const int number = Find(name);
    if (number < 0) LogError("There is no layer '" + std::string(name) + "' in layers.json");
    return {std::max(number, 0)};
}

void Codec<Layer>::Read(Layer& layer, Reader& in) {
    int64_t number = layer.number;
    if (!in.IsText())
        in.Get(number, 0, 31);
    else if (number = Find(in.Text()); number < 0)
        return in.Report("there is no layer '" + std::string(in.Text()) + "' in layers.json");
    layer.number = int(number);
}

void Codec<Layer>::Write(const Layer& layer, Writer& out) {
    out.Put(int64_t(layer.number));
}

void Codec<LayerMask>::Read(LayerMask& mask, Reader& in) {
    if (in.Text() == "all") return void(mask.bits = ~0u);
    mask.bits = 0;
    if (in.IsNull() || in.Text() == "none") return;
    const auto add = [&](Reader& item) {
        Layer layer;
        Codec<Layer>::Read(layer, item);
        // Layers 5 and 28 together give 0x10000020.
        mask.bits |= 1u << layer.number;
    };
    if (!in.IsList()) return add(in);
    for (size_t i = 0; i < in.Size(); ++i) {
        Reader item = in.At(i);
        add(item);
    }
}

void Codec<LayerMask>::Write(const LayerMask& mask, Writer& out) {
    if (mask == LayerMask()) return out.Put("all");
    // A mask without layers is written as an empty list, which Read turns into 0 bits again.
    std::vector<int> layers;
    for (int layer = 0; layer < 32; ++layer)
        if (mask.Has(layer)) layers.push_back(layer);
    Codec<std::vector<int>>::Write(layers, out);
}

}  // namespace engine

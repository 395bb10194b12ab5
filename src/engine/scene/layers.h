#pragma once
// Layers of objects: numbers from 0 to 31. They decide which cameras draw an object, and which colliders let it pass.
// assets/layers.json gives them names:
//
//   { "UI": 5, "reward": 28 }

#include <cstdint>
#include <string_view>

#include "engine/data/codec.h"

namespace engine {

struct Layer {
    int number = 0;
    static Layer Named(std::string_view name);  // 0, and a log line, if there is none
};

// In scene files, a layer is a name or a number.
template <>
struct Codec<Layer> {
    static void Read(Layer& layer, Reader& in);
    static void Write(const Layer& layer, Writer& out);
};

// Several layers: a list of names and numbers, a single one, "all" or "none".
struct LayerMask {
    uint32_t bits = ~0u;
    bool Has(int layer) const { return bits >> layer & 1; }
    bool operator==(const LayerMask&) const = default;
};
template <>
struct Codec<LayerMask> {
    static void Read(LayerMask& mask, Reader& in);
    static void Write(const LayerMask& mask, Writer& out);
};

}  // namespace engine

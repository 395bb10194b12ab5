#pragma once
// Keyframe curves and colour gradients: values and colours that depend on the time.

#include <vector>

#include "engine/base/math.h"

namespace engine {

// A curve through its keys, which are sorted by time. It is constant before the first and after the last key.
struct Curve {
    struct Key {
        float time = 0, value = 0;
        // Slopes before and after the key. If one is infinite, the value on that side is constant until the later key.
        float in = 0, out = 0;
        bool operator==(const Key&) const = default;
    };
    std::vector<Key> keys;

    float At(float time) const;  // 0 without keys
    float Length() const { return keys.empty() ? 0 : keys.back().time; }

    static Curve Constant(float value) { return {{{0, value}}}; }
    static Curve Line(float time0, float value0, float time1, float value1);
    static Curve EaseInOut(float time0, float value0, float time1, float value1) {
        return {{{time0, value0}, {time1, value1}}};
    }
    bool operator==(const Curve&) const = default;
};

// Colour and alpha have keys of their own, sorted by time from 0 to 1.
struct ColorGradient {
    struct ColorKey {
        float time = 0;
        Color color;  // its alpha is not used
        bool operator==(const ColorKey&) const = default;
    };
    struct AlphaKey {
        float time = 0, alpha = 1;
        bool operator==(const AlphaKey&) const = default;
    };
    std::vector<ColorKey> colors;
    std::vector<AlphaKey> alphas;

    Color At(float time) const;  // white without colour keys, opaque without alpha keys

    static ColorGradient Between(Color from, Color to) { return {{{0, from}, {1, to}}, {{0, from.a}, {1, to.a}}}; }
    bool operator==(const ColorGradient&) const = default;
};

}  // namespace engine

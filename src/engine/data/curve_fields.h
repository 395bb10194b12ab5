#pragma once
// Curves and gradients in data files:
//
//   Curve height;                 [[0, 0], [0.5, 3], [1, 0]]       linear between the keys, unless a key has slopes:
//                                                                  [time, value, in, out]. A number is a constant curve
//   ColorGradient glow;           ["#ffcc00", "#ff000000"]         evenly spaced, or with times from 0 to 1:
//                                                                  [[0, "#ffcc00"], [0.3, "#ff8800"], [1, "#ff000000"]]

#include "engine/base/curve.h"
#include "engine/data/codec.h"

namespace engine {

template <>
struct Codec<Curve> {
    static void Read(Curve& curve, Reader& in);
    static void Write(const Curve& curve, Writer& out);
};

template <>
struct Codec<ColorGradient> {
    static void Read(ColorGradient& gradient, Reader& in);
    static void Write(const ColorGradient& gradient, Writer& out);
};

}  // namespace engine

/*
 * Finds values between keys sorted by time. Both At functions look for the first later key and
 * keep the outermost value beyond the ends; curves then follow a cubic through the slopes at the
 * keys, while gradients blend linearly.
 */
#include "engine/base/curve.h"

namespace engine {
namespace {

// The first key later than `time`, or the end.
template <class Keys>
auto After(const Keys& keys, float time) {
    // A key at exactly `time` counts as earlier. So the two neighbours never share a time, and the
    // divisions by their distance don't divide by zero.
    return std::ranges::upper_bound(keys, time, {}, [](const auto& key) { return key.time; });
}

// Interpolates linearly between the keys; `value` is the member of a key that holds its value.
template <class Keys, class Value>
auto Blend(const Keys& keys, float time, Value value) {
    const auto next = After(keys, time);
    if (next == keys.begin()) return keys.front().*value;
    if (next == keys.end()) return keys.back().*value;
    const auto previous = next - 1;
    return Lerp((*previous).*value, (*next).*value, (time - previous->time) / (next->time - previous->time));
}

}  // namespace

Curve Curve::Line(float time0, float value0, float time1, float value1) {
    const float slope = time1 != time0 ? (value1 - value0) / (time1 - time0) : 0;
    return {{{time0, value0, slope, slope}, {time1, value1, slope, slope}}};
}

float Curve::At(float time) const {
    if (keys.empty()) return 0;
    const auto next = After(keys, time);
    if (next == keys.begin()) return keys.front().value;
    if (next == keys.end()) return keys.back().value;
    const Key &a = *(next - 1), &b = *next;
    if (std::isinf(a.out) || std::isinf(b.in)) return a.value;
    // Slopes are per unit of time but t runs from 0 to 1, hence the factor `span`. Keys (0, 0) and
    // (2, 10) with flat slopes give 5 at time 1.
    const float span = b.time - a.time, t = (time - a.time) / span, t2 = t * t, t3 = t2 * t;
    return (2 * t3 - 3 * t2 + 1) * a.value + (t3 - 2 * t2 + t) * span * a.out + (3 * t2 - 2 * t3) * b.value +
           (t3 - t2) * span * b.in;
}

Color ColorGradient::At(float time) const {
    const Color color = colors.empty() ? Color() : Blend(colors, time, &ColorKey::color);
    return color.WithAlpha(alphas.empty() ? 1 : Blend(alphas, time, &AlphaKey::alpha));
}

}  // namespace engine

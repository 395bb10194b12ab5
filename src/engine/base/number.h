#pragma once
// Rounding, and the one safe conversion from floating-point numbers to integers. A plain cast is undefined for NaN,
// infinity and values beyond the integer's range; here NaN and infinity give 0 and a warning, others the nearest limit.

#include <cmath>
#include <concepts>
#include <limits>

namespace engine {

void LogNotFinite();

// Returns the value without its fraction.
template <std::integral I = int, std::floating_point F>
I ToInt(F value) {
    using Limits = std::numeric_limits<I>;
    constexpr F kFirstTooLarge = F(Limits::max() / 2 + 1) * 2;  // max() itself may not be exact in F
    if (!std::isfinite(value)) {
        LogNotFinite();
        return 0;
    }
    if (value >= kFirstTooLarge) return Limits::max();
    if (value <= F(Limits::min())) return Limits::min();
    return static_cast<I>(value);
}

// Rounds to the nearest whole number, halves to the even one: 2.5 gives 2, 3.5 gives 4.
template <std::floating_point F>
F Round(F value) {
    return std::nearbyint(value);
}

template <std::integral I = int, std::floating_point F>
I RoundToInt(F value) {
    return ToInt<I>(Round(value));
}
template <std::integral I = int, std::floating_point F>
I FloorToInt(F value) {
    return ToInt<I>(std::floor(value));
}
template <std::integral I = int, std::floating_point F>
I CeilToInt(F value) {
    return ToInt<I>(std::ceil(value));
}

// Rounds to this many decimals, halves to the even digit.
inline double RoundToDecimals(double value, int decimals) {
    const double scale = std::pow(10.0, decimals);
    return Round(value * scale) / scale;
}

}  // namespace engine

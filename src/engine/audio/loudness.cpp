#include "engine/audio/loudness.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {
namespace {

constexpr size_t kWindow = kSampleRate / 50;

struct Filter {
    double b0, b1, b2, a1, a2;
    double x1 = 0, x2 = 0, y1 = 0, y2 = 0;
    double Next(double x) {
        const double y = b0 * x + b1 * x1 + b2 * x2 - a1 * y1 - a2 * y2;
        x2 = x1, x1 = x, y2 = y1, y1 = y;
        return y;
    }
};

// The ear's own filters, as ITU-R BS.1770 has them for 44100 Hz.
struct Ear {
    Filter head{1.5308412300498355, -2.6509799951536985, 1.1690790799210682, -1.6636551132560204, 0.7125954280732254};
    Filter deaf_below{1, -2, 1, -1.9891696736297957, 0.9891990357870394};
    double Next(double x) { return deaf_below.Next(head.Next(x)); }
};

// In blocks of a fiftieth of a second.
std::vector<double> Power(const Samples& sound) {
    Ear left, right;
    std::vector<double> blocks((sound.size() + kWindow - 1) / kWindow);
    for (size_t i = 0; i < sound.size(); ++i) {
        const double l = left.Next(sound[i].left), r = right.Next(sound[i].right);
        blocks[i / kWindow] += (l * l + r * r) / double(kWindow);
    }
    return blocks;
}

double Mean(const std::vector<double>& power) {
    return std::accumulate(power.begin(), power.end(), 0.0) / double(std::max<size_t>(power.size(), 1));
}

float Lufs(double power) {
    return float(-0.691 + 10 * std::log10(power + 1e-10));
}

}  // namespace

float Loudness(const Samples& sound) {
    return Lufs(Mean(Power(sound)));
}

float LoudestMoment(const Samples& sound) {
    constexpr size_t moment = 10;
    const std::vector<double> power = Power(sound);
    double sum = 0, most = 0;
    for (size_t i = 0; i < power.size(); ++i) {
        sum += power[i] - (i >= moment ? power[i - moment] : 0);
        most = std::max(most, sum);
    }
    return Lufs(most / double(moment));
}

float LoudnessWhileHeard(const Samples& sound) {
    std::vector<double> power = Power(sound);
    std::erase_if(power, [least = 0.25 * Mean(power)](double block) { return block <= least; });
    return Lufs(Mean(power));
}

float FromDecibels(float decibels) {
    return std::pow(10.0f, decibels / 20);
}

}  // namespace engine

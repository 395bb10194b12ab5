/*
 * Measures how loud a sound seems to a listener, in LUFS. Next filters each frame, Measure
 * collects the filtered power in windows of a fiftieth of a second, and the remaining methods
 * reduce these windows to one number. Filters and the unfinished window carry over between calls,
 * so a sound can be measured in pieces.
 */
#include "engine/audio/loudness.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {
namespace {

double Mean(const std::vector<double>& power) {
    // Gives 0 for no windows at all, instead of dividing by zero.
    return std::accumulate(power.begin(), power.end(), 0.0) / double(std::max<size_t>(power.size(), 1));
}

float Lufs(double power) {
    // The tiny addend keeps the logarithm finite: silence gives about -100.7.
    return float(-0.691 + 10 * std::log10(power + 1e-10));
}

}  // namespace

struct LoudnessMeter::Filters {
    double in[3], between[2], after[2];
    static const Filters kUsual, kHalf;
};

// The filters of ITU-R BS.1770, for 44100 Hz and for half of that.
constexpr LoudnessMeter::Filters LoudnessMeter::Filters::kUsual = {
    {1.5308412300498355, -2.6509799951536985, 1.1690790799210682},
    {1.6636551132560204, -0.7125954280732254},
    {1.9891696736297957, -0.9891990357870394}};
constexpr LoudnessMeter::Filters LoudnessMeter::Filters::kHalf = {
    {1.4798253509777464, -2.1707286128568293, 0.8608424847265516},
    {1.3383053360661337, -0.5082445589136019},
    {1.9783976025901193, -0.9785144195032509}};

LoudnessMeter::LoudnessMeter(int rate)
    : filters_(rate == kSampleRate ? Filters::kUsual : Filters::kHalf), window_(size_t(rate / 50)) {}

// Each sum adds its own result for the previous frame last. The processor can add up the rest before that is known.
LoudnessMeter::Sides LoudnessMeter::Next(Sides in) {
    const Filters& by = filters_;
    const Sides head = by.in[0] * in + by.in[1] * before_[0] + by.in[2] * before_[1] + by.between[1] * between_[1] +
                       by.between[0] * between_[0];
    const Sides out = between_[1] + by.after[1] * after_[1] - 2 * between_[0] + head + by.after[0] * after_[0];
    // The older value has to be overwritten first, or both would become the same.
    before_[1] = before_[0], before_[0] = in;
    between_[1] = between_[0], between_[0] = head;
    after_[1] = after_[0], after_[0] = out;
    return out;
}

void LoudnessMeter::Measure(std::span<const SoundFrame> sound) {
    while (!sound.empty()) {
        if (heard_ == 0) power_.push_back(0);
        const std::span<const SoundFrame> now = sound.first(std::min(sound.size(), window_ - heard_));
        Sides sum = {};
        for (const SoundFrame& frame : now) {
            const Sides heard = Next({frame.left, frame.right});
            sum += heard * heard;
        }
        // Divides by the full window, so an unfinished one counts as if the rest were silent.
        power_.back() += (sum[0] + sum[1]) / double(window_);
        heard_ = (heard_ + now.size()) % window_;
        sound = sound.subspan(now.size());
    }
}

void LoudnessMeter::MeasureSilence(size_t frames) {
    heard_ = 0;
    // Rounds up: 1000 frames in windows of 882 add two silent ones.
    power_.resize(power_.size() + (frames + window_ - 1) / window_);
}

float LoudnessMeter::Loudness() const {
    return Lufs(Mean(power_));
}

float LoudnessMeter::LoudestMoment() const {
    constexpr size_t moment = 10;  // windows
    double sum = 0, most = 0;
    for (size_t i = 0; i < power_.size(); ++i) {
        // A running sum of the last ten windows, 0.2 s. Shorter sounds are still divided by ten
        // and so count as quieter.
        sum += power_[i] - (i >= moment ? power_[i - moment] : 0);
        most = std::max(most, sum);
    }
    return Lufs(most / double(moment));
}

float LoudnessMeter::LoudnessWithoutPauses() const {
    std::vector<double> power = power_;
    // Drops windows at least 6 dB below the average. The threshold is computed once, before
    // anything is erased. In complete silence all windows go, and Mean returns 0.
    std::erase_if(power, [least = 0.25 * Mean(power)](double block) { return block <= least; });
    return Lufs(Mean(power));
}

float Loudness(const Samples& sound) {
    LoudnessMeter meter;
    meter.Measure(sound);
    return meter.Loudness();
}

float LoudestMoment(const Samples& sound) {
    LoudnessMeter meter;
    meter.Measure(sound);
    return meter.LoudestMoment();
}

float FromDecibels(float decibels) {
    // For amplitudes, not power: 20 dB is a factor of 10, and -6 dB about a half.
    return std::pow(10.0f, decibels / 20);
}

}  // namespace engine

#include "engine/audio/loudness.h"

#include <algorithm>
#include <cmath>
#include <numeric>

namespace engine {
namespace {

constexpr size_t kWindow = kSampleRate / 50;

double Mean(const std::vector<double>& power) {
    return std::accumulate(power.begin(), power.end(), 0.0) / double(std::max<size_t>(power.size(), 1));
}

float Lufs(double power) {
    return float(-0.691 + 10 * std::log10(power + 1e-10));
}

}  // namespace

// As ITU-R BS.1770 has them for 44100 Hz.
double Ear::Side::Next(double in) {
    const double head = 1.5308412300498355 * in - 2.6509799951536985 * before[0] + 1.1690790799210682 * before[1] +
                        1.6636551132560204 * between[0] - 0.7125954280732254 * between[1];
    const double out =
        head - 2 * between[0] + between[1] + 1.9891696736297957 * after[0] - 0.9891990357870394 * after[1];
    before[1] = before[0], before[0] = in;
    between[1] = between[0], between[0] = head;
    after[1] = after[0], after[0] = out;
    return out;
}

void Ear::Hear(std::span<const SoundFrame> sound) {
    while (!sound.empty()) {
        if (heard_ == 0) power_.push_back(0);
        const std::span<const SoundFrame> now = sound.first(std::min(sound.size(), kWindow - heard_));
        double sum = 0;
        for (const SoundFrame& frame : now) {
            const double left = left_.Next(frame.left), right = right_.Next(frame.right);
            sum += left * left + right * right;
        }
        power_.back() += sum / double(kWindow);
        heard_ = (heard_ + now.size()) % kWindow;
        sound = sound.subspan(now.size());
    }
}

void Ear::HearNothing(size_t frames) {
    heard_ = 0;
    power_.resize(power_.size() + (frames + kWindow - 1) / kWindow);
}

float Ear::Loudness() const {
    return Lufs(Mean(power_));
}

float Ear::LoudestMoment() const {
    constexpr size_t moment = 10;
    double sum = 0, most = 0;
    for (size_t i = 0; i < power_.size(); ++i) {
        sum += power_[i] - (i >= moment ? power_[i - moment] : 0);
        most = std::max(most, sum);
    }
    return Lufs(most / double(moment));
}

float Ear::WhileHeard() const {
    std::vector<double> power = power_;
    std::erase_if(power, [least = 0.25 * Mean(power)](double block) { return block <= least; });
    return Lufs(Mean(power));
}

float Loudness(const Samples& sound) {
    Ear ear;
    ear.Hear(sound);
    return ear.Loudness();
}

float LoudestMoment(const Samples& sound) {
    Ear ear;
    ear.Hear(sound);
    return ear.LoudestMoment();
}

float FromDecibels(float decibels) {
    return std::pow(10.0f, decibels / 20);
}

}  // namespace engine

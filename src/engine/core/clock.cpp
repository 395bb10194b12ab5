/*
 * Keeps scaled and real time for the main loop, plus the factors that slow the game down. Advance
 * moves both clocks once a frame, and the getters return what it stored, so time stands still
 * within a frame. Scale() and the entries of `factors` multiply into Pace(), which Advance reads
 * anew for each part of a frame.
 */
#include "engine/core/clock.h"

#include <algorithm>
#include <limits>
#include <vector>

namespace engine::Clock {
namespace {

struct Factor {
    float factor;
    double end;  // in real time
    uint64_t number;
};
uint64_t last_number = 0;  // never reset: a TimeFactor that outlives a restart mustn't end a newer one

struct State {
    double now = 0, real_now = 0, missed = 0;
    float delta = 0, real_delta = 0;
    float scale = 1;
    float physics_step = 0.02f;
    int frame_rate = 30;
    uint32_t frame = 0;
    std::vector<Factor> factors;
} state;

}  // namespace

float Delta() {
    return state.delta;
}
float RealDelta() {
    return state.real_delta;
}
double Now() {
    return state.now;
}
double RealNow() {
    return state.real_now;
}
double WorldNow() {
    return state.real_now + state.missed;
}
uint32_t Frame() {
    return state.frame;
}
float Scale() {
    return state.scale;
}
void SetScale(float scale) {
    state.scale = std::max(scale, 0.0f);
}
void Slow(float factor, float real_seconds) {
    // Number 0 marks an entry that no TimeFactor owns; only its end removes it.
    state.factors.push_back({std::max(factor, 0.0f), state.real_now + std::max(double(real_seconds), 0.0), 0});
}
TimeFactor::TimeFactor(float factor) : number_(++last_number) {
    state.factors.push_back({std::max(factor, 0.0f), std::numeric_limits<double>::infinity(), number_});
}
TimeFactor::~TimeFactor() {
    // A moved-from TimeFactor has number 0. Without this check, it would erase the entries of
    // Slow.
    if (number_) std::erase_if(state.factors, [this](const Factor& entry) { return entry.number == number_; });
}
float Pace() {
    float pace = state.scale;
    for (const Factor& entry : state.factors) pace *= entry.factor;
    return pace;
}

float PhysicsStep() {
    return state.physics_step;
}
void SetPhysicsStep(float seconds) {
    // The main loop subtracts this step until less than one is left, which would never end with a
    // step of 0.
    state.physics_step = std::max(seconds, 0.001f);
}
int TargetFrameRate() {
    return state.frame_rate;
}
void SetTargetFrameRate(int frames_a_second) {
    state.frame_rate = std::clamp(frames_a_second, 1, 240);
}

// A factor that ends during a frame only applies up to its end, so that a hit-stop is as long at any frame rate.
void Advance(double real_seconds) {
    state.frame = (state.frame + 1) & 0x7fffffff;
    state.real_delta = float(real_seconds);
    state.delta = 0;
    for (double left = real_seconds; left > 0;) {
        double step = left;
        // Cuts the frame where the next factor ends. With Slow(0.02f, 0.06f) and a frame of 0.1 s,
        // 0.06 s count as 0.0012 and the other 0.04 s in full, so delta is 0.0412.
        for (const Factor& entry : state.factors) step = std::min(step, entry.end - state.real_now);
        state.delta += float(step) * Pace();
        state.now += step * double(Pace());
        state.real_now += step;
        left -= step;
        std::erase_if(state.factors, [](const Factor& entry) { return entry.end <= state.real_now; });
    }
}

void AddTimeWithoutFrames(double real_seconds) {
    state.missed += real_seconds;
}

void Restart() {
    state = State();
}

}  // namespace engine::Clock

#include "engine/core/clock.h"

#include <algorithm>

namespace engine::Clock {
namespace {

struct State {
    double now = 0, real_now = 0;
    float delta = 0, real_delta = 0;
    float scale = 1;
    float physics_step = 0.02f;
    int frame_rate = 30;
    uint32_t frame = 0;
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
uint32_t Frame() {
    return state.frame;
}
float Scale() {
    return state.scale;
}
void SetScale(float scale) {
    state.scale = std::max(scale, 0.0f);
}
float PhysicsStep() {
    return state.physics_step;
}
void SetPhysicsStep(float seconds) {
    state.physics_step = std::max(seconds, 0.001f);
}
int TargetFrameRate() {
    return state.frame_rate;
}
void SetTargetFrameRate(int frames_a_second) {
    state.frame_rate = std::clamp(frames_a_second, 1, 240);
}

void Advance(double real_seconds) {
    state.frame = (state.frame + 1) & 0x7fffffff;
    state.real_delta = float(real_seconds);
    state.delta = float(real_seconds) * state.scale;
    state.real_now += real_seconds;
    state.now += real_seconds * double(state.scale);
}

void Restart() {
    state = State();
}

}  // namespace engine::Clock

#pragma once
// The clocks of a frame. Scaled time stands still while the game is paused (scale 0); real time doesn't.

#include <cstdint>
#include <utility>

namespace engine::Clock {

float Delta();      // scaled seconds that this frame has added to Now()
float RealDelta();  // unscaled seconds that this frame has added to RealNow()
double Now();       // scaled seconds since the start
double RealNow();   // unscaled seconds since the start, as of this frame
double WorldNow();  // RealNow() plus time without frames, for example while the machine slept
uint32_t Frame();   // frame counter; fits into an int, because the seeds for rewards mustn't be negative

float Scale();
void SetScale(float scale);  // 0 pauses; 1 is the normal speed

// Slow and TimeFactor slow the game down for a while. Both multiply its speed by a factor:
//
//   Clock::Slow(0.02f, 0.06f);       // a hit lands: the game nearly stops for 0.06 real seconds
//   Clock::TimeFactor paused(0);     // until `paused` is destroyed, for example with its pop-up or its task
void Slow(float factor, float real_seconds);

class TimeFactor {
public:
    explicit TimeFactor(float factor);
    TimeFactor(TimeFactor&& other) noexcept : number_(std::exchange(other.number_, 0)) {}
    TimeFactor& operator=(TimeFactor&& other) noexcept {
        std::swap(number_, other.number_);
        return *this;
    }
    ~TimeFactor();

private:
    uint64_t number_;
};

float Pace();  // how fast game time runs now: Scale() times all of these factors

float PhysicsStep();  // seconds of one physics step; 0.02 by default
void SetPhysicsStep(float seconds);
int TargetFrameRate();
void SetTargetFrameRate(int frames_a_second);

// For the main loop.
void Advance(double real_seconds);               // begins the next frame
void AddTimeWithoutFrames(double real_seconds);  // notes time without frames, which only WorldNow() includes
void Restart();

}  // namespace engine::Clock

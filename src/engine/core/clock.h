#pragma once
// The clocks of a frame. Scaled time stands still while the game is paused (scale 0); real time never does.

#include <cstdint>

namespace engine::Clock {

float Delta();      // scaled seconds since the last frame
float RealDelta();  // the same, unscaled
double Now();       // scaled seconds since the start
double RealNow();   // unscaled seconds since the start, as of this frame
uint32_t Frame();   // frame counter, never negative as an int: it seeds rolls

float Scale();
void SetScale(float scale);  // 0 pauses; 1, 1.25 and 2 are the game's speeds

float PhysicsStep();  // seconds of one physics step (0.02)
void SetPhysicsStep(float seconds);
int TargetFrameRate();
void SetTargetFrameRate(int frames_a_second);

// For the main loop.
void Advance(double real_seconds);
void Restart();

}  // namespace engine::Clock

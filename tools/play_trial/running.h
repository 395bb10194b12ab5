#pragma once
// Lets the game run without a window, until something has happened.

#include <functional>

namespace trial {

constexpr double kPatience = 120;  // seconds until Run() gives up

double Now();  // seconds on the engine's clock
// Returns whether the condition became true in time.
bool Run(const std::function<bool()>& condition, double patience = kPatience);
void Pause(double seconds);

}  // namespace trial

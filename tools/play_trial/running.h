#pragma once
// Lets the game run without a window, until something has happened.

#include <functional>

namespace trial {

constexpr double kRunTimeout = 120;  // seconds

double Now();  // seconds on the engine's clock
// Returns whether the condition became true in time.
bool Run(const std::function<bool()>& condition, double patience = kRunTimeout);
void Pause(double seconds);

}  // namespace trial

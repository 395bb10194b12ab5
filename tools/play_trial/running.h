#pragma once
// Lets the game run without a window, for people who wait for something.

#include <functional>

namespace trial {

constexpr double kPatience = 120;  // seconds until they give up

double Now();
bool Run(const std::function<bool()>& condition, double patience = kPatience);  // whether it has come true
void Pause(double seconds);

}  // namespace trial

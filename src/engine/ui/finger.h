#pragma once
// A finger for programs: tests, demonstrations and the headless run tap and drag objects by name through the same door
// as the player. Masks, groups, covering windows, disabled buttons and the gate all count.

#include <optional>
#include <string>
#include <vector>

#include "engine/core/object.h"

namespace engine::Finger {

// Where a tap would reach the object now: in its middle, if that is free.
std::optional<Vec2> FindPlace(const Object* object);
bool CanTap(const Object* object);
std::vector<Object*> Choices();  // all buttons and other controls for which that holds

// Taps at the start of the next frame. False, and no tap, when the object is missing or covered. Of several with that
// name it takes the first that can be tapped.
bool Tap(std::string_view name);
bool Tap(const Object* object);
// Presses the object's middle, goes so many pixels, one step a frame, and lets go.
bool Drag(std::string_view name, Vec2 way, int frames = 10);

// Taps as soon as it can be tapped, however long that takes. Several come one after the other.
void TapWhenPossible(std::string name);
const std::string& WaitsFor();  // the next of those names; empty when all were tapped

}  // namespace engine::Finger

#pragma once
// A finger for programs: tests, bots and the headless run tap and drag objects by name. This takes the same path as the
// player's input, so masks, groups, whatever covers the object, disabled buttons and EventSystem::Gate all count.

#include <optional>
#include <string>
#include <vector>

#include "engine/core/object.h"

namespace engine::Finger {

// Returns a point of the screen where a tap would reach the object now: its centre, or another one if that is covered.
std::optional<Vec2> FindPlace(const Object* object);
bool CanTap(const Object* object);
std::vector<Object*> Choices();  // all controls that can be tapped now

// Taps in the next frame. Returns false, and doesn't tap, if the object is missing, covered or disabled.
// If several objects have that name, the first that can be tapped gets the tap.
bool Tap(std::string_view name);
bool Tap(const Object* object);
// Presses the object, moves by `way` (in pixels) within `frames` frames, and lets go. Returns false as Tap does.
bool Drag(std::string_view name, Vec2 way, int frames = 10);

// Taps an object as soon as it can be tapped, however long that takes. Several calls wait in a queue.
void TapWhenPossible(std::string name);
const std::string& WaitsFor();  // the next name in the queue of TapWhenPossible(); empty if all were tapped

}  // namespace engine::Finger

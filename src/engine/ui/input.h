#pragma once
// The one door for input. The window, the headless run and tests all say the same plain things here; they take effect
// in the input phase of the next frame, in order, so that a tap between two frames isn't lost.

#include <string>

#include "engine/base/math.h"

namespace engine::Input {

enum class Key { Escape, Return, Space, Backspace, Delete, Left, Right, Home, End, MarkAll, Count };

// ---- What happens ----
void Move(Vec2 position);  // on the screen, in pixels from the bottom left
void Press(Vec2 position);
void Release(Vec2 position);
void Wheel(Vec2 position, Vec2 steps);  // up is positive
void KeyDown(Key key);
void Text(std::string text);  // typed characters
void ComeBack();              // the player, to the window
void WaitFrame();             // what follows comes a frame later: for taps and drags made by programs

// The longest time between the two halves of a double tap, in seconds. Above 0 a finger that goes on tapping doesn't
// reach whatever comes to light below it: see deliberate.h. The window says so; programs mean what they tap, and aren't
// judged.
inline double double_tap_time = 0;

// ---- What can be asked ----
bool WentDown(Key key);  // in this frame; while somebody writes, all keys are his
bool IsToldToGoOn();     // by Return or Space
Vec2 PointerPosition();
bool IsPointerDown();
bool IsQuiet();  // nothing is waiting to happen

}  // namespace engine::Input

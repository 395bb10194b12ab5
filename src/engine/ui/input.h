#pragma once
// All input comes in here: the window, the headless run and tests call the same functions. They take effect in order,
// in the input phase of the next frame, so that a tap between two frames isn't lost.

#include <string>

#include "engine/base/math.h"

namespace engine::Input {

enum class Key { Escape, Return, Space, Backspace, Delete, Left, Right, Home, End, MarkAll, Count };

// ---- Reporting input ----
void Move(Vec2 position);  // on the screen, in pixels from the bottom left
void Press(Vec2 position);
void Release(Vec2 position);
void Wheel(Vec2 position, Vec2 steps);  // up is positive
void KeyDown(Key key);
void Text(std::string text);  // typed characters
void NoteWindowReturn();      // the player has come back to the window
void WaitFrame();             // delays further input by a frame: for taps and drags made by programs

// The longest time between the two halves of a double tap, in seconds. Above 0, taps that probably weren't meant for a
// button are refused: see deliberate.h. The window sets it, and so do some tests and tools. Otherwise it stays 0,
// because programs mean what they tap.
inline double double_tap_time = 0;

// ---- The current state ----
bool WentDown(Key key);    // in this frame; false while a text field has the keyboard
bool WasConfirmPressed();  // whether Return or Space went down
Vec2 PointerPosition();
bool IsPointerDown();
bool HasPendingInput();

}  // namespace engine::Input

#pragma once
// The player's settings and other small values that are kept between starts: numbers and texts by name. They are stored
// in preferences.json in the player's data; without that folder, only in memory.
//
//   Preferences::SetFloat("Volume_Music", 0.5f);
//   float volume = Preferences::GetFloat("Volume_Music", 1);

#include <string>
#include <string_view>

#include "engine/platform/files.h"

namespace engine::Preferences {

// Returns an error if the file exists but can't be read, for example without permission. Then nothing is saved over it,
// and the game shouldn't start: it would take the player for a new one. Invalid JSON is no error: the file is renamed,
// and the settings begin anew.
FileStatus Check();

// These also return `missing` if the value has another type.
int GetInt(std::string_view name, int missing = 0);
float GetFloat(std::string_view name, float missing = 0);
std::string GetText(std::string_view name, std::string_view missing = "");

void SetInt(std::string_view name, int value);
void SetFloat(std::string_view name, float value);
void SetText(std::string_view name, std::string_view value);

bool Has(std::string_view name);
void Delete(std::string_view name);

// Writes changes to disk, and returns when that is done. Returns false if it failed; the log has the reason.
bool Save();

// For the main loop, at the end of each frame: starts to save changes in the background, without waiting for the disk.
void SaveChanges();

}  // namespace engine::Preferences

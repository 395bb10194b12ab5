#pragma once
// The player's settings and other small values that outlive the game: numbers and texts by name.
// They lie in preferences.json in the player's data; without that folder they last as long as the program.
//
//   Preferences::SetFloat("Volume_Music", 0.5f);
//   float volume = Preferences::GetFloat("Volume_Music", 1);

#include <string>
#include <string_view>

#include "engine/platform/files.h"

namespace engine::Preferences {

// Whether they can be read. When not, they are there all the same: who went on without them would greet a stranger, and
// nothing is saved over them.
FileStatus Check();

// The default is also given for a value of another kind.
int GetInt(std::string_view name, int missing = 0);
float GetFloat(std::string_view name, float missing = 0);
std::string GetText(std::string_view name, std::string_view missing = "");

void SetInt(std::string_view name, int value);
void SetFloat(std::string_view name, float value);
void SetText(std::string_view name, std::string_view value);

bool Has(std::string_view name);
void Delete(std::string_view name);

// Writes changes to disk at once; false when that failed, which the log explains.
bool Save();

// For the main loop, at the end of each frame: begins to save if there is something new. No frame waits for the disk.
void SaveChanges();

}  // namespace engine::Preferences

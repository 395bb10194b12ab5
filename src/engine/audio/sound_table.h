#pragma once
// Finds the game's sounds by name. assets/sounds/ has the instruments, the groups of the mixer (see audio.h) and any
// number of tables, whose entries are scores (see score.h) or recordings:
//
//   "*": {"room_time": 0.8},                      defaults for the entries of this table without "like"
//   "ui/press": {"level": -20, "voices": {"a": {"instrument": "wood", "notes": ["C5"]}}},
//   "roar": {"file": "sounds/roar.wav"},
//   "music/shop": {"like": "music/lake", "bpm": 92, "voices": {"tune": {"instrument": "marimba"}, "drum": null}},
//   "cry_{size}_{mood}": {
//       "voices": {"a": {"instrument": "lark", "notes": ["A4"]}},
//       "size": {"small": {"transpose": 7}, "large": {"transpose": -7}},
//       "mood": {"glad": {"voices": {"a": {"notes": ["A4>E5"]}}}, "sad": {"voices": {"a": {"notes": ["A4>F4"]}}}}
//   }
//
// "like" names an earlier sound, to which the entry applies its changes. In music, a change to a voice applies to all
// strains, except where a strain defines the same field itself. The last entry is a rule for four sounds, among them
// "cry_small_glad": each word in the name adds its own changes.
//
// build/listen measures all sounds, and can write them as WAV files.

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Folder;
class SoundClip;
struct WrittenSound;

// Loads all sounds in the subfolder "sounds". They replace those of the same name that were loaded before. Returns
// false if a JSON file or a rule is invalid, or two sounds in the folder have the same name. Unplayable sounds are
// allowed.
bool LoadSounds(const Folder& folder);

std::shared_ptr<SoundClip> FindSound(std::string_view name);  // null if unknown, or if unplayable (logged once)
bool HasSound(std::string_view name);                         // true even if it can't be played
std::vector<std::string> SoundNames();                        // for each rule, enough examples to contain all its words

// Returns the score that the sound is computed from. Empty for recordings, and if FindSound() returns null.
std::optional<WrittenSound> FindWrittenSound(std::string_view name);

}  // namespace engine

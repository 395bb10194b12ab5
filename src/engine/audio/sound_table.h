#pragma once
// The sounds of the game by name. assets/sounds/ has the instruments, the groups of the mixer (see audio.h) and any
// number of tables, whose entries are scores (see score.h) or recordings:
//
//   "*": {"room_time": 0.8},                      what all entries of this table say unless they say it
//   "ui/press": {"level": -20, "voices": {"a": {"instrument": "wood", "notes": ["C5"]}}},
//   "roar": {"file": "sounds/roar.wav"},
//   "music/shop": {"like": "music/lake", "bpm": 92, "voices": {"tune": {"instrument": "marimba"}, "drum": null}},
//   "cry_{size}_{mood}": {
//       "voices": {"a": {"instrument": "lark", "notes": ["A4"]}},
//       "size": {"small": {"transpose": 7}, "large": {"transpose": -7}},
//       "mood": {"glad": {"voices": {"a": {"notes": ["A4>E5"]}}}, "sad": {"voices": {"a": {"notes": ["A4>F4"]}}}}
//   }
//
// "like" names an earlier sound, which the entry changes; in music that goes for all strains, or for one that it names.
// The last entry is a rule for four sounds, among them "cry_small_glad": each word in the name brings its own changes.
//
// tools/listen measures them all, and writes them as WAV files.

#include <memory>
#include <optional>
#include <string>
#include <string_view>
#include <vector>

namespace engine {

class Folder;
class SoundClip;
struct WrittenSound;

// Adds all that the folder "sounds" has; a name that is known from another one gets the new sound. False when anything
// in it is unreadable, or has the name of something else there.
bool LoadSounds(const Folder& folder);

std::shared_ptr<SoundClip> FindSound(std::string_view name);  // null when there is none, or the log says why: once
bool HasSound(std::string_view name);                         // also one that can't be played
std::vector<std::string> SoundNames();                        // of what rules make: some that have all words

std::optional<WrittenSound> FindWritten(std::string_view name);  // see render.h; none: it is a recording, or not found

}  // namespace engine

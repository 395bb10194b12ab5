#pragma once
// Helper functions for the program and its scene objects, and two constants for screens.

#include <string>
#include <vector>

#include "engine/anim/timeline.h"
#include "engine/core/object.h"
#include "engine/ui/image.h"

namespace game {

// Something that a timeline plays. If it won't play and skipping is enabled, the timeline skips its clip.
class IOrvanePlayableBase {
public:
    virtual ~IOrvanePlayableBase() = default;
    virtual bool WillPlay() const = 0;
    virtual bool SkippingEnabled() const = 0;
    virtual void SetSkippingEnabled(bool enabled) = 0;
};

namespace UtilityMethods {

// For amounts that a booster has raised.
constexpr engine::Color BoosterEffectColor{0.20392157f, 1, 0.5882353f};
// The text for players without a rank. Unused at present.
constexpr const char* PlayerLeaderboardRank = "LOC_ARENA_SEASON_NO_RANK";

void QuitGame();
std::string GetPlatform();

// Moves the object to the loaded scene with this name.
void TransferObjectToScene(engine::Object* object, const std::string& scene);

// Destroys the children that have no layout element.
void ClearUILayout(const engine::Object* parent);

// Shows a number as pictures of its digits. The first image shows the last digit. Images that aren't needed don't
// change. A negative number changes no image.
void ConvertNumberToSprites(int number, const std::vector<engine::Ref<engine::Image>>& images);

// Returns whether the clip, which is part of the timeline, overlaps with another clip. Ignores tracks whose playable
// won't play, and all tracks below them.
bool CheckForOverlappingTracks(const engine::TimelineClip& clip, const engine::Timeline& timeline);
bool CheckTrackClipsForOverlap(const engine::TimelineTrack& track, const engine::TimelineClip& clip);

}  // namespace UtilityMethods
}  // namespace game

#pragma once
// Chores with the program and its scene objects, and two values that several screens show.

#include <string>
#include <vector>

#include "engine/anim/timeline.h"
#include "engine/core/object.h"
#include "engine/ui/image.h"

namespace game {

// What a timeline drives and asks: whether it plays at all, and whether the player may skip it.
class IOrvanePlayableBase {
public:
    virtual ~IOrvanePlayableBase() = default;
    virtual bool WillPlay() const = 0;
    virtual bool SkippingEnabled() const = 0;
    virtual void SetSkippingEnabled(bool enabled) = 0;
};

namespace UtilityMethods {

// The colour of an amount that a booster has raised, and of the keys' timer while a booster runs.
constexpr engine::Color BoosterEffectColor{0.20392157f, 1, 0.5882353f};
// Shown where the player has no rank.
constexpr const char* PlayerLeaderboardRank = "LOC_ARENA_SEASON_NO_RANK";

void QuitGame();
std::string GetPlatform();

// Into the loaded scene of that name.
void TransferObjectToScene(engine::Object* object, const std::string& scene);

// Destroys the children that have no layout element.
void ClearUILayout(const engine::Object* parent);

// Shows a number in pictures of its digits, the units on the first image. Images beyond its digits stay as they are,
// and so do all for a number below zero.
void ConvertNumberToSprites(int number, const std::vector<engine::Ref<engine::Image>>& images);

// Whether another clip of the timeline plays at the same time as this one, which is one of its own. Tracks of playables
// that will not play don't count, nor do the tracks below them.
bool CheckForOverlappingTracks(const engine::TimelineClip& clip, const engine::Timeline& timeline);
bool CheckTrackClipsForOverlap(const engine::TimelineTrack& track, const engine::TimelineClip& clip);

}  // namespace UtilityMethods
}  // namespace game

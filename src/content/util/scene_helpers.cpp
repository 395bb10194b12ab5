/*
 * Quits the program, names the platform, moves and clears scene objects, shows numbers as digit
 * pictures and looks for overlapping clips. The functions keep no state of their own. The overlap
 * check is recursive: CheckForOverlappingTracks() hands the top tracks to
 * CheckTrackClipsForOverlap(), which descends into child tracks and stops at the first hit.
 */
#include "content/util/scene_helpers.h"

#include <algorithm>

#include "content/localisation/localisation_image_manager.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/loop.h"
#include "engine/core/scene.h"
#include "engine/platform/device.h"
#include "engine/ui/layout.h"

namespace game::UtilityMethods {

void QuitGame() {
    engine::Loop::Quit();
}

std::string GetPlatform() {
    return engine::Device().platform;
}

void TransferObjectToScene(engine::Object* object, const std::string& scene) {
    engine::Scene* target = engine::Scene::Find(scene);
    if (!target) return engine::LogError(object->Name() + " can't move to the scene " + scene + ", which isn't loaded");
    object->MoveToScene(target);
}

void ClearUILayout(const engine::Object* parent) {
    const std::vector<engine::Object*> children = parent->Children();  // a copy, since Destroy() changes the list
    for (engine::Object* child : children)
        if (!child->Get<engine::LayoutElement>()) child->Destroy();
}

void ConvertNumberToSprites(int number, const std::vector<engine::Ref<engine::Image>>& images) {
    const LocalisationImageManager* pictures = LocalisationImageManager::Instance();
    if (number < 0 || !pictures) return;
    const std::string digits = engine::ToText(number);
    // Counts from the last digit: 42 puts "2" in images[0] and "4" in images[1], and leaves
    // images[2] as it was. With fewer images than digits, the leading digits are dropped. A null
    // image still uses up its digit.
    for (size_t i = 0; i < std::min(digits.size(), images.size()); ++i) {
        if (!images[i]) continue;
        const char digit = digits[digits.size() - 1 - i];
        images[i]->GetObject()->SetActive(true);
        images[i]->SetSprite(pictures->LocaliseImageFromId(std::string("lvl_num_") + digit));
    }
}

bool CheckForOverlappingTracks(const engine::TimelineClip& clip, const engine::Timeline& timeline) {
    return std::ranges::any_of(timeline.tracks,
                               [&](const auto& track) { return CheckTrackClipsForOverlap(track, clip); });
}

bool CheckTrackClipsForOverlap(const engine::TimelineTrack& track, const engine::TimelineClip& clip) {
    // A track whose binding is empty or of another type is checked like one that will play.
    const auto* playable = dynamic_cast<const IOrvanePlayableBase*>(track.binding.Get());
    if (playable && !playable->WillPlay()) return false;
    return std::ranges::any_of(track.children,
                               [&](const auto& child) { return CheckTrackClipsForOverlap(child, clip); }) ||
           std::ranges::any_of(track.clips, [&](const auto& other) {
               // Compares addresses, so `clip` must be the timeline's own element; a copy would
               // overlap with its original. Clips that only touch, such as 0 to 2 and 2 to 5,
               // don't overlap.
               return &other != &clip && other.start < clip.End() && other.End() > clip.start;
           });
}

}  // namespace game::UtilityMethods

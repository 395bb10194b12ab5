/*
 * Shows a line of help on the strip if the saved count for that text is still below its limit.
 * Tell() adds a check for dialogues and tutorials, and leaves the rest to Answer().
 */
#include "combat/hud/first_times.h"

#include "board/system/drop_collection_system.h"
#include "content/localisation/localise.h"
#include "engine/platform/preferences.h"
#include "engine/scene/reference.h"
#include "navigation/busy.h"

namespace game {

REGISTER(FirstTimes)

bool FirstTimes::Tell(const std::string& text, int times) {
    return !IsTalkOrTutorialRunning() && Answer(text, times);
}

bool FirstTimes::Answer(const std::string& text, int times) {
    const std::string told = "Told_" + text;
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board || board->AutoPlay || board->IsEnemyMove || engine::Preferences::GetInt(told) >= times) return false;
    auto* strip = engine::Object::FindFirst<FirstTimes>();
    if (!strip || !strip->Words || !strip->Strip || !strip->Strip->IsIn("Away")) return false;
    // Counted after all checks have passed, so a text refused because the strip is busy can still
    // appear later. With a limit of 1, the count goes from 0 to 1 and the next call is refused.
    engine::Preferences::SetInt(told, engine::Preferences::GetInt(told) + 1);
    strip->Words->SetContent(Localise(text));
    strip->Strip->Trigger("Tell");
    strip->told_ = text;
    return true;
}

void FirstTimes::Unsay(const std::string& text) {
    const auto* strip = engine::Object::FindFirst<FirstTimes>();
    // Compares the text, so that a caller doesn't hide a different line shown since.
    if (strip && strip->Strip && strip->told_ == text && strip->Strip->IsIn("Tell")) strip->Strip->Trigger("Leave");
}

}  // namespace game

/*
 * Asks in each frame why the player's data can't be written, and shows, rewrites or hides the
 * notice when the answer changes. The last answer is kept in told_, from which Tell() makes the
 * log entry and the text. A full disk is tried again at intervals; the other problems wait for
 * TryAgain().
 */
#include "start/unsaved_notice.h"

#include "content/localisation/localise.h"
#include "content/util/scene_helpers.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/draw/markup.h"
#include "engine/platform/preferences.h"
#include "online/message_popup.h"
#include "services/record_store.h"

namespace game {

REGISTER(UnsavedNotice)

namespace {

constexpr double kSaveRetryInterval = 3;  // seconds, on a full disk

struct Words {
    const char *in_game, *in_log;
};
Words WordsFor(engine::FileProblem why) {
    switch (why) {
        case engine::FileProblem::Missing:
            return {"LOC_UNSAVED_GONE", "the folder or its files have disappeared"};
        case engine::FileProblem::Refused:
            return {"LOC_UNSAVED_LOCKED", "writing there isn't allowed"};
        case engine::FileProblem::Full:
            return {"LOC_UNSAVED_FULL", "the disk is full"};
        default:
            return {"LOC_UNSAVED", "writing there has failed"};
    }
}

void TryToSave() {
    services::RecordStore::TryAgain();
    engine::Preferences::Save();
}

}  // namespace

void UnsavedNotice::Update() {
    const engine::FileProblem why = engine::WhyUnsaved();
    // told_ already holds the new reason when Tell() reads it. A change from one problem to
    // another, such as Full to Refused, also comes through here and replaces the text.
    if (std::exchange(told_, why) != why) Tell();
    if (why == engine::FileProblem::None) return;
    EventSystemSingleton::SwitchInput(true);  // the notice needs taps, whatever else has disabled them
    // next_try_ starts at 0, so the first attempt on a full disk comes at once and the later ones
    // at least 3 seconds apart.
    if (why != engine::FileProblem::Full || engine::Clock::RealNow() < next_try_) return;
    next_try_ = engine::Clock::RealNow() + kSaveRetryInterval;
    TryToSave();
}

void UnsavedNotice::Tell() {
    const bool is_unsaved = told_ != engine::FileProblem::None;
    ShowMessage(Notice, is_unsaved);
    if (!is_unsaved) return engine::LogInfo("The player's progress is saved again");
    const Words words = WordsFor(told_);
    const std::string folder = engine::PlayerData().Root().string();
    engine::LogError("The player's progress can't be saved in " + folder + ": " + words.in_log +
                     ". The game waits until it can");
    SetWords(Reason, engine::Replace(LocaliseOr(words.in_game), "{0}", engine::Verbatim(folder)));
}

void UnsavedNotice::TryAgain() {
    TryToSave();
    // After a success the notice is still open here. The next Update() sees that the reason has
    // changed to None and closes it.
    if (!engine::IsUnsaved() || !Notice) return;
    Notice->SetActive(false);  // opens again below: the player sees that the game has tried
    Tell();
}

void UnsavedNotice::CloseGame() {
    UtilityMethods::QuitGame();
}

}  // namespace game

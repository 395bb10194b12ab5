#include "start/unsaved_notice.h"

#include "content/localisation/localise.h"
#include "content/util/scene_helpers.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/draw/markup.h"
#include "engine/platform/preferences.h"
#include "online/message_popup.h"
#include "services/record_store.h"

namespace game {

REGISTER(UnsavedNotice)

namespace {

constexpr double kPause = 3;  // seconds between two attempts to save on a full disk

const char* WordsFor(engine::FileProblem why) {
    switch (why) {
        case engine::FileProblem::Missing:
            return "LOC_UNSAVED_GONE";
        case engine::FileProblem::Refused:
            return "LOC_UNSAVED_LOCKED";
        case engine::FileProblem::Full:
            return "LOC_UNSAVED_FULL";
        default:
            return "LOC_UNSAVED";
    }
}

void TryToSave() {
    services::RecordStore::TryAgain();
    engine::Preferences::Save();
}

}  // namespace

void UnsavedNotice::Update() {
    const engine::FileProblem why = engine::WhyUnsaved();
    if (std::exchange(told_, why) != why) Tell();
    if (why == engine::FileProblem::None) return;
    EventSystemSingleton::SwitchInput(true);  // the notice needs taps, whatever else has disabled them
    if (why != engine::FileProblem::Full || engine::Clock::RealNow() < next_try_) return;
    next_try_ = engine::Clock::RealNow() + kPause;
    TryToSave();
}

void UnsavedNotice::Tell() {
    const bool is_unsaved = told_ != engine::FileProblem::None;
    ShowMessage(Notice, is_unsaved);
    if (is_unsaved)
        SetWords(Reason, engine::Replace(LocaliseOr(WordsFor(told_)), "{0}",
                                         engine::Verbatim(engine::PlayerData().Root().string())));
}

void UnsavedNotice::TryAgain() {
    TryToSave();
    if (!engine::IsUnsaved() || !Notice) return;
    Notice->SetActive(false);  // opens again below: the player sees that the game has tried
    Tell();
}

void UnsavedNotice::CloseGame() {
    UtilityMethods::QuitGame();
}

}  // namespace game

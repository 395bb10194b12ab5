/*
 * Compares the state of the disk with the notice in each update, and while the disk is full, saves
 * the preferences every few seconds.
 */
#include "start/disk_notice.h"

#include "content/util/object_extensions.h"
#include "engine/core/clock.h"
#include "engine/platform/preferences.h"

namespace game {

REGISTER(DiskNotice)

namespace {
constexpr double kPause = 3;  // seconds between two tries
}

void DiskNotice::Update() {
    const bool is_full = engine::DiskIsFull();
    if (!Notice || (!is_full && !Notice->ActiveSelf())) return;
    // Only when the notice is about to appear, not in each update.
    if (is_full && !Notice->ActiveSelf()) ExtensionMethods::LocaliseAllTexts(Notice.Get());
    Notice->SetActive(is_full);
    if (!is_full || engine::Clock::RealNow() < next_try_) return;
    // Set before saving, so that a failed try also waits for the full pause.
    next_try_ = engine::Clock::RealNow() + kPause;
    engine::Preferences::Save();
}

}  // namespace game

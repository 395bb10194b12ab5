/*
 * Writes the frame rate and the time over the game. Each display refreshes its own line in
 * Update() and hides it when disabled; the objects of a line are created by its first Show().
 */
#include "ui/fx/debug_overlays.h"

#include "engine/base/text.h"
#include "engine/core/clock.h"
#include "engine/ui/canvas.h"
#include "online/clock/timer_manager.h"

namespace game {

SYSTEM(FPSDisplay)
SYSTEM(TimeDisplay)

void OverlayLine::Show(engine::Object* owner, engine::AlignX side, std::string text) {
    if (!text_) {
        engine::Object* sheet = engine::Object::Create("Overlay", owner);
        auto* canvas = sheet->Add<engine::Canvas>();
        canvas->SetSortingLayer("Foreground");
        canvas->SetSortingOrder(1000);
        // Lets taps through to the game below.
        canvas->SetHitTesting(false);
        text_ = engine::Object::Create("Line", sheet)->Add<engine::Text>();
        text_->GetRect()->Fill();
        text_->SetFontSize(38);  // a fiftieth of the screen's height
        text_->SetAlignmentX(side);
        text_->SetAlignmentY(engine::AlignY::Top);
    }
    text_->SetContent(std::move(text));
    text_->GetObject()->SetActive(true);
}

void OverlayLine::Hide() {
    if (text_) text_->GetObject()->SetActive(false);
}

void FPSDisplay::Update() {
    // Moves a tenth of the way to the new duration: from 20 ms, a frame of 30 ms gives 21 ms. This
    // keeps the numbers readable.
    deltaTime += (engine::Clock::RealDelta() - deltaTime) * 0.1f;
    line_.Show(GetObject(), engine::AlignX::Left,
               *engine::Format("{0:0.0} ms ({1:0.} fps)", deltaTime * 1000, 1 / deltaTime));
}

void TimeDisplay::Toggle() {
    if (!Enabled()) return SetEnabled(true);
    if (UTC) SetEnabled(false);
    // Flips on hiding too, so that the next call shows local time. From local time it flips to
    // UTC, and the line stays.
    UTC = !UTC;
}

void TimeDisplay::Update() {
    const engine::DateTime time = UTC ? TimerManager::UtcNow() : TimerManager::Now();
    line_.Show(GetObject(), engine::AlignX::Right,
               engine::FormatDate(time, engine::kDateAndTime) + (UTC ? " UTC" : ""));
}

}  // namespace game

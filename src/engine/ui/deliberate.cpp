#include "engine/ui/deliberate.h"

#include <algorithm>
#include <utility>

#include "engine/core/clock.h"
#include "engine/platform/device.h"
#include "engine/ui/canvas.h"
#include "engine/ui/control.h"
#include "engine/ui/text.h"

namespace engine {

void Deliberate::RenewAll(const Object* root, double unseen_for) {
    for (Deliberate* button : root->GetAllInChildren<Deliberate>()) button->seen_since_ = Clock::RealNow() + unseen_for;
}

void Deliberate::OnEnable() {
    seen_since_ = Clock::RealNow();
}

void Deliberate::LateUpdate() {
    constexpr float kMinVisibleAlpha = 0.1f;
    constexpr float kMaxDrift = 0.25f;  // inches; a button that moves farther counts as new
    const RectTransform* rect = RectTransform::Of(GetObject());
    if (!rect) return;
    const Vec2 place = rect->ScreenPoint(rect->Area().Center());
    const bool has_moved = Length(place - place_) > kMaxDrift * Device().pixels_per_inch;
    const bool has_new_words = ReadWords();
    if (!has_moved && !has_new_words && Canvas::AlphaOf(GetObject()) >= kMinVisibleAlpha) return;
    // RenewAll() may have set a later time, which stays.
    seen_since_ = std::max(seen_since_, Clock::RealNow());
    place_ = place;
}

// Numbers don't count: a higher price or a countdown doesn't make it another button.
bool Deliberate::ReadWords() {
    const auto* control = Get<Control>();
    const auto* caption = control ? dynamic_cast<const Text*>(control->Caption().Get()) : nullptr;
    if (!caption || caption->Content() == words_) return false;
    const auto without_numbers = [](std::string words) {
        std::erase_if(words, [](unsigned char letter) { return letter < 'A'; });  // digits, and the marks between them
        return words;
    };
    return without_numbers(std::exchange(words_, caption->Content())) != without_numbers(words_);
}

}  // namespace engine

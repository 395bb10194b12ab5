/*
 * Fills the scroll view with one copied line for each entry of the credits table, and then moves
 * the content upwards frame by frame. PopulateCredits() waits for the table, creates the lines and
 * sets the height of the content by hand; Update() compares that height with its position to find
 * the end. ResetScroll() goes back to the top and restarts the delay, which Update() counts down
 * before it moves anything. A finger on the view or a drag pauses the movement.
 */
#include "frame/settings/credits_view.h"

#include "content/localisation/localisation_manager.h"
#include "engine/core/clock.h"
#include "engine/scene/template.h"
#include "engine/ui/layout_groups.h"

using engine::Axis;
using engine::RectTransform;

namespace game {

REGISTER(CreditsView, CreditsItem)

namespace {

// Lines without a translation are shown in English.
const std::string& InLanguage(const CreditsDataObject& line, Language language) {
    const std::string* text = &line.DisplayText;
    switch (language) {
        case Language::French:
            text = &line.FRENCH;
            break;
        case Language::German:
            text = &line.GERMAN;
            break;
        case Language::PortugueseBr:
            text = &line.PORTUGUESE_BR;
            break;
        case Language::Spanish:
            text = &line.SPANISH;
            break;
        case Language::Italian:
            text = &line.ITALIAN;
            break;
        // A language without a case above keeps DisplayText.
        default:
            break;
    }
    return text->empty() ? line.DisplayText : *text;
}

}  // namespace

void CreditsItem::Initialise(const CreditsDataObject& data, const RectTransform*) {
    if (!TextField) return;
    std::string text;
    // The opening tags go in front of the text and no closing tags follow, so a style isn't
    // limited to part of a line. An entry can have several styles.
    if (data.Bold) text += "<b>";
    if (data.Underlined) text += "<u>";
    if (data.Italic) text += "<i>";
    TextField->SetContent(text + InLanguage(data, LocalisationManager::Instance()->CurrentLanguage));
    TextField->SetFontSize(float(data.FontSize));
    // LineSpacing is in percent, in addition to that of the font.
    TextField->SetLineSpacing(1 + float(data.LineSpacing) / 100);
}

engine::Routine CreditsView::PopulateCredits(SettingsMenu*) {
    if (IsLoaded) co_return;
    co_await engine::Until([] { return CreditsTable::Instance()->IsLoaded; });
    RectTransform* content = ScrollRectComponent ? ScrollRectComponent->Content().Get() : nullptr;
    // IsLoaded is tested again because another call may have created the lines while this one
    // waited. Without this, they would appear twice. From here on nothing waits, so two calls
    // can't mix their lines.
    if (!content || IsLoaded) co_return;

    // The layout group is optional. Without one, padding and spacing count as 0.
    const auto* lines = content->Get<engine::VerticalLayoutGroup>();
    const engine::Margins padding = lines ? lines->Padding() : engine::Margins();
    ContentHeight = padding.top + padding.bottom;
    for (const CreditsDataObject& data : CreditsTable::Instance()->Credits) {
        CreditsItem* item = engine::Copy(CreditsItemPrefab, content->GetObject());
        if (!item) break;
        item->GetObject()->SetActive(true);
        item->Initialise(data, ScrollRectComponent->Viewport());
        // The page is still hidden, and hidden objects get no layout. So measure how high the text is at the width of
        // its template.
        auto* line = item->Get<RectTransform>();
        if (auto* text = item->Get<engine::Text>())
            line->SetSize(Axis::Vertical, text->Measure(Axis::Vertical).preferred);
        // Each line adds one spacing and its own height. With a padding of 10 at both ends, a
        // spacing of 5 and two lines of 30, ContentHeight goes from 20 to 55 to 90.
        ContentHeight += (lines ? lines->Spacing() : 0) + line->Size().y;
    }
    content->SetSizeDelta({content->SizeDelta().x, ContentHeight});
    IsLoaded = true;
}

void CreditsView::ResetScroll() {
    ScrollTimeElapsed = 0;
    FingerDown = false;
    if (!ScrollRectComponent || !ScrollRectComponent->Content()) return;
    // Stops the content first, so that what is left of a swipe doesn't carry it away from the top
    // again.
    ScrollRectComponent->StopMovement();
    ScrollRectComponent->Content()->SetAnchoredPosition({});
}

void CreditsView::OnDisable() {
    UiComponent::OnDisable();
    // If the page is hidden during a press, the release may not arrive. FingerDown would then stay
    // true and block the scrolling the next time.
    FingerDown = false;
}

void CreditsView::Update() {
    const float seconds = engine::Clock::Delta();
    // This comes before the test for a finger, so the delay also runs down while the player
    // touches the credits.
    if (ScrollTimeElapsed < ScrollDelay) {
        ScrollTimeElapsed += seconds;
        return;
    }
    RectTransform* content = ScrollRectComponent ? ScrollRectComponent->Content().Get() : nullptr;
    if (!content || FingerDown || ScrollRectComponent->IsDragging()) return;
    const float y = content->AnchoredPosition().y;
    // With content 2000 high in a view of 800, this stops the movement once y has reached 1200.
    // Content that fits into the view doesn't move at all.
    if (content->Size().y <= y + ScrollRectComponent->GetRect()->Size().y) return;
    content->SetAnchoredPosition({0, y + ScrollSpeed * seconds});
}

}  // namespace game

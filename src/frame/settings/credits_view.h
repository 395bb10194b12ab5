#pragma once
// The credits from assets/content/credits.json. They scroll upwards by themselves, and stop while a finger is on them.

#include "content/tables/credits_table.h"
#include "engine/scene/reference.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"

namespace game {

class SettingsMenu;

class CreditsItem final : public engine::Component {
public:
    void Initialise(const CreditsDataObject& data, const engine::RectTransform* viewport);

    DESCRIBE(CreditsItem, base(engine::Component), fields(TextField))

private:
    engine::Ref<engine::Text> TextField;
};

class CreditsView final : public engine::UiComponent, public engine::IPressHandler {
public:
    // Creates the lines if that hasn't been done yet. Returns when they are ready.
    engine::Routine PopulateCredits(SettingsMenu* parent);
    void ResetScroll();

    void HandleFingerDown() { FingerDown = true; }
    void HandleFingerUp() { FingerDown = false; }
    void OnPress(const engine::PointerEventData&) override { HandleFingerDown(); }
    void OnRelease(const engine::PointerEventData&) override { HandleFingerUp(); }
    void OnDisable() override;

    void Update() override;

    DESCRIBE(CreditsView, base(UiComponent), fields(ScrollRectComponent, CreditsItemPrefab, ScrollSpeed, ScrollDelay),
             method(HandleFingerDown, HandleFingerUp))

private:
    engine::Ref<engine::ScrollView> ScrollRectComponent;
    engine::Ref<CreditsItem> CreditsItemPrefab;
    float ScrollSpeed = 70;     // units a second
    float ScrollDelay = 0.75f;  // seconds

    bool IsLoaded = false, FingerDown = false;
    float ContentHeight = 0, ScrollTimeElapsed = 0;
};

}  // namespace game

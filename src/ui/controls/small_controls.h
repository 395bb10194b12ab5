#pragma once
// Small controls and helpers for the objects of screens.

#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/scrollbar.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace game {

// Other names for the engine's controls.
using ManagedButton = engine::Button;
using ManagedDropdown = engine::Dropdown;
using ManagedImage = engine::Image;
using ManagedScrollbar = engine::Scrollbar;
using ManagedSlider = engine::Slider;
using ManagedToggle = engine::Toggle;

// A slider that reports drags, and greys out its background when it is disabled.
class CustomSlider final : public ManagedSlider {
public:
    engine::Ref<engine::Image> Background;
    using DelegateDrag = engine::Event<const engine::PointerEventData&>;
    DelegateDrag OnDragEvent, OnBeginDragEvent, OnEndDragEvent;
    engine::ControlEvent<> Released;  // raised when the finger is lifted

    void OnDrag(const engine::PointerEventData& event) override;
    void OnBeginDrag(const engine::PointerEventData& event) override { OnBeginDragEvent.Raise(event); }
    void OnEndDrag(const engine::PointerEventData& event) override { OnEndDragEvent.Raise(event); }
    void OnRelease(const engine::PointerEventData& event) override {
        Slider::OnRelease(event);
        Released.Raise();
    }

    DESCRIBE(CustomSlider, base(Slider), optional(Background), stored(Released, "released"))

private:
    void ShowState(State state) override;
};

// Reports when a finger presses the button on the same object, and when it is lifted.
class HeldButton final : public engine::Component, public engine::IPressHandler {
public:
    engine::ControlEvent<> Pressed, Released;

    void OnPress(const engine::PointerEventData&) override { Pressed.Raise(); }
    void OnRelease(const engine::PointerEventData&) override { Released.Raise(); }

    DESCRIBE(HeldButton, base(engine::Component), stored(Pressed, "pressed"), stored(Released, "released"))
};

// Reports taps on an image, except on its transparent parts.
class ClickableImage final : public engine::Component, public engine::IClickHandler {
public:
    engine::Ref<engine::Image> clickableImage;
    float alphaThreshold = 0.1f;
    engine::ControlEvent<> callback;

    void Awake() override;
    void OnClick(const engine::PointerEventData&) override { callback.Raise(); }

    DESCRIBE(ClickableImage, base(engine::Component), fields(clickableImage, alphaThreshold, callback))
};

// Puts the canvas on the same object into another layer, for example to show an open dropdown list above other things.
class DropdownLayerFixer final : public engine::Component {
public:
    std::string SortingLayerName = "Default";
    int SortingOrder = 0;

    void Awake() override;

    DESCRIBE(DropdownLayerFixer, base(engine::Component), fields(SortingLayerName, SortingOrder))
};

// A second picture that shows while a toggle is off.
class DropdownInactiveSpriteHelper final : public engine::Component {
public:
    void OnStart() override;

    DESCRIBE(DropdownInactiveSpriteHelper, base(engine::Component), fields(Toggle, InactiveImage, SourceImage))

private:
    void HandleValueChanged(bool on);

    engine::Ref<ManagedToggle> Toggle;
    engine::Ref<engine::Image> InactiveImage, SourceImage;
};

// Shows the time of the game's clock in the player's time zone.
class ShowTimeOnText final : public engine::Component {
public:
    void OnEnable() override { Update(); }
    void Update() override;

    DESCRIBE(ShowTimeOnText, base(engine::Component), fields(text))

private:
    engine::Ref<engine::Text> text;
};

// Marks decorations that say "look here", so that other code can find and hide them.
class HighlightComponent final : public engine::Component {
    DESCRIBE(HighlightComponent, base(engine::Component))
};

}  // namespace game

#pragma once
// Controls and small helpers that several screens put on their objects.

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

// By the names that screens know them by. The engine's own let go of whatever they hold when they are destroyed.
using ManagedButton = engine::Button;
using ManagedDropdown = engine::Dropdown;
using ManagedImage = engine::Image;
using ManagedScrollbar = engine::Scrollbar;
using ManagedSlider = engine::Slider;
using ManagedToggle = engine::Toggle;

// A slider that tells how it is dragged, on a ground that is greyed with it.
class CustomSlider final : public ManagedSlider {
public:
    engine::Ref<engine::Image> Background;
    using DelegateDrag = engine::Event<const engine::PointerEventData&>;
    DelegateDrag OnDragEvent, OnBeginDragEvent, OnEndDragEvent;
    engine::ControlEvent<> Released;  // the finger has left it

    void OnDrag(const engine::PointerEventData& event) override;
    void OnBeginDrag(const engine::PointerEventData& event) override { OnBeginDragEvent.Raise(event); }
    void OnEndDrag(const engine::PointerEventData& event) override { OnEndDragEvent.Raise(event); }
    void OnRelease(const engine::PointerEventData& event) override {
        Slider::OnRelease(event);
        Released.Raise();
    }

    DESCRIBE(CustomSlider, base(Slider), fields(Background), stored(Released, "released"))

private:
    void ShowState(State state) override;
};

// Tells when the finger goes down on the button beside it, and when it goes up.
class HeldButton final : public engine::Component, public engine::IPressHandler {
public:
    engine::ControlEvent<> Pressed, Released;

    void OnPress(const engine::PointerEventData&) override { Pressed.Raise(); }
    void OnRelease(const engine::PointerEventData&) override { Released.Raise(); }

    DESCRIBE(HeldButton, base(engine::Component), stored(Pressed, "pressed"), stored(Released, "released"))
};

// A picture that is tapped only where there is something of it.
class ClickableImage final : public engine::Component, public engine::IClickHandler {
public:
    engine::Ref<engine::Image> clickableImage;
    float alphaThreshold = 0.1f;
    engine::ControlEvent<> callback;

    void Awake() override;
    void OnClick(const engine::PointerEventData&) override { callback.Raise(); }

    DESCRIBE(ClickableImage, base(engine::Component), fields(clickableImage, alphaThreshold, callback))
};

// Lifts the canvas beside it above other layers: that of an open list, for example.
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

// The time of the game's clock, where the player lives.
class ShowTimeOnText final : public engine::Component {
public:
    void OnEnable() override { Update(); }
    void Update() override;

    DESCRIBE(ShowTimeOnText, base(engine::Component), fields(text))

private:
    engine::Ref<engine::Text> text;
};

// Marks decorations that others hide: those that say "look here".
class HighlightComponent final : public engine::Component {
    DESCRIBE(HighlightComponent, base(engine::Component))
};

}  // namespace game

#pragma once
// Base of all controls: tracks their state, and shows it by their colour and by giving way under the finger.

#include "engine/ui/control_event.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"

namespace engine {

class Control : public UiComponent, public IPressHandler, public IHoverHandler {
public:
    bool Interactable() const { return interactable_; }
    void SetInteractable(bool interactable) { interactable_ = interactable; }
    bool IsInteractable() const;  // false also if a CanvasGroup around the control forbids input

    enum class State { Normal, Hovered, Pressed, Disabled };
    State GetState() const { return state_; }

    // The graphic that shows the state: the one on the same object, unless another is set.
    Graphic* Target() const;
    Ref<Graphic> OwnTarget() const { return target_; }
    void SetOwnTarget(Ref<Graphic> target) { target_ = target; }

    // One colour for each state; the target's own colour is multiplied by it.
    Color NormalColor() const { return colors_[0]; }
    Color HoveredColor() const { return colors_[1]; }
    Color PressedColor() const { return colors_[2]; }
    Color DisabledColor() const { return colors_[3]; }
    void SetNormalColor(Color color) { colors_[0] = color; }
    void SetHoveredColor(Color color) { colors_[1] = color; }
    void SetPressedColor(Color color) { colors_[2] = color; }
    void SetDisabledColor(Color color) { colors_[3] = color; }
    // Shown untinted in place of the target's sprite while the control is disabled: no tint can turn gold into grey.
    const Sprite& DisabledSprite() const { return disabled_sprite_; }
    void SetDisabledSprite(const Sprite& sprite) { disabled_sprite_ = sprite; }
    // The text on the control. Its colour follows the state: dark letters, easy to read on gold, would vanish on grey.
    void SetCaption(Ref<Graphic> caption) { caption_ = caption; }
    Ref<Graphic> Caption() const { return caption_; }
    float FadeTime() const { return fade_time_; }
    void SetFadeTime(float seconds) { fade_time_ = seconds; }
    float PressedScale() const { return pressed_scale_; }  // size while pressed; 1: no change
    void SetPressedScale(float scale) { pressed_scale_ = scale; }
    float PressedDepth() const { return pressed_depth_; }  // how far the face moves down while pressed, in units
    void SetPressedDepth(float depth) { pressed_depth_ = depth; }

    // Subclasses that override one of these must call the base class.
    // OnPress() also sets hovered_: a control that was hidden and comes back under a resting finger gets no OnEnter().
    void OnPress(const PointerEventData& event) override {
        pressed_ = hovered_ = true;
        shown_pressed_ = kLeastPress;
    }
    void OnRelease(const PointerEventData& event) override { pressed_ = false; }
    void OnEnter(const PointerEventData& event) override { hovered_ = true; }
    void OnExit(const PointerEventData& event) override { hovered_ = false; }
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

protected:
    virtual void ShowState(State state) {}  // called on enabling, and when the state has changed
    virtual engine::Color CaptionColor() const {
        return state_ == State::Disabled ? caption_disabled_color_ : caption_color_;
    }
    void ShowCaption();

private:
    State FindState() const;
    Color StateColor() const;
    void Enter(State state);
    void GiveWay(float seconds);
    void ShowPress(float press);

    // Seconds. Shorter presses are shown for this long, so that a quick tap is visible.
    static constexpr float kLeastPress = 0.08f;
    Ref<Graphic> target_;
    Color colors_[4] = {{1, 1, 1}, {1, 1, 1}, {0.86f, 0.82f, 0.78f}, {0.78f, 0.8f, 0.95f, 0.5f}};
    Sprite disabled_sprite_;
    Ref<Graphic> caption_;
    engine::Color caption_color_, caption_disabled_color_;
    float fade_time_ = 0.1f;
    float pressed_scale_ = 0.94f, pressed_depth_ = 0;
    float press_ = 0, press_speed_ = 0;  // how far the control is pressed in (1: all the way), and the speed of that
    float shown_pressed_ = 0;            // seconds left until kLeastPress is over
    State state_ = State::Normal;
    bool interactable_ = true, pressed_ = false, hovered_ = false;

    DESCRIBE(Control, base(UiComponent), property(Interactable, "interactable"), property(OwnTarget, "target"),
             property(NormalColor, "normal_color"), property(HoveredColor, "hovered_color"),
             property(PressedColor, "pressed_color"), property(DisabledColor, "disabled_color"),
             property(DisabledSprite, "disabled_sprite"), property(FadeTime, "fade_time"),
             property(PressedScale, "pressed_scale"), property(PressedDepth, "pressed_depth"),
             property(Caption, "caption"), stored(caption_color_, "caption_color"),
             stored(caption_disabled_color_, "caption_disabled_color"))
};

}  // namespace engine

#pragma once
// Base of everything that is pressed: it knows its state and shows it, with a colour and a little give under the
// finger.

#include "engine/ui/control_event.h"
#include "engine/ui/image.h"
#include "engine/ui/pointer_events.h"

namespace engine {

class Control : public UiComponent, public IPressHandler, public IHoverHandler {
public:
    bool Interactable() const { return interactable_; }
    void SetInteractable(bool interactable) { interactable_ = interactable; }
    bool IsInteractable() const;  // also through the groups it is in

    enum class State { Normal, Hovered, Pressed, Disabled };
    State GetState() const { return state_; }

    // The picture that shows the state: the one beside it, unless another is set.
    Graphic* Target() const;
    Ref<Graphic> OwnTarget() const { return target_; }
    void SetOwnTarget(Ref<Graphic> target) { target_ = target; }

    // What its colour is multiplied by.
    Color NormalColor() const { return colors_[0]; }
    Color HoveredColor() const { return colors_[1]; }
    Color PressedColor() const { return colors_[2]; }
    Color DisabledColor() const { return colors_[3]; }
    void SetNormalColor(Color color) { colors_[0] = color; }
    void SetHoveredColor(Color color) { colors_[1] = color; }
    void SetPressedColor(Color color) { colors_[2] = color; }
    void SetDisabledColor(Color color) { colors_[3] = color; }
    // Shown while it is disabled, in its own colours: multiplying can't turn gold into grey.
    const Sprite& DisabledSprite() const { return disabled_sprite_; }
    void SetDisabledSprite(const Sprite& sprite) { disabled_sprite_ = sprite; }
    // The words on it, which look as its state does: dark on gold would vanish on grey.
    void SetCaption(Ref<Graphic> caption) { caption_ = caption; }
    Ref<Graphic> Caption() const { return caption_; }
    float FadeTime() const { return fade_time_; }
    void SetFadeTime(float seconds) { fade_time_ = seconds; }
    float PressedScale() const { return pressed_scale_; }  // 1: it doesn't move
    void SetPressedScale(float scale) { pressed_scale_ = scale; }
    float PressedDepth() const { return pressed_depth_; }  // how far its face goes down into its lip
    void SetPressedDepth(float depth) { pressed_depth_ = depth; }

    // A subclass that overrides one of these calls the base's.
    // The finger is on it, also when it was hidden and came back under a finger that didn't move.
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
    virtual void ShowState(State state) {}  // it has changed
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

    static constexpr float kLeastPress = 0.08f;  // seconds: a quick tap is seen, too
    Ref<Graphic> target_;
    Color colors_[4] = {{1, 1, 1}, {1, 1, 1}, {0.86f, 0.82f, 0.78f}, {0.78f, 0.8f, 0.95f, 0.5f}};
    Sprite disabled_sprite_;
    Ref<Graphic> caption_;
    engine::Color caption_color_, caption_disabled_color_;
    float fade_time_ = 0.1f;
    float pressed_scale_ = 0.94f, pressed_depth_ = 0;
    float press_ = 0, press_speed_ = 0;  // how far it has given way: 1 is all the way
    float shown_pressed_ = 0;            // seconds left of the least that a press is seen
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

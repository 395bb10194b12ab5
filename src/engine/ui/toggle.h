#pragma once
// A switch that is on or off, and groups in which at most one switch is on.

#include "engine/ui/control.h"

namespace engine {

class ToggleGroup;

class Toggle : public Control, public IClickHandler {
public:
    ControlEvent<bool> Changed;  // raised when the value differs from before, also when code sets it

    bool IsOn() const { return is_on_; }
    void SetIsOn(bool on);
    void SetQuietly(bool on);  // doesn't raise Changed, nor do others in its group that go off

    // Slides to the right when the toggle is turned on, and back when it is turned off. The mark fades in and out.
    Ref<RectTransform> Knob() const { return knob_; }
    void SetKnob(Ref<RectTransform> knob);
    Ref<Object> Mark() const { return mark_; }  // shown while the toggle is on
    void SetMark(Ref<Object> mark);
    Ref<ToggleGroup> Group() const { return group_; }  // the group on its parent, unless another is set
    void SetGroup(Ref<ToggleGroup> group);

    void OnClick(const PointerEventData& event) override;
    void OnEnable() override;
    void OnDisable() override;
    void Update() override;

protected:
    engine::Color CaptionColor() const override { return is_on_ ? caption_on_ : Control::CaptionColor(); }

private:
    void Turn(bool on, bool quietly);
    void Show();
    void PlaceKnob();

    Ref<Object> mark_;
    Ref<RectTransform> knob_;
    float slid_ = 0;  // position of the knob: 0 is off, 1 is on
    Ref<ToggleGroup> group_;
    bool is_on_ = false;
    engine::Color caption_on_;

    DESCRIBE(Toggle, base(Control), stored(caption_on_, "caption_on_color"), property(Mark, "mark"),
             property(Knob, "knob"), property(Group, "group"), stored(Changed, "changed"), stored(is_on_, "on"),
             method(SetIsOn), after_read(Show))
};

// Raises Chosen once for each choice, however many toggles go on and off for it. Also raises it when the group appears
// with a toggle that is on:
//
//   "ToggleGroup": "Collection.ShowElement"      calls ShowElement(2) for the third toggle
class ToggleGroup : public Component {
public:
    // Passes the toggle's position among those with the same parent, counting hidden ones; -1: none is on any more.
    ControlEvent<int> Chosen;

    int Choice() const;         // -1: none
    void Choose(int position);  // turns that toggle on, unless it is hidden
    void ChooseQuietly(int position);
    bool AllowsNone() const { return allows_none_; }  // a tap on the toggle that is on turns it off
    void SetAllowsNone(bool allows) { allows_none_ = allows; }
    Toggle* On() const;  // null: none; hidden toggles don't count

    void OnDisable() override { told_ = -1; }

private:
    friend class Toggle;
    void TurnOffOthers(const Toggle* except, bool quietly);
    void Tell();
    Toggle* At(int position) const;
    std::vector<Ref<Toggle>> toggles_;  // only the active ones
    bool allows_none_ = false;
    int told_ = -1;

    DESCRIBE(ToggleGroup, base(Component), stored(Chosen, "chosen"), property(AllowsNone, "allows_none"))
};

}  // namespace engine

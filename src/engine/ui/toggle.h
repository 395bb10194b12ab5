#pragma once
// A switch that is on or off, and groups in which only one is on.

#include "engine/ui/control.h"

namespace engine {

class ToggleGroup;

class Toggle : public Control, public IClickHandler {
public:
    ControlEvent<bool> Changed;  // only when it really changes; also when code sets it

    bool IsOn() const { return is_on_; }
    void SetIsOn(bool on);
    void SetQuietly(bool on);  // without the event, also of those in its group that go off

    Ref<Object> Mark() const { return mark_; }  // shown while it is on
    void SetMark(Ref<Object> mark);
    Ref<ToggleGroup> Group() const { return group_; }
    void SetGroup(Ref<ToggleGroup> group);

    void OnClick(const PointerEventData& event) override;
    void OnEnable() override;
    void OnDisable() override;

private:
    void Turn(bool on, bool quietly);
    void Show();

    Ref<Object> mark_;
    Ref<ToggleGroup> group_;
    bool is_on_ = false;

    DESCRIBE(Toggle, base(Control), property(Mark, "mark"), property(Group, "group"), stored(Changed, "changed"),
             stored(is_on_, "on"), method(SetIsOn), after_read(Show))
};

class ToggleGroup : public Component {
public:
    bool AllowsNone() const { return allows_none_; }  // a tap on the one that is on turns it off
    void SetAllowsNone(bool allows) { allows_none_ = allows; }
    Toggle* On() const;  // the active one that is on

private:
    friend class Toggle;
    void TurnOffOthers(const Toggle* but, bool quietly);
    std::vector<Ref<Toggle>> toggles_;  // the active ones
    bool allows_none_ = false;

    DESCRIBE(ToggleGroup, base(Component), property(AllowsNone, "allows_none"))
};

}  // namespace engine

#pragma once
// A pop-up over the screen: its veil fades in while its panel grows. It opens when its object is activated; a button
// closes it with "clicked": "Popup.Close".
//
//   popup->Open();                 from code; an open pop-up stays open
//   co_await popup->Close();       returns when it is hidden or was opened again, or at once if it is already closing

#include "engine/ui/control_event.h"
#include "engine/ui/ui_component.h"

namespace engine {

class Popup final : public UiComponent {
public:
    ControlEvent<> Closed;  // raised once Close() has hidden the pop-up

    void Open();  // also reopens a pop-up that is closing
    Async<void> Close();
    bool IsClosing() const { return closing_; }
    bool HasArrived() const;  // the pop-up is open, and its opening animation is over

    // Moves the panel up or down until no `ClearOfFinger` lies under the finger that has opened the pop-up. Without
    // room for that the panel stays: players can avoid a button under their finger, but can't reach one off the screen.
    // Does nothing while Input::double_tap_time is 0, or if the pop-up opens by itself.
    void AvoidFinger();

    void OnEnable() override;
    void OnDisable() override;
    void AfterLayout() override;

private:
    void Appear();
    struct Room {
        float down, up;  // down is 0 or less, up is 0 or more
    };
    Room FindRoom() const;  // how far the panel can move from its own place
    void Raise(float height);

    Ref<Object> panel_;
    float raised_ = 0;  // how far the panel is above its own place
    bool closing_ = false;
    double opened_at_ = 0;

    DESCRIBE(Popup, base(UiComponent), stored(panel_, "panel"), stored(Closed, "closed"), method(Open, Close))
};

}  // namespace engine

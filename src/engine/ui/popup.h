#pragma once
// A sheet that opens over the screen and closes again: its veil fades in while its panel grows out of it. Whoever shows
// the object opens it; a button closes it with "clicked": "Popup.Close".
//
//   popup->Open();                 from code; one that is open already stays so
//   co_await popup->Close();       it has gone, and its object is hidden

#include "engine/ui/control_event.h"
#include "engine/ui/ui_component.h"

namespace engine {

class Popup final : public UiComponent {
public:
    ControlEvent<> Closed;  // once it can't be seen any more

    void Open();  // one that is just closing comes back
    Async<void> Close();
    bool IsClosing() const { return closing_; }
    bool HasArrived() const;  // all that is on it stands still

    // Its panel goes higher or lower until the finger that asked lies on nothing with a `ClearOfFinger`. Where there is no
    // room for that it stays: what is under a finger can be left alone, what lies beyond the edge can't be reached.
    void MakeWay();

    void OnEnable() override;
    void OnDisable() override;
    void AfterLayout() override;

private:
    void Appear();
    struct Room {
        float down, up;  // not above 0, and not below
    };
    Room FindRoom() const;  // for the panel, from where it rests
    void Raise(float height);

    Ref<Object> panel_;
    float raised_ = 0;  // the panel, from where it rests
    bool closing_ = false;
    double opened_at_ = 0;

    DESCRIBE(Popup, base(UiComponent), stored(panel_, "panel"), stored(Closed, "closed"), method(Open, Close))
};

}  // namespace engine

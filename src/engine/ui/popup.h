#pragma once
// A sheet that opens over the screen and closes again: its veil fades in while its panel grows out of it. Whoever shows
// the object opens it; a button closes it with "clicked": "Popup.Close".
//
//   popup->Open();                 from code; one that is open already stays so
//   co_await popup->Close();       it has gone, and its object is hidden

#include "engine/ui/control_event.h"
#include "engine/ui/ui_component.h"

namespace engine {

class Popup : public UiComponent {
public:
    ControlEvent<> Closed;  // once it can't be seen any more

    void Open();  // one that is just closing comes back
    Async<void> Close();
    bool IsClosing() const { return closing_; }
    bool HasArrived() const;  // all that is on it stands still

    void OnEnable() override;
    void OnDisable() override { closing_ = false; }

private:
    void Appear();

    Ref<Object> panel_;
    bool closing_ = false;
    double opened_at_ = 0;

    DESCRIBE(Popup, base(UiComponent), stored(panel_, "panel"), stored(Closed, "closed"), method(Open, Close))
};

}  // namespace engine

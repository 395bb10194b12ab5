#include "frame/event_nec_popup.h"

namespace game {

REGISTER(EventNECPopup)

void EventNECPopup::Show(const std::string& msgOne, const std::string& msgTwo, std::function<void()> toMore) {
    Begin();
    to_more_ = std::move(toMore);
    MessageOne->SetContent(msgOne);
    MessageTwo->SetContent(msgTwo);
}

void EventNECPopup::GoToMore() {
    const auto go = std::exchange(to_more_, nullptr);
    OnCancel();
    if (go) go();
}

}  // namespace game

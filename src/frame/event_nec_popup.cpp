/*
 * Calls the inherited Begin(), then writes the caller's two strings unchanged.
 */
#include "frame/event_nec_popup.h"

namespace game {

REGISTER(EventNECPopup)

void EventNECPopup::Show(const std::string& msgOne, const std::string& msgTwo) {
    Begin();
    MessageOne->SetContent(msgOne);
    MessageTwo->SetContent(msgTwo);
}

}  // namespace game

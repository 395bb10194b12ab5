#include "online/message_popup.h"

#include "content/util/object_extensions.h"
#include "engine/ui/popup.h"

namespace game {

bool IsShown(const engine::Ref<engine::Object>& message) {
    const auto* popup = message && message->ActiveSelf() ? message->Get<engine::Popup>() : nullptr;
    return message && message->ActiveSelf() && !(popup && popup->IsClosing());
}

void ShowMessage(const engine::Ref<engine::Object>& message, bool show) {
    if (!message || IsShown(message) == show) return;
    auto* popup = message->Get<engine::Popup>();
    if (!show && popup) {
        popup->Close();
        return;
    }
    if (show) {
        // Fill in the texts now: the message may be needed before all texts of the game are loaded.
        ExtensionMethods::LocaliseAllTexts(message.Get());
        message->SetActive(false);  // otherwise a pop-up that is still closing wouldn't open again
    }
    message->SetActive(show);
}

}  // namespace game

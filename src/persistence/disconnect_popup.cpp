#include "persistence/disconnect_popup.h"

#include "core/input_gate.h"
#include "data/util/scene_helpers.h"

namespace game {

REGISTER(DisconnectPopup)

void DisconnectPopup::Show(const std::string& header, const std::string& text) {
    Header->SetContent(header);
    Text->SetContent(text);
    // Whatever the player was kept from touching: this he must.
    EventSystemSingleton::Instance()->GlobalEventSystem->SetEnabled(true);
    EventSystemSingleton::AllowInput();
}

void DisconnectPopup::CloseGame() {
    UtilityMethods::QuitGame();
}

}  // namespace game

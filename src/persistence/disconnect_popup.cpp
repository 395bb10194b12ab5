#include "persistence/disconnect_popup.h"

#include "core/input_gate.h"
#include "data/util/scene_helpers.h"

namespace game {

REGISTER(DisconnectPopup)

void DisconnectPopup::Show(const std::string& header, const std::string& text) {
    Header->SetContent(header);
    Text->SetContent(text);
    EventSystemSingleton::AllowInput();
    Update();
}

// Whatever the player is kept from touching, this he must. A screen that changes behind it would lock him in, and may
// wait for the very thing that can't be had.
void DisconnectPopup::Update() {
    EventSystemSingleton::Instance()->GlobalEventSystem->SetEnabled(true);
}

void DisconnectPopup::CloseGame() {
    UtilityMethods::QuitGame();
}

}  // namespace game

/*
 * Writes the game's version into the header of the pop-up.
 */
#include "frame/whats_new_popup.h"

#include "content/localisation/localise.h"
#include "engine/platform/device.h"

namespace game {

REGISTER(WhatsNewPopup)

void WhatsNewPopup::SetupHeader() {
    const std::string& version = engine::Device().app_version;
    // A version without a dot stays whole, since rfind() then returns npos.
    if (Header) Header->SetContent(Localise("LOC_WHATSNEW_HEADER", version.substr(0, version.rfind('.'))));
}

}  // namespace game

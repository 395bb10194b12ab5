/*
 * Fills in the texts of the pop-up, and passes the player's consent on to GameBaseLoader as a
 * flag.
 */
#include "start/additional_content_popup.h"

#include "content/localisation/localise.h"
#include "engine/base/number.h"
#include "start/game_base_loader.h"

namespace game {

REGISTER(AdditionalContentPopup)

void AdditionalContentPopup::Setup(std::int64_t totalBytes) {
    Header->SetContent(Localise("LOC_ADDITIONAL_CONTENT_HEADER"));
    // Rounded up, so that a small download isn't shown as 0: 1,572,864 bytes are 1.5 megabytes and
    // give 2.
    const auto megabytes = engine::CeilToInt<std::int64_t>(float(totalBytes) / 1024 / 1024);
    Body->SetContent(Localise("LOC_ADDITIONAL_CONTENT_BODY", megabytes));
}

void AdditionalContentPopup::Accept() {
    GameBaseLoader::Instance()->AdditionalContentAccepted = true;
    GetObject()->SetActive(false);
}

}  // namespace game

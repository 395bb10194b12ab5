/*
 * Fills a popup with localised text that states a size in megabytes, and hides it once the player
 * accepts.
 */
#include "core/boot/additional_content_popup.h"

#include "content/localisation/localisation_manager.h"
#include "core/boot/game_base_loader.h"
#include "core/text/string_util.h"
#include "engine/base/number.h"

namespace game {

REGISTER(AdditionalContentPopup)

void AdditionalContentPopup::Setup(std::int64_t totalBytes) {
    const LocalisationManager& texts = *LocalisationManager::Convert();
    Header->SetContent(texts.LocaliseTextFromId("LOC_ADDITIONAL_CONTENT_HEADER").value_or(""));
    const std::string format = texts.LocaliseTextFromId("LOC_ADDITIONAL_CONTENT_BODY").value_or("");
    // Without a translated text there is nothing to put the number into, so the body keeps what it
    // had.
    if (format.empty()) return;
    // Rounds up: 1,572,864 bytes are 1.5 megabytes and show as 2.
    const auto megabytes = engine::CeilToInt<std::int64_t>(float(totalBytes) / 1024 / 1024);
    Body->SetContent(StringUtil::BuildStringFormat(format, megabytes));
}

void AdditionalContentPopup::Accept() {
    GameBaseLoader::Instance()->AdditionalContentAccepted = true;
    GetObject()->SetActive(false);
}

}  // namespace game

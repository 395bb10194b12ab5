/*
 * Marks the terms as accepted on the loader, stores the server's current terms version in the
 * preferences, then destroys its own object.
 */
#include "persistence/terms_and_conditions.h"

#include "core/boot/game_base_loader.h"
#include "engine/platform/preferences.h"
#include "persistence/server_connector.h"

namespace game {

REGISTER(TermsAndConditions)

void TermsAndConditions::Accept() {
    GameBaseLoader::Instance()->TermsAccepted = true;
    engine::Preferences::SetInt("TermsAccepted", ServerConnector::Instance()->VersionToServer->TermsVersion);
    GetObject()->Destroy();
}

}  // namespace game

/*
 * Brings in the sheet part by part at the start, stores the version of the terms that the player
 * accepts, and then flies the sheet off and destroys its own object.
 */
#include "start/terms_and_conditions.h"

#include "engine/anim/motion.h"
#include "engine/platform/preferences.h"
#include "online/server_connector.h"
#include "start/game_base_loader.h"

namespace game {

REGISTER(TermsAndConditions)

namespace Motion = engine::Motion;

void TermsAndConditions::OnStart() {
    Motion::SetFade(Veil, 0);
    Motion::Fade(Veil, 1, 0.3f);
    Motion::Arrive(Sheet, {.from = {0, 1500}, .seconds = 0.5f, .fade = 0.01f});
    // The first rule starts after 0.32 s and the others follow 0.08 s apart, so the third starts
    // at 0.48 s.
    Motion::ArriveInTurn(Rules, {.from = {-60, 0}, .apart = 0.08f, .delay = 0.32f});
    Motion::Arrive(Button, {.from = {}, .scale = 0.5f, .delay = 0.62f});
}

void TermsAndConditions::Accept() {
    // A second tap while the sheet is leaving ends here, so Leave() is started only once.
    if (std::exchange(accepted_, true)) return;
    GameBaseLoader::Instance()->TermsAccepted = true;
    engine::Preferences::SetInt("TermsAccepted", ServerConnector::Instance()->VersionToServer->TermsVersion);
    Start(Leave());
}

engine::Routine TermsAndConditions::Leave() {
    co_await Motion::Arrive(Stamp, {.from = {}, .scale = 2.6f, .seconds = 0.16f, .fade = 0.06f});
    Motion::Recoil(Sheet, {0, -16}, 0.25f);
    co_await engine::RealSeconds(0.28f);
    Motion::Fade(Veil, 0, 0.3f);
    co_await Motion::Move(Sheet, {0, 1700}, {0.36f, engine::Ease::In});
    GetObject()->Destroy();
}

}  // namespace game

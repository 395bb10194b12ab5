/*
 * Blocks the screen while a request is under way and gives up when the reply takes too long. The
 * static methods of ServerWait act on its one instance and do nothing without it; the arena
 * variant adds a PvPServerWait on the same cover. WaitForServerResponse is separate: it polls a
 * condition and reports a timeout to ServerConnector, but neither shows nor hides the cover.
 */
#include "online/server_wait.h"

#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "core/curtain.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "engine/anim/motion.h"
#include "engine/base/log.h"
#include "engine/platform/files.h"
#include "engine/platform/http.h"
#include "online/server_connector.h"

namespace game {

SYSTEM(ServerWait)
REGISTER(PvPServerWait)

namespace {

constexpr float kAppearanceDelay = 0.3f;  // seconds; most replies are faster

}  // namespace

// ---- For the arena ----

void PvPServerWait::Show(const std::string& playerName, int trophies, const std::string& buttonText,
                         std::function<void()> OnButtonClick) {
    SetWords(PlayerName, playerName);
    SetWords(PlayerTrophies, UtilityMethods::LocaliseNumberSeperators(trophies));
    SetWords(ButtonText, buttonText);
    if (CancelButton) {
        // The button is reused for each search, so without this an earlier callback would run as
        // well.
        CancelButton->Clicked.RemoveAll();
        CancelButton->Clicked.Add(this, std::move(OnButtonClick));
    }
    GetObject()->SetActive(true);
}

void PvPServerWait::Hide() {
    if (CancelButton) CancelButton->Clicked.RemoveAll();
    GetObject()->SetActive(false);
}

// ---- For all requests ----

void ServerWait::Awake() {
    ForceInitSingleton();
    // Remembered before SetCamera() can replace it, so that ResetCamera() can restore it.
    if (Canvas) DefaultCamera = Canvas->WorldCamera();
}

void ServerWait::Open(const std::string& text) {
    SetWords(WaitingText, text);
    SetShown(OtherContent, true);
    // A second call while the cover is up changes only the text; the fade doesn't start again.
    if (Showing()) return;
    SetShown(Content, true);  // first, because inactive objects don't fade
    engine::Motion::SetFade(Content, 0);
    // Starts after 0.3 seconds and takes 0.2, so the cover is fully visible after 0.5 seconds.
    engine::Motion::Fade(Content, 1, engine::Motion::Timing{0.2f, engine::Ease::Out, kAppearanceDelay}.InRealTime());
}

void ServerWait::Show() {
    ShowWithText(LocaliseOr("LOC_WAITING_TEXT"));
}

void ServerWait::ShowWithText(const std::string& text) {
    ServerWait* self = Instance();
    if (!self) return;
    // Input stops at once, not when the cover becomes visible, so a second tap during the delay
    // does nothing.
    EventSystemSingleton::SwitchInput(false);
    if (self->PvPWaitingScreen) self->PvPWaitingScreen->Hide();
    self->Open(text);
}

void ServerWait::Show(const std::string& mainText, const std::string& buttonText, const std::string& playerName,
                      int trophies, std::function<void()> OnButtonClick) {
    ServerWait* self = Instance();
    if (!self) return;
    if (self->PvPWaitingScreen)
        self->PvPWaitingScreen->Show(playerName, trophies, buttonText, std::move(OnButtonClick));
    self->Open(mainText);
}

void ServerWait::Hide() {
    ServerWait* self = Instance();
    if (!self) return;
    if (!Curtain::IsAnyDown()) EventSystemSingleton::SwitchInput(true);  // else the curtain does that when it opens
    if (self->PvPWaitingScreen) self->PvPWaitingScreen->Hide();
    SetShown(self->Content, false);
}

bool ServerWait::Showing() {
    return !IsNull() && Instance()->Content && Instance()->Content->ActiveSelf();
}

void ServerWait::SetCamera(engine::Ref<engine::Camera> camera) {
    if (Instance() && Instance()->Canvas) Instance()->Canvas->SetWorldCamera(camera);
}
void ServerWait::ResetCamera() {
    if (Instance()) SetCamera(Instance()->DefaultCamera);
}

// ---- Waiting for a reply ----

bool WaitForServerResponse::keepWaiting() {
    // Time without a network, with unsaved files or with a closed session doesn't count. With a
    // TimeOut of 10, 4 seconds online, 30 offline and 5 online add up to 9, so the wait goes on.
    const bool can_answer = engine::NetworkReachable() && !engine::IsUnsaved() && ServerConnector::IsSessionOpen();
    if (can_answer) CurrentWaitTime += engine::Clock::Delta();
    if (CurrentWaitTime < TimeOut) return !Predicate();
    TimedOut = true;
    engine::LogError("The server hasn't answered the request " + ServerMsgId);
    ServerConnector::Instance()->NetworkError(ErrorType::NoResponseFromBackend);
    // Ends the wait just as a reply does, so the awaiting code runs on and can tell the difference
    // only by TimedOut.
    return false;
}

}  // namespace game

#pragma once
// Covers the screen while the game waits for the server's reply to a request.
//
//   ServerWait::Show();
//   Dispatcher::Send(MGacha::CMsg{...});      // the handler of the reply calls ServerWait::Hide()
//
// Calls aren't counted: the first Hide() ends the wait. The cover appears after a moment, so that it doesn't flash if
// the reply is quick.

#include <functional>

#include "core/base/singleton.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

namespace game {

// The variant for the search for an opponent in the arena, with the player's name and trophies, and a button to cancel.
class PvPServerWait final : public engine::Component {
public:
    void Show(const std::string& playerName, int trophies, const std::string& buttonText,
              std::function<void()> OnButtonClick);
    void Hide();

    DESCRIBE(PvPServerWait, base(engine::Component), fields(PlayerName, PlayerTrophies, ButtonText, CancelButton))

private:
    engine::Ref<engine::Text> PlayerName, PlayerTrophies, ButtonText;
    engine::Ref<engine::Button> CancelButton;
};

class ServerWait final : public MonoSingleton<ServerWait> {
public:
    // Blocks all input. Hide() allows it again, even if it was already blocked before, but not during a change of
    // screens behind a curtain.
    static void Show();
    static void ShowWithText(const std::string& text);
    static void Hide();
    static bool Showing();

    // Shows the variant for the arena. Input isn't blocked, so that its button works.
    static void Show(const std::string& mainText, const std::string& buttonText, const std::string& playerName,
                     int trophies, std::function<void()> OnButtonClick);

    // Changes the camera that draws the cover, for screens with a camera of their own.
    static void SetCamera(engine::Ref<engine::Camera> camera);
    static void ResetCamera();

    void Awake() override;

    DESCRIBE(ServerWait, base(engine::Component), fields(Content, Canvas, WaitingText, OtherContent, PvPWaitingScreen))

private:
    void Open(const std::string& text);

    engine::Ref<engine::Object> Content, OtherContent;
    engine::Ref<engine::Canvas> Canvas;
    engine::Ref<engine::Text> WaitingText;
    engine::Ref<PvPServerWait> PvPWaitingScreen;
    engine::Ref<engine::Camera> DefaultCamera;
};

// Await this after a request. It completes when the reply has come. Without a reply, it completes after TimeOut, and a
// message ends the game.
//
//   co_await WaitForServerResponse([this] { return has_config_; }, "MShopConfig", Global::NetworkTimeOut);
class WaitForServerResponse final : public engine::task::Polled {
public:
    WaitForServerResponse(std::function<bool()> predicate, std::string ServerMsg, float TimeOut)
        : ServerMsgId(std::move(ServerMsg)), TimeOut(TimeOut), Predicate(std::move(predicate)) {}
    WaitForServerResponse(std::function<bool()> predicate, short ServerMsgId, float TimeOut)
        : WaitForServerResponse(std::move(predicate), std::to_string(ServerMsgId), TimeOut) {}

    bool keepWaiting();  // called once a frame
    bool Done() override { return !keepWaiting(); }

    std::string ServerMsgId;  // of the request, for the log
    float TimeOut;            // in seconds; only time in which the server could reply counts
    float CurrentWaitTime = 0;
    bool TimedOut = false;

private:
    std::function<bool()> Predicate;
};

}  // namespace game

#pragma once
// Covers the screen while it waits for the server's answer to a request.
//
//   ServerWait::Show();
//   Dispatcher::Send(MGachaDraw::CMsg{...});      // whoever handles the answer: ServerWait::Hide();
//
// There is no counter: the first answer lifts it. Nothing shows for the first moments, so that a quick answer doesn't
// flash.

#include <functional>

#include "core/base/singleton.h"
#include "engine/ui/button.h"
#include "engine/ui/canvas.h"
#include "engine/ui/text.h"

namespace game {

// The look while the arena searches: against whom, and a way out.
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
    // Nothing can be touched until Hide, which always gives the player his input back.
    static void Show();
    static void ShowWithText(const std::string& text);
    static void Hide();
    static bool Showing();

    // With an opponent's name and a button that works.
    static void Show(const std::string& mainText, const std::string& buttonText, const std::string& playerName,
                     int trophies, std::function<void()> OnButtonClick);

    // The camera that draws it, for screens that have one of their own.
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

// co_await it after a request: over when the answer is there. One that never comes ends the game with a message.
//
//   co_await WaitForServerResponse([this] { return has_config_; }, "MShopConfig", Global::NetworkTimeOut);
class WaitForServerResponse final : public engine::task::Polled {
public:
    WaitForServerResponse(std::function<bool()> predicate, std::string ServerMsg, float TimeOut)
        : ServerMsgId(std::move(ServerMsg)), TimeOut(TimeOut), Predicate(std::move(predicate)) {}
    WaitForServerResponse(std::function<bool()> predicate, short ServerMsgId, float TimeOut)
        : WaitForServerResponse(std::move(predicate), std::to_string(ServerMsgId), TimeOut) {}

    bool keepWaiting();  // asked once a frame
    bool Done() override { return !keepWaiting(); }

    std::string ServerMsgId;  // of the request
    float TimeOut;            // seconds; those without a connection don't count
    float CurrentWaitTime = 0;
    bool TimedOut = false;

private:
    std::function<bool()> Predicate;
};

}  // namespace game

#pragma once
// For tests of what the player sees and does: the whole game with the content that ships, a player who is signed in,
// and a finger. It needs neither a window nor time.
//
//   class ShopTest : public GameTest {};
//
//   TEST_F(ShopTest, AnEggCostsCoins) {
//       player.purse->SoftCurrency = 500;
//       StartGame();
//       auto& buying = Answers(MBuyEgg::SMsg{.Price = 100});         // in place of the server
//       Open<State::Shop>();
//       Press("BuyEgg");
//       EXPECT_EQ(buying.Requests.at(0).EggPID, 7u);
//       EXPECT_EQ(TextOf("Coins"), "400");
//       TakePicture("shop");             // with PICTURES=/tmp in the environment, and GAME_LANGUAGE=German
//   }
//
// A test that needs a player, but no game around him, calls SignIn().

#include "data/layer/data_layer.h"
#include "devtools/answer.h"
#include "devtools/made_up_player.h"
#include "engine/base/date.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/platform/temporary_data.h"
#include "navigation/state_manager.h"

namespace game {

// A new player's records, simply there.
UserData& SignIn();

class GameTest : public EngineTest {
protected:
    void SetUp() override;
    void TearDown() override;

    // ---- Before the start: who plays ----
    MadeUpPlayer player;

    // ---- The game ----
    void StartGame();       // up to the first screen
    static void Restart();  // the program ends without a goodbye, and the same player starts it again
    static void Reload();   // as after another language was chosen: the program goes on, and the game begins anew
    // Steps until it holds. False when that takes too long. Files and pictures that are under way take no time.
    static bool Run(const std::function<bool()>& condition);

    // On another day, for client and server alike. He has played on those between.
    static void GoTo(engine::DateTime time);
    static void LeaveOpenUntil(engine::DateTime time);  // the game; nobody touches it

    // What the server replies from now on; or a function of the request.
    template <class Reply>
    static Answer<typename Reply::Definition>& Answers(Reply reply) {
        return Answers<typename Reply::Definition>([reply](const auto&) { return reply; });
    }
    template <class M>
    static Answer<M>& Answers(std::function<typename M::SMsg(const typename M::CMsg&)> reply) {
        auto* answer = engine::Object::Create("Answer", *engine::Scene::Boot())->template Add<Answer<M>>();
        answer->Reply = std::move(reply);
        return *answer;
    }

    // ---- What the player does and sees; objects are called by name ----
    template <class S>
    static void Open() {
        Open(S());
    }
    static void Open(State::Type screen);          // and waits for the curtain
    static void EnterBattle(bool for_key = true);  // the first one that there is, up to its start
    static void Press(std::string_view name);
    static std::string TextOf(std::string_view name);  // of the object, or the first text in it
    static void TakePicture(const std::string& name);  // nothing without a folder for them

    // The server knows him as his game does.
    static void ExpectSameOnServer(const std::string& when = "");

private:
    engine::TemporaryData data_;
};

}  // namespace game

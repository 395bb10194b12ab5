#pragma once
// For tests of what the player sees and does: the whole game with its real content, a signed-in player, and a simulated
// finger. The tests need no window, and don't wait for real time.
//
//   class ShopTest : public GameTest {};
//
//   TEST_F(ShopTest, AnEggCostsCoins) {
//       player.purse->SoftCurrency = 500;
//       StartGame();
//       auto& buying = ReplyWith(MBuyEgg::SMsg{.Price = 100});         // replies instead of the server
//       Open<State::Shop>();
//       Press("BuyEgg");
//       EXPECT_EQ(buying.Requests.at(0).EggPID, 7u);
//       EXPECT_EQ(TextOf("Coins"), "400");
//       TakePicture("shop");             // if PICTURES=/tmp is set; GAME_LANGUAGE=German changes the language
//   }
//
// Tests that need a player, but not the whole game, call SignIn().

#include "data/layer/data_layer.h"
#include "devtools/fake_handler.h"
#include "devtools/test_player.h"
#include "engine/base/date.h"
#include "engine/core/engine_test.h"
#include "engine/core/scene.h"
#include "engine/platform/temporary_data.h"
#include "navigation/state_manager.h"

namespace game {

// Creates a player's UserData and UserCurrencyData with default values, without a server.
UserData& SignIn();

class GameTest : public EngineTest {
protected:
    void SetUp() override;
    void TearDown() override;

    // ---- The player, to be changed before StartGame() ----
    TestPlayer player;

    // ---- The game ----
    void StartGame();       // returns when the first screen is open
    static void Restart();  // kills the program, and starts it again with the same player
    static void Reload();   // reloads the game while the program keeps running, as after a change of the language
    // Runs frames until the condition holds; false if that takes too long. Waiting for files or pictures doesn't count.
    static bool RunUntil(const std::function<bool()>& condition);
    // Runs frames until a tap or a change of screens has had all its effects: no screen is changing, the server has
    // answered, and nothing moves that will come to rest. Messages that vanish by themselves may still be visible. In a
    // battle, this waits for the player's turn, unless the test has switched off SetHurry().
    static void RunUntilCalm();

    // Moves client and server to another time. The player isn't greeted as after a long absence.
    static void AdvanceTo(engine::DateTime time);
    static void IdleUntil(engine::DateTime time);  // as if the player had been away until then

    // Replaces the server's reply to a request with a fixed one, or with a function of the request.
    template <class Reply>
    static FakeHandler<typename Reply::Definition>& ReplyWith(Reply reply) {
        return ReplyWith<typename Reply::Definition>([reply](const auto&) { return reply; });
    }
    template <class M>
    static FakeHandler<M>& ReplyWith(std::function<typename M::SMsg(const typename M::CMsg&)> reply) {
        auto* answer = engine::Object::Create("Answer", *engine::Scene::Boot())->template Add<FakeHandler<M>>();
        answer->Reply = std::move(reply);
        return *answer;
    }

    // ---- What the player does and sees; objects are found by name ----
    template <class S>
    static void Open() {
        Open(S());
    }
    static void Open(State::Type screen);  // returns when the screen is open
    // Starts the first loaded battle. With `for_key`, a victory opens its chest.
    static void EnterBattle(bool for_key = true);
    static void Press(std::string_view name);
    static std::string TextOf(std::string_view name);   // the first text in the object
    static std::string TextsIn(std::string_view name);  // all texts that can be read in the object: "Coins | 400"
    static void TakePicture(const std::string& name);   // does nothing if PICTURES isn't set
    static std::string BlankImages();                   // the paths of visible images that lack their picture

    // Checks that client and server have the same records, and that the server has stored them.
    static void ExpectServerInSync(const std::string& when = "");

private:
    engine::TemporaryData data_;
};

}  // namespace game

/*
 * Checks what surrounds a request handler: the changes are stored if it succeeds and dropped if it
 * throws, and the client gets either the reply or an MDBAccessError. A small server class with two
 * messages serves as the example. The last tests deal with logins, which decide who is served and
 * when the records are read from the store again.
 */
#include "server/core/request_handler.h"

#include "data/messages/player.h"
#include "data/records/user_key_data.h"
#include "server/server_test.h"

namespace game {

MESSAGE(MToll, REQUEST(std::string Reason;) REPLY(int KeysLeft = 0;))
MESSAGE(MFoundKeys, REQUEST())

// MToll takes two keys from the player, MFoundKeys gives them three.
class TollKeeper final : public ServerClass<TollKeeper, MToll, MFoundKeys> {
    Reply<MToll> Serve(MToll::CMsg request, PlayerRecords player) override {
        const auto keys = co_await player.LoadData<UserKeyData>();
        // The keys are taken before the checks on purpose, so both exceptions below leave a
        // changed record behind that must be discarded.
        keys->keys -= 2;
        if (keys->keys < 0) throw Refusal(ErrorType::BattleInsufficientKeys);
        if (request.Reason.empty()) throw std::runtime_error("a slip");
        co_return MToll::SMsg{.KeysLeft = keys->keys};
    }
    Reply<MFoundKeys> Serve(MFoundKeys::CMsg, PlayerRecords player) override {
        (co_await player.LoadData<UserKeyData>())->keys += 3;
    }

public:
    DESCRIBE(TollKeeper)
};
SERVER_CLASS(TollKeeper)

using RequestHandlerTest = ServerTest;

TEST_F(RequestHandlerTest, ARefusedRequestChangesNothing) {
    auto& refusals = Listen<MDBAccessError>();
    auto& replies = Listen<MToll>();
    Tell<MFoundKeys>({});
    EXPECT_EQ(Stored("user_keys")["_keys"], 3);
    EXPECT_EQ(Ask<MToll>({.Reason = "x"}).KeysLeft, 1);
    EXPECT_EQ(Stored("user_keys")["_keys"], 1);

    replies.Messages.clear();
    engine::LogCapture log;
    // One key is left, so the handler gets to 1 - 2 = -1 and refuses.
    Tell<MToll>({.Reason = "x"});
    ASSERT_EQ(refusals.Messages.size(), 1u);
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << "the client logs the refusal";
    EXPECT_EQ(refusals.Messages[0].Error, ErrorType::BattleInsufficientKeys);
    EXPECT_EQ(refusals.Messages[0].MessageID, "MToll+CMsg");
    EXPECT_TRUE(replies.Messages.empty());

    // 1 + 3 = 4. If the refused change had stayed in memory, this would store -1 + 3 = 2.
    Tell<MFoundKeys>({});
    EXPECT_EQ(Stored("user_keys")["_keys"], 4) << "the refused request took no keys";
    // With four keys the toll can be paid, so the handler gets past the refusal and fails at the
    // empty reason.
    Tell<MToll>({});
    EXPECT_EQ(refusals.Messages.at(1).Error, ErrorType::Generic) << "the client is told of unexpected exceptions, too";
    EXPECT_EQ(Stored("user_keys")["_keys"], 4);
}

TEST_F(RequestHandlerTest, OnlyUsersWhoHaveLoggedInAreServed) {
    auto& refusals = Listen<MDBAccessError>();
    Tell<MTutorialComplete>({.UserID = "somebody else"});
    EXPECT_EQ(refusals.Messages.size(), 1u);
    // The progress is a bit set: index 3 is stored as 1 << 3 = 8.
    Ask<MTutorialComplete>({.TutorialIndex = 3});
    EXPECT_EQ(Stored("user_data")["_tutorialProgressData"], engine::Json::array({8}));
}

TEST_F(RequestHandlerTest, ALoginMakesTheServerReadTheRecordsAgain) {
    for (int time = 0; time < 2; ++time) Ask<MTutorialComplete>({.TutorialIndex = 0});
    // This goes past the server, which keeps working with its own copy, where the level is 0. The
    // next request that changes the record therefore writes 0 over the 12.
    Store("user_data", "_lvl", 12);
    Ask<MTutorialComplete>({.TutorialIndex = 0});
    EXPECT_EQ(Stored("user_data")["_lvl"], 12) << "the request changed nothing, so nothing was written";
    Ask<MTutorialComplete>({.TutorialIndex = 1});
    EXPECT_EQ(Stored("user_data")["_lvl"], 0);

    Store("user_data", "_lvl", 12);
    // The login makes the server drop its copy, so the next request starts from the stored 12 and
    // keeps it.
    LogIn();
    Ask<MTutorialComplete>({.TutorialIndex = 2});
    EXPECT_EQ(Stored("user_data")["_lvl"], 12);
}

}  // namespace game

/*
 * Checks both ways in which the server reaches the cloud. Named functions are replaced by lambdas
 * that note each call and give a fixed answer, so a test can compare the exact names, arguments
 * and order. Feedback goes to the record store instead, and is read back from there as one
 * formatted text.
 */
#include "data/messages/player.h"
#include "engine/platform/device.h"
#include "server/server_test.h"
#include "services/backend.h"

namespace game {

TEST_F(ServerTest, CloudFunctionsAreCalledWithTheirNameAndArguments) {
    std::vector<std::string> calls;
    const auto serve = [&](const std::string& name, engine::Json answer) {
        // The name and the answer are copied because the handler runs after serve has returned.
        // The list of calls is captured by reference, so it has to outlive the last request.
        services::backend::Serve(name, [&calls, name, answer](std::string, engine::Json arguments) {
            // Without the user's id, the expected texts below depend only on the request.
            arguments.erase("uid");
            calls.push_back(name + arguments.dump());
            return engine::CompletedAsync(answer);
        });
    };
    serve("getPvPPlayerDev", "[]");
    serve("addFakeGlobalTopPlayers", "done");
    serve("getRegion", 7);
    EXPECT_EQ(Wait(DevServer::SendPvPPlayerRequest(user, 3)), "[]");
    EXPECT_EQ(Wait(DevServer::SendGlobalFakeLeaderboardRequest(user)), "done");
    EXPECT_EQ(Wait(DevServer::SendFindRegionRequest(user)), std::nullopt) << "the answer is a number, not a text";
    EXPECT_EQ(calls, std::vector<std::string>({R"(getPvPPlayerDev{"env":"DEV","rounds":3})",
                                               R"(addFakeGlobalTopPlayers{"env":"DEV","count":100})",
                                               R"(getRegion{"env":"DEV"})"}));
}

TEST_F(ServerTest, FeedbackIsStoredInTheCloud) {
    Ask<MUserFeedback>({.FeedbackMessage = "More soup", .Source = "Settings"});
    const engine::Json letters = Wait(services::RecordStore::Of("letters").Get("feedback")).value();
    EXPECT_EQ(*letters.begin(), "UserFeedback:\nMore soup\n\nUserID: " + user + "\nSource: Settings\nEnv: DEV\nVer: " +
                                    engine::Device().app_version + "\nDevice: Desktop");
}

}  // namespace game

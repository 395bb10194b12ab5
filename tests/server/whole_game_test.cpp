// Tests of the server in the whole game, with the shipped content.
#include "content/localisation/localise.h"
#include "core/messages/session.h"
#include "data/messages/first_run.h"
#include "data/messages/rewards.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/stats.h"
#include "data/storage/data_encryption.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "server/core/dev_server.h"
#include "server/users/dev_server_users.h"

namespace game {

class ServerInGameTest : public GameTest {
protected:
    // Sends a request as the current user and runs the game until the server has answered, so that
    // the caller can check the effects at once. M has to be named in the call, since it can't be
    // deduced from M::CMsg. A failed ASSERT leaves only this function; the test itself goes on.
    template <class M>
    static void Tell(typename M::CMsg request) {
        request.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(request));
        ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    }
};

TEST_F(ServerInGameTest, ChoicesOfANewPlayerSurviveARestart) {
    player.user->starter_pid = -1;
    StartGame();
    Tell<MUserSelection>({.GenderIndex = 0});
    Tell<MMonsterSelection>({.MonsterIndex = 0});
    Tell<MFactionSelection>({.FactionIndex = 0});
    const std::string id = OrvaneAccounts::UserID();

    Restart();
    EXPECT_EQ(OrvaneAccounts::UserID(), id);
    const UserData& user = *DataLayer::Instance()->UserGameData;
    EXPECT_EQ(user.gender, Gender::Female);
    // The request holds an index and the record a PID: index 0 has become the starter 2.
    EXPECT_EQ(user.starter_pid, 2);
    EXPECT_EQ(user.faction, 3659754258u);
    EXPECT_EQ(DataLayer::Instance()->UserKeyData->keys, 5);
}

TEST_F(ServerInGameTest, PlayersOfEarlyVersionsStartOverWithAGift) {
    player.user->save = 3;
    player.user->is_pu = true;
    player.user->SetTutorialIncomplete(0);
    StartGame();
    // The gift is loaded separately from the user, so the stash may be read only after this.
    ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->DataLoadFinished<PendingRewardsData>(); }));
    const UserData& user = *DataLayer::Instance()->UserGameData;
    EXPECT_TRUE(user.founder && user.is_pu);
    EXPECT_EQ(user.save, 20);
    EXPECT_FALSE(user.IsTutorialComplete(3));
    const auto& stash = DataLayer::Instance()->PendingRewards;
    ASSERT_GT(stash.Count(), 0);
    EXPECT_EQ(stash.List()[0]->Message, "LOC_FOUNDER_STASH_MESSAGE");
}

// The shipped game sends neither of these requests: its hatcheries have a screen of their own, outside the market, and
// there are no older accounts.
TEST_F(ServerInGameTest, RequestsThatTheShippedGameNeverSendsAreServed) {
    StartGame();
    const std::string id = OrvaneAccounts::UserID();
    int seen = 0;
    const engine::SubscriptionOwner listener;
    Stats::Instance()->StatLoggedEvent.Add(&listener, [&](const Stats::StatArgs& stat) {
        seen += stat.Type == StatType::GetItem && stat.Has({Stats::PID(3)});
    });
    // The handler adds one for each GetItem event with PID 3, which makes two here. The unknown
    // 4711 must not keep the other two from being granted.
    Tell<MConfirmGacha>({.PIDs = {3, 3, 4711}});
    EXPECT_EQ(seen, 2) << "there is no creature 4711";

    const auto sealed = [](const std::string& name) { return DataEncryption::Instance()->Encrypt(name); };
    // Not sent with Tell, which would fill in a UserID: this request names both users itself, and
    // encrypted.
    Dispatcher::Send(MUserMigrateUserId::CMsg{.PreviousUserId = sealed(id), .UserId = sealed("newer")});
    ASSERT_TRUE(RunUntil([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    EXPECT_EQ(DevServer::Instance()->ClientUserId, "newer");
    // Rules out that the comparison below succeeds because neither id is found.
    EXPECT_TRUE(DevServerUsers::Instance()->FindCache("newer"));
    EXPECT_EQ(DevServerUsers::Instance()->FindCache("newer"), DevServerUsers::Instance()->FindCache(id));
}

}  // namespace game

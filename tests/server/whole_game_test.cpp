// The server inside the whole game, with the content that ships.
#include "content/localisation/localise.h"
#include "data/messages/first_run.h"
#include "data/messages/player.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_key_data.h"
#include "game_test.h"
#include "persistence/orvane_accounts.h"

namespace game {

class ServerInGameTest : public GameTest {
protected:
    template <class M>
    static void Tell(typename M::CMsg request) {
        request.UserID = OrvaneAccounts::UserID();
        Dispatcher::Send(std::move(request));
        ASSERT_TRUE(Run([] { return !Dispatcher::Instance()->IsServerBusy(); }));
    }
};

TEST_F(ServerInGameTest, WhatAPlayerHasIsThereAfterTheNextStart) {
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
    EXPECT_EQ(user.starter_pid, 2);
    EXPECT_EQ(user.faction, 3659754258u);
    EXPECT_EQ(DataLayer::Instance()->UserKeyData->keys, 5);
}

TEST_F(ServerInGameTest, WhoPlayedInTheEarlyDaysStartsAnewWithAGift) {
    player.user->save = 3;
    player.user->is_pu = true;
    player.user->SetTutorialIncomplete(0);
    StartGame();
    ASSERT_TRUE(Run([] { return DataLayer::Instance()->DataLoadFinished<PendingRewardsData>(); }));
    const UserData& user = *DataLayer::Instance()->UserGameData;
    EXPECT_TRUE(user.founder && user.is_pu);
    EXPECT_EQ(user.save, 20);
    EXPECT_FALSE(user.IsTutorialComplete(3));
    const auto& stash = DataLayer::Instance()->PendingRewards;
    ASSERT_GT(stash.Count(), 0);
    EXPECT_EQ(stash.List()[0]->Message, "LOC_FOUNDER_STASH_MESSAGE");
}

}  // namespace game

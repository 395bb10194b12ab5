// Tests of the shipped drafts on the notice board, in the whole game.

#include <set>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/messages/drafts.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "game_test.h"
#include "online/orvane_accounts.h"
#include "server/core/player_records.h"
#include "server/server_test.h"
#include "teams/drafts/draft_rules.h"

namespace game {

using engine::DateTime;

// Submits teams of creatures to the server as messages and checks the replies, the errors and the
// stored records. A test adds creatures to the player, then calls Begin, which starts the game and
// moves the clock to a day with a known draft. From then on GoToDay changes the day, Submit sends
// a team and waits for the outcome, and Load reads what the server stored. Creatures are addressed
// by ids in the order of adding, with 0 for the one from SetUp, so the order of the AddMonster
// calls matters.
class NoticesTest : public GameTest {
protected:
    static constexpr unsigned kTindersnap = 0, kAshpullet = 3, kScorchwick = 4, kMizzle = 8, kHuffin = 9;

    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        // The experienced player's own creatures are dropped, so that ids and counts depend only
        // on what a test adds.
        player.monsters = {};
        player.AddMonster(kTindersnap);
    }
    static void GoToDay(int day) {
        AdvanceTo(DateTime::From(2027, 1, day, 12));
        // The handle turns false when the refresh has ended. Returning earlier would let a test
        // read the drafts of the previous day. A failed ASSERT leaves only this method, and the
        // test goes on.
        const auto refreshed = DataLayer::Instance()->Start(DataLayer::Instance()->RefreshDrafts());
        ASSERT_TRUE(RunUntil([&] { return !refreshed; }));
    }
    // Starts the game on a Monday, which has the draft "oven".
    void Begin() {
        StartGame();
        GoToDay(4);
    }

    template <class T>
    static unsigned Named(const std::string& name) {
        // "oven" finds the entry whose TrackingID is "oven_name". An unknown name fails the test,
        // and the caller goes on with 0.
        for (const auto& [pid, content] : ContentLayer::GetTableContents<T>())
            if (content->TrackingID == name + "_name") return pid;
        ADD_FAILURE() << name;
        return 0;
    }
    static std::shared_ptr<PlayerTBDraftData> Held(const std::string& draft) {
        return DataLayer::Instance()->PlayerDrafts.Find(Named<ContentTBDraftData>(draft));
    }

    // If neither message came in time, reply is empty and error keeps its zero value.
    struct Outcome {
        std::optional<MSubmitTeam::SMsg> reply;
        ErrorType error{};
    };
    static Outcome Submit(const std::string& draft, const std::string& challenge, std::vector<int> ids,
                          DonationOption option = {}) {
        // Both listeners exist before the request goes out, and the wait ends with the first
        // message of either kind. They are destroyed once it is copied, so they can't collect the
        // answers to later requests.
        auto& replies = *engine::Object::Create("Client")->Add<Received<MSubmitTeam>>();
        auto& errors = *engine::Object::Create("Errors")->Add<Received<MDBAccessError>>();
        Dispatcher::Send(MSubmitTeam::CMsg{.UserID = OrvaneAccounts::UserID(),
                                           .MonsterIDs = std::move(ids),
                                           .DraftPID = Named<ContentTBDraftData>(draft),
                                           .ChallengePID = Named<ContentTBChallengeData>(challenge),
                                           .Option = option});
        EXPECT_TRUE(RunUntil([&] { return !replies.Messages.empty() || !errors.Messages.empty(); }));
        Outcome outcome;
        if (!replies.Messages.empty()) outcome.reply = replies.Messages[0];
        if (!errors.Messages.empty()) outcome.error = errors.Messages[0].Error;
        replies.GetObject()->Destroy();
        errors.GetObject()->Destroy();
        return outcome;
    }
    template <class T>
    static std::shared_ptr<Stored<T>> Load() {
        const auto loading = PlayerRecords(OrvaneAccounts::UserID()).LoadData<T>();
        EXPECT_TRUE(RunUntil([&] { return loading.IsDone(); }));
        return loading.Result();
    }
    // Writes one line for each reward, so that a single EXPECT_EQ compares two lists and prints
    // both on failure. The order counts; fields other than type, quantity and object id don't.
    static std::string Text(const std::vector<RewardData>& rewards) {
        std::string text;
        for (const RewardData& each : rewards)
            text += std::string(ZXObjectType::ToString(each.RewardType)) + " " + std::to_string(each.Quantity) + " " +
                    std::to_string(each.ObjectId) + "\n";
        return text;
    }
};

TEST_F(NoticesTest, ASubmittedTeamGivesThePromisedRewards) {
    player.AddMonster(kAshpullet);
    player.AddMonster(kScorchwick);
    player.AddMonster(kMizzle);
    Begin();
    const auto held = Held("oven");
    ASSERT_TRUE(held);
    const auto& draft = *held->Content();
    const auto& task = *ContentLayer::GetDataObject<ContentTBChallengeData>(draft.ChallengePIDS.at(0));
    // The expected rewards are worked out before anything is submitted, from the draft as the
    // client holds it.
    const std::string for_task = Text(TeamBuildingSystemUtils::GetChallengeReward(task, *held).Rewards),
                      for_all = Text(TeamBuildingSystemUtils::GetDraftReward(draft, *held).Rewards);
    const int coins = Load<UserCurrencyData>()->SoftCurrency;
    const size_t monsters = Load<MonsterInitData>()->DataList.size();

    // Problems with the creatures give BadTeam: a wrong element, too few, or the first creature.
    // Problems with the draft or challenge give BadData: a challenge that isn't part of this
    // draft, or a draft of another day.
    EXPECT_EQ(Submit("oven", "oven_task", {1, 3}).error, ErrorType::TeamBuildingBadTeam)
        << "a creature with the wrong element must not be accepted";
    EXPECT_EQ(Submit("oven", "oven_task", {1}).error, ErrorType::TeamBuildingBadTeam);
    EXPECT_EQ(Submit("oven", "oven_task", {0, 1}).error, ErrorType::TeamBuildingBadTeam)
        << "the player's first creature must not be accepted";
    EXPECT_EQ(Submit("oven", "ferry_rowers", {1, 2}).error, ErrorType::TeamBuildingBadData);
    EXPECT_EQ(Submit("wet_crew", "wet_crew_task", {1, 2}).error, ErrorType::TeamBuildingBadData)
        << "tomorrow's draft can't be completed yet";
    EXPECT_EQ(Load<MonsterInitData>()->DataList.size(), monsters);

    const auto sent = Submit("oven", "oven_task", {2, 1}).reply;
    ASSERT_TRUE(sent);
    EXPECT_EQ(sent->RemovedMonsterIDs, (std::vector{1, 2}));
    // One team completes both the task and the draft, so the first result pays for the task and
    // the second for the draft.
    ASSERT_EQ(sent->Results.size(), 2u);
    EXPECT_EQ(Text(sent->Results[0].Rewards), for_task);
    EXPECT_EQ(Text(sent->Results[1].Rewards), for_all);
    EXPECT_TRUE(sent->DraftFinished && sent->CompletedDraftData);
    EXPECT_EQ(Load<MonsterInitData>()->DataList.size(), monsters - 2);
    EXPECT_EQ(size_t(*Load<UserData>()->monster_count), monsters - 2);
    EXPECT_GE(Load<UserCurrencyData>()->SoftCurrency, coins + 200);
    // Creatures 1 and 2 are gone by now, yet the error is BadData and not BadTeam: the completed
    // draft takes precedence over the bad team.
    EXPECT_EQ(Submit("oven", "oven_task", {1, 2}).error, ErrorType::TeamBuildingBadData) << "the draft is complete";
}

TEST_F(NoticesTest, CreaturesThatThePlayerWantsToKeepAreNotAccepted) {
    // These get the ids 1 to 4. A lock, a team and a PvP team hold back 1, 2 and 3; 4 stays free,
    // so it can't be the cause of a refusal.
    for (int i = 0; i < 4; ++i) player.AddMonster(kAshpullet);
    player.monsters[1]->IsLocked = true;
    Begin();
    UtilityMethods::User()->UserTeamData.AddTeamMember(2, 1, 1, false);
    DataLayer::Instance()->PvPData->PvPTeamData.AddTeamMember(3, 0, 0, false);
    for (const int kept : {1, 2, 3})
        EXPECT_EQ(Submit("oven", "oven_task", {kept, 4}).error, ErrorType::TeamBuildingBadTeam) << kept;
}

TEST_F(NoticesTest, RunesOfASubmittedTeamAreReturnedForAPrice) {
    for (int i = 0; i < 4; ++i) player.AddMonster(kAshpullet);
    Begin();
    const auto rune = ContentLayer::GetTableContents<ContentRuneData>().begin()->first;
    // Puts the rune on one creature and sets the purse to 250 coins. The amount is set, not added,
    // so two calls still leave 250.
    const auto dress = [&](int id) {
        // A coroutine keeps its parameters in its own frame, while captures stay in the lambda
        // object. Values needed after a co_await are therefore passed as parameters.
        auto put = [](PlayerRecords records, int id, unsigned rune) -> engine::Async<void> {
            for (const auto& monster : (co_await records.LoadData<MonsterInitData>())->DataList)
                if (monster->mid == id) monster->rune_1 = rune;
            (co_await records.LoadData<UserCurrencyData>())->SoftCurrency = 250;
            co_await records.PushData();
        };
        const auto done = put(PlayerRecords(OrvaneAccounts::UserID()), id, rune);
        ASSERT_TRUE(RunUntil([&] { return done.IsDone(); }));
    };
    dress(1);
    dress(2);
    // Keeping a rune costs 200 here, so two would cost 400, more than the 250 coins. Creature 3
    // wears none, so the next team costs only 200.
    EXPECT_EQ(Submit("oven", "oven_task", {1, 2}, DonationOption::KeepRunes).error,
              ErrorType::DonateInsufficientCurrency);
    const auto sent = Submit("oven", "oven_task", {1, 3}, DonationOption::KeepRunes).reply;
    ASSERT_TRUE(sent);
    ASSERT_EQ(sent->RuneResults.size(), 2u);
    EXPECT_EQ(sent->RuneResults[0].Quantity, -200);
    EXPECT_EQ(sent->RuneResults[1].ObjectId, rune);
}

TEST_F(NoticesTest, AWeeklyDraftStaysIfTheWeekEndsBeforeTheTeamIsSubmitted) {
    player.AddMonster(kMizzle);
    player.AddMonster(kHuffin);
    Begin();
    GoToDay(9);  // a Saturday
    ASSERT_TRUE(Held("ferry_crew"));
    // Only the clock moves here. Without the refresh in GoToDay, the client still holds the draft
    // of the old week when the team is sent, one minute after midnight.
    AdvanceTo(DateTime::From(2027, 1, 10, 0, 1));
    ASSERT_TRUE(Submit("ferry_crew", "ferry_rowers", {1, 2}).reply);
    // This refresh must keep the draft and its completed challenge; the one a week later must
    // clear the challenge.
    GoToDay(10);
    const auto held = Held("ferry_crew");
    ASSERT_TRUE(held && held->Available());
    EXPECT_EQ(*held->CompletedPIDS, std::vector{Named<ContentTBChallengeData>("ferry_rowers")});
    GoToDay(17);
    EXPECT_TRUE(Held("ferry_crew")->CompletedPIDS->empty()) << "the next week starts without completed challenges";
}

// Each day of the week has its own draft. When it comes back a week later, it has a new seed.
TEST_F(NoticesTest, EachDayHasItsOwnDraftAndSeed) {
    Begin();
    std::set<int> seeds;
    std::set<unsigned> drafts;
    // Goes from 4 to 17 January, two whole weeks. The sets drop duplicates, so a repeated seed
    // would leave fewer than 14, and an eighth daily draft would give more than 7.
    for (int day = 0; day < 14; ++day) {
        GoToDay(4 + day);
        for (const auto& held : DataLayer::Instance()->PlayerDrafts.List())
            if (held->Content()->DraftType == DraftType::Daily) {
                seeds.insert(*held->DailySeed);
                drafts.insert(*held->PID);
                EXPECT_TRUE(held->Available());
            }
    }
    EXPECT_EQ(drafts.size(), 7u);
    EXPECT_EQ(seeds.size(), 14u);
}

}  // namespace game

// Tests of login calendars, the daily wheel, and the monthly rewards of the houses, with the shipped content.
#include "content/catalogue/factions.h"
#include "content/types/object_type.h"
#include "data/messages/events.h"
#include "data/messages/shop.h"
#include "meta/calendars/daily_wheel.h"
#include "meta/calendars/login_calendar_data_table.h"
#include "online/orvane_accounts.h"
#include "server/asking_test.h"
#include "server/cloud/factions.h"

namespace game {

// Plays through login calendars, the daily wheel and the monthly contest of the houses by moving
// the clock and asking the server for rewards. SetUp prepares an experienced player, starts the
// game and goes to 1 February 2027, and the tests move on from there. Each test claims what is due
// and then asks once more, to see that nothing is paid twice. Some expected values come from the
// rules themselves, such as DailyWheel::Roll and cloud::PointsOfOthers.
class EveningsTest : public AskingTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player = TestPlayer::Experienced();
        // Cleared before the game starts, so that no calendar counts as completed when a test
        // activates it.
        player.user->CalendarData->CompletedCalendars = {};
        StartGame();
        AdvanceTo(engine::DateTime::From(2027, 2, 1, 12));
    }
};

TEST_F(EveningsTest, ACalendarHasARewardForEachDayAndEndsWithACreature) {
    auto& table = *LoginCalendarDataTable::Instance();
    ASSERT_TRUE(RunUntil([&] { return table.IsInitialised; }));
    const auto in_january = [](int pool) {
        return LoginCalendarDataTable::GenerateAutoCalendarPIDFromDate(engine::DateTime::From(2027, 1, 9), pool);
    };
    // Pinned to a fixed number, so that a change in how PIDs are made from dates shows up here.
    EXPECT_EQ(in_january(1), 130120271);
    for (const int pid : {1, in_january(1), in_january(2)}) {
        const LoginCalendarMeta* meta = table.GetCalendarMeta(pid);
        ASSERT_TRUE(meta) << pid;
        // The metadata is there from the start, but the days come with the group. GetEntry returns
        // null until that is loaded.
        table.LoadGroupAdditive(meta->GroupName);
        ASSERT_TRUE(RunUntil([&] { return table.GetEntry(pid) != nullptr; }));
        ASSERT_EQ(int(table.GetEntry(pid)->days.size()), meta->NumberOfDays);
        auto active = std::make_shared<PlayerActiveCalendarData>();
        active->PID = pid;
        Ask<MActivateCalendar>({.pacd = active});
        // The clock is not moved between claims, so the number of claims decides which day is
        // paid, not the date.
        for (int day = 1; day <= meta->NumberOfDays; ++day) {
            const auto claimed = Ask<MClaimCalendarDay>({.CalendarID = pid});
            ASSERT_FALSE(claimed.Rewards.empty()) << pid << " is a calendar without a reward for day " << day;
            EXPECT_EQ(claimed.CalendarFinished, day == meta->NumberOfDays);
            if (claimed.CalendarFinished) EXPECT_TRUE(claimed.MonsterData);
        }
        EXPECT_TRUE(Ask<MClaimCalendarDay>({.CalendarID = pid}).Rewards.empty())
            << "a finished calendar gives nothing more";
    }
}

TEST_F(EveningsTest, TheWheelTurnsOnceADayAndOnceMoreForAnAd) {
    ASSERT_TRUE(RunUntil(DailyWheel::IsLoaded));
    for (int day = 0; day < 30; ++day) {
        AdvanceTo(engine::DateTime::From(2027, 2, 10, 8).AddDays(day));
        const int seed = DailyWheel::SeedOfToday();
        // The wheel is rolled on this side before the first turn, to know which tokens can be
        // asked for and how many prizes there are.
        const DailyWheel seen = DailyWheel::Roll(seed, DataLayer::Instance()->UserGameData);
        ASSERT_EQ(seen.Tokens.size(), 3u);
        // The first turn asks for the first token and the second turn for the second. Both must be
        // paid on the same day.
        for (int turn = 0; turn < 2; ++turn) {
            const auto turned = Ask<MDailyBonus>({.Seed = seed, .MonsterPID = seen.Tokens[size_t(turn)].ObjectId});
            ASSERT_EQ(turned.Rewards.size(), 1u);
            ASSERT_LT(size_t(turned.PrizeIndex), seen.Prizes.size());
            if (turned.PrizeIndex == 0) EXPECT_EQ(turned.Rewards[0].RewardType, ZXObjectType::MonsterToken);
        }
    }
    auto& refusals = *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<MDBAccessError>>();
    // Both turns of the last day are used up, and this request names neither seed nor creature.
    // The expected answer is an error, so the test listens for that and not for a reply.
    Dispatcher::Send(MDailyBonus::CMsg{.UserID = OrvaneAccounts::UserID()});
    ASSERT_TRUE(RunUntil([&] { return !refusals.Messages.empty(); }));
    EXPECT_EQ(refusals.Messages[0].Error, ErrorType::DailyBonusTimeSpoof);
}

TEST_F(EveningsTest, TheHousesEarnPointsWithoutThePlayerAndRewardEachMonthOnce) {
    constexpr unsigned faction = ContentFactionData::FactionBPID;
    Ask<MFactionChooseFaction>({.FactionPID = faction});
    Dispatcher::Send(MFactionAddReputation::CMsg{.UserID = OrvaneAccounts::UserID(), .Amount = 2000});
    auto& added = *engine::Object::Create("Client", *engine::Scene::Boot())->Add<Received<MFactionAddedUpdate>>();
    ASSERT_TRUE(RunUntil([&] { return !added.Messages.empty(); }));

    // February is over now, and the 2000 points must have been enough for the chosen house to win
    // it.
    AdvanceTo(engine::DateTime::From(2027, 3, 3));
    const auto paid = Ask<MFactionCheckSeasonRewards>();
    EXPECT_TRUE(paid.ShowSeasonRewards && paid.Won);
    EXPECT_FALSE(paid.Rewards.empty());
    EXPECT_FALSE(Ask<MFactionCheckSeasonRewards>().ShowSeasonRewards);

    AdvanceTo(engine::DateTime::From(2027, 6, 3));  // the rest of March's points is added only now
    // The request makes the server catch up on the past months. The stored points for March must
    // then equal those at its last day.
    Ask<MFactionCheckSeasonRewards>();
    const auto march = RemoteDataSaver::Instance()->LoadDataDictionary("factions/others/2027March");
    ASSERT_TRUE(RunUntil([&] { return march.IsDone(); }));
    EXPECT_EQ(march.Result()->at(engine::ToText(faction)),
              cloud::PointsOfOthers(faction, engine::DateTime::From(2027, 3, 31)));

    constexpr int kYears = 3;
    // Covers ten blocks of three years, the last one starting in 2054.
    for (int year = 2027; year < 2057; year += kYears) {
        int won = 0;
        for (int month = 1; month <= 12 * kYears; ++month) {
            // Gives the last day of each month: month 1 leads to 1 February and back to 31
            // January, month 36 to 31 December of the third year.
            const engine::DateTime end = engine::DateTime::From(year, 1, 1).AddMonths(month).AddDays(-1);
            const int first = cloud::PointsOfOthers(ContentFactionData::FactionAPID, end),
                      second = cloud::PointsOfOthers(faction, end);
            EXPECT_NEAR(first, 3600, 600);
            EXPECT_LT(std::abs(first - second), 600) << "the player's points can decide the month";
            won += first > second;
        }
        // Of 36 months, the first house must win between 9 and 27. A tie counts as not won.
        EXPECT_NEAR(won, 6 * kYears, 3 * kYears) << "from " << year << " on, each house wins about half of the months";
    }
}

}  // namespace game

/*
 * Checks which quests and drafts the server offers to a player while the date moves on. The
 * fixture gives the client a new user and stops the clock on a Tuesday; the tests put rows into
 * the content tables, ask the server, and compare the PIDs of its answer as one string, order
 * included. Calling GoTo is what makes a new day. Where a test changes stored records directly, it
 * logs in before the next question.
 */
#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/tables/quest_objective_data_table.h"
#include "data/layer/data_layer.h"
#include "data/records/player_quest_data.h"
#include "data/records/player_tb_draft_data.h"
#include "engine/base/date.h"
#include "engine/base/text.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/core/date_seed.h"
#include "server/server_test.h"

namespace game {

using engine::DateTime;

class QuestsAndDraftsTest : public ServerTest {
protected:
    void SetUp() override {
        ServerTest::SetUp();
        client = DataLayer::Instance()->UserGameData = std::make_shared<UserData>();
        GoTo(kTuesday);
    }
    void TearDown() override {
        engine::SetDeviceClock({});
        ServerTest::TearDown();
    }
    // The device clock and the time of the timer manager are set together so that they agree. The
    // lambda holds a copy of `now`, and time stands still until the next call.
    static void GoTo(DateTime now) {
        engine::SetDeviceClock([=] { return now; });
        TimerManager::InternalManager::Instance()->CurrentTime = now.TotalSeconds();
    }

    // Adds a group of two quests: pid + 1 and pid + 2.
    static void AddGroup(int pid, QuestGroupType type) {
        QuestObjectiveDataTable& table = *QuestObjectiveDataTable::Instance();
        auto group = std::make_shared<QuestObjectiveGroupMeta>();
        group->PID = pid;
        group->PIDs = {pid + 1, pid + 2};
        group->type = type;
        // A group is entered twice: its meta record in the list of groups, and its objectives
        // under the PID as text. AddGroup(30, ...) gives the quests 31 and 32 under the key "30".
        auto entry = std::make_shared<QuestObjectiveGroup>();
        entry->PID = pid;
        for (const int quest : group->PIDs) entry->objectives.emplace_back().PID = quest;
        table.LoadedGroups.push_back(group);
        table.Entries[engine::ToText(pid)] = entry;
        table.IsInitialised = true;
    }
    // Joins the PIDs in the order of the answer, each followed by a space: an empty list gives "",
    // and the quests 31 and 32 give "31 32 ".
    template <class M>
    std::string PIDs() {
        std::string pids;
        const engine::Json list = engine::Json::parse(Ask<M>({}).Data);
        for (const engine::Json& item : list["DataList"])
            pids += std::to_string(item["_PID"].template get<int>()) + " ";
        return pids;
    }

    const DateTime kTuesday = DateTime::From(2024, 5, 14, 15);
    std::shared_ptr<UserData> client;
};

TEST_F(QuestsAndDraftsTest, TheSeedOfADateNeverChanges) {
    EXPECT_EQ(DateSeed(DateTime::From(2020, 1, 1, 23)), -2085908915);
    EXPECT_EQ(DateSeed(DateTime::From(2019, 12, 29)), 82398194);
}

TEST_F(QuestsAndDraftsTest, DailyQuestsChangeWhileThoseOfTheWeekStay) {
    AddGroup(30, QuestGroupType::Weekly);
    for (int group = 40; group < 100; group += 10) AddGroup(group, QuestGroupType::Daily);
    EXPECT_EQ(PIDs<MUserQuests>(), "") << "quests aren't unlocked yet";
    client->SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Gold);

    const std::string today = PIDs<MUserQuests>();
    EXPECT_EQ(Ask<MUserQuests>({}).QuestRefreshTimestamp, DateTime::From(2024, 5, 15).TotalSeconds());
    // The weekly quests come last in the first answer, but first on the later days, when the new
    // daily quests are listed behind them.
    EXPECT_TRUE(today.ends_with("31 32 ")) << today;
    EXPECT_EQ(PIDs<MUserQuests>(), today);
    // Without the stored quests the server has to choose again, and must arrive at the same ones.
    Wait(Records().Remove("user_quests/" + user));
    LogIn();
    EXPECT_EQ(PIDs<MUserQuests>(), today) << "the quests of a day are always the same";

    std::set<std::string> days;
    // Wednesday to Saturday of the same week, so the weekly quests have to stay. Two days may draw
    // the same daily quests, so a second distinct list is enough.
    for (int day = 1; day <= 4; ++day) {
        GoTo(kTuesday.AddDays(day));
        const std::string quests = PIDs<MUserQuests>();
        EXPECT_TRUE(quests.starts_with("31 32 ")) << quests;
        days.insert(quests);
    }
    EXPECT_GT(days.size(), 1u);
    // After five days there are still four records, 31 and 32 among them: the daily quests of past
    // days don't pile up.
    EXPECT_EQ(Stored("user_quests").size(), 4u);
}

TEST_F(QuestsAndDraftsTest, DraftsAppearOnTheirDayAndAfterTheirPrerequisites) {
    auto& table = ContentLayer::Instance()->AddTable<ContentTBDraftData>();
    const auto add = [&](unsigned pid, DraftType type, DayOfWeek day = {}) -> ContentTBDraftData& {
        ContentTBDraftData& draft = table.Add(pid);
        draft.DraftType = type;
        draft.Day = day;
        return draft;
    };
    add(1, DraftType::Weekly);
    add(2, DraftType::Daily, DayOfWeek::Tuesday);
    add(3, DraftType::Daily, DayOfWeek::Wednesday);
    add(4, DraftType::Normal);
    add(5, DraftType::Normal).Prerequisites = {4};
    add(6, DraftType::Normal).FeatureRequired = Feature::Hub;
    ContentLayer::Instance()->IsInitialised = true;
    // Draft 5 waits for 4, draft 3 belongs to Wednesday, and 6 needs a feature that this player
    // lacks.
    EXPECT_EQ(PIDs<MUserDrafts>(), "4 2 1 ");
    EXPECT_EQ(Stored("user_drafts")["2"]["_DailySeed"], DateSeed(kTuesday));

    Store("user_drafts", "2/_CompletedPIDS", "12|");
    Store("user_data", "_CompletedDrafts", engine::Json::array({2, 4}));
    Store("user_data", "_DraftCompleteTimes", engine::Json::array({{{"PID", 2}, {"Time", kTuesday.TotalSeconds()}}}));
    Wait(Records().Remove("user_drafts/" + user + "/2"));
    LogIn();
    EXPECT_EQ(PIDs<MUserDrafts>(), "1 4 5 ") << "today's draft is already complete";

    GoTo(kTuesday.AddDays(1));
    EXPECT_EQ(PIDs<MUserDrafts>(), "1 4 5 3 ");
    // A week later it is Tuesday again: 3 has gone, and 2 is back because it was completed on an
    // earlier Tuesday.
    GoTo(kTuesday.AddDays(7));
    EXPECT_EQ(PIDs<MUserDrafts>(), "1 4 5 2 ");

    // A completed weekly draft comes back in the next week, not on the next day.
    Store("user_data", "_CompletedDrafts", engine::Json::array({1, 4}));
    Store("user_data", "_DraftCompleteTimes",
          engine::Json::array({{{"PID", 1}, {"Time", kTuesday.AddDays(7).TotalSeconds()}}}));
    Wait(Records().Remove("user_drafts/" + user + "/1"));
    LogIn();
    for (const int day : {7, 8, 11}) {
        GoTo(kTuesday.AddDays(day));
        EXPECT_FALSE(engine::Contains(PIDs<MUserDrafts>(), "1 ")) << day;
    }
    // Day 7 is Tuesday 21 May and day 13 is Monday 27 May. Six days after its completion the draft
    // is back, so the calendar week counts, not a span of seven days.
    GoTo(kTuesday.AddDays(13));
    EXPECT_TRUE(engine::Contains(PIDs<MUserDrafts>(), "1 "));
    table.ContentData.Clear();
    EXPECT_EQ(PIDs<MUserDrafts>(), "");
}

}  // namespace game

// Uses the developers' console as they do.
#include "devtools/console/debug_console.h"

#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/items.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/types/object_type.h"
#include "content/types/states.h"
#include "data/layer/data_layer.h"
#include "data/records/monster_init_data.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_quest_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_pvp_data.h"
#include "devtools/battle_cheats.h"
#include "devtools/developer_mode.h"
#include "engine/base/log.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "navigation/busy.h"
#include "online/clock/timer_manager.h"
#include "services/backend.h"
#include "services/identity_provider.h"
#include "start/fablecrest_orvane_accounts.h"
#include "tutorial/tutorial_system.h"

using namespace game;

// Runs command lines through the console of a started game and checks what was printed, what the
// client's records hold and, in the longest test, whether the server agrees with them. A command
// may end later than the call that starts it, so most steps go through Do, which waits for the
// console's callback. That callback says only that the line has ended; success has to be read from
// the printed lines, from HasFailed or from the records. A test that wants the experienced player
// sets it before StartGame.
class ConsoleTest : public GameTest {
protected:
    // Takes one line, which may hold several commands separated by semicolons. True means that the
    // callback came, not that the commands worked: "dance; level many" gives true as well. False
    // means that RunUntil gave up waiting.
    static bool Do(const std::string& line) {
        bool done = false;
        DebugConsole::Instance()->Run(line, [&] { done = true; });
        return RunUntil([&] { return done; });
    }
    // Looks for the text in any line that the console still holds, so a match may come from an
    // earlier command of the same test. Checks that a text is absent therefore have to come before
    // a command that prints it.
    static bool Says(std::string_view part) {
        return std::ranges::any_of(DebugConsole::Instance()->Lines(),
                                   [&](const std::string& line) { return engine::Contains(line, part); });
    }
};

TEST_F(ConsoleTest, CommandsAreCompletedAndExplained) {
    StartGame();
    DebugConsole& console = *DebugConsole::Instance();
    EXPECT_EQ(console.Choices("leve"), std::vector<std::string>{"level"});
    // Only the last command of a line is completed, and upper or lower case doesn't matter:
    // "monsterc" finds "MonsterCollection". The choice is the bare word, without "level 5; open"
    // before it.
    EXPECT_EQ(console.Choices("level 5; open monsterc"), std::vector<std::string>{"MonsterCollection"});
    // The space ends the command's name, so the choices are now for its first argument.
    EXPECT_GT(console.Choices("creature ").size(), 30u);
    console.Toggle();
    console.Type("open monst");
    // Complete has to turn "monst" into the whole name of the screen, because Enter runs what
    // stands in the input line. Enter has no callback here, so the test waits for the screen
    // itself.
    console.Complete();
    TakePicture("console");
    console.Enter();
    ASSERT_TRUE(RunUntil([] { return StateManager::IsState<State::MonsterCollection>(); }));
    console.Toggle();

    // A command that fails doesn't stop the ones after it. The first three fail for different
    // reasons (unknown name, wrong kind of word, missing word), and "help league" must still print
    // its text.
    EXPECT_TRUE(Do("dance; level many; level; help league"));
    EXPECT_TRUE(DebugConsole::HasFailed()) << "otherwise scripts that use --do wouldn't notice";
    EXPECT_TRUE(Says("There is no command 'dance'"));
    EXPECT_TRUE(Says("'many' isn't a whole number"));
    EXPECT_TRUE(Says("A word is missing"));
    EXPECT_TRUE(Says("of the arena"));
    EXPECT_TRUE(Do("unsubscribe 2918822258"));  // the evening paper's subscription
    EXPECT_TRUE(Says("The player has no such subscription."));
    // Captures from here on, so errors logged by the commands above aren't counted.
    engine::LogCapture log;
    // These commands exist and have an argument, but one they can't accept. Split takes the name
    // from the front, so "win -1" must be answered with "Usage: win".
    for (const char* command : {"win -1", "fight 99999", "battle -1", "lessons dance"}) {
        EXPECT_TRUE(Do(command));
        EXPECT_TRUE(Says("Usage: " + engine::Split(command, ' ').front())) << command;
    }
    EXPECT_EQ(log.Count(engine::LogLevel::Error), 0) << "the console has logged the reason already";
}

TEST_F(ConsoleTest, GameShowsRecordsThatCommandsHaveChanged) {
    StartGame();
    ASSERT_TRUE(Do("level 9; give SoftCurrency 500; creature tindersnap D 3; battle 7"));
    EXPECT_EQ(DataLayer::Instance()->UserGameData->lvl, 9);
    EXPECT_EQ(DataLayer::Instance()->UserGameData->ccb, 7);
    ASSERT_TRUE(Do("fight 7"));
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
    // The Battle state can be current before the combat system exists. The next commands are meant
    // for a running fight, so the test waits for the system.
    ASSERT_TRUE(RunUntil([] { return DebugConsoleBattleCheats::Instance()->CombatSystem() != nullptr; }));
    EXPECT_TRUE(Do("QueueSelfDmgEffects"));
    // Do is true for unknown commands too, so only the output shows that this one was found and
    // does something. The second check must precede KillRightTeam, which prints the very line it
    // excludes.
    EXPECT_FALSE(Says("There is no command 'QueueSelfDmgEffects'"));
    EXPECT_FALSE(Says("This command does nothing yet"));
    EXPECT_TRUE(Do("KillRightTeam"));
    EXPECT_TRUE(Says("This command does nothing yet"));
}

// Otherwise the player could try to spend what they no longer have, and the server would refuse it.
TEST_F(ConsoleTest, CommandTakesEffectEvenIfTheScreenChangesMeanwhile) {
    StartGame();
    bool done = false;
    // Calls Run directly because Do would wait for the end, and here the screen has to change
    // while the command is still at work.
    DebugConsole::Instance()->Run("level 9", [&] { done = true; });
    EXPECT_TRUE(DebugConsole::IsAtWork());
    StateManager::ChangeState<State::MonsterCollection>();
    ASSERT_TRUE(RunUntil([&] { return done; }));
    EXPECT_EQ(DataLayer::Instance()->UserGameData->lvl, 9);
    EXPECT_FALSE(DebugConsole::IsAtWork());
}

TEST_F(ConsoleTest, FightCommandWorksDuringAnotherFight) {
    player = TestPlayer::Experienced();
    StartGame();
    // Gives -1 while there is no combat system or no battle data, which can happen as one fight
    // replaces another. It can't be mistaken for 7 or 40.
    const auto battle = [] {
        const auto* fight = TagTeamCombatSystem::TypedInstance();
        return fight && fight->BattleData ? fight->BattleData->PID : -1;
    };
    // The second round starts battle 40 while battle 7 is still open; that is the case under test.
    for (const int pid : {7, 40}) {
        ASSERT_TRUE(Do("fight " + std::to_string(pid)));
        ASSERT_TRUE(RunUntil([&] { return battle() == pid; })) << pid;
        EXPECT_TRUE(BattlesDataTable::Instance()->GetEntry(pid))
            << "the battle's chapter must be loaded, or a victory wouldn't count";
    }
}

TEST_F(ConsoleTest, LessonOfTheMapEndsWhenAFightStarts) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::Map>();
    ASSERT_TRUE(TutorialSystem::Instance()->LoadTutorial("greeting", true));
    // The lesson's dialogue must be running before the fight starts, or the last check would pass
    // without any lesson to end.
    ASSERT_TRUE(RunUntil(&IsDialogueRunning));
    ASSERT_TRUE(Do("fight 7"));
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
    EXPECT_FALSE(IsDialogueOrTutorialRunning());
}

TEST_F(ConsoleTest, ClientAndServerAgreeAfterEachCommand) {
    player = TestPlayer::Experienced();
    StartGame();
    // Returns a function that reads the amount when it is called, so one table entry serves both
    // before and after the command. It copies kind and pid, which are gone once held has returned.
    const auto held = [](int kind, unsigned pid) {
        return [=] { return double(DataLayer::Instance()->UserCurrencyData->GetCurrency(kind, pid)); };
    };
    // Adds up one value over all records of a list, given as a pointer to a member of DataLayer.
    // The list is read afresh at each call. With a value of 1 the sum is the number of records, as
    // for "stash".
    const auto sum = [](auto list, auto value) {
        return [=] {
            double sum = 0;
            for (const auto& [id, record] : DataLayer::Instance()->*list) sum += double(value(*record));
            return sum;
        };
    };
    const auto monsters = [&](auto value) { return sum(&DataLayer::PlayerMonsterInitData, value); };
    const auto quests = sum(&DataLayer::PlayerQuests, [](const PlayerQuestData& quest) { return *quest.Progress; });
    const unsigned fire = ContentManaStoneData::GetManaStonePID(ElementType::Fire);
    // The entries run in this order on the same player, so each command meets what the earlier
    // ones left behind.
    const std::pair<const char*, std::function<double()>> commands[] = {
        {"stones Fire 50", held(ZXObjectType::ManaStone, fire)},
        {"runes RuneSpecialCharge 5",
         held(ZXObjectType::Rune, ContentRuneData::GetRunePID(RuneType::RuneSpecialCharge, ContentRarity::Common))},
        {"eggs", held(ZXObjectType::Egg, 572465059)},
        {"nest", sum(&DataLayer::PlayerIncubators, [](const auto&) { return 1; })},
        {"stash", sum(&DataLayer::PendingRewards, [](const auto&) { return 1; })},
        {"food", monsters([](const auto&) { return 1; })},
        {"food good", monsters([](const auto&) { return 1; })},
        {"grown", monsters([](const MonsterInitData& monster) { return *monster.lvl; })},
        {"shiny", monsters([](const MonsterInitData& monster) { return *monster.IsShiny; })},
        {"almost daily", quests},
        {"fresh daily", quests},
        {"almost weekly", quests},
        {"season 30", [] { return double(DataLayer::Instance()->PvPData->SeasonData.SeasonTrophies); }},
        {"broke", held(ZXObjectType::SoftCurrency, 0)}};
    for (const auto& [command, count] : commands) {
        const double before = count();
        ASSERT_TRUE(Do(command)) << command;
        // The count for "nest" goes through the incubator records, so their loading must be over
        // before anything is compared.
        ASSERT_TRUE(RunUntil([] { return DataLayer::Instance()->DataLoadFinished<PlayerIncubatorData>(); })) << command;
        ExpectServerInSync(command);
        // Tests for a difference, not for growth, since a command such as "broke" may lower its
        // amount.
        EXPECT_NE(count(), before) << command;
    }
    // Only the agreement of client and server is compared here. The check after the loop adds that
    // no command of either list has answered with its usage.
    for (const char* command : {"everything",
                                "creatures bosses",
                                "win 20 Hard",
                                "part open",
                                "part",
                                "chapter open",
                                "chapter",
                                "story",
                                "league SilverII",
                                "trophies 50",
                                "rivals",
                                "almost challenge",
                                "done",
                                "almost level",
                                "fresh weekly",
                                "fresh season",
                                "fresh challenge",
                                "fresh calendars",
                                "fresh arena",
                                "day 3",
                                "day back",
                                "fresh player"}) {
        ASSERT_TRUE(Do(command)) << command;
        ExpectServerInSync(command);
    }
    EXPECT_FALSE(Says("Usage: "));
}

TEST_F(ConsoleTest, LinkingAMadeUpAccountOffersItsSave) {
    DeveloperMode::Open();
    StartGame();
    const std::string before = OrvaneAccounts::UserID();
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    accounts->HandleFacebookClicked();
    ASSERT_TRUE(RunUntil([] { return engine::Finger::CanTap(engine::Object::Find("UseSave")); }));
    EXPECT_EQ(TextOf("Content"), "Level 12");
    accounts->CancelExisitingSave();
    accounts->HandleGoogleClicked();  // no player has this account yet
    EXPECT_TRUE(RunUntil([&] { return accounts->CurrentUserAccountType() == OrvaneAccounts::AccountType::Full; }));
    // Neither refusing the offered save nor linking the unused account may turn the player into
    // another one.
    EXPECT_EQ(OrvaneAccounts::UserID(), before);

    // These accounts and the switch below belong to no fixture object and would still be set in
    // the tests that follow.
    for (const char* company : {services::kGoogle, services::kFacebook})
        services::backend::SetProviderAccount(company, {});
    DeveloperMode::HasButtons = false;
}

TEST_F(ConsoleTest, MovedDateSurvivesAReload) {
    StartGame();
    const double now = TimerManager::GetTime();
    // The refused 30000 days must not move the clock, and the 3 days must outlast "again". The
    // expected shift is 3 * 86400 = 259200 seconds, with 100 to spare for the time the test takes.
    ASSERT_TRUE(Do("day 30000; day 3; again"));  // 30000 days are too many
    EXPECT_NEAR(TimerManager::GetTime() - now, 3 * 86400, 100);
    // Takes back the whole shift, not a single day, which would leave 172800 seconds.
    ASSERT_TRUE(Do("day back"));
    EXPECT_NEAR(TimerManager::GetTime() - now, 0, 100);
}

// The console of developers, as they use it.
#include "devtools/console/debug_console.h"

#include "core/clock/timer_manager.h"
#include "data/layer/data_layer.h"
#include "devtools/battle_cheats.h"
#include "devtools/developers_game.h"
#include "engine/ui/finger.h"
#include "game_test.h"
#include "persistence/fablecrest_orvane_accounts.h"
#include "services/backend.h"
#include "services/identity_provider.h"

using namespace game;

class ConsoleTest : public GameTest {
protected:
    static bool Do(const std::string& line) {
        bool done = false;
        DebugConsole::Instance()->Run(line, [&] { done = true; });
        return Run([&] { return done; });
    }
    static bool Says(std::string_view part) {
        return std::ranges::any_of(DebugConsole::Instance()->Lines(),
                                   [&](const std::string& line) { return engine::Contains(line, part); });
    }
};

TEST_F(ConsoleTest, ItCompletesAndExplains) {
    StartGame();
    DebugConsole& console = *DebugConsole::Instance();
    EXPECT_EQ(console.Choices("leve"), std::vector<std::string>{"level"});
    EXPECT_EQ(console.Choices("level 5; open monsterc"), std::vector<std::string>{"MonsterCollection"});
    EXPECT_GT(console.Choices("creature ").size(), 30u);
    console.Toggle();
    console.Type("open monst");
    console.Complete();
    TakePicture("console");
    console.Enter();
    ASSERT_TRUE(Run([] { return StateManager::IsState<State::MonsterCollection>(); }));
    console.Toggle();

    EXPECT_TRUE(Do("dance; level many; level; help league"));
    EXPECT_TRUE(Says("There is no 'dance'"));
    EXPECT_TRUE(Says("'many' is no whole number"));
    EXPECT_TRUE(Says("There is a word missing"));
    EXPECT_TRUE(Says("of the arena"));
    for (const char* command : {"win -1", "fight 99999", "battle -1"}) {
        EXPECT_TRUE(Do(command));
        EXPECT_TRUE(Says("It is: " + engine::Split(command, ' ').front())) << command;
    }
}

TEST_F(ConsoleTest, TheGameShowsWhatHasChanged) {
    StartGame();
    ASSERT_TRUE(Do("level 9; give SoftCurrency 500; creature tindersnap D 3; battle 7"));
    EXPECT_EQ(DataLayer::Instance()->UserGameData->lvl, 9);
    EXPECT_EQ(DataLayer::Instance()->UserGameData->ccb, 7);
    ASSERT_TRUE(Do("fight 7"));
    EXPECT_TRUE(StateManager::IsState<State::Battle>());
    ASSERT_TRUE(Run([] { return DebugConsoleBattleCheats::Instance()->CombatSystem() != nullptr; }));
    EXPECT_TRUE(Do("QueueSelfDmgEffects"));
    EXPECT_FALSE(Says("There is no 'QueueSelfDmgEffects'"));
    EXPECT_FALSE(Says("This does nothing yet"));
    EXPECT_TRUE(Do("KillRightTeam"));
    EXPECT_TRUE(Says("This does nothing yet"));
}

TEST_F(ConsoleTest, SomebodyMadeUpHasPlayedBefore) {
    DevelopersGame::Open();
    StartGame();
    const std::string before = OrvaneAccounts::UserID();
    auto* accounts = FablecrestOrvaneAccounts::TypedInstance();
    accounts->HandleFacebookClicked();
    ASSERT_TRUE(Run([] { return engine::Finger::CanTap(engine::Object::Find("UseSave")); }));
    EXPECT_EQ(TextOf("Content"), "Level 12");
    accounts->CancelExisitingSave();
    accounts->HandleGoogleClicked();  // nobody plays with that one yet
    EXPECT_TRUE(Run([&] { return accounts->CurrentUserAccountType() == OrvaneAccounts::AccountType::Full; }));
    EXPECT_EQ(OrvaneAccounts::UserID(), before);

    for (const char* company : {services::kGoogle, services::kFacebook}) services::backend::SetKnownPlayer(company, {});
    DevelopersGame::HasButtons = false;
}

TEST_F(ConsoleTest, AnotherDayStaysThroughAFreshStart) {
    StartGame();
    const double now = TimerManager::GetTime();
    ASSERT_TRUE(Do("day 30000; day 3; again"));  // the first is too far away
    EXPECT_NEAR(TimerManager::GetTime() - now, 3 * 86400, 100);
    ASSERT_TRUE(Do("day back"));
    EXPECT_NEAR(TimerManager::GetTime() - now, 0, 100);
}

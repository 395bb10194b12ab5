/*
 * Checks which features a player may open, depending on level, won battles, house and loading
 * state. The first test passes its own UserData and changes it step by step, so each expectation
 * builds on the progress made before it. The second leaves the user out, which makes the
 * controller read the DataLayer.
 */
#include "data/rules/feature_controller.h"

#include "content/config/client_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"
#include "engine/core/engine_test.h"

using namespace game;

using FeatureControllerTest = EngineTest;

TEST_F(FeatureControllerTest, FeaturesAreUnlockedByLevelBattlesAndHouse) {
    UserData user;
    const auto open = [&](Feature feature) { return FeatureController::IsFeatureUnlocked(feature, &user); };
    user.lvl = 5;
    // A value without a rule of its own, such as 99, counts as unlocked.
    EXPECT_TRUE(open(Feature::None) && open(Feature::LoadingArena) && open(Feature(99)));
    EXPECT_FALSE(open(Feature::PlayArena) || open(Feature::Hub) || open(Feature::Faction) || open(Feature::HardMode));
    user.lvl = 8;
    EXPECT_TRUE(open(Feature::PlayArena) && open(Feature::HardMode));
    EXPECT_FALSE(open(Feature::ExtremeMode));

    // Gold on Hard doesn't count: the battle must be won on Normal, where bronze is enough.
    user.SetBattleProgressBit(5, BattleTier::Hard, true, MedalQuality::Gold);
    EXPECT_FALSE(open(Feature::Hub) || open(Feature::Quests));
    user.SetBattleProgressBit(5, BattleTier::Normal, true, MedalQuality::Bronze);
    EXPECT_TRUE(open(Feature::Hub) && open(Feature::Shop) && open(Feature::Quests) && open(Feature::SeasonalEvents));
    // Moving the node past battle 5 locks the quests again, but not the seasonal events that
    // opened with them.
    Global::CConfig->QuestUnlockNode = 12;
    EXPECT_FALSE(open(Feature::Quests));
    EXPECT_TRUE(open(Feature::SeasonalEvents));
    user.faction = 1;
    EXPECT_TRUE(open(Feature::Faction));
}

TEST_F(FeatureControllerTest, EverythingIsLockedUntilThePlayerIsLoaded) {
    EXPECT_FALSE(FeatureController::IsFeatureUnlocked(Feature::None));
    DataLayer::Instance()->UserGameData = std::make_shared<UserData>();
    // The record alone isn't enough; the flag must be set too.
    EXPECT_FALSE(FeatureController::IsFeatureUnlocked(Feature::None));
    DataLayer::UserDataInitialised = true;
    EXPECT_TRUE(FeatureController::IsFeatureUnlocked(Feature::None));
    EXPECT_FALSE(FeatureController::IsFeatureUnlocked(Feature::Hub));
}

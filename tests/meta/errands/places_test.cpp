// Where errands lead while the story opens one place after the other.
#include "data/rules/feature_controller.h"
#include "game_test.h"
#include "meta/errands/errand.h"

namespace game {

class PlacesTest : public GameTest {
protected:
    static void WinUpTo(int battle) {
        for (int won = 0; won <= battle; ++won)
            DataLayer::Instance()->UserGameData->SetBattleProgressBit(won, BattleTier::Normal, true,
                                                                      MedalQuality::Bronze);
    }
};

TEST_F(PlacesTest, AnErrandLeadsNowhereBeforeItsPlaceOpens) {
    StartGame();
    struct Case {
        QuestType errand;
        State::Type place;
        int opens_with;
    };
    const Case cases[] = {
        {QuestType::DailySpin, State::DailyLogin(), 3},
        {QuestType::LevelUpMonsters, State::MonsterCollection(), 0},
        {QuestType::HatcheryHatch, State::Incubation(), 5},
        {QuestType::BuyDailyItem, State::Shop(), 5},
        {QuestType::UpgradeMonsters, State::Upgrade(), 5},
        {QuestType::FactionDonate, State::Conversion(), 5},
        {QuestType::DailyHatch, State::Gacha(), 8},
        {QuestType::CompleteDraftChallenge, State::TeamBuildingDrafts(), 27},
        {QuestType::CraftRunes, State::Crafting(), 30},
        {QuestType::DefeatMonsters, State::Map(), 0},
    };
    for (const int won : {0, 3, 4, 5, 8, 27, 30}) {
        WinUpTo(won);
        for (const Case& one : cases) {
            const bool is_open = won >= one.opens_with;
            EXPECT_EQ(FeatureController::IsPlaceOpen(one.place), is_open)
                << one.place.Name() << " after battle " << won;
            const bool at_market = one.errand == QuestType::DailySpin && won >= 5;
            EXPECT_EQ(GetScreenOf(one.errand), !is_open    ? State::Type()
                                               : at_market ? State::Type(State::Shop())
                                                           : one.place)
                << one.place.Name() << " after battle " << won;
        }
    }
}

}  // namespace game

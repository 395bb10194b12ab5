// What a creature can do, in words, and its info panel, with the content that ships.
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/rules/descriptions.h"
#include "engine/ui/scroll_view.h"
#include "game_test.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_info_panel.h"

using namespace game;

// Compares what the game says about creatures with expected words and numbers. One test turns
// modifier lines directly into sentences. The other two fill `player` before StartGame, open the
// collection and show a creature in the shared info panel. They call RunUntilCalm before reading
// the panel, so that it has settled by then.
TEST_F(GameTest, ASkillsSentenceSaysHowMuchAndForHowLong) {
    StartGame();
    using Type = ModifierType;
    constexpr auto kPercent = ModifierValueType::Percentage;
    // Values are fractions, so 0.25 reads as 25%, and a negative value turns "more" into "less".
    // The chance is already in percent, so 30 stays 30%. A lifetime of 1 is spelled "one turn",
    // and -1 gives "some turns" instead of a number.
    const std::pair<UtilityMethods::ModifierLine, const char*> cases[] = {
        {{.type = Type::Attack, .value = 0.25f, .lifetime = 2, .valueType = kPercent, .scopeType = ModifierScope::Team},
         "Its team has 25% more attack for 2 turns."},
        {{.type = Type::Attack,
          .value = -0.1f,
          .lifetime = 1,
          .valueType = kPercent,
          .scopeType = ModifierScope::OpposingTeam},
         "The enemies have 10% less attack for one turn."},
        {{.type = Type::Heal, .value = 0.05f, .lifetime = 3, .valueType = kPercent, .scopeType = ModifierScope::Team},
         "Heals its whole team by 5% each turn, 3 times."},
        {{.type = Type::OnHitEffect, .lifetime = -1, .chance = 30, .stringValue = "DoT"},
         "30% of its team's hits poison an enemy for some turns."},
    };
    for (const auto& [line, text] : cases) EXPECT_EQ(UtilityMethods::GetModifierSentence(line), text);
}

TEST_F(GameTest, TheRegisterCountsSpeciesAndTheInfoPanelShowsTheSpecialsLevel) {
    // Two of the three creatures share species 1, so the register must count 2 known species, not
    // 3.
    player.AddMonster(1, 25, MonsterGrade::B);
    player.AddMonster(1, 2);
    player.AddMonster(2, 2);
    StartGame();
    Open<State::MonsterCollection>();
    Press("Register");
    const size_t kinds = MonsterCollectionSystem::GetEncyclopediaList().size();
    EXPECT_EQ(TextOf("Known"), "2/" + std::to_string(kinds));

    const auto monster = MonsterCollection::Instance()->GetMonsterData(0);
    GlobalMonsterInfo::Panel()->Show(monster, MonsterInfoPanel::InfoState::MonsterCollection,
                                     InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
    RunUntilCalm();
    const int level = MonsterUpgradeDataTable::Instance()->GetSpecialAttackLevel(monster->Level, monster->Rarity);
    // If both levels were equal, the next check would also accept a panel that shows the
    // creature's own level.
    ASSERT_NE(level, monster->Level);
    EXPECT_TRUE(engine::Object::Find("Special")->Part<engine::Text>("Kind").Content().ends_with(std::to_string(level)));
}

TEST_F(GameTest, TheInfoPanelOpensWithItsSkillsScrolledToTheTop) {
    player = TestPlayer::Experienced();
    StartGame();
    Open<State::MonsterCollection>();
    const auto monsters = MonsterCollection::Instance()->GetMonstersList();
    const auto whale = std::ranges::find_if(
        monsters, [](const auto& monster) { return monster->BaseData->MonsterID == "merrowdeep"; });
    ASSERT_NE(whale, monsters.end());
    // The second round is the one that can find a kept position: the first leaves the list at the
    // bottom before the panel is hidden, so the panel must move it back to the top when it opens
    // again.
    for (int time = 0; time < 2; ++time) {
        GlobalMonsterInfo::Panel()->Show(*whale, MonsterInfoPanel::InfoState::MonsterCollection,
                                         InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
        RunUntilCalm();
        auto* skills = engine::Object::Find("Skills")->Get<engine::ScrollView>();
        EXPECT_FLOAT_EQ(skills->NormalizedPosition().y, 1);
        skills->SetNormalizedPosition({0, 0});
        EXPECT_FLOAT_EQ(skills->NormalizedPosition().y, 0) << "this test needs skills that are too long for the window";
        GlobalMonsterInfo::Panel()->Hide();
        RunUntilCalm();
    }
}

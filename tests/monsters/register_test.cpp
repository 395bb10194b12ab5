// The register of all creatures, with the content that ships.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "data/rules/lookup.h"
#include "game_test.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_info_panel.h"
#include "monsters/view/monster_tokens.h"

using namespace game;

TEST_F(GameTest, ManyTokensOfAKindCallItFromTheRegister) {
    player = MadeUpPlayer::Experienced();
    StartGame();
    const auto kinds = MonsterCollectionSystem::GetEncyclopediaList();
    const ContentMonsterData& kind = **std::ranges::find(kinds, ContentRarity::Mythical, &ContentMonsterData::Rarity);
    const int needed = MonsterTokens::RulesOf(kind.Rarity)->TokenRequiredToSummon;
    auto& calls = Answers(MSummonMonsterFromToken::SMsg{});
    Open<State::MonsterCollection>();
    DataLayer::Instance()->UserCurrencyData->AddMonsterToken(kind.PID, 2 * needed + 1);
    Press("Register");
    engine::Loop::RunFrames(60);
    TakePicture("register");

    Press("Monster" + std::to_string(kind.PID));
    engine::Loop::RunFrames(60);
    TakePicture("register_kind");
    ASSERT_TRUE(GlobalMonsterInfo::Panel()->InfoShowing);
    EXPECT_EQ(TextOf("Call"), "Call ×2");
    Press("Call");
    ASSERT_EQ(calls.Requests.size(), 1u);
    EXPECT_EQ(calls.Requests[0].MonsterPID, kind.PID);
    EXPECT_EQ(calls.Requests[0].Count, 2);
}

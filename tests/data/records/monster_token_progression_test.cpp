/*
 * Token counts are kept per difficulty and species, and stored as one text per difficulty with
 * entries like "7=4;". The tests go both ways: adding and writing, then reading a text with
 * damaged entries.
 */
#include "data/records/monster_token_progression.h"

#include <gtest/gtest.h>

#include "engine/base/log.h"
#include "engine/data/formats.h"

using namespace game;

TEST(MonsterTokenProgression, TokensAreCountedByBattleAndDifficulty) {
    MonsterTokenProgression tokens;
    tokens.AddMonsterToken({BattleTier::Hard, 7, 2});
    tokens.AddMonsterToken({BattleTier::Hard, 7, 2});
    // A tier outside the three stored ones is ignored, so it neither changes a count nor appears
    // in the text.
    tokens.AddMonsterToken({BattleTier(3), 7, 2});  // there is no such difficulty
    EXPECT_EQ(tokens.GetMonsterTokenCount(BattleTier::Hard, 7), 4);
    EXPECT_EQ(tokens.GetMonsterTokenCount(BattleTier::Normal, 7), 0);
    EXPECT_EQ(tokens.GetMonsterTokenCount(BattleTier(3), 7), 0);
    EXPECT_EQ(engine::ToJson(tokens), R"({"_monsterTokenProgressionT1":"","_monsterTokenProgressionT2":"7=4;",)"
                                      R"("_monsterTokenProgressionT3":""})");
}

TEST(MonsterTokenProgression, DamagedCountsAreReportedAndTheOthersRead) {
    engine::LogCapture log;
    // "x", "9" and "4=y" give one warning each. The empty piece between the last two semicolons
    // gives none, and reading goes on after a bad entry.
    const auto tokens =
        engine::FromJson<MonsterTokenProgression>(R"({"_monsterTokenProgressionT1":"12=3;x;9;4=y;15=1;;"})");
    EXPECT_EQ(tokens->GetMonsterTokenCount(BattleTier::Normal, 12), 3);
    EXPECT_EQ(tokens->GetMonsterTokenCount(BattleTier::Normal, 15), 1);
    EXPECT_EQ(tokens->GetMonsterTokenCount(BattleTier::Normal, 9), 0);
    EXPECT_EQ(log.Count(engine::LogLevel::Warning), 3);
}

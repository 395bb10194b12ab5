/*
 * Checks the text format in which rewards are stored, in both directions. Entries are separated by
 * bars or line breaks and their fields by commas, with the kind first. Reading either skips an
 * entry, keeps it or throws for the whole string, and the tests pin down which fault leads to
 * which. Creatures carry a further list separated by colons, which ends up as JSON in the reward's
 * metadata. The last tests cover rewards that depend on the season, the stash for creatures
 * without room, and rarities.
 */
#include "data/rules/reward_strings.h"

#include "content/catalogue/events.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/rules/rules_test.h"
#include "engine/base/text.h"

using namespace game;
using namespace game::UtilityMethods;

namespace {

class RewardStrings : public RulesTest {
protected:
    // Writes rewards like this: "SoftCurrency 100", "Egg 2 of 4711", "Key 3 (extra)".
    static std::string Read(std::string_view text) {
        // Id and metadata are written only when they are set, and a skipped entry leaves no trace,
        // so an empty string means that nothing was read.
        std::vector<std::string> rewards;
        for (const RewardData& reward : GetRewardsFromString(text, RewardSourceType::Shop)) {
            std::string line =
                std::string(ZXObjectType::ToString(reward.RewardType)) + " " + engine::ToText(reward.Quantity);
            if (reward.ObjectId != 0) line += " of " + engine::ToText(reward.ObjectId);
            if (!reward.RewardMetaData.empty()) line += " (" + reward.RewardMetaData + ")";
            rewards.push_back(line);
        }
        return engine::Join(rewards, ", ");
    }
    static std::shared_ptr<MonsterInitData> ReadMonster(std::string_view text) {
        const std::vector<RewardData> rewards = GetRewardsFromString(text, RewardSourceType::Shop);
        // Null unless the text gives exactly one reward, so a skipped creature can't be mistaken
        // for a default one.
        return rewards.size() == 1 ? RecordFromJson<MonsterInitData>(rewards[0].RewardMetaData) : nullptr;
    }
};

}  // namespace

TEST_F(RewardStrings, ValidEntriesAreParsedAndOthersSkipped) {
    // Spaces vanish even inside a number, and empty fields don't count. A third field becomes
    // metadata, but with a fourth both are dropped. 4294967295 is the largest 32-bit id. An id
    // that is no number skips the entry, except for MonsterToken, where unreadable numbers become
    // 0. An incubator's number is its id, and the quantity is 1. Names of kinds are
    // case-sensitive.
    const std::pair<const char*, const char*> cases[] = {
        {"", ""},
        {"SoftCurrency,100|HardCurrency,5", "SoftCurrency 100, HardCurrency 5"},
        {"SoftCurrency,100\r\nHardCurrency,5\n", "SoftCurrency 100, HardCurrency 5"},
        {" Soft Currency, 1 00 |", "SoftCurrency 100"},
        {"SoftCurrency,,5", "SoftCurrency 5"},
        {"Key,-3", "Key -3"},
        {"Key,3,extra", "Key 3 (extra)"},
        {"Key,3,a,b", "Key 3"},
        {"Egg,2,4294967295", "Egg 2 of 4294967295"},
        {"Consumable,2,x|Rune,1,-5|Key,1", "Key 1"},
        {"Incubator,7|Incubator,abc", "Incubator 1 of 7"},
        {"MonsterToken,3,12|MonsterToken,x,y", "MonsterToken 3 of 12, MonsterToken 0"},
        {"softcurrency,5|Chest,1|Nothing|,|Trophy|PlayerSP,3", ""},
        {"FactionToken", ""},  // skipped despite its missing number, because the player has no house
    };
    for (const auto& [text, expected] : cases) EXPECT_EQ(Read(text), expected) << text;

    // With a house the same kind of entry is no longer skipped.
    user().faction = 1;
    EXPECT_EQ(Read("FactionToken,5"), "FactionToken 5");
    const RewardData reward = GetRewardsFromString("Key,1", RewardSourceType::Quest, "Quest_7").at(0);
    EXPECT_EQ(reward.TrackingSource, RewardSourceType::Quest);
    EXPECT_EQ(reward.TrackingSourceData, "Quest_7");
}

TEST_F(RewardStrings, RewardsWithMissingOrWrongNumbersAreRefused) {
    // One faulty entry refuses the whole string, even after a valid "Key,1". A quantity must be a
    // whole number that fits an int, so 1.5 and 99999999999 both throw. For consumables a wrong
    // quantity or a missing id throws, while an unreadable id is only skipped, as seen above.
    for (const char* text :
         {"Key,1|SoftCurrency,lots", "SoftCurrency", "Consumable,2", "Consumable,x,5", "SoftCurrency,1.5",
          "SoftCurrency,99999999999", "MonsterToken,3", "Incubator", "Monster", "Monster,cat,5:2", "SeasonalBoost"})
        EXPECT_THROW(Read(text), std::invalid_argument) << text;
}

TEST_F(RewardStrings, CreaturesGetAGradeThatFitsTheirLevel) {
    MakeUpgrades();
    AddSpecies(1001);
    struct Case {
        const char* text;
        int level;
        MonsterGrade grade;
    };
    // The last field is level:grade, with grades counted from 0. If the level goes past the end of
    // its grade, the grade rises to the highest one whose end has been reached, and the level is
    // cut to that end: 25 with grade 0 becomes D_Plus at 20, and 99 becomes S at 90. Unreadable
    // numbers give level 1 and grade D.
    for (const auto& [text, level, grade] :
         {Case{"Monster,1001,5:2", 5, MonsterGrade::C}, Case{"Monster,1001,25:0", 20, MonsterGrade::D_Plus},
          Case{"Monster,1001,99:2", 90, MonsterGrade::S}, Case{"Monster,1001,999:0", 100, MonsterGrade::S_Plus},
          Case{"Monster,1001,x:y", 1, MonsterGrade::D}}) {
        const auto monster = ReadMonster(text);
        ASSERT_TRUE(monster) << text;
        EXPECT_EQ(monster->tid, 1001u);
        EXPECT_EQ(monster->lvl, level) << text;
        EXPECT_EQ(MonsterGrade(*monster->grd), grade) << text;
        EXPECT_FALSE(monster->IsShiny || monster->IsBoosted());
    }
    // The fourth part makes the creature shiny, in any case of letters. A single boost at the end
    // applies to attack, health and ability alike.
    const auto special = ReadMonster("Monster,1001,5:2:0:TRUE:0.25");
    EXPECT_TRUE(special->IsShiny);
    for (float boost : {*special->BoostAttack, *special->BoostHealth, *special->BoostAbility}) EXPECT_EQ(boost, 0.25f);

    // Creatures need exactly three fields. The first two entries lack the grade or the whole last
    // field, the third has one too many, and all are skipped without an exception.
    EXPECT_EQ(Read("Monster,1001|Monster,1001,5|Monster,1001,5:2,more"), "");
    EXPECT_EQ(Read("Monster,2002,5:2"), "Monster 1 of 2002");  // the reward is kept, but without the creature
    // Called directly like this, the function keeps level 99 although grade 0 ends at 10.
    EXPECT_EQ(GenerateMonsterInitialistionData(1001, 99, 0, true)->lvl, 99);
    EXPECT_EQ(GetMonsterRarity(1001), ContentRarity::Common);
    EXPECT_EQ(GetMonsterRarity(2002), ContentRarity::Invalid);
}

TEST_F(RewardStrings, RewardsAreWrittenAsTheyWereRead) {
    MakeUpgrades();
    AddSpecies(1001);
    // The texts are in the full form that the writer produces, with all seven parts for a
    // creature. A short form such as "5:2" would be read but written back longer, so it couldn't
    // be compared.
    for (const std::string text : {"SoftCurrency,100|Key,3,extra", "Egg,2,4294967295|MonsterToken,0,0|Incubator,7",
                                   "Monster,1001,5:2:0:True:0.25:0.1:0|Monster,1001,30:3:0:False:0:0:0"})
        EXPECT_EQ(GetRewardStringFromRewards(GetRewardsFromString(text, RewardSourceType::Shop)), text);
    EXPECT_EQ(GetRewardStringFromRewards({{.RewardType = ZXObjectType::Chest, .Quantity = 1}}), "Chest");
    // Without metadata only the species is left to write.
    EXPECT_EQ(GetRewardStringFromRewards({{.RewardType = ZXObjectType::Monster, .ObjectId = 2002}}), "Monster,2002");
}

TEST_F(RewardStrings, SeasonalRewardsExpireWithTheSeason) {
    // The call sets this to tell whether the result may be kept. It starts as false, so the first
    // check proves that it was written.
    bool can_cache = false;
    const auto read = [&](const char* text) {
        return GetRewardsFromString(text, can_cache, RewardSourceType::SeasonalEvent);
    };
    EXPECT_EQ(read("Key,1").size(), 1u);
    EXPECT_TRUE(can_cache);
    // Without an active event or a house both are empty, but that can change later, so even an
    // empty result must not be cached.
    for (const char* text : {"SeasonalBoost,10", "FactionToken,5"}) {
        EXPECT_TRUE(read(text).empty());
        EXPECT_FALSE(can_cache) << text << " depends on the player, and can change";
    }

    user().SeasonalEventData->ActiveSeasonalEvent = 5;
    // The event is active but not yet in the catalogue, so there is no end to take over and the
    // time stays 0.
    EXPECT_EQ(read("SeasonalSummon,10").at(0).RemovalTime, 0);
    Add<ContentSeasonalEventData>(5)._AvailableEnd = 1000;
    EXPECT_EQ(read("SeasonalSummon,10").at(0).RemovalTime, 1000);
    EXPECT_FALSE(can_cache);
}

TEST_F(RewardStrings, CreatureWithoutRoomGoesToTheStash) {
    const RewardData monster{.RewardType = ZXObjectType::Monster, .Quantity = 1};
    // The first argument is the number of creatures owned: with 299 of 300 places taken there is
    // still room for one.
    EXPECT_FALSE(GetPendingRewardFromMonster(299, monster));
    const auto pending = GetPendingRewardFromMonster(300, monster);
    ASSERT_TRUE(pending);
    EXPECT_EQ(pending->Message, "LOC_MONSTERCOLLECTIONFULL_TITLE");
    EXPECT_EQ(pending->PendingReward.RewardType, ZXObjectType::Monster);

    // No room is checked here: each reward is wrapped, whatever its kind, and gets an id of its
    // own.
    const auto several = GetPendingRewards({monster, {.RewardType = ZXObjectType::Key}}, "Sorry!");
    ASSERT_EQ(several.size(), 2u);
    EXPECT_EQ(several[1]->PendingReward.RewardType, ZXObjectType::Key);
    EXPECT_NE(*several[0]->PID, *several[1]->PID);
}

TEST_F(RewardStrings, RewardsHaveARarityForTheirCards) {
    // For eggs the rarity comes from the catalogue row, so a missing row throws. The other kinds
    // here get a fixed rarity and need no row.
    Add<ContentSubCurrencyData>(7).Rarity = ContentRarity::Mythical;
    EXPECT_EQ(GetRarity(ZXObjectType::Egg, 7), ContentRarity::Mythical);
    EXPECT_EQ(GetRarity(ZXObjectType::HardCurrency, 0), ContentRarity::Legendary);
    EXPECT_EQ(GetRarity(ZXObjectType::Key, 0), ContentRarity::Rare);
    EXPECT_EQ(GetRarity(ZXObjectType::Monster, 0), ContentRarity::Common);
    EXPECT_THROW(GetRarity(ZXObjectType::Egg, 8), std::out_of_range);
}

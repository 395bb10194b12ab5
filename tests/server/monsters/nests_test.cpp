// Tests of eggs in their nests, of crafting runes, and of creatures that move into a house.
#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/types/object_type.h"
#include "data/messages/cheats.h"
#include "data/messages/monsters.h"
#include "data/messages/shop.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/records/player_incubator_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_data.h"
#include "loot/rollable_managers.h"
#include "online/clock/internal_manager.h"
#include "online/clock/timer_manager.h"
#include "server/monsters/creature_test.h"

namespace game {

using Kind = ZXObjectType;

// The player has two nests, two eggs that take an hour, and 100 gems. Skipping an hour costs 60 gems.
class NestsTest : public CreatureTest {
protected:
    static constexpr unsigned kEgg = 5, kHatches = 3, kSlippers = 8, kFaction = 9;

    void SetUp() override {
        ServerTest::SetUp();
        auto& content = *ContentLayer::Instance();
        content.AddTable<ContentMonsterData>().Add(kHatches).Rarity = ContentRarity::Common;
        auto& egg = content.AddTable<ContentSubCurrencyData>().Add(kEgg);
        egg.SubCurrencyType = SubCurrencyType::Egg;
        // The kind in the reward text has to be the same as kHatches.
        egg.eggData = {.Reward = {.Reward = "Monster,3,1:0"}, .IncubationTime = 3600, .SellData = {.Soft = 50}};
        auto& slippers = content.AddTable<ContentBoosterData>().Add(kSlippers);
        // An EffectValue of 0.25 means that an egg needs a quarter of its time, so it ages four
        // seconds in each second. That lasts for 600 seconds.
        slippers.Type = BoosterType::HalfHatchingTime, slippers.EffectValue = 0.25f, slippers.TimeInSeconds = 600;
        slippers.Purchasable = true, slippers.CostType = Kind::HardCurrency;
        // With both bases at 1 the price is 60 gems for 3600 seconds, so the 100 gems pay for one
        // skip of a fresh egg but not for two.
        Global::GConfig->IncubateHCSkipCostBase.Base = 1;
        Global::GConfig->IncubateHCSkipCostExponential.Base = 1;
        EggHatchingRollableManager::Instance()->IsInitialised = true;
        Give({{.RewardType = Kind::Incubator, .Quantity = 2, .ObjectId = 1},
              {.RewardType = Kind::Egg, .Quantity = 2, .ObjectId = kEgg},
              {.RewardType = Kind::HardCurrency, .Quantity = 100}});
    }

    // Loads the record anew for each call, so a test sees what is stored after its last request.
    // The prefix game:: is needed because the fixture has a member of its own called Stored.
    template <class T>
    std::shared_ptr<game::Stored<T>> Record() {
        const PlayerRecords player(user);
        return Wait(player.LoadData<T>());
    }
    // The number is the place in the list, counted from 0, which the tests also use as the id of
    // the nest.
    std::shared_ptr<PlayerIncubatorData> IncubatorAt(size_t number) {
        return Record<PlayerIncubatorData>()->DataList.at(number);
    }
    // Expects that the request changes nothing.
    template <class M>
    void ExpectRefused(typename M::CMsg request) {
        // The text of three whole records is compared, so a spent gem, a missing egg, a changed
        // nest or a new creature would show.
        const auto all = [this] {
            return engine::ToJson(*Record<UserCurrencyData>()) + engine::ToJson(*Record<PlayerIncubatorData>()) +
                   engine::ToJson(*Record<MonsterInitData>());
        };
        const std::string before = all();
        Tell<M>(std::move(request));
        EXPECT_EQ(all(), before);
    }
    static void Later(double seconds) { TimerManager::InternalManager::Instance()->CurrentTime += seconds; }
    double Left(size_t incubator) { return std::round(IncubatorAt(incubator)->TimeRemaining()); }
};

TEST_F(NestsTest, AnEggHatchesInANest) {
    const auto begun = Ask<MBeginIncubation>({.IncubatorID = 1, .EggPID = kEgg});
    EXPECT_EQ(begun.EndTime, begun.StartTime + 3600);
    EXPECT_EQ(Has(Kind::Egg, kEgg), 1);
    // The refusals in turn: the nest is taken, there is no nest 7, the player has no such egg, the
    // egg isn't ready, and nest 0 is empty.
    ExpectRefused<MBeginIncubation>({.IncubatorID = 1, .EggPID = kEgg});
    ExpectRefused<MBeginIncubation>({.IncubatorID = 7, .EggPID = kEgg});
    ExpectRefused<MBeginIncubation>({.IncubatorID = 0, .EggPID = kEgg + 1});
    ExpectRefused<MEndIncubation>({.IncubatorID = 1});
    ExpectRefused<MEndIncubation>({.IncubatorID = 0});

    const auto skipped = Ask<MSkipIncubation>({.IncubatorID = 1});
    ASSERT_EQ(skipped.Results.size(), 1u);
    EXPECT_EQ(skipped.Results[0].Quantity, -60);
    EXPECT_TRUE(Ask<MSkipIncubation>({.IncubatorID = 1}).Results.empty())
        << "skipping costs nothing if the egg is ready";

    const auto hatched = Ask<MEndIncubation>({.IncubatorID = 1});
    EXPECT_EQ(engine::FromJson<MonsterInitData>(hatched.NewInitData)->tid, kHatches);
    EXPECT_EQ(Monsters().size(), 1u);
    EXPECT_FALSE(IncubatorAt(1)->InUse());
    EXPECT_EQ(Has(Kind::HardCurrency), 40);
}

TEST_F(NestsTest, InstantHatchingCostsGemsOutsideOfTutorials) {
    EXPECT_EQ(Ask<MInstantHatching>({.EggPID = kEgg}).Results.size(), 3u);
    EXPECT_EQ(Has(Kind::HardCurrency), 40);
    // An egg is left, but 40 gems don't pay the price of 60. Claiming a tutorial in the request
    // doesn't help.
    ExpectRefused<MInstantHatching>({.EggPID = kEgg});
    ExpectRefused<MInstantHatching>({.EggPID = kEgg, .TutorialSkip = true});  // no tutorial is running
}

// The slippers are a booster. No request is needed when it ends, because the game may be closed by then.
TEST_F(NestsTest, ABoosterMakesEggsHatchFasterAsLongAsItLasts) {
    Ask<MBeginIncubation>({.IncubatorID = 0, .EggPID = kEgg});
    Later(2000);
    Ask<MUserBoosterPurchase>({.BoosterPID = kSlippers});
    // After 2000 of the 3600 seconds 1600 were left. A quarter of that is 400, which fits into the
    // 600 seconds of the booster.
    EXPECT_EQ(Left(0), 400);
    ExpectRefused<MUserBoosterPurchase>({.BoosterPID = kSlippers});
    Ask<MBeginIncubation>({.IncubatorID = 1, .EggPID = kEgg});
    // The 600 seconds with slippers cover 2400 of the 3600. The other 1200 pass at normal speed,
    // which makes 600 + 1200 = 1800.
    EXPECT_EQ(Left(1), 1800) << "ten minutes with slippers count as forty";
    // These requests report both nests but leave the times alone, as the 100 seconds below show.
    for (const bool begins : {true, false})
        EXPECT_EQ(Ask<MIncubationHatchery2xBooster>({.IsBoosterActivated = begins}).Incubators.size(), 2u);
    Later(300);
    EXPECT_EQ(Left(0), 100);

    Ask<MUserDeactivateBoosterCheat>({.BoosterPID = kSlippers});
    // The remaining 100 seconds at four times the speed are 400 without the slippers. The egg in
    // nest 1 has aged 300 * 4 = 1200 seconds and needs the other 2400.
    EXPECT_EQ(Left(0), 400);
    EXPECT_EQ(Left(1), 2400);
    Ask<MSkipIncubation>({.IncubatorID = 1});
    Ask<MUserBoosterPurchase>({.BoosterPID = kSlippers});
    EXPECT_LE(Left(1), 0) << "an egg that is ready stays ready";
}

TEST_F(NestsTest, EggsAreSoldForCoinsIfTheContentAllowsIt) {
    for (const int count : {0, -1, 3}) ExpectRefused<MSellEggs>({.EggPID = kEgg, .EggCount = count});
    EXPECT_EQ(Ask<MSellEggs>({.EggPID = kEgg, .EggCount = 2}).Rewards.size(), 2u);
    EXPECT_EQ(Has(Kind::SoftCurrency), 100);
    // Gives an egg first, so that the refusal below can't come from a lack of eggs.
    Give({{.RewardType = Kind::Egg, .Quantity = 1, .ObjectId = kEgg}});
    const_cast<ContentSubCurrencyData*>(ContentLayer::GetDataObject<ContentSubCurrencyData>(kEgg))
        ->eggData.SellData.CanBeSold = false;
    ExpectRefused<MSellEggs>({.EggPID = kEgg, .EggCount = 1});
}

TEST_F(NestsTest, ThreeRunesBecomeABetterOne) {
    auto& runes = ContentLayer::Instance()->AddTable<ContentRuneData>();
    for (int strength = 0; strength < 3; ++strength) {
        auto& rune = runes.Add(20 + unsigned(strength));
        rune._Type = RuneType::RuneHealingSpawn, rune.Rarity = ContentRarity(strength);
    }
    Give({{.RewardType = Kind::Rune, .Quantity = 7, .ObjectId = 20}});
    using enum ContentRarity;
    const auto craft = [](ContentRarity rarity, int count) {
        return MCraftRune::CMsg{
            .DesiredType = RuneType::RuneHealingSpawn, .DesiredRarity = rarity, .DesiredQuantity = count};
    };
    // One rune takes three weaker ones, so a count of 3 would need nine of the seven owned. The
    // last count tests for overflow: 1431655766 * 3 = 4294967298, which wraps to 2 in 32 bits and
    // would look affordable.
    for (const int count : {-1, 0, 3, 1431655766}) ExpectRefused<MCraftRune>(craft(Uncommon, count));
    // The seven runes owned can only be made into Uncommon ones.
    for (const ContentRarity rarity : {Common, Rare, Legendary, Invalid}) ExpectRefused<MCraftRune>(craft(rarity, 1));
    Ask<MCraftRune>(craft(Uncommon, 2));
    EXPECT_EQ(Has(Kind::Rune, 20), 1);
    EXPECT_EQ(Has(Kind::Rune, 21), 2);
}

// The player has four creatures with a rune each, and joins a house only in the second half of the test.
TEST_F(NestsTest, RunesOfCreaturesGivenToAHouseAreReturnedForAPrice) {
    auto& rune = ContentLayer::Instance()->AddTable<ContentRuneData>().Add(21);
    rune._RemovalCostType = Kind::SoftCurrency, rune.RemovalCostValue = 40;
    ContentLayer::Instance()->AddTable<ContentFactionData>().Add(kFaction);
    const std::string monster = R"({"_mid":0,"_tid":3,"_lvl":1,"_grd":0,"_rune_1":21})";
    // The text has the id 0 for each creature, but the server gives out ids of its own, so they
    // become 0 to 3.
    for (int i = 0; i < 4; ++i) Give({{.RewardType = Kind::Monster, .Quantity = 1, .RewardMetaData = monster}});
    // This is enough to get exactly one rune back.
    Give({{.RewardType = Kind::SoftCurrency, .Quantity = 40}});
    // Creature 0 is the player's first one, which can't leave.
    ExpectRefused<MConvertMonsters>({.MonsterIDs = {0, 2}, .Option = DonationOption::DestroyRunes});

    // Creature 1 is named twice but leaves once, and the unknown 77 is skipped.
    const auto without_faction = Ask<MConvertMonsters>({.MonsterIDs = {1, 1, 77}, .Option = DonationOption::KeepRunes});
    EXPECT_EQ(without_faction.RemovedMonsterIDs, std::vector{1});
    EXPECT_EQ(Has(Kind::Rune, 21), 1);
    EXPECT_EQ(Has(Kind::FactionToken), 0);
    // The 40 coins are spent, so the rune of creature 2 can't be bought back.
    ExpectRefused<MConvertMonsters>({.MonsterIDs = {2}, .Option = DonationOption::KeepRunes});

    {
        const PlayerRecords player(user);
        Wait(player.LoadData<UserData>())->faction = kFaction;
        Wait(player.PushData());
    }
    // Destroying the runes is free, so this works without coins.
    EXPECT_EQ(Ask<MConvertMonsters>({.MonsterIDs = {2, 3}, .Option = DonationOption::DestroyRunes}).RunesDestroyed, 2);
    EXPECT_GT(Has(Kind::FactionToken), 1);
    EXPECT_GT(*Record<UserData>()->FactionTotalAdded, 0);
    EXPECT_EQ(*Record<UserData>()->monster_count, 1);
    EXPECT_EQ(Monsters().size(), 1u);
}

}  // namespace game

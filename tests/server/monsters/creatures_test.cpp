/*
 * Sends the server requests to summon creatures from tokens, equip runes, lock creatures and
 * record seen species, and checks the outcome in the replies and the stored records. Each test
 * starts from the same small content and belongings, which have to be there before the first
 * request. Requests that should succeed mostly go through Ask, which returns the reply, while
 * refusals go through a helper that looks at the records afterwards.
 */
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/messages/monsters.h"
#include "data/messages/player.h"
#include "data/records/user_data.h"
#include "server/monsters/creature_test.h"

namespace game {

// The player has ten tokens for creatures of kind 3, which cost five each, two different runes, and 50 coins.
class CreatureRequestsTest : public CreatureTest {
protected:
    static constexpr unsigned kKind = 3, kRune = 21, kOtherRune = 22;

    void SetUp() override {
        ServerTest::SetUp();
        ContentLayer::Instance()->AddTable<ContentMonsterData>().Add(kKind).Rarity = ContentRarity::Common;
        auto& rules = ContentLayer::Instance()->AddTable<ContentTokensData>().Add(1);
        rules.Rarity = "Common", rules.RarityEnum = ContentRarity::Common, rules.TokenRequiredToSummon = 5;
        auto& runes = ContentLayer::Instance()->AddTable<ContentRuneData>();
        // Getting either rune back costs 40 coins, so the 50 coins given below pay for one removal
        // and leave 10.
        for (const unsigned pid : {kRune, kOtherRune}) {
            auto& rune = runes.Add(pid);
            rune._RemovalCostType = ZXObjectType::SoftCurrency, rune.RemovalCostValue = 40;
        }
        MonsterUpgradeDataTable::Instance()->ConfigData.MonsterUpgradeData[ContentRarity::Common].MaxTotalRuneSlots = 2;
        Give({{.RewardType = ZXObjectType::MonsterToken, .Quantity = 10, .ObjectId = kKind},
              {.RewardType = ZXObjectType::Rune, .Quantity = 1, .ObjectId = kRune},
              {.RewardType = ZXObjectType::Rune, .Quantity = 1, .ObjectId = kOtherRune},
              {.RewardType = ZXObjectType::SoftCurrency, .Quantity = 50}});
    }

    // Compares only the number of creatures. A test whose request could touch tokens, runes or
    // coins checks those itself after the call.
    template <class M>
    void ExpectRefused(typename M::CMsg request) {
        const size_t before = Monsters().size();
        Tell<M>(std::move(request));
        EXPECT_EQ(Monsters().size(), before);
    }
};

TEST_F(CreatureRequestsTest, TokensGiveAsManyCreaturesAsTheyPayFor) {
    // Three creatures would cost 15 tokens, more than the ten owned. A negative count must not
    // turn the price into a gift.
    ExpectRefused<MSummonMonsterFromToken>({.MonsterPID = kKind, .MonsterRarity = "Common", .Count = 3});
    ExpectRefused<MSummonMonsterFromToken>({.MonsterPID = kKind, .MonsterRarity = "Common", .Count = -1});
    EXPECT_EQ(Has(ZXObjectType::MonsterToken, kKind), 10);

    const auto reply = Ask<MSummonMonsterFromToken>({.MonsterPID = kKind, .MonsterRarity = "Common", .Count = 2});
    // Two creatures and the price make three entries, with the price of 2 * 5 tokens last.
    ASSERT_EQ(reply.Rewards.size(), 3u);
    EXPECT_EQ(reply.Rewards.back().Quantity, -10);
    EXPECT_EQ(Has(ZXObjectType::MonsterToken, kKind), 0);
    EXPECT_EQ(Monsters().size(), 2u);
}

TEST_F(CreatureRequestsTest, GettingAnEquippedRuneBackCostsCoins) {
    Ask<MSummonMonsterFromToken>({.MonsterPID = kKind, .MonsterRarity = "Common", .Count = 1});
    const int id = Monsters()[0]->mid;
    EXPECT_EQ(Ask<MEquipRune>({.MonsterID = id, .DesiredRune = kRune}).Results.size(), 1u);
    EXPECT_EQ(Has(ZXObjectType::Rune, kRune), 0);

    // The old rune comes back, the new one is used up and 40 coins are paid, which makes three
    // results.
    const auto swap = Ask<MEquipRune>({.MonsterID = id, .DesiredRune = kOtherRune, .KeepRune = true});
    EXPECT_EQ(swap.Results.size(), 3u);
    EXPECT_EQ(Has(ZXObjectType::Rune, kRune), 1);
    EXPECT_EQ(Has(ZXObjectType::SoftCurrency), 10);
    EXPECT_EQ(*Monsters()[0]->rune_1, kOtherRune);

    // A client that doesn't know of the equipped rune can't destroy it.
    ExpectRefused<MEquipRune>({.MonsterID = id, .DesiredRune = kRune});
    // The rune named as broken is not the one in the slot, which is now kOtherRune.
    ExpectRefused<MEquipRune>({.MonsterID = id, .BrokenRune = kRune});
    EXPECT_EQ(*Monsters()[0]->rune_1, kOtherRune);

    // The player has too few coins to get the equipped rune back, and the creature has no third slot.
    ExpectRefused<MEquipRune>({.MonsterID = id, .KeepRune = true});
    // Slots count from 0 and MaxTotalRuneSlots is 2, so only 0 and 1 are valid here.
    ExpectRefused<MEquipRune>({.MonsterID = id, .DesiredRune = kRune, .RuneIndex = 2});
    EXPECT_EQ(*Monsters()[0]->rune_1, kOtherRune);
}

TEST_F(CreatureRequestsTest, LocksAndSeenSpeciesAreStored) {
    Ask<MSummonMonsterFromToken>({.MonsterPID = kKind, .MonsterRarity = "Common", .Count = 1});
    const int id = Monsters()[0]->mid;
    Tell<MLockMonster>({.MonsterID = id, .LockedState = true});
    // No creature has this id. The request must not disturb the lock of the one that exists.
    Tell<MLockMonster>({.MonsterID = id + 7, .LockedState = true});
    EXPECT_TRUE(*Monsters()[0]->IsLocked);

    // Species 70 lies beyond the first 64 bits, so the record has to hold more than one 64-bit
    // word. Species 5 is next to 4 and must stay unset.
    Tell<MEncyclopediaUpdate>({.MonsterPIDs = {4, 70}});
    const PlayerRecords player(user);
    const auto record = Wait(player.LoadData<UserData>());
    EXPECT_TRUE(record->encyclopediaSeen->GetBit(70));
    EXPECT_FALSE(record->encyclopediaSeen->GetBit(5));
}

}  // namespace game

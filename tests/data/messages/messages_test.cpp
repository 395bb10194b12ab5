#include <gtest/gtest.h>

// All headers together: this doesn't compile if two of them define the same message.
#include "core/messages/session.h"
#include "data/messages/arena.h"
#include "data/messages/battles.h"
#include "data/messages/cheats.h"
#include "data/messages/events.h"
#include "data/messages/monsters.h"
#include "data/messages/shop.h"

using namespace game;

TEST(Messages, IdTellsRequestAndReplyApart) {
    EXPECT_EQ(MessageID<MBattleResult::CMsg>(), "MBattleResult+CMsg");
    EXPECT_EQ(MessageID<MTime::SMsg>(), "MTime+SMsg");
}

// Senders don't fill in every value. For some of them, 0 would be wrong, so the definition has another default.
TEST(Messages, UnsetFieldsHaveFittingDefaults) {
    const MTime::CMsg question{.UserID = "me"};
    EXPECT_FALSE(question.ForceServerUpdate);

    EXPECT_EQ(MCheatCurrency::CMsg().Currency, -1);
    EXPECT_EQ(MDailyBonus::SMsg().MonsterMUID, -1);
    EXPECT_EQ(MUpgrade::SMsg().AttributeBoosted, MonsterAttribute::Max);
    EXPECT_EQ(MBattleDefeat::CMsg().FriendlingElement, ElementType::None);
    EXPECT_TRUE(MSumonChallengeEvent::CMsg().FromLastChance);
    EXPECT_FALSE(MPvPBattleResult::SMsg().GoldReward.has_value());
}

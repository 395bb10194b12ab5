// The hatcheries in the whole game: what the next creature costs, and that the player gets the one that he has seen.
#include <set>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/catalogue/items.h"
#include "content/global.h"
#include "core/clock/internal_manager.h"
#include "data/util/object_type.h"
#include "game_test.h"
#include "monsters/hatch/egg_hatch.h"
#include "monsters/hatch_system.h"
#include "monsters/monster_collection.h"
#include "persistence/orvane_accounts.h"
#include "rewards/gacha/gacha_content.h"
#include "rewards/gacha/gacha_system.h"
#include "rewards/reward_receiver.h"
#include "server/core/player_records.h"
#include "server/server_test.h"

using namespace game;

namespace {

using Kind = ZXObjectType;

class GachaTest : public GameTest {
protected:
    void SetUp() override {
        GameTest::SetUp();
        player.purse->SoftCurrency = 5000;
    }
    void Enter() {
        StartGame();
        Open<State::Gacha>();
        for (const auto* gacha : GachaSystem::GetAvailableGachas())
            (gacha->Type == GachaType::Daily ? village_ : gacha->Type == GachaType::Premium ? good_ : today_) = gacha;
        ASSERT_TRUE(village_ && good_);
    }
    static GachaSystem& System() { return *GachaSystem::Instance(); }
    static UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    static void Wait(double seconds) {
        const double until = engine::Clock::RealNow() + seconds;
        while (engine::Clock::RealNow() < until) engine::Loop::Step();
    }
    // Hatches what is pending, and comes back.
    static std::vector<unsigned> SeeItHatch() {
        EXPECT_TRUE(Run([] { return StateManager::IsState<State::Hatch>(); }));
        std::vector<unsigned> seen;
        for (const auto& monster : HatchSystem::Instance()->PendingMonsters) seen.push_back(monster->TID);
        EggHatch& scene = *HatchSystem::Instance()->EggHatchRef;
        EXPECT_TRUE(Run([&] {
            scene.Get<engine::TapToHurry>()->OnClick({});
            return scene.CanExitNow;
        }));
        scene.Exit();
        EXPECT_TRUE(Run([] { return StateManager::IsState<State::Gacha>() && !StateManager::IsChangingState(); }));
        return seen;
    }
    template <class T>
    static std::string OnServer() {
        const PlayerRecords server(OrvaneAccounts::UserID());
        const auto record = server.LoadData<T>();
        EXPECT_TRUE(Run([&] { return record.IsDone(); }));
        const std::string text = engine::ToJson(*record.Result());
        server.GiveUp();
        return text;
    }

    const ContentGachaData *village_ = nullptr, *good_ = nullptr, *today_ = nullptr;
};

}  // namespace

TEST_F(GachaTest, WhatIsSeenIsWhatThePlayerGets) {
    Enter();
    TakePicture("gacha_list");
    System().OpenGacha(*village_);
    Wait(1);
    TakePicture("gacha_one");
    const int before = DataLayer::Instance()->PlayerMonsters.Count();
    Press("Single");
    const std::vector<unsigned> seen = SeeItHatch();
    ASSERT_EQ(seen.size(), 1u);
    ASSERT_EQ(DataLayer::Instance()->PlayerMonsters.Count(), before + 1);
    EXPECT_EQ(MonsterCollection::Instance()->GetMonstersList().back()->TID, seen[0]);
    EXPECT_EQ(Purse().SoftCurrency, 5000) << "the first one of a day is free";
    EXPECT_EQ(engine::ToJson(Purse()), OnServer<UserCurrencyData>());
}

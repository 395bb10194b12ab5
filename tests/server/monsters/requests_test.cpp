// Random requests, as a faulty or modified client might send them: many of them make no sense. The server must do what
// the rules allow and refuse the rest. After each request, both sides must have the same records, and the player must
// not have more coins, runes or creatures than before.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/messages/monsters.h"
#include "data/monsters/auto_upgrade.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/lookup.h"
#include "engine/base/random.h"
#include "game_test.h"
#include "monsters/upgrade/upgrade_system.h"
#include "online/orvane_accounts.h"
#include "server/core/player_records.h"
#include "server/server_test.h"

namespace game {

// Sends a long series of random requests and compares the records of the server and the client
// after each one. SendOne builds a request from random ids, levels and runes, some of them valid
// and some not. Server and Client then turn the creatures, the purse and the creature count of
// their side into the same form, so that the test can compare them directly. Purse and Runes
// supply the totals that must not grow. All random values come from one generator with a fixed
// seed, so an added or removed Pick changes every request after it.
class RandomRequestsTest : public GameTest {
protected:
    engine::Random chance{20};
    // Both ends are included: Pick(0, 5) calls Next(0, 6), which excludes its upper end.
    int Pick(int from, int to) { return chance.Next(from, to + 1); }

    static const UserCurrencyData& Purse() { return *DataLayer::Instance()->UserCurrencyData; }
    int AnyID() {
        const auto all = MonsterCollection::Instance()->GetMonstersList();
        // One time in ten this is a number from -2 to 99, which may belong to no creature.
        // Otherwise it is the id of an owned creature, so the collection must not be empty.
        return Pick(0, 9) == 0 ? Pick(-2, 99) : int(*all[size_t(Pick(0, int(all.size()) - 1))]->MUID);
    }
    unsigned AnyRune() {
        const auto& runes = ContentLayer::GetTableContents<ContentRuneData>();
        // -1 gives 0, and 0 to 5 give the first to the sixth rune of the table. With 2, the loop
        // passes two entries and returns the third. The 7 at the end is reached only if the table
        // is shorter than that.
        int steps = Pick(-1, 5);
        if (steps < 0) return 0;
        for (const auto& [pid, rune] : runes)
            if (steps-- == 0) return rune->PID;
        return 7;
    }

    void SendOne() {
        const std::string user = OrvaneAccounts::UserID();
        const int id = AnyID();
        const auto monster = MonsterCollection::Instance()->GetMonsterData(id);
        // Runes have two of the six cases, so they are drawn twice as often as the others.
        switch (Pick(0, 5)) {
            case 0:
                // The current level is random and rarely true, while the desired one lies between
                // one below and two above the real level. Without a creature, fixed values fill
                // the request.
                return Dispatcher::Send(MLevelUp::CMsg{.UserID = user,
                                                       .MonsterID = id,
                                                       .CurrentLevel = Pick(-1, 60),
                                                       .DesiredLevel = monster ? monster->Level + Pick(-1, 2) : 3,
                                                       .Rarity = ContentRarity(Pick(0, 4)),
                                                       .Grade = monster ? int(*monster->Grade) : 0});
            case 1: {
                std::vector<int> helpers;
                const auto fitting = UpgradeSystem::Instance()->GetUpgradeMaterials(monster.get());
                // Up to three helpers are drawn independently. About one in four is any id at all,
                // so a helper can appear twice or be the creature that is to be upgraded.
                for (int i = Pick(0, 3); i > 0; --i)
                    helpers.push_back(fitting.empty() || Pick(0, 3) == 0
                                          ? AnyID()
                                          : int(*fitting[size_t(Pick(0, int(fitting.size()) - 1))]->MUID));
                return Dispatcher::Send(MUpgrade::CMsg{.UserID = user, .MonsterID = id, .MaterialMIDs = helpers});
            }
            case 2: {
                auto wish = UtilityMethods::GetAutoUpgradeMonsters().Materials;
                // Half of the time, an entry with two arbitrary materials is put into the plan
                // that the game itself proposes.
                if (Pick(0, 1) == 0) wish[id] = {AnyID(), AnyID()};
                // A plan with more than one entry is sent only one time in five. In the other
                // cases this round sends nothing.
                if (Pick(0, 4) > 0 && wish.Size() > 1) return;  // otherwise all creatures would soon be used up
                return Dispatcher::Send(MAutoUpgrade::CMsg{.UserID = user, .MonstersToUpgrade = wish});
            }
            case 3:
            case 4:
                return Dispatcher::Send(MEquipRune::CMsg{.UserID = user,
                                                         .MonsterID = id,
                                                         .DesiredRune = AnyRune(),
                                                         .RuneIndex = Pick(-1, 3),
                                                         .KeepRune = Pick(0, 1) == 0,
                                                         .BrokenRune = AnyRune()});
            default:
                // The client changes the lock before it tells the server.
                const bool locks = Pick(0, 3) == 0;
                if (monster) monster->InitData->IsLocked = locks;
                return Dispatcher::Send(MLockMonster::CMsg{.UserID = user, .MonsterID = id, .LockedState = locks});
        }
    }

    // The records are kept as JSON text, so a comparison covers all that is written there, and a
    // failure shows the differing values.
    struct Stored {
        std::string monsters, purse;
        int count;
    };
    static Stored Server() {
        static const auto load = [](PlayerRecords player) -> engine::Async<Stored> {
            Stored stored;
            for (const auto& monster : (co_await player.LoadData<MonsterInitData>())->DataList)
                stored.monsters += engine::ToJson(*monster) + "\n";
            stored.purse = engine::ToJson(*co_await player.LoadData<UserCurrencyData>());
            stored.count = (co_await player.LoadData<UserData>())->monster_count;
            // The records were only read, so the coroutine ends with Rollback and not with
            // PushData.
            player.Rollback();
            co_return stored;
        };
        const engine::Async<Stored> stored = load(PlayerRecords(OrvaneAccounts::UserID()));
        EXPECT_TRUE(RunUntil([&] { return stored.IsDone(); }));
        return stored.Result();
    }
    static Stored Client() {
        auto monsters = DataLayer::Instance()->PlayerMonsterInitData.List();
        // The server's list is compared in its stored order, so that order must be ascending by
        // mid as well.
        std::ranges::sort(monsters, {}, [](const auto& monster) { return *monster->mid; });
        Stored shown{"", engine::ToJson(Purse()), UtilityMethods::User()->monster_count};
        for (const auto& monster : monsters) shown.monsters += engine::ToJson(*monster) + "\n";
        return shown;
    }
    // Counts all runes, including those that creatures wear.
    static int Runes() {
        // A rune that moves between the purse and a creature leaves this sum unchanged. Empty
        // slots are null and add nothing.
        int count = 0;
        for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
            count += Purse().GetCurrency(ZXObjectType::Rune, rune->PID);
        for (const auto& monster : MonsterCollection::Instance()->GetMonstersList())
            for (const auto* rune : monster->Runes()) count += rune != nullptr;
        return count;
    }
};

TEST_F(RandomRequestsTest, RandomRequestsLeaveBothSidesEqualAndGainNothing) {
    player = TestPlayer::Experienced();
    StartGame();
    ASSERT_TRUE(RunUntil([] { return MonsterCollection::Instance()->Loaded(); }));
    auto& refused = *engine::Object::Create("Refusals", *engine::Scene::Boot())->Add<Received<MDBAccessError>>();
    // Creature 5 joins a team and creature 9 a PvP team. Both must survive the whole run, as must
    // creature 0.
    UtilityMethods::User()->UserTeamData.AddTeamMember(5, 0, 1, false);
    DataLayer::Instance()->PvPData->PvPTeamData.AddTeamMember(9, 0, 0, false);
    int done = 0;
    for (int i = 0; i < 500; ++i) {
        const int coins = Purse().SoftCurrency, runes = Runes(), monsters = UtilityMethods::User()->monster_count;
        const size_t refusals = refused.Messages.size();
        SendOne();
        const Stored server = Server();  // waits until the request has been handled
        // The server has finished by now, and the client gets two frames to take in the answer
        // before its records are read and the refusals are counted.
        engine::Loop::RunFrames(2);
        // Counts the rounds without a new refusal, which includes those in which SendOne sent
        // nothing.
        done += refused.Messages.size() == refusals;
        const Stored client = Client();
        ASSERT_EQ(server.monsters, client.monsters) << i;
        ASSERT_EQ(server.purse, client.purse) << i;
        ASSERT_EQ(server.count, client.count) << i;
        ASSERT_LE(Purse().SoftCurrency, coins);
        ASSERT_LE(Runes(), runes);
        ASSERT_LE(UtilityMethods::User()->monster_count, monsters);
    }
    // A server that refused everything would pass all the comparisons above, so both outcomes must
    // occur often.
    EXPECT_GT(done, 100);
    EXPECT_GT(refused.Messages.size(), 100u);
    for (const int kept : {0, 5, 9}) EXPECT_TRUE(MonsterCollection::Instance()->GetMonsterData(kept)) << kept;
}

}  // namespace game

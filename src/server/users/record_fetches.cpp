// The records that the client requests one by one. Those that the player doesn't have yet are created here.

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "data/records/monster_init_data.h"
#include "data/records/player_achievement_data.h"
#include "data/records/player_generator_data.h"
#include "data/records/player_incubator_data.h"
#include "data/records/player_pau_conversion_data.h"
#include "data/records/user_booster_data.h"
#include "data/records/user_challenge_event_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_daily_subscription_data.h"
#include "data/records/user_data.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_rewards.h"
#include "server/core/pages.h"
#include "server/factions/dev_server_faction.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

template <class M, class T>
Reply<M> Fetch(PlayerRecords player) {
    co_return typename M::SMsg{.Data = engine::ToJson(*co_await player.LoadData<T>())};
}

// Corrects a grade that doesn't exist. Otherwise the client would stop loading the collection at this creature.
void CorrectGrade(MonsterInitData& monster) {
    const int grade = std::clamp(*monster.grd, int(MonsterGrade::D), int(MonsterGrade::S_Plus));
    if (monster.grd != grade) monster.grd = grade;
}

// Frees nests whose eggs the content no longer has: these could never hatch. The player keeps the eggs, but only sees
// them if the content has them again.
void RemoveUnknownEggs(const PlayerRecords& player, const Stored<PlayerIncubatorData>& incubators,
                       UserCurrencyData& purse) {
    for (const auto& incubator : incubators.DataList) {
        if (!incubator->InUse() || ContentLayer::GetDataObject<ContentSubCurrencyData>(incubator->EggPID)) continue;
        const auto keep = [egg = *incubator->EggPID](UserCurrencyData& purse) {
            purse.AddSubCurrency<ContentSubCurrencyData>(egg, 1);
        };
        keep(purse);
        ChangeClientCopy(player, &DataLayer::UserCurrencyData, keep);
        incubator->EggPID = 0;
    }
}

}  // namespace

Reply<MUserCurrency> DevServerUsers::Serve(MUserCurrency::CMsg, PlayerRecords player) {
    return Fetch<MUserCurrency, UserCurrencyData>(player);
}
Reply<MUserBoosterData> DevServerUsers::Serve(MUserBoosterData::CMsg, PlayerRecords player) {
    return Fetch<MUserBoosterData, UserBoosterData>(player);
}
Reply<MUserDailySubscriptionData> DevServerUsers::Serve(MUserDailySubscriptionData::CMsg, PlayerRecords player) {
    return Fetch<MUserDailySubscriptionData, UserDailySubscriptionData>(player);
}
Reply<MUserChallengeEventData> DevServerUsers::Serve(MUserChallengeEventData::CMsg, PlayerRecords player) {
    return Fetch<MUserChallengeEventData, UserChallengeEventData>(player);
}
// Gives a first nest to players who have none: new ones, and those who began before the game had nests.
Reply<MUserIncubators> DevServerUsers::Serve(MUserIncubators::CMsg, PlayerRecords player) {
    // Before the content is loaded, every egg would seem to be gone from it, and would lose its nest.
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    const auto incubators = co_await player.LoadData<PlayerIncubatorData>();
    RemoveUnknownEggs(player, *incubators, *co_await player.LoadData<UserCurrencyData>());
    constexpr unsigned kFirstIncubator = ContentIncubatorData::FirstTID;
    if (incubators->DataList.empty() && ContentLayer::GetDataObject<ContentIncubatorData>(kFirstIncubator))
        co_await DevServerRewards::ApplyReward(
            player, {.RewardType = ZXObjectType::Incubator, .Quantity = 1, .ObjectId = kFirstIncubator});
    co_return MUserIncubators::SMsg{.Data = engine::ToJson(*incubators)};
}
Reply<MUserGenerators> DevServerUsers::Serve(MUserGenerators::CMsg, PlayerRecords player) {
    return Fetch<MUserGenerators, PlayerGeneratorData>(player);
}
Reply<MUserPAUConversion> DevServerUsers::Serve(MUserPAUConversion::CMsg, PlayerRecords player) {
    return Fetch<MUserPAUConversion, PlayerPAUConversionData>(player);
}

Reply<MUserAchievements> DevServerUsers::Serve(MUserAchievements::CMsg request, PlayerRecords player) {
    co_return PageOf<MUserAchievements>(*co_await player.LoadData<PlayerAchievementData>(), request.Index);
}

Reply<MUserMonsterCollection> DevServerUsers::Serve(MUserMonsterCollection::CMsg, PlayerRecords player) {
    const auto collection = co_await player.LoadData<MonsterInitData>();
    for (const auto& monster : collection->DataList) CorrectGrade(*monster);
    const auto user = co_await player.LoadData<UserData>();
    const int count = int(collection->DataList.size());
    if (user->monster_count != count) user->monster_count = count;
    co_return MUserMonsterCollection::SMsg{.Data = engine::ToJson(*collection), .TotalMonsterCount = count};
}

// The members and points of both houses, which all players share.
Reply<MGetFactionData> DevServerUsers::Serve(MGetFactionData::CMsg, PlayerRecords) {
    co_return MGetFactionData::SMsg{.Data = engine::ToJson(*co_await DevServerFaction::GetFactionData())};
}

}  // namespace game

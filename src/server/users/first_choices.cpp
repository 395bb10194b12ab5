// The choices of a new player: gender, first creature and house.

#include "content/catalogue/content_layer.h"
#include "content/catalogue/factions.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_data.h"
#include "data/rules/reward_strings.h"
#include "server/core/dev_server_rewards.h"
#include "server/factions/dev_server_faction.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

constexpr const char* kFirstTeam = "0,-1,-1|-1,-1,-1|-1,-1,-1";  // the starter has the id 0

// Returns the choice at `index`, or `other` if the screen has no such choice.
template <class T, size_t count>
T Chosen(const T (&choices)[count], int index, T other) {
    // The choices must be in the order of the screen's indexes. With three of them, 0 to 2 are
    // valid, and -1 or 3 gives the fallback.
    return index >= 0 && size_t(index) < count ? choices[index] : other;
}

// The starter is shiny, with the boosts of shiny creatures.
std::shared_ptr<MonsterInitData> MakeStarter(unsigned species) {
    const auto starter = UtilityMethods::GenerateMonsterInitialistionData(species, 1, 0, true);
    if (!starter) throw Refusal(ErrorType::InvalidMonsterReward);
    const auto& boosts = MonsterUpgradeDataTable::Instance()->ConfigData.MonsterShinyBoostByRarity;
    // All three boosts get the same value, looked up by rarity. A rarity without an entry gives 0.
    const float* boost = boosts.Find(UtilityMethods::GetMonsterRarity(species));
    starter->IsShiny = true;
    starter->IsLocked = true;
    starter->BoostAttack = starter->BoostHealth = starter->BoostAbility = boost ? *boost : 0;
    return starter;
}

}  // namespace

Reply<MUserSelection> DevServerUsers::Serve(MUserSelection::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    user->gender = Chosen({Gender::Female, Gender::Male}, request.GenderIndex, Gender::Invalid);
    co_return MUserSelection::SMsg{.Gender = user->gender};
}

Reply<MMonsterSelection> DevServerUsers::Serve(MMonsterSelection::CMsg request, PlayerRecords player) {
    const auto user = co_await player.LoadData<UserData>();
    const auto collection = co_await player.LoadData<MonsterInitData>();
    MMonsterSelection::SMsg reply;
    // The choice replaces the whole collection. A request that comes again later must not do that.
    if (user->starter_pid < 0 || !user->IsTutorialComplete(0)) {
        // The reply tells the client which creatures to remove, so their IDs are collected before
        // the list is cleared. The owned bits in the encyclopedia are cleared along with them.
        for (const auto& monster : collection->DataList) {
            reply.MonstersRemoved.push_back(monster->mid);
            reply.MonsterPIDsRemoved.push_back(monster->tid);
            user->encyclopediaOwned->ClearBit(int(*monster->tid));
        }
        collection->DataList.clear();
        user->monster_count = 0;

        // Index 0 gives species 2, index 1 species 0 and index 2 species 1. Any other index gives
        // species 0.
        const unsigned species = Chosen({2u, 0u, 1u}, request.MonsterIndex, 0u);
        // The finished creature travels in the reward as JSON, so that ApplyReward receives its
        // boosts and its shiny and locked flags.
        const SerialisableDataList<MonsterInitData> starter({MakeStarter(species)});
        reply.StartingMonsters = co_await DevServerRewards::ApplyReward(
            player, {.RewardType = ZXObjectType::Monster, .Quantity = 1, .RewardMetaData = engine::ToJson(starter)});
        user->starter_pid = int(species);
        user->FromTeamString(kFirstTeam);
    }
    // A request that comes after the choice and tutorial 0 are done gets here directly: it returns
    // the stored starter and team, and lists no removed creatures.
    reply.StarterPID = user->starter_pid;
    reply.Team = user->teams;
    co_return reply;
}

Reply<MFactionSelection> DevServerUsers::Serve(MFactionSelection::CMsg request, PlayerRecords player) {
    // Any index other than 0 means the second faction, even a negative one.
    const unsigned faction =
        request.FactionIndex == 0 ? ContentFactionData::FactionAPID : ContentFactionData::FactionBPID;
    (co_await player.LoadData<UserData>())->faction = faction;
    // The choice is pushed first: if that throws, the faction gets no new member.
    co_await player.PushData();
    // A faction that isn't in the content gets no member, but the record and the reply still name
    // it.
    if (ContentLayer::GetDataObject<ContentFactionData>(faction)) co_await DevServerFaction::AddFactionMember(faction);
    co_return MFactionSelection::SMsg{.FactionPID = faction};
}

}  // namespace game

// Cheats that give creatures, or change those that the player has.

#include "content/catalogue/monsters.h"
#include "content/catalogue/content_layer.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "engine/base/random.h"
#include "server/cheats/dev_server_cheats.h"
#include "server/core/dev_server_rewards.h"

namespace game {
namespace {

using Monsters = SerialisableDataList<MonsterInitData>;

constexpr size_t kBatchSize = 20;  // creatures

// Puts one or several creatures into a reward. Several in one reward are added even if the collection is full.
template <class Records>
RewardData Present(const Records& monsters) {
    return {.RewardType = ZXObjectType::Monster,
            .RewardMetaData = engine::ToJson(monsters),
            .TrackingSource = RewardSourceType::Cheats};
}

std::shared_ptr<MonsterInitData> Make(const ContentMonsterData& species, MonsterGrade grade) {
    return UtilityMethods::GenerateMonsterInitialistionData(species, 1, int(grade), false);
}

bool IsRareOrBetter(const ContentMonsterData& species) {
    return species.Rarity >= ContentRarity::Rare && species.Rarity <= ContentRarity::Mythical;
}

}  // namespace

// Sends a reply for each batch.
CheatReply<MCheatAllMonsters> DevServerCheats::Serve(MCheatAllMonsters::CMsg request, PlayerRecords player) {
    std::vector<const ContentMonsterData*> wanted;
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>())
        if (species->IsBoss == request.Bosses) wanted.push_back(species);
    for (size_t done = 0; done < wanted.size();) {
        Monsters batch;
        for (; done < wanted.size() && batch.DataList.size() < kBatchSize; ++done)
            batch.Add(Make(*wanted[done], MonsterGrade::D));
        MCheatAllMonsters::SMsg reply{.Results = {co_await DevServerRewards::ApplyReward(player, Present(batch))},
                                      .Remaining = int(wanted.size() - done)};
        if (reply.Remaining == 0) co_return reply;
        co_await player.PushData();
        Dispatcher::Send(std::move(reply));
    }
    co_return std::nullopt;
}

CheatReply<MCheatGetMonsters> DevServerCheats::Serve(MCheatGetMonsters::CMsg request, PlayerRecords player) {
    const auto* species = UtilityMethods::FirstRecord<ContentMonsterData>(
        [&](const ContentMonsterData& species) { return species.InterfaceName == request.Name; });
    if (!species) throw std::invalid_argument("there is no creature \"" + request.Name + "\"");

    const auto* table = MonsterUpgradeDataTable::Instance();
    int from = int(table->GetMinimumGradeForRarity(request.Rarity));
    int to = int(table->GetMaximumGradeForRatity(request.Rarity));
    // If the rarity doesn't have the requested grade, the player gets a creature of each grade that the rarity has.
    if (const int grade = int(request.Grade); from <= grade && grade <= to) from = to = grade;
    std::vector<RewardData> rewards;
    for (int copy = 0; copy < request.Count; ++copy)
        for (int grade = from; grade <= to; ++grade) rewards.push_back(Present(*Make(*species, MonsterGrade(grade))));
    co_return MCheatGetMonsters::SMsg{.Results = co_await DevServerRewards::ApplyRewards(player, std::move(rewards))};
}

// Gives creatures that upgrades can use up: all common species, or with Quality, the player's own species that are at
// least rare.
CheatReply<MCheatMaterialMonsters> DevServerCheats::Serve(MCheatMaterialMonsters::CMsg request, PlayerRecords player) {
    const auto owned = co_await player.LoadData<MonsterInitData>();
    const auto has = [&](unsigned pid) {
        return std::ranges::any_of(owned->DataList, [&](const auto& monster) { return monster->tid == pid; });
    };
    Monsters material;
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) {
        const bool is_material =
            request.Quality ? IsRareOrBetter(*species) && has(pid) : species->Rarity == ContentRarity::Common;
        if (!is_material) continue;
        for (const MonsterGrade grade : {MonsterGrade::D, MonsterGrade::D_Plus, MonsterGrade::C, MonsterGrade::C_Plus})
            for (int copy = 0; copy < 2; ++copy) material.Add(Make(*species, grade));
    }
    MCheatMaterialMonsters::SMsg reply;
    if (!material.DataList.empty()) reply.Results = {co_await DevServerRewards::ApplyReward(player, Present(material))};
    co_return reply;
}

// ---- Creatures that the player has ----

CheatReply<MCheatMonstersMaxLevel> DevServerCheats::Serve(MCheatMonstersMaxLevel::CMsg, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const MonsterUpgradeDataTable& grades = *MonsterUpgradeDataTable::Instance();
    for (const auto& monster : monsters->DataList) {
        const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(monster->tid);
        if (!species) continue;
        // With a grade that its rarity doesn't have, the creature would have no strength.
        const MonsterGrade grade = grades.ClampGradeForRatity(MonsterGrade::S, species->Rarity);
        monster->lvl = grades.GetMaxLevelForGrade(grade == MonsterGrade::S ? MonsterGrade::S_Plus : grade);
        monster->grd = int(grade);
    }
    co_return MCheatMonstersMaxLevel::SMsg();
}

// Changes nothing, because the rarity of a creature is that of its species.
CheatReply<MCheatMonstersMaxRarity> DevServerCheats::Serve(MCheatMonstersMaxRarity::CMsg, PlayerRecords player) {
    co_await player.LoadData<MonsterInitData>();
    co_return MCheatMonstersMaxRarity::SMsg();
}

CheatReply<MCheatPlus> DevServerCheats::Serve(MCheatPlus::CMsg, PlayerRecords player) {
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const auto user = co_await player.LoadData<UserData>();
    MCheatPlus::SMsg reply;
    for (const auto& monster : monsters->DataList) {
        if (engine::RandomDouble() >= 0.5) continue;
        monster->IsShiny = true;
        user->SetMonsterOwned(int(*monster->tid), true);
        reply.MIDs.push_back(monster->mid);
    }
    co_return reply;
}

}  // namespace game

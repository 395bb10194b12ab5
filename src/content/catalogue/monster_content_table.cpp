/*
 * Works out where each species can be found. PostLoad() starts a routine that waits until the
 * tables and managers it needs are ready, walks the hatcheries and drafts, and adds a mark to
 * ObtainedFrom for the species in their rewards. Then each species turns its marks into
 * LocationString. PostLoad() itself does not wait for this, so the texts may arrive later than the
 * table.
 */
#include "content/catalogue/monster_content_table.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/gachas.h"
#include "content/tables/subchapters_data_table.h"
#include "content/types/object_type.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_managers.h"

namespace game {
namespace {

template <class Manager>
bool IsReady() {
    // IsNull() is tested first, so that Instance() is not dereferenced before the manager exists.
    return !Manager::IsNull() && Manager::Instance()->IsInitialised;
}

// Returns the species of all creatures that the rewards may contain.
template <class Manager>
std::vector<unsigned> SpeciesIn(const RewardContainer& rewards) {
    std::vector<unsigned> species;
    if (rewards.RewardType == RewardType::Rollable) {
        if (const auto table = Manager::Instance()->GetTable(rewards.Reward))
            for (const auto& monster : table->template GetRollablesOfType<MonsterRollableObject>())
                species.push_back(monster->PID);
    } else {
        for (const RewardData& reward : rewards.GetRewards(RewardSourceType::Invalid))
            if (reward.RewardType == ZXObjectType::Monster) species.push_back(reward.ObjectId);
    }
    return species;
}

}  // namespace

void MonsterContentTable::PostLoad() {
    ContentLayer::Instance()->Start(SetupLocationInfo());
}

engine::Routine MonsterContentTable::SetupLocationInfo() {
    co_await engine::Until([] {
        return !SubchaptersDataTable::IsNull() && SubchaptersDataTable::Instance()->IsLoaded &&
               ContentLayer::IsTableLoaded<ContentGachaData>() && ContentLayer::IsTableLoaded<ContentTBDraftData>() &&
               IsReady<TeamBuildingRollableManager>() && IsReady<GachaRewardsRollableManager>();
    });
    for (const auto& [pid, gacha] : ContentLayer::GetTableContents<ContentGachaData>())
        if (gacha->StandardRoll.Reward.RewardType == RewardType::Rollable)
            AddPlace("Gacha", pid, SpeciesIn<GachaRewardsRollableManager>(gacha->StandardRoll.Reward));
    for (const auto& [pid, draft] : ContentLayer::GetTableContents<ContentTBDraftData>())
        if (draft->Available()) AddPlace("Draft", pid, SpeciesIn<TeamBuildingRollableManager>(draft->Reward));
    // Has to come last, since it reads the ObtainedFrom that both loops extend.
    for (const auto& [pid, monster] : ContentData) monster->ProcessLocationString();
}

// Adds, for example, "Gacha|12|" for hatchery 12, once per species even if the rewards repeat it.
// The closing bar keeps 1 from matching inside 12 in that test. A PID without a species is
// skipped.
void MonsterContentTable::AddPlace(std::string_view kind, unsigned place, const std::vector<unsigned>& species) const {
    const std::string text = std::string(kind) + "|" + std::to_string(place) + "|";
    for (const unsigned pid : species)
        if (const ContentMonsterData* monster = GetObject(pid);
            monster && !engine::Contains(monster->ObtainedFrom, text))
            monster->ObtainedFrom += text;
}

}  // namespace game

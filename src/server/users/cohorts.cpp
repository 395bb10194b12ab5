// Assigns players to random groups, to compare variants of the game. A player stays in a group as long as it exists.

#include <algorithm>

#include "content/loader/data_loader.h"
#include "data/records/cohort_data.h"
#include "data/records/user_data.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "server/users/dev_server_users.h"

namespace game {
namespace {

using Membership = std::shared_ptr<PlayerCohortData>;
using Memberships = SerialisableDataList<PlayerCohortData>;

// Draws a group by weight. Returns an empty name if all weights are 0; then the next login draws again.
std::string DrawGroup(const CohortInfo& cohort) {
    // The weights needn't add up to 100. With 50, 30 and 20, a place of 65 lies beyond the first
    // sum, 50, but within the second, 80, so the second group is drawn.
    float total = 0;
    for (const CohortGroup& group : cohort.Groups) total += group.Percentage;
    const float place = engine::RandomFloat(0, total);
    // This also keeps a first group with weight 0 from being drawn, since its sum of 0 would reach
    // a place of 0.
    if (place <= 0) return "";
    float sum = 0;
    for (const CohortGroup& group : cohort.Groups)
        if ((sum += group.Percentage) >= place) return group.GroupName;
    return cohort.Groups.back().GroupName;
}

}  // namespace

Reply<MUserCohorts> DevServerUsers::Serve(MUserCohorts::CMsg, PlayerRecords player) {
    const auto rows = co_await DataLoader::Instance()->StreamJsonDataAsync<SerialisableDataList<CohortRawData>>(
        "config/cohorts.json");
    const CohortData all(rows->DataList);
    const auto user = co_await player.LoadData<UserData>();

    Memberships added, changed;
    // A player whose group still exists in the cohort keeps it, even if the weights have changed.
    // Only a missing membership or a group that is gone leads to a draw.
    for (const CohortInfo& cohort : all.Cohorts) {
        const auto is_in = [&](const Membership& member) { return member->CohortName == cohort.CohortName; };
        const auto held = std::ranges::find_if(user->CohortData, is_in);
        if (held == user->CohortData.end()) {
            const auto member = user->CohortData.emplace_back(NewRecord<PlayerCohortData>());
            member->CohortName = cohort.CohortName;
            member->CohortValue = DrawGroup(cohort);
            added.Add(member);
        } else if (!engine::Contains(cohort.Groups, *(*held)->CohortValue, &CohortGroup::GroupName)) {
            (*held)->CohortValue = DrawGroup(cohort);
            changed.Add(*held);
        }
    }

    MUserCohorts::SMsg reply = {.NewCohorts = engine::ToJson(added), .ChangedCohorts = engine::ToJson(changed)};
    // The condition also collects the names for the reply, which works because erase_if calls it
    // once for each membership. If a cohort leaves the file and returns later, the player draws
    // again, as the old membership is gone.
    std::erase_if(user->CohortData, [&](const Membership& member) {
        if (engine::Contains(all.Cohorts, *member->CohortName, &CohortInfo::CohortName)) return false;
        reply.RemovedCohorts.push_back(member->CohortName);
        return true;
    });
    co_return reply;
}

}  // namespace game

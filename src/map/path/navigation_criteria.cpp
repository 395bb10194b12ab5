/*
 * Turns text into a condition and checks it against the battle progress of the current user.
 */
#include "map/path/navigation_criteria.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"

namespace game {

std::unique_ptr<PathNavigationCriteria> PathNavigationCriteria::Parse(std::string_view text) {
    // Empty pieces are dropped, so "NodePassed|" has one piece and gives null, while
    // "NodePassed|abc" has two and gives a condition that is never met.
    const std::vector<std::string> pieces = engine::Split(text, '|', engine::Empty::Drop);
    if (pieces.size() != 2) return nullptr;
    const auto type = engine::ParseEnum(pieces[0], PathCriteriaType::Invalid);
    return type == PathCriteriaType::NodePassed ? std::make_unique<NavCriteriaNodePassed>(type, pieces[1]) : nullptr;
}

NavCriteriaNodePassed::NavCriteriaNodePassed(PathCriteriaType type, std::string parameters)
    : PathNavigationCriteria(type, std::move(parameters)),
      NodeIndex(engine::ParseNumber<int>(Parameters).value_or(-1)) {}

bool NavCriteriaNodePassed::IsCriteriaMet() const {
    const std::shared_ptr<UserData> user = UtilityMethods::User();
    if (NodeIndex == -1 || !user) return false;
    // The last argument depends on the index: if StartingSidePathID were 100, node 37 would pass
    // true and node 120 false.
    return user->GetBattleProgressBit(NodeIndex, user->CurrentBattleTier(),
                                      NodeIndex < Global::GConfig->StartingSidePathID);
}

}  // namespace game

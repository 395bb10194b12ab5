#pragma once
// Conditions for passing a node of the map, in addition to those for opening it. The table of nodes can have them as
// text: "NodePassed|37".

#include <memory>
#include <string>
#include <string_view>

#include "engine/data/enums.h"

namespace game {

DESCRIBED_ENUM(PathCriteriaType, Invalid, NodePassed)

class PathNavigationCriteria {
public:
    PathNavigationCriteria(PathCriteriaType type, std::string parameters)
        : CriteriaType(type), Parameters(std::move(parameters)) {}
    virtual ~PathNavigationCriteria() = default;

    // Returns null for an empty text or an unknown condition.
    static std::unique_ptr<PathNavigationCriteria> Parse(std::string_view text);

    virtual bool IsRelatedNode(int nodeIndex) const { return false; }  // whether a victory there can change the result
    virtual bool IsCriteriaMet() const = 0;

    const PathCriteriaType CriteriaType;
    const std::string Parameters;
};

// Met if a battle is won at the current difficulty.
class NavCriteriaNodePassed final : public PathNavigationCriteria {
public:
    NavCriteriaNodePassed(PathCriteriaType type, std::string parameters);

    bool IsRelatedNode(int nodeIndex) const override { return nodeIndex == NodeIndex; }
    bool IsCriteriaMet() const override;

    const int NodeIndex;  // -1 if the parameter is no number; then the condition is never met
};

}  // namespace game

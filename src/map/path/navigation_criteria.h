#pragma once
// What the player must have done before he may pass somewhere on the map, beside what opens a node. The table of nodes
// says it in a text: "NodePassed|37".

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

    // Null for an empty text, and for one that asks for nothing known.
    static std::unique_ptr<PathNavigationCriteria> Parse(std::string_view text);

    virtual bool IsRelatedNode(int nodeIndex) const { return false; }  // winning there may change the answer
    virtual bool IsCriteriaMet() const = 0;

    const PathCriteriaType CriteriaType;
    const std::string Parameters;
};

// A battle is won at the present difficulty.
class NavCriteriaNodePassed final : public PathNavigationCriteria {
public:
    NavCriteriaNodePassed(PathCriteriaType type, std::string parameters);

    bool IsRelatedNode(int nodeIndex) const override { return nodeIndex == NodeIndex; }
    bool IsCriteriaMet() const override;

    const int NodeIndex;  // -1 when the parameter is no number: then it is never met
};

}  // namespace game

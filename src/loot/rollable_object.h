#pragma once
// What a roll of a loot table yields. An object that stands for rewards converts itself.

#include <memory>
#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

enum class RewardSourceType;
struct RewardData;

class RollableObjectBase {
public:
    virtual ~RollableObjectBase() = default;
    DESCRIBE(RollableObjectBase)
};
using Rollables = std::vector<std::shared_ptr<RollableObjectBase>>;

class IRewardConverter {
public:
    virtual ~IRewardConverter() = default;
    virtual RewardData ToReward(RewardSourceType source, const std::string& sourceData) = 0;
};

class IRewardListConverter {
public:
    virtual ~IRewardListConverter() = default;
    virtual std::vector<RewardData> ToRewardList(RewardSourceType source, const std::string& sourceData) = 0;
};

// Names the chest in which the other rewards are shown.
class ChestReferenceRollableObject : public RollableObjectBase {
public:
    std::string Value;
    DESCRIBE(ChestReferenceRollableObject, base(RollableObjectBase), fields(Value))
};

}  // namespace game

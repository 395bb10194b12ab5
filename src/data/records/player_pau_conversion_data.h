#pragma once
// Counters of what the player does. Offers in the shop can depend on them.

#include "core/record/data_object.h"

namespace game {

enum class PAUConversionCondition {
    Invalid = -1,
    PlayForXSeconds,
    ReturnAfterXSeconds,
    PlayForXSessions,
    NoPremiumGachaAfterXSessions,
    NoBattleConsumablesAfterXBattles,
    TotalRealMoneySpent,
    HighestRealMoneyPurchaseValue,
    CompletedBattle
};
DESCRIBE_ENUM(PAUConversionCondition, Invalid, PlayForXSeconds, ReturnAfterXSeconds, PlayForXSessions,
              NoPremiumGachaAfterXSessions, NoBattleConsumablesAfterXBattles, TotalRealMoneySpent,
              HighestRealMoneyPurchaseValue, CompletedBattle)

class PlayerPAUConversionData final : public ListDataObject<PlayerPAUConversionData> {
public:
    Property<PAUConversionCondition> Condition{this, "Condition"};
    Property<int> Value{this, "Value"};

    // Rows store the name of the condition. A name that no longer exists is read as Invalid.
    std::string DBKey() const override;
    engine::Json ToDBDictionary() const override;
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override;

    DESCRIBE(PlayerPAUConversionData, required(Condition, "_Condition"), required(Value, "_Value"))
};

}  // namespace game

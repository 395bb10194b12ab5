/*
 * Describes each hatchery as plain data. It has two rolls, and each roll bundles a reward with its
 * own ticket price, standard price and reroll price. After the table of species has loaded,
 * StandardRoll.Reward tells which creatures a hatchery gives, and InterfaceName goes into their
 * location texts; MultiRoll plays no part in that.
 */
#pragma once
// The hatcheries, where players get creatures for tickets, coins or gems.

#include "content/catalogue/content_data_object.h"
#include "content/catalogue/generic_conditional.h"
#include "loot/reward_container.h"

namespace game {

DESCRIBED_ENUM(GachaType, Daily, Premium, Faction, Weekly, Elemental)

class ContentGachaData : public ContentDataObject {
public:
    struct TicketPurchaseCost {
        unsigned CostType = 0;  // the PID of the ticket
        int CostValue = 0;
        DESCRIBE(ContentGachaData::TicketPurchaseCost, fields(CostType, CostValue))
    };
    // Has the same field names as TicketPurchaseCost, but CostType is a kind of object here and
    // the PID of one record there, so the numbers are not interchangeable.
    struct PurchaseCost {
        int CostType = 0;  // a ZXObjectType
        int CostValue = 0;
        DESCRIBE(ContentGachaData::PurchaseCost, fields(CostType, CostValue))
    };
    struct GachaRollData {
        RewardContainer Reward;
        TicketPurchaseCost TicketCost;
        PurchaseCost StandardCost, RerollCost;
        std::string RollLabel, RollInfo;  // text ids
        DESCRIBE(ContentGachaData::GachaRollData,
                 fields(Reward, TicketCost, StandardCost, RerollCost, RollLabel, RollInfo))
    };
    struct PreviewMonster {
        unsigned PID = 0;
        MonsterGrade DisplayGrade{};
        DESCRIBE(ContentGachaData::PreviewMonster, fields(PID, DisplayGrade))
    };

    GachaType Type = GachaType::Premium;
    std::string InterfaceDescription;
    GachaRollData StandardRoll, MultiRoll;  // for one creature, and for several
    std::vector<PreviewMonster> PreviewMonsters;
    std::vector<DayOfWeek> ActiveDaysOfWeek;
    std::vector<ElementType> IncludedElements;  // only for the type Elemental
    int RerollCostType = 0;                     // a ZXObjectType
    int RerollCostValue = 0;
    // By default the start lies after the end, so no moment falls between them; a record has to
    // set both to describe a period.
    double FreeFrom = std::numeric_limits<double>::max(), FreeUntil = 0;
    bool PremiumEffect = false;  // its panel glitters
    // Without entries this is an AND over an empty list, which holds.
    MultiConditional Conditional;

    DESCRIBE(ContentGachaData, base(ContentDataObject),
             fields(Type, InterfaceDescription, StandardRoll, MultiRoll, PreviewMonsters, ActiveDaysOfWeek,
                    RerollCostType, RerollCostValue, FreeFrom, FreeUntil, PremiumEffect, IncludedElements, Conditional))
};

}  // namespace game

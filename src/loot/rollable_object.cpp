/*
 * Runs the conditions of objects and computes the amounts they yield.
 */
#include "loot/rollable_object.h"

#include "engine/base/number.h"
#include "loot/rollable_conditional.h"
#include "loot/rollable_kinds.h"

namespace game {

REGISTER(IntegerRollableObject, StringRollableObject, IntegerRangeRollableObject, NullRollableObject,
         TableReferenceRollableObject, ChestReferenceRollableObject)

void RollableObjectBase::CheckConditionals() {
    // A later condition sees what the earlier ones have changed.
    for (const auto& conditional : Conditionals)
        if (conditional) conditional->CheckCondition(*this);
}

int RollableObjectBase::DrawBetween(int least, int most) const {
    // The upper limit of Next is excluded, hence the + 1: limits of 2 and 4 give 2, 3 or 4.
    return RNG ? RNG->Next(least, most + 1) : engine::RandomInt(least, most + 1);
}

int EffectiveQuantity(int quantity, float multiplier, int most) {
    // 5 * 0.5 is 2.5 and becomes 2.
    const int effective = engine::RoundToInt(multiplier * float(quantity));
    if (effective < 0) return 0;
    return most != 0 && effective > most ? most : effective;
}

ContentPIDRollableResult ContentPIDRollableObject::Value() const {
    return {PID, engine::RoundToInt(QuantityMultiplier * float(Quantity()))};
}

int ContentPIDRangeRollableObject::GetValueInRange() const {
    // The limits are rounded before the draw: 1 to 3 with a multiplier of 1.5 becomes 2 to 4.
    return DrawBetween(engine::RoundToInt(QuantityMultiplier * float(QuantityMin)),
                       engine::RoundToInt(QuantityMultiplier * float(QuantityMax)));
}

}  // namespace game

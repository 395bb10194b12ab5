/*
 * Decides on the first update, not earlier, whether the object stays active.
 */
#include "content/catalogue/enable_via_cohort.h"

namespace game {

REGISTER(EnableViaCohort)

void EnableViaCohort::Update() {
    Initialised = true;
    SetEnabled(false);
    GetObject()->SetActive(cohortConditional.CheckCondition());
}

}  // namespace game

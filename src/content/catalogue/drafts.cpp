/*
 * Turns the text fields of drafts and challenges into PIDs and parsed conditions, and limits a
 * challenge's team to one to three creatures.
 */
#include "content/catalogue/drafts.h"

#include <algorithm>

#include "content/util/parsing.h"

namespace game {

REGISTER(ContentTBDraftData, ContentTBChallengeData)

void ContentTBDraftData::OnPreProcess() {
    TakePID(PID_STR);
    ChallengePIDS = UtilityMethods::SplitToUInts(ChallengePIDS_STR, '|');
}

void ContentTBChallengeData::OnPreProcess() {
    TakePID(PID_STR);
    MonstersRequired = std::clamp(MonstersRequired, 1, 3);
    ResetParams();
}

}  // namespace game

#pragma once
// Messages about drafts, in which the player gives away teams of creatures for rewards.

#include <optional>

#include "core/messages/define.h"
#include "data/records/set_data.h"
#include "data/records/user_data.h"

namespace game {

// clang-format off

MESSAGE(MSubmitTeam,
    REQUEST(std::vector<int> MonsterIDs; unsigned DraftPID = 0, ChallengePID = 0; DonationOption Option = {};)
    REPLY(
        std::vector<int> RemovedMonsterIDs;
        unsigned ChallengePID = 0, DraftPID = 0;
        bool DraftFinished = false;
        std::vector<SetData> Results;
        std::vector<RewardData> RuneResults;
        DonationOption Option = {};
        int RunesDestroyed = 0;
        std::optional<DraftCompleteData> CompletedDraftData;))

MESSAGE(MSubmitTeamCheat,
    REQUEST(std::vector<int> MonsterIDs; unsigned DraftPID = 0, ChallengePID = 0; DonationOption Option = {};)
    REPLY(
        std::vector<int> RemovedMonsterIDs;
        unsigned ChallengePID = 0, DraftPID = 0;
        bool DraftRemoved = false;
        std::vector<SetData> Results;
        std::vector<RewardData> RuneResults;
        DonationOption Option = {};
        int RunesDestroyed = 0;
        std::optional<DraftCompleteData> CompletedDraftData;))

// clang-format on

}  // namespace game

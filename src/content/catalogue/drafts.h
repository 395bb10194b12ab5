#pragma once
// Drafts: challenges that ask for teams of certain creatures.

#include "content/catalogue/content_data_object.h"
#include "data/rules/feature_controller.h"
#include "data/rules/stats.h"
#include "loot/reward_container.h"

namespace game {

DESCRIBED_ENUM(DraftType, Normal, Daily, Weekly)
DESCRIBED_ENUM(DraftDifficulty, VeryEasy, Easy, Normal, Hard, VeryHard)

class ContentTBDraftData : public ContentDataObject {
public:
    std::string PID_STR;
    std::string ChallengePIDS_STR;
    std::vector<unsigned> ChallengePIDS;  // the same
    RewardContainer Reward;               // for all of them
    std::vector<unsigned> Prerequisites;  // other drafts
    bool Persistent = false;              // begins anew when it is done
    Feature FeatureRequired{};
    game::DraftType DraftType{};
    DraftDifficulty Difficulty = DraftDifficulty::Normal;
    std::string AdditionalInfo;  // the id of a line about it; and of the letter, and who signs that
    std::string Letter, Writer;
    DayOfWeek Day{};
    int ReturnsAfter = 0;  // days from one time to the next; 0: it hangs there once

    DESCRIBE(ContentTBDraftData, base(ContentDataObject),
             fields(PID_STR, ChallengePIDS_STR, Reward, Prerequisites, Persistent, FeatureRequired, DraftType,
                    Difficulty, AdditionalInfo, Letter, Writer, Day, ReturnsAfter))

protected:
    void OnPreProcess() override;
};

class ContentTBChallengeData : public ContentDataObject {
public:
    std::string PID_STR;
    std::string Parameters;  // what the creatures must be: "Element,Fire,2" and a line for each more
    RewardContainer Reward;
    int MonstersRequired = 3;

    // The same. A draft fills in what is left open; ResetParams takes that back.
    mutable std::vector<Stats::ParamBase> _Parameters;
    void ResetParams() const { _Parameters = Stats::GetParamsFromStringWithThreshold(Parameters); }

    DESCRIBE(ContentTBChallengeData, base(ContentDataObject), fields(PID_STR, Parameters, Reward, MonstersRequired))

protected:
    void OnPreProcess() override;
};

}  // namespace game

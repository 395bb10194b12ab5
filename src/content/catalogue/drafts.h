#pragma once
// Drafts, the notices on the notice board: challenges that ask for teams of certain creatures.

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
    std::vector<unsigned> ChallengePIDS;  // parsed from ChallengePIDS_STR
    RewardContainer Reward;               // for completing all challenges
    std::vector<unsigned> Prerequisites;  // drafts to complete first
    bool Persistent = false;              // can be completed again at once
    Feature FeatureRequired{};
    game::DraftType DraftType{};
    DraftDifficulty Difficulty = DraftDifficulty::Normal;
    // Text ids: a line about the draft, its letter, and who signs the letter.
    std::string AdditionalInfo;
    std::string Letter, Writer;
    DayOfWeek Day{};
    int ReturnsAfter = 0;  // days after which AvailableFrom and AvailableUntil recur; 0: never

    DESCRIBE(ContentTBDraftData, base(ContentDataObject),
             fields(PID_STR, ChallengePIDS_STR, Reward, Prerequisites, Persistent, FeatureRequired, DraftType,
                    Difficulty, AdditionalInfo, Letter, Writer, Day, ReturnsAfter))

protected:
    void OnPreProcess() override;
};

class ContentTBChallengeData : public ContentDataObject {
public:
    std::string PID_STR;
    std::string Parameters;  // conditions for the team: "Element,Fire,2|Level,5,2"
    RewardContainer Reward;
    int MonstersRequired = 3;

    // Parameters, parsed. They can ask for a species of a certain rarity without naming it. Then
    // TeamBuildingSystemUtils::ResolvePlaceholders() fills in the species of the day, and ResetParams() removes it.
    mutable std::vector<Stats::ParamBase> _Parameters;
    void ResetParams() const { _Parameters = Stats::GetParamsFromStringWithThreshold(Parameters); }

    DESCRIBE(ContentTBChallengeData, base(ContentDataObject), fields(PID_STR, Parameters, Reward, MonstersRequired))

protected:
    void OnPreProcess() override;
};

}  // namespace game

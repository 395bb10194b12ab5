#pragma once
// The rules of the notice board: whether a team meets the criteria of a task, how far it does, how a criterion is
// worded, and what the player gets. The screens and the server both use them.
//
//   TeamBuildingSystemUtils::ResolvePlaceholders(challenge, draft);       // fills in today's species
//   if (TeamBuildingSystemUtils::VerifyTeam(challenge, team)) Send(team);

#include <memory>
#include <string>
#include <vector>

#include "data/records/set_data.h"
#include "data/rules/stats.h"
#include "engine/draw/sprite.h"

namespace game {

class ContentTBChallengeData;
class ContentTBDraftData;
class MonsterInitData;
class PlayerTBDraftData;
class UserData;
struct DraftCompleteData;

class TeamBuildingSystemUtils {
public:
    using Criterion = Stats::ParamBase;
    using Team = std::vector<std::shared_ptr<MonsterInitData>>;

    // Call this before reading the criteria of a challenge. It replaces placeholders with species: "PID,4294967295,1"
    // asks for one common creature, 4294967294 for an uncommon one, and so on, and the draft's seed picks the species.
    // This changes the shared content, so other callers find these species, too, until ResetParams() is called.
    static void ResolvePlaceholders(const ContentTBChallengeData& challenge, const PlayerTBDraftData* draft);

    // Whether this player may answer the notice now, even if the notice isn't in DataLayer::PlayerDrafts yet.
    static bool IsOnOffer(const ContentTBDraftData& content, const UserData& user);

    // ---- Criteria ----
    static bool VerifyTeam(const ContentTBChallengeData& challenge, const Team& team);  // full, and all criteria met
    static bool VerifyParam(const Criterion& criterion, const Team& team);
    // Whether the criterion is about creatures like this one, no matter if it asks for them or excludes them. Always
    // false for criteria about the whole team.
    static bool Counts(const Criterion& criterion, const MonsterInitData& monster);
    static float GetProgessAmount(const Criterion& criterion, const Team& team);  // 0 to 1
    static std::string GetProgessString(const Criterion& criterion, const Team& team);

    // Records in the player's data that a notice was answered, and when. Client and server each call this.
    static void NoteAnswer(UserData& user, const DraftCompleteData& answer);

    // ---- Texts and icons ----
    static std::string GetTitleString(const Criterion& criterion);
    static std::string GetCriteriaHint(const Criterion& criterion);  // a whole sentence
    static engine::Sprite GetIcon(const Criterion& criterion);       // empty for rarity, level and strength

    // ---- Rewards ----
    // Rolled with the notice's seed, so that the player gets exactly what the notice has shown.
    static SetData GetChallengeReward(const ContentTBChallengeData& challenge, const PlayerTBDraftData& draft);
    static SetData GetDraftReward(const ContentTBDraftData& content, const PlayerTBDraftData& draft);
};

}  // namespace game

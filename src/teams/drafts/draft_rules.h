#pragma once
// What a notice asks for and what it gives: whether a team is right for it, how near it comes, and how to say so. The
// screens offer by these rules, and the server accepts and pays by them.
//
//   TeamBuildingSystemUtils::ResolvePlaceholders(challenge, draft);       // whom the notice of today means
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

    // "PID,4294967295,1" asks for one common creature, 4294967294 for an uncommon one, and so on: the draft's seed says
    // which. To be called before the criteria of a challenge are read; they stay like this for whoever reads them next.
    static void ResolvePlaceholders(const ContentTBChallengeData& challenge, const PlayerTBDraftData* draft);

    // Whether the notice hangs there for this player now, or will hang there as soon as his list is new.
    static bool IsOnOffer(const ContentTBDraftData& content, const UserData& user);

    // ---- Does it fit? ----
    static bool VerifyTeam(const ContentTBChallengeData& challenge, const Team& team);  // full, and all criteria met
    static bool VerifyParam(const Criterion& criterion, const Team& team);
    // Whether one creature is what the criterion asks for; none is for those that look at the whole team.
    static bool Counts(const Criterion& criterion, const MonsterInitData& monster);
    // Who could go, and is the smallest loss: some of the candidates who complete the chosen ones. Empty when there is
    // nobody.
    static Team FindCheapest(const ContentTBChallengeData& challenge, const Team& chosen, Team candidates);
    static float GetProgessAmount(const Criterion& criterion, const Team& team);  // 0 to 1
    static std::string GetProgessString(const Criterion& criterion, const Team& team);

    // Client and server each note when a notice was answered for the last time.
    static void NoteAnswer(UserData& user, const DraftCompleteData& answer);

    // ---- In words and signs ----
    static std::string GetTitleString(const Criterion& criterion);
    static std::string GetCriteriaHint(const Criterion& criterion);  // a whole sentence
    static engine::Sprite GetIcon(const Criterion& criterion);       // none for numbers

    // ---- What it gives ----
    // The same each time until the notice is a new one: what the player is shown is what he gets.
    static SetData GetChallengeReward(const ContentTBChallengeData& challenge, const PlayerTBDraftData& draft);
    static SetData GetDraftReward(const ContentTBDraftData& content, const PlayerTBDraftData& draft);
};

}  // namespace game

/*
 * Exchanges a team of creatures for the rewards of a draft challenge, in a single request. Serve
 * loads the records, gathers the team and its runes, and checks the draft, the challenge, the team
 * and the reasons to stay before it records progress or removes a creature. Each failed check
 * throws a Refusal. After the checks, progress and rewards are worked out, the creatures are taken
 * out of the collection and the rewards are applied, so that the reply carries what ApplyRewards
 * returned.
 */
#include "server/monsters/dev_server_team_building.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/items.h"
#include "data/monsters/promotion.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_currency_data.h"
#include "engine/base/contains.h"
#include "loot/loot_tables.h"
#include "online/clock/timer_manager.h"
#include "server/core/dev_server_rewards.h"
#include "server/monsters/dev_server_monsters.h"
#include "server/quests/dev_server_quests.h"
#include "server/users/letters.h"
#include "teams/drafts/draft_rules.h"

namespace game {

SERVER_CLASS(DevServerTeamBuilding)
SERVER_CLASS(DevServerTeamBuildingCheat)

namespace {

using Team = TeamBuildingSystemUtils::Team;

// Hands the statistic to AfterPush instead of logging it on the spot. The callback holds copies of
// the user, type and PID, so it doesn't need the player reference later.
void Count(const PlayerRecords& player, StatType type, unsigned pid) {
    player.AfterPush([=, user = player.UserID()] { Stats::LogStat(user, type, 1, {Stats::PID(pid)}); });
}

}  // namespace

Reply<MSubmitTeam> DevServerTeamBuilding::Serve(MSubmitTeam::CMsg request, PlayerRecords player) {
    co_await engine::Until([] {  // without these tables, the team would leave for nothing
        return TeamBuildingRewardTables::Instance()->IsLoaded && TeamBuildingRollableManager::Instance()->IsInitialised;
    });
    const auto monsters = co_await player.LoadData<MonsterInitData>();
    const auto drafts = co_await player.LoadData<PlayerTBDraftData>();
    const auto user = co_await player.LoadData<UserData>();
    const auto purse = co_await player.LoadData<UserCurrencyData>();
    MSubmitTeam::SMsg reply{
        .ChallengePID = request.ChallengePID, .DraftPID = request.DraftPID, .Option = request.Option};

    Team team;
    // Goes through the player's own collection rather than the request, so an unknown ID adds
    // nothing and a repeated one adds its creature once. VerifyTeam judges what comes out.
    std::ranges::copy_if(monsters->DataList, std::back_inserter(team),
                         [&](const auto& monster) { return engine::Contains(request.MonsterIDs, *monster->mid); });
    const UtilityMethods::WornRunes worn = UtilityMethods::GetWornRunes(team);
    // The result of KeepRunes only waits in the reply here. ApplyRewards handles it at the end,
    // after the checks.
    if (request.Option == DonationOption::KeepRunes)
        reply.RuneResults = DevServerMonsters::KeepRunes(worn, *purse, RewardSourceType::TeamBuilding);
    if (request.Option == DonationOption::DestroyRunes) reply.RunesDestroyed = int(worn.runes.size());

    const auto* content = ContentLayer::GetDataObject<ContentTBDraftData>(request.DraftPID);
    const auto* challenge = ContentLayer::GetDataObject<ContentTBChallengeData>(request.ChallengePID);
    const auto held =
        std::ranges::find_if(drafts->DataList, [&](const auto& each) { return *each->PID == request.DraftPID; });
    if (!content || !challenge || held == drafts->DataList.end() ||
        engine::Contains(*(*held)->CompletedPIDS, request.ChallengePID) ||
        !engine::Contains(content->ChallengePIDS, request.ChallengePID))
        throw Refusal(ErrorType::TeamBuildingBadData);
    const std::shared_ptr<PlayerTBDraftData> draft = *held;

    TeamBuildingSystemUtils::ResolvePlaceholders(*challenge, draft.get());
    if (!TeamBuildingSystemUtils::VerifyTeam(*challenge, team)) throw Refusal(ErrorType::TeamBuildingBadTeam);
    // Creatures that the player wants to keep can't leave, even if the client asks for it.
    if (co_await DevServerMonsters::GetStayReason(player, team) != StayReason::None)
        throw Refusal(ErrorType::TeamBuildingBadTeam);

    // Works on a copy, so that the reward calculations below still see the draft without this
    // challenge. A challenge that was already completed has been refused above, so the list gets
    // no repeats and comparing sizes is enough: with 2 of 3 challenges done, this one makes 3 and
    // completes the draft.
    std::vector<unsigned> completed = *draft->CompletedPIDS;
    completed.push_back(request.ChallengePID);
    Count(player, StatType::CompleteTBChallenge, request.ChallengePID);
    if (SetData gift = TeamBuildingSystemUtils::GetChallengeReward(*challenge, *draft); !gift.Rewards.empty())
        reply.Results.push_back(std::move(gift));
    if (completed.size() == content->ChallengePIDS.size()) {
        Count(player, StatType::CompleteTBDraft, request.DraftPID);
        reply.CompletedDraftData = {request.DraftPID, TimerManager::GetTime()};
        TeamBuildingSystemUtils::NoteAnswer(*user, *reply.CompletedDraftData);
        reply.DraftFinished = !content->Persistent;
        // A persistent draft starts again from an empty list. Another draft keeps its full list,
        // so further submissions for it are refused.
        if (content->Persistent) completed.clear();
        reply.Results.push_back(TeamBuildingSystemUtils::GetDraftReward(*content, *draft));
    } else if (content->DraftType == DraftType::Weekly && !draft->Available()) {
        // The week has ended meanwhile. The draft stays for the new week, so that the team doesn't leave for nothing.
        draft->Expiry = DevServerQuests::WeeklyExpiryTime();
    }
    draft->CompletedPIDS = std::move(completed);

    for (const auto& monster : team) reply.RemovedMonsterIDs.push_back(monster->mid);
    std::erase_if(monsters->DataList, [&](const auto& monster) { return engine::Contains(team, monster); });
    // Has to follow the removal, since it counts what is left.
    user->monster_count = int(monsters->DataList.size());
    SayGoodbye(player, *user, team, NewHome::Work);

    for (SetData& set : reply.Results)
        set.Rewards = co_await DevServerRewards::ApplyRewards(player, std::move(set.Rewards));
    reply.RuneResults = co_await DevServerRewards::ApplyRewards(player, std::move(reply.RuneResults));
    co_return reply;
}

}  // namespace game

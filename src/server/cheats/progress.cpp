// Cheats that win battles of the story without playing them.

#include "content/tables/battles_data_table.h"
#include "content/tables/binary_table_file.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "content/types/object_type.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/reward_strings.h"
#include "data/rules/stats.h"
#include "server/battle/won_battle.h"
#include "server/cheats/dev_server_cheats.h"
#include "server/core/client_copy.h"
#include "server/core/dev_server_rewards.h"

namespace game {
namespace {

using Nodes = std::vector<const NodeDataTableEntry*>;

// WinAhead polls this before NodesAhead walks both tables. Walking them earlier could find no
// nodes, and the cheat would then end without winning anything.
bool TheMapIsLoaded() {
    return ChaptersDataTable::Instance()->IsLoaded && NodesDataTable::Instance()->IsLoaded;
}
// Enough for code that goes through the battle numbers in the groups. It doesn't promise that the
// entry of each battle is in memory, which is why FirstTimeRewards reads the files itself.
bool AllBattlesAreKnown() {
    return BattlesDataTable::Instance()->IsInitialised && ChaptersDataTable::Instance()->IsLoaded;
}

// Takes `more` by value, so the elements are moved out of a list that this function owns. The
// order of both lists is kept.
void Add(Rewards& rewards, Rewards more) {
    std::ranges::move(more, std::back_inserter(rewards));
}

// Marks a battle as won, at the difficulty that the player has selected.
void Win(UserData& user, int battle) {
    // A battle that counts as single-complete is stored as CompletedStarless, any other as Gold.
    const bool has_no_medal = BattlesDataTable::Instance()->IsSingleCompleteBattle(battle);
    // The third argument says whether the battle is on the main path; MCheatSkipBattle passes
    // IsOnMainPath() there. FirstTimeRewards reads with the same `true`, so it sees the wins that
    // are stored here.
    user.SetBattleProgressBit(battle, BattleTier(*user.CurrentBattleTierID), true,
                              has_no_medal ? MedalQuality::CompletedStarless : MedalQuality::Gold);
}

// The three fields describe one position and have to change together. Both callers check for the
// Normal tier first, so wins at a higher difficulty don't move the player in the story.
void StandAt(UserData& user, int chapter, int subchapter, int battle) {
    user.CurrentChapterIndex = chapter;
    user.CurrentSubchapterIndex = subchapter;
    user.ccb = battle;
}

// Copies the progress to the client. NodesAhead looks there, so the next cheat continues where this one ended.
void TellClient(const PlayerRecords& player, const UserData& user) {
    // The lambda has its own captures of the three fields and no reference to `user`, so it
    // doesn't depend on how long that record lives.
    const auto follow = [first = user.BattleProgressT1, second = user.BattleProgressT2,
                         third = user.BattleProgressT3](UserData& client) {
        // Only the progress is passed on. The position that StandAt sets isn't part of this copy.
        client.BattleProgressT1 = first;
        client.BattleProgressT2 = second;
        client.BattleProgressT3 = third;
    };
    ChangeClientCopy(player, &DataLayer::UserGameData, follow);
}

// Returns the story nodes of the chapter that the player has reached, or only of the current part of it.
Nodes NodesAhead(const UserData& user, bool whole_chapter) {
    // `user` supplies only the difficulty here. The progress is looked up on the client's side, so
    // a cheat that wins battles has to call TellClient, or the next one would start from the old
    // place.
    const int here = SubchaptersDataTable::GetLatestSubchapterPID(user.CurrentBattleTier());
    Nodes ahead;
    for (const auto& [pid, chapter] : ChaptersDataTable::Instance()->Data) {
        const auto part = std::ranges::find(chapter->SubchapterPIDs, here);
        // If no chapter contains the part, the result stays empty and WinAhead changes nothing.
        if (part == chapter->SubchapterPIDs.end()) continue;
        // Subsections of nodes count from 1, positions in the list from 0. With the parts {301,
        // 302, 303} and `here` = 302, the position is 1 and the section is 2.
        const int section = int(part - chapter->SubchapterPIDs.begin()) + 1;
        // The nodes keep the order of the table, and WinAhead treats the last one as the end of
        // the stretch. The pointers belong to the table and are only borrowed.
        for (const auto& [number, node] : NodesDataTable::Instance()->Data)
            if (node->Chapter == pid && (whole_chapter || node->Subsection == section) &&
                UtilityMethods::IsCampaignBattle(node->NodeType))
                ahead.push_back(node.get());
        break;
    }
    return ahead;
}

// Shared by MCheatNextCavern and MCheatNextChapter. It marks the nodes as won, tells the client,
// and then moves the player to the node after them. It gives no rewards.
engine::Async<void> WinAhead(PlayerRecords player, bool whole_chapter, bool leave_last) {
    co_await engine::Until(TheMapIsLoaded);
    const auto user = co_await player.LoadData<UserData>();
    Nodes nodes = NodesAhead(*user, whole_chapter);
    // If there is only one node, this empties the list, and the cheat ends without a change.
    if (leave_last && !nodes.empty()) nodes.pop_back();
    if (nodes.empty()) co_return;
    for (const NodeDataTableEntry* node : nodes) Win(*user, node->BattlePID);
    TellClient(player, *user);
    // The wins are already stored and sent at this point; only the move is left out at other
    // difficulties.
    if (user->CurrentBattleTier() != BattleTier::Normal) co_return;
    // Relies on consecutive node numbers. If nodes 11, 12 and 13 lie ahead and the last is left,
    // 11 and 12 are won and the player stands at 13; otherwise all three are won and the player
    // stands at 14.
    const NodeDataTableEntry* next = NodesDataTable::Instance()->GetValue(nodes.back()->PID + 1);
    // After the last node of the table there is no successor, so the player stays at the last node
    // won.
    if (!next) next = nodes.back();
    StandAt(*user, next->Chapter, SubchaptersDataTable::GetSubchapterPID(next->BattlePID), next->BattlePID);
}

// Returns the rewards for first victories in all story battles before `below` that aren't won yet. Reads the battles
// from their files, because the table has only those of the current chapter.
engine::Async<Rewards> FirstTimeRewards(std::shared_ptr<UserData> user, int below, engine::Random* chance) {
    const BattlesDataTable& table = *BattlesDataTable::Instance();
    const BattleTier tier = BattleTier(*user->CurrentBattleTierID);
    std::vector<std::string> files;
    // A group is read if at least one of its story battles comes before `below`. Its files can
    // still hold later battles or ones outside the story, so each entry is checked again after
    // reading.
    for (const auto& [name, group] : table.Groups)
        if (std::ranges::any_of(group->PIDs, [&](int pid) { return pid < below && table.IsCampaignBattle(pid); }))
            std::ranges::copy(group->TableFiles, std::back_inserter(files));
    Rewards rewards;
    for (const std::string& file : files) {
        const auto battle = co_await ReadTableFileAs<BattleTableEntry>(engine::ToLower(file));
        // `below` itself is excluded: with 40, battle 39 can pay and battle 40 can't. A file that
        // yields no entry is skipped.
        if (!battle || battle->PID >= below || !UtilityMethods::IsCampaignBattle(battle->BattleType)) continue;
        // Progress is checked at the selected difficulty, so a battle won only at another one
        // still pays here.
        if (user->GetBattleProgressBit(battle->PID, tier, true) || battle->FirstTimeRewards.empty()) continue;
        const WonBattle victory(battle, tier, battle->Rating(), user);
        // Only the first table of the list is rolled, even if the battle has several.
        Add(rewards, UtilityMethods::GetRewardsFromBattleRollableTable(
                         battle->FirstTimeRewards.front(), victory.HowToRoll(RewardSourceType::Battle, chance))
                         .Rewards);
    }
    co_return rewards;
}

}  // namespace

CheatReply<MCheatNextCavern> DevServerCheats::Serve(MCheatNextCavern::CMsg request, PlayerRecords player) {
    co_await WinAhead(player, false, request.LeaveLastNodeLocked);
    co_return MCheatNextCavern::SMsg();
}

CheatReply<MCheatNextChapter> DevServerCheats::Serve(MCheatNextChapter::CMsg request, PlayerRecords player) {
    co_await WinAhead(player, true, request.LeaveLastNodeLocked);
    co_return MCheatNextChapter::SMsg();
}

CheatReply<MCheatAllCaverns> DevServerCheats::Serve(MCheatAllCaverns::CMsg, PlayerRecords player) {
    // Win and the loop below need the battle groups, and the final position needs the chapters.
    co_await engine::Until(AllBattlesAreKnown);
    const auto user = co_await player.LoadData<UserData>();
    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    // The highest number is tracked because the groups needn't come in story order. It stays 0 if
    // there are no story battles.
    int last_battle = 0;
    for (const auto& [name, group] : battles.Groups)
        for (const int battle : group->PIDs) {
            if (!battles.IsCampaignBattle(battle)) continue;
            Win(*user, battle);
            last_battle = std::max(last_battle, battle);
        }
    TellClient(player, *user);
    // The chapter with the highest PID counts as the last one, whatever the order of the table.
    const ChapterData* last = nullptr;
    for (const auto& [pid, chapter] : ChaptersDataTable::Instance()->Data)
        if (!last || chapter->PID > last->PID) last = chapter.get();
    if (last && user->CurrentBattleTier() == BattleTier::Normal)
        StandAt(*user, last->PID, last->SubchapterPIDs.empty() ? 0 : last->SubchapterPIDs.back(), last_battle);
    co_return MCheatAllCaverns::SMsg();
}

CheatReply<MCheatUnlockNode> DevServerCheats::Serve(MCheatUnlockNode::CMsg request, PlayerRecords player) {
    co_await engine::Until(AllBattlesAreKnown);
    const auto user = co_await player.LoadData<UserData>();
    engine::Random chance(engine::RandomSeed());
    // Must come before the wins below: FirstTimeRewards skips battles that are already won, so
    // afterwards it would return nothing for them. `chance` is passed as a pointer and lives in
    // this frame until the call has finished.
    Rewards rewards = co_await FirstTimeRewards(user, request.NodeIndex, &chance);
    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    for (const auto& [name, group] : battles.Groups)
        for (const int battle : group->PIDs)
            if (battle < request.NodeIndex && battles.IsCampaignBattle(battle)) Win(*user, battle);
    TellClient(player, *user);
    if (user->CurrentBattleTier() == BattleTier::Normal) {
        // A negative chapter means that none was found for the battle, and the current chapter is
        // then kept.
        if (const int chapter = battles.GetBattleChapter(request.NodeIndex); chapter >= 0)
            user->CurrentChapterIndex = chapter;
        // Despite its name, NodeIndex is used as a battle number: it is compared with those in the
        // groups and stored as the current battle. That battle itself stays unwon.
        user->ccb = request.NodeIndex;
    }
    co_return MCheatUnlockNode::SMsg{
        .BattleRewards = co_await DevServerRewards::ApplyRewards(player, std::move(rewards)),
        .NodeIndex = request.NodeIndex};
}

// ---- One battle, as if it had been won ----

CheatReply<MCheatSkipBattle> DevServerCheats::Serve(MCheatSkipBattle::CMsg request, PlayerRecords player) {
    co_await engine::Until(WonBattle::TablesAreLoaded);
    const auto entry = BattlesDataTable::Instance()->GetEntry(request.BattleID);
    // Can be null, for example after the last battle. The player's position then stays as it is.
    const auto next = BattlesDataTable::Instance()->GetEntry(request.BattleID + 1);
    // Thrown before any record is changed, so a wrong number has no effect on the player.
    if (!entry) throw std::out_of_range("the battle " + engine::ToText(request.BattleID) + " isn't loaded");
    const auto keys = co_await player.LoadData<UserKeyData>();
    const auto user = co_await player.LoadData<UserData>();

    engine::Random chance(engine::RandomSeed());
    const WonBattle battle(entry, request.DifficultyTier, request.UserDisplayedRating, user);
    const RollArguments how = battle.HowToRoll(RewardSourceType::Battle, &chance);
    Rewards rewards;
    // Decided once, because the payment and the chest belong together: with a key, one is taken
    // and the chest table is rolled. Without one, the player still gets the XP and the common
    // rewards.
    const bool has_key = keys->keys >= 1;
    if (has_key)
        rewards.push_back(
            {.RewardType = ZXObjectType::Key, .Quantity = -1, .TrackingSource = RewardSourceType::Battle});
    if (const auto xp = battle.XP()) rewards.push_back(*xp);
    if (has_key) Add(rewards, UtilityMethods::GetRewardsFromBattleRollableTable(battle.ChestTable(), how).Rewards);
    Add(rewards, UtilityMethods::GetRewardsFromBattleRollableTable(battle.CommonTable(), how).Rewards);
    // Covers only the rewards collected so far. Those for challenges and level-ups are added later
    // and don't pass through it.
    MakeSomeShiny(rewards);

    // Kept from before the update, both to stop the position from moving back and to notice below
    // that a new part was reached.
    const int subchapter = user->CurrentSubchapterIndex;
    // Uses the difficulty from the request, whereas Win uses the one that the player has selected.
    user->SetBattleProgressBit(request.BattleID, request.DifficultyTier, battle.IsOnMainPath(), MedalQuality::Gold);
    if (next) {
        // The maximum keeps a repeated old battle from moving the player back: with ccb at 120,
        // skipping battle 45 makes 46 the next one, and ccb stays 120.
        user->CurrentChapterIndex = std::max(*user->CurrentChapterIndex, next->Chapter);
        // A next battle outside the story can raise the chapter, but not the current battle or the
        // part.
        if (UtilityMethods::IsCampaignBattle(next->BattleType)) {
            user->ccb = std::max(*user->ccb, next->PID);
            user->CurrentSubchapterIndex = std::max(subchapter, SubchaptersDataTable::GetSubchapterPID(next->PID));
        }
    }
    if (user->CurrentSubchapterIndex > subchapter)
        player.AfterPush([id = player.UserID(), subchapter] {
            Stats::LogStat(id, StatType::ClearCavern, 1, {Stats::SubchapterPID(subchapter)});
        });

    for (const int id : request.CompleteChallengeIDs) {
        const ChallengeTableEntry* challenge = ChallengesDataTable::Instance()->GetValue(id);
        // Unknown challenge numbers are skipped here, but the reply still lists them.
        if (!challenge) continue;
        user->SetChallengeComplete(id);
        Add(rewards, UtilityMethods::GetRewardsFromString(challenge->Rewards, RewardSourceType::Challenge,
                                                          engine::ToText(request.BattleID)));
    }
    // Comes after the challenges, so XP from them can also be found. `xp` points into `rewards`;
    // its quantity is read before Add appends, and the pointer mustn't be used after that, because
    // growing the list can move its elements.
    if (const RewardData* xp = FindReward(rewards, ZXObjectType::PlayerXP))
        Add(rewards, battle.LevelUpRewards(xp->Quantity, false));
    // The key is paid here too, as a reward of -1. The reply carries the list that ApplyRewards
    // returns, not the one built above.
    rewards = co_await DevServerRewards::ApplyRewards(player, std::move(rewards));
    co_return MCheatSkipBattle::SMsg{.BattleRewards = std::move(rewards),
                                     .BattleID = request.BattleID,
                                     .NextBattleID = request.NextBattleID,
                                     .DifficultyTier = request.DifficultyTier,
                                     .IsMainPathBattle = request.IsMainPathBattle,
                                     .CurrentChapterIndex = user->CurrentChapterIndex,
                                     .CurrentSubchapterIndex = user->CurrentSubchapterIndex,
                                     .CurrentStoryBattleIndex = user->ccb,
                                     .CompleteChallengeIDs = std::move(request.CompleteChallengeIDs)};
}

}  // namespace game

// What helps the player on a page of the battle selection: friendlings, whose ability supports the team in one battle,
// and the team that suits the battle best.

#include <algorithm>

#include "battle/select/battle_select_content.h"
#include "battle/select/battle_select_view.h"
#include "battle/select/company.h"
#include "battle/select/friendling_option.h"
#include "battle/select/team_option.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/nodes_data_table.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/contains.h"
#include "engine/scene/template.h"

namespace game {

// ---- Friendlings ----

void BattleSelectContent::PopulateFriendlingOptions() {
    // The old options and the old selection go first, so that the early returns below leave the
    // page without a friendling.
    for (const engine::Ref<FriendlingOption>& option : FriendlingOptions)
        if (option) option->GetObject()->Destroy();
    FriendlingOptions.clear();
    FriendlingOptionData.reset();
    SetShown(Friendlings, false);
    const NodeDataTableEntry* node = NodesDataTable::Instance()->GetValue(NodePID);
    const TeamData& teams = DataLayer::Instance()->UserGameData->UserTeamData;
    const auto leader = MonsterCollection::Instance()->GetMonsterData(teams.GetTeamMember(teams.CurrentTeamIndex, 0));
    if (!node || !leader || !FriendlingOptionTemplate) return;

    // The view keeps the offers for each node, so they are rolled once and stay the same when the
    // page is refreshed or reused for another node. Only an empty list is rolled again.
    BattleSelectView::Company& company = BattleSelectView::Instance()->CompanyAt[NodePID];
    if (company.Offers.empty())
        company.Offers = RollFriendlings(*node, leader->Level, Global::CConfig->MaxFakeFriendlingCount);
    // The level is held between two below and one above the leader's, and never below 1. With a
    // leader of level 10, a rolled 5 becomes 8 and a rolled 14 becomes 11.
    for (const auto& friendling : company.Offers) {
        FriendlingOption* option = engine::Copy(FriendlingOptionTemplate, FriendlingContentRoot);
        option->PID = friendling.PID;
        // The team's leader may have gained levels or been replaced since the friendling was rolled.
        option->Level = std::clamp(friendling.Level, std::max(leader->Level - 2, 1), leader->Level + 1);
        option->Rarity = friendling.Rarity;
        option->AbilityLevel = int(*leader->Grade);
        for (const engine::Ref<engine::Button>& button : option->SelectButtons)
            if (button) button->Clicked.Add(this, [this, option] { SelectFriendling(*option); });
        option->Populate(*ContentLayer::GetDataObject<ContentMonsterData>(friendling.PID));
        FriendlingOptions.emplace_back(option);
    }
    // Without offers, the panel stays hidden and FriendlingOptionData stays empty.
    if (FriendlingOptions.empty()) return;
    // Selects what the player chose for this node before. If that friendling isn't among the
    // options, the first one is taken.
    const auto chosen =
        std::ranges::find_if(FriendlingOptions, [&](const auto& option) { return option->PID == company.Chosen; });
    SelectFriendling(chosen == FriendlingOptions.end() ? *FriendlingOptions.front() : **chosen);
    SetShown(Friendlings, true);
}

void BattleSelectContent::SelectFriendling(FriendlingOption& option) {
    FriendlingOptionData = option.GetFriendlingData();
    // Remembered by node, so that PopulateFriendlingOptions can select the same friendling again
    // after it has rebuilt the options.
    BattleSelectView::Instance()->CompanyAt[NodePID].Chosen = option.PID;
    for (const engine::Ref<FriendlingOption>& other : FriendlingOptions) other->Select(other == &option);
    option.Select(true);
    SetShown(SelectedFriendlingParent, true);
    if (SelectedFriendlingMonIcon && option.MonsterData)
        SelectedFriendlingMonIcon->SetSprite(MonsterFactory::Instance()->GetMonsterSprite(*option.MonsterData));
    CloseFriendlingPressed();
}

void BattleSelectContent::FriendlingPressed() {
    SetShown(FriendlingPopup, true);
}

void BattleSelectContent::CloseFriendlingPressed() {
    // HandleScroll and Refresh call this too, mostly while the popup is closed, so the list is
    // moved back only when there is a popup to close.
    if (!FriendlingPopup || !FriendlingPopup->ActiveSelf()) return;
    if (FriendlingScroll) FriendlingScroll->SetNormalizedPosition({0, 1});
    SetShown(FriendlingPopup, false);
}

// ---- The team that suits best ----

void BattleSelectContent::PopulateSuggestedTeam() {
    if (!PendingBattle) return;
    const UserTeamData* team = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    // PreviousTeam is recorded only while there is no suggestion. Later refreshes, such as the one
    // at the end of UseTeam, leave it alone, so undo still leads back to the team from before the
    // suggestion was applied.
    if (SuggestedTeam.empty()) PreviousTeam = team ? team->Members : std::vector<int>();
    // SuggestTeam gets only the battle, so the difficulty has to be set on it first.
    PendingBattle->SetUserSelectedTier(PendingDifficulty);
    SuggestedTeam = SuggestTeam(*PendingBattle);
}

void BattleSelectContent::SetupSuggestedTeamUI() {
    const UserTeamData* team = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    const bool can_use = team && SuggestedTeam.size() == kTeamSize;
    // Membership is compared without regard to slots, so the same creatures in another order count
    // as the same team.
    const auto fights = [team](int id) { return engine::Contains(team->Members, id); };
    // A suggestion that can't be used counts as in use, which hides the button that would apply
    // it.
    const bool in_use = !can_use || std::ranges::all_of(SuggestedTeam, fights);
    const bool has_changed = can_use && !std::ranges::all_of(PreviousTeam, fights);
    SetShown(UseSuggestedTeam, !in_use);
    // CallForMore has to stay on the left of the &&: it also updates the signs on the free places,
    // which must happen even if the suggestion isn't in use.
    SetShown(UsingSuggestedTeam, !CallForMore() && in_use);  // a team with a free place isn't the best yet
    SetShown(UndoSuggestedTeam, in_use && has_changed);
}

bool BattleSelectContent::CallForMore() {
    const UserTeamData* team = DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    const auto monsters = MonsterCollection::Instance()->GetMonstersList();
    const bool has_free_monster = std::ranges::any_of(monsters, [&](const std::shared_ptr<MonsterData>& monster) {
        return team && !engine::Contains(team->Members, *monster->MUID);
    });
    // Counts the widgets rather than the team data, so PopulateTeamMembers has to run before this.
    const auto members = size_t(std::ranges::count_if(TeamMembers, [](const engine::Ref<TeamOption>& member) {
        return member && member->GetObject()->ActiveSelf();
    }));
    // With two members shown, the sign at index 2 appears, which is the third place. With a full
    // team, no index matches and all signs are hidden.
    for (size_t place = 0; place < FreePlaceSigns.size(); ++place)
        SetShown(FreePlaceSigns[place], has_free_monster && place == members);
    return has_free_monster && members < FreePlaceSigns.size();
}

void BattleSelectContent::ApplySuggestedTeam() {
    if (SuggestedTeam.size() == kTeamSize) UseTeam(SuggestedTeam);
}

void BattleSelectContent::UndoTeamSelection() {
    // PreviousTeam is empty if the player had no current team, and then there is nothing to go
    // back to.
    if (PreviousTeam.size() == kTeamSize) UseTeam(PreviousTeam);
}

// Replaces the members of the current team. The player's other teams stay as they are.
void BattleSelectContent::UseTeam(std::vector<int> members) {
    TeamData& teams = DataLayer::Instance()->UserGameData->UserTeamData;
    for (int slot = 0; slot < int(members.size()); ++slot) {
        // An id of -1 stands for an empty slot. It has to be cleared explicitly, or the creature
        // that is there now would stay in the team.
        if (members[size_t(slot)] == -1)
            teams.RemoveTeamMember(-1, teams.CurrentTeamIndex, slot);
        else
            teams.AddTeamMemberToCurrentTeam(members[size_t(slot)], slot, false);
    }
    // SuggestedTeam isn't cleared before this, so the refresh keeps PreviousTeam and can offer the
    // undo button.
    Refresh();
}

}  // namespace game

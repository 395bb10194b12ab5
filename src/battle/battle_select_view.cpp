/*
 * Turns a choice on the map into a battle. Refresh and QuickBattleSelect write the choice into the
 * pending fields of BattleSelectView, and ConfirmBattleEnter passes these to BattleLoader, changes
 * the state and tells the server. The server's reply brings the boosters and rewards later, in
 * Handle. A new way into battle has to fill the pending fields before it calls
 * CheckKeysBeforeBattleEnter.
 */
#include "battle/battle_select_view.h"

#include <algorithm>

#include "battle/battle_loader.h"
#include "battle/battle_sound.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/creatures.h"
#include "content/global.h"
#include "content/localisation/localise.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "core/state/state_manager.h"
#include "core/text/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/rules/player_levels.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "monsters/monster_collection.h"
#include "monsters/monster_factory.h"
#include "persistence/orvane_accounts.h"
#include "rewards/reward_receiver.h"

namespace game {

SYSTEM(BattleSelectView)
REGISTER(BattleSelectContent)

// ---- Into the battle ----

void BattleSelectView::OnEnterState(State::BattleSelect, State::Type) {
    // Entering the screen discards a redirect that was set before; -1 stands for no node.
    NodeRedirectPID = -1;
    NodeRedirectDifficulty = BattleTier::Normal;
}

void BattleSelectView::CheckKeysBeforeBattleEnter() {
    // ConfirmBattleEnter dereferences PendingBattle, so without one the call ends here quietly.
    // Having no key doesn't hold the player back.
    if (PendingBattle) ConfirmBattleEnter();
}

// A key is spent when the battle is won; without one there is no chest.
void BattleSelectView::ConfirmBattleEnter() {
    // Read once on entering. The loader keeps this value, whatever happens to the keys during the
    // battle.
    const bool has_key = UtilityMethods::HasKeys();
    Global::BattleMode = BattleModeType::Regular;
    // Must come before the change of state, because the loader gives up if it has no entry by the
    // time it loads.
    BattleLoader::Instance()->SetBattleParameters(PendingDifficulty, PendingSubchapter, PendingBattle,
                                                  FriendlingOptionData, TotalDisplayedBattleRating, has_key);
    StateManager::ChangeState<State::Battle>();
    PlayBattleSound(SoundEvent::MapBattleSelect);
    // The change of state has already been requested and doesn't wait for the reply.
    Dispatcher::Send(MBattleEnter::CMsg{
        .UserID = OrvaneAccounts::UserID(), .BattleID = PendingBattle->PID, .Difficulty = PendingDifficulty});
}

engine::Routine BattleSelectView::Handle(MBattleEnter::SMsg reply) {
    // Replaces the whole list instead of adding to it. The loader empties it again when it unlinks
    // the battle.
    BattleLoader::Instance()->AppliedBoosters = reply.AppliedBoostersInBattle;
    RewardReceiver::ApplyRewards(reply.Results);
    co_return;
}

// ---- Without a choice ----

bool BattleSelectView::CanQuickBattle() {
    // IsNull is asked before Instance, so the map manager is only used if it exists.
    return !BattlesDataTable::Instance()->Entries.Empty() && !MapManager::IsNull() && MapManager::Instance()->Initialised;
}

// Enters a battle without the selection screen: it makes sure of a full team if it can, picks the
// battle, fills the pending fields and goes on as if the player had confirmed.
void BattleSelectView::QuickBattleSelect(int battlePIDOverride) {
    UserData& user = *DataLayer::Instance()->UserGameData;
    // An empty place in a team is -1, so a team with members 12, 7 and -1 isn't whole.
    const auto is_whole = [](const UserTeamData& team) { return std::ranges::find(team.Members, -1) == team.Members.end(); };
    if (const UserTeamData* team = user.UserTeamData.GetCurrentTeamData(); team && !is_whole(*team)) {
        // The first whole team takes over, by its position: the third one in the list gives 2. If
        // no team is whole, the incomplete one stays active.
        const auto whole = std::ranges::find_if(user.UserTeamData.Teams, is_whole);
        if (whole != user.UserTeamData.Teams.end()) user.active_team = int(whole - user.UserTeamData.Teams.begin());
    }
    // An override of -1 means the battle noted in the user's data. If that is -1 too, there is no
    // battle and the method returns, though the active team may already have changed.
    const int pid = battlePIDOverride == -1 ? *user.ccb : battlePIDOverride;
    const auto battle = pid == -1 ? nullptr : BattlesDataTable::Instance()->GetEntry(pid);
    if (!battle) return;
    // Keeps a friendling from an earlier choice out of this battle.
    FriendlingOptionData.reset();
    if (const NodeDataTableEntry* node = NodesDataTable::Instance()->GetNodeForBattle(pid))
        PendingSubchapter = node->Subsection;
    PendingDifficulty = user.CurrentBattleTier();
    PendingBattle = battle;
    CheckKeysBeforeBattleEnter();
}

// ---- What the player sees ----

void BattleSelectContent::Fill(const std::vector<engine::Ref<engine::Image>>& places,
                               const std::vector<engine::Sprite>& faces) {
    // Pairs places and faces by index. Two faces on three places hide the third place, and of five
    // faces the last two are dropped. A null place still uses up its index, so its face isn't
    // shown elsewhere.
    for (size_t i = 0; i < places.size(); ++i) {
        if (!places[i]) continue;
        places[i]->GetObject()->SetActive(i < faces.size());
        if (i < faces.size()) places[i]->SetSprite(faces[i]);
    }
}

// Takes the selected node as the new choice and redraws the page from it. If there is no node, no
// node data or no battle, it returns before changing anything, so the previous choice and picture
// remain.
void BattleSelectContent::Refresh() {
    const Node* place = Node::SelectedNode;
    const NodeDataTableEntry* node = place ? place->NodeData() : nullptr;
    const auto battle = node ? BattlesDataTable::Instance()->GetEntry(node->BattlePID) : nullptr;
    if (!battle) return;
    const UserData& user = *DataLayer::Instance()->UserGameData;
    BattleSelectView& choice = *BattleSelectView::Instance();
    choice.PendingBattle = battle;
    choice.PendingDifficulty = user.CurrentBattleTier();
    choice.PendingSubchapter = node->Subsection;
    choice.FriendlingOptionData.reset();
    battle->SetUserSelectedTier(choice.PendingDifficulty);
    // Read after the tier has been set on the entry. ConfirmBattleEnter later passes this number
    // to the loader as the displayed rating.
    choice.TotalDisplayedBattleRating = battle->Rating();

    MonsterFactory& pictures = *MonsterFactory::Instance();
    // Both lists hold only monsters whose data was found. One without data leaves no gap; those
    // after it move up a place. The enemies of all rounds go into one list, in the order of the
    // rounds.
    std::vector<engine::Sprite> enemies, team;
    for (const BattleTableRoundEntry& round : battle->Rounds)
        for (const auto& enemy : round.Monsters())
            if (const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(enemy.PID)))
                enemies.push_back(pictures.GetMonsterSprite(*species));
    if (const UserTeamData* members = user.UserTeamData.GetCurrentTeamData())
        for (const int muid : members->Members)
            if (const auto monster = MonsterCollection::Instance()->GetMonsterData(muid))
                team.push_back(pictures.GetMonsterSprite(*monster->BaseData));
    Fill(Enemies, enemies);
    Fill(Team, team);

    // The key is put together from act, chapter and node: act 1, chapter 2 and PID 305 give
    // A1_C2_N305.
    if (Name)
        Name->SetContent(LocaliseOr("A" + engine::ToText(node->Act) + "_C" + engine::ToText(node->Chapter) + "_N" +
                                    engine::ToText(node->PID)));
    if (Round) Round->SetContent(Localise("LOC_BSELECT_ROUNDS", int(battle->Rounds.size())));
    if (KeyNote)
        KeyNote->SetContent(Localise(UtilityMethods::HasKeys() ? "LOC_BSELECT_WITH_KEY" : "LOC_BSELECT_WITHOUT_KEY"));
    const bool is_main = ExtensionMethods::IsMainNode(battle->BattleType);
    const int medals = int(user.GetBattleMedalEarned(battle->PID, choice.PendingDifficulty, is_main));
    // Stars below the number of medals get the default colour, the rest a dark blue. With two
    // medals, stars 0 and 1 are lit.
    for (size_t i = 0; i < Stars.size(); ++i)
        if (Stars[i]) Stars[i]->SetColor(int(i) < medals ? engine::Color() : engine::Color(0.2f, 0.25f, 0.5f));
}

void BattleSelectContent::Fight() {
    // Passes nothing along: the battle is the one that Refresh has left in the view.
    BattleSelectView::Instance()->TryEnterBattle();
}

void BattleSelectContent::Back() {
    // Only changes the state; the pending choice isn't cleared here.
    StateManager::ChangeState<State::Map>();
}

void BattleSelectContent::ChooseTeam() {
    StateManager::ChangeState<State::MonsterCollection>();
}

}  // namespace game

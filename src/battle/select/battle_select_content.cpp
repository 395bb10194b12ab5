/*
 * Fills a page of the battle selection from the node it is given, and answers its buttons.
 * UpdateNodeID stores the node and calls Refresh, which looks up the battle and the difficulty,
 * keeps them in the Pending fields and rebuilds the page from them. The order in Refresh matters:
 * the team is settled first, because the suggestion, the friendlings and the rating depend on it.
 * While the screen is open, the page also observes the player's data and redraws only the parts
 * that a change concerns. Enemy models load in the background, and enemies_ holds the species that
 * each place should show in the end.
 */
#include "battle/select/battle_select_content.h"

#include <algorithm>

#include "battle/battle_challenge.h"
#include "battle/select/battle_select_content_scroller.h"
#include "battle/select/battle_select_view.h"
#include "battle/select/company.h"
#include "battle/select/friendling_option.h"
#include "battle/select/team_option.h"
#include "combat/hud/consumable_slots.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/monsters.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/challenges_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "content/util/object_extensions.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_key_data.h"
#include "data/rules/battle_rules.h"
#include "data/rules/feature_controller.h"
#include "data/rules/reward_strings.h"
#include "engine/anim/motion.h"
#include "engine/base/contains.h"
#include "engine/scene/template.h"
#include "map/farming.h"
#include "monsters/progression/enhance_system.h"
#include "navigation/state_manager.h"
#include "rewards/boosters/booster_collection_view.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

// The two round types are only declared in battle_round.h, so they are registered here, with the
// page that uses them.
REGISTER(BattleRoundEntry)
REGISTER(BattleRound)
REGISTER(BattleSelectContent)

namespace {

// Gives read access only. Code that changes the player's data, such as PopulateTeamMembers, takes
// it from the data layer directly.
const UserData& Player() {
    return *DataLayer::Instance()->UserGameData;
}

}  // namespace

// ---- Opening and closing ----

void BattleSelectContent::Initialise() {
    SetShown(CheatSkipButton, false);
    BoosterCollectionView::Instance()->OnBoosterDeactivated.Add(this, &BattleSelectContent::OnBoosterDeactivate);
}

// Destroys what was copied into the page and then lets go of the templates. After this,
// PopulateTeamMembers and PopulateFriendlingOptions make no new copies, since both test their
// template first.
void BattleSelectContent::Cleanup() {
    for (const auto& option : FriendlingOptions)
        if (option) option->GetObject()->Destroy();
    FriendlingOptions.clear();
    for (const auto& member : TeamMembers)
        if (member) member->GetObject()->Destroy();
    TeamMembers.clear();
    for (const auto& layout : {CommonRewardsGuaranteedTransform, CommonRewardsChanceTransform, ChestRewardTransform})
        if (layout) layout->DestroyChildren();
    RewardCards.clear();
    TeamMemberTemplate = nullptr;
    FriendlingOptionTemplate = nullptr;
}

// What is registered here is removed again in OnExitState, so the page reacts to changes and
// scrolling only while the screen is open. The booster event from Initialise isn't part of this
// pair.
void BattleSelectContent::OnEnterState(State::BattleSelect, State::Type) {
    DataLayer::Instance()->RegisterDataTypeObserver<UserData>(this);
    DataLayer::Instance()->RegisterDataTypeObserver<UserKeyData>(this);
    if (const BattleSelectContentScroller* scroller = BattleSelectView::Instance()->ContentScroller)
        scroller->ScrollView->OnScroll.Add(this, &BattleSelectContent::HandleScroll);
}

void BattleSelectContent::OnExitState(State::BattleSelect, State::Type) {
    // Makes the next visit record PreviousTeam anew. Otherwise undo could bring back a team from
    // an earlier visit.
    SuggestedTeam.clear();
    // The data layer and the view may be gone by now, so both are tested before the page is
    // removed from them.
    if (!DataLayer::IsNull()) {
        DataLayer::Instance()->DeregisterDataTypeObserver<UserData>(this);
        DataLayer::Instance()->DeregisterDataTypeObserver<UserKeyData>(this);
    }
    const BattleSelectView* view = BattleSelectView::Existing();
    if (view && view->ContentScroller)
        view->ContentScroller->ScrollView->OnScroll.Remove(this, &BattleSelectContent::HandleScroll);
}

void BattleSelectContent::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    // Other properties of the player don't affect the team panel. Before the first battle is set
    // there is nothing to update, and SetupBattleRating would dereference a null battle.
    if (e.Property != "active_team" || !PendingBattle) return;
    PopulateTeamMembers();
    SetupBattleRating();
}

void BattleSelectContent::HandlePropertyChange(const PropertyChangedEventArgs<UserKeyData>& e) {
    // Only the step from no keys to some keys redraws the rewards. Going from 0 to 3 does, while
    // going from 3 to 2 does not, and CurrentKeys then stays at 3 until the next refresh.
    if (e.Property != "keys" || !PendingBattle || e.Data.keys <= 0 || CurrentKeys != 0) return;
    CurrentKeys = e.Data.keys;
    SetRewardCards(*PendingBattle, PendingDifficulty);
}

void BattleSelectContent::OnBoosterDeactivate(BoosterType type) {
    if (type == BoosterType::EndlessKeys && PendingBattle) SetRewardCards(*PendingBattle, PendingDifficulty);
}

// Lets the parts of the page appear one after the other, the enemies first.
void BattleSelectContent::Arrive() {
    using namespace engine::Motion;
    for (size_t i = 0; i < Enemies.size(); ++i)
        if (Enemies[i]) engine::Motion::Arrive(Enemies[i], {.from = {0, 50}, .delay = 0.06f * float(i)});
    // The medals follow at delays of 0.26, 0.35, 0.44 and so on, each starting a little after the
    // one before it.
    for (size_t i = 0; i < Medals.size(); ++i) {
        Entrance pop = kPop;
        pop.delay = 0.26f + 0.09f * float(i);
        engine::Motion::Arrive(Medals[i], pop);
    }
    float delay = 0.06f;
    for (const auto& part : {RoundInfoPanel, TeamPanelParent, RewardPanelParent, ButtonsPanelParent}) {
        if (part && part->ActiveSelf()) engine::Motion::Arrive(part, {.delay = delay});
        // The delay grows for hidden panels too, so each panel keeps its own time: the reward
        // panel starts at 0.18 whether or not the team panel is shown.
        delay += 0.06f;
    }
    for (size_t i = 0; i < TeamMembers.size(); ++i) {
        Entrance pop = kPop;
        pop.delay = 0.2f + 0.06f * float(i);
        if (TeamMembers[i]->GetObject()->ActiveSelf()) engine::Motion::Arrive(TeamMembers[i], pop);
    }
}

// ---- Showing a battle ----

void BattleSelectContent::UpdateNodeID(int nodePID) {
    // The suggestion belongs to one node. Clearing it makes PopulateSuggestedTeam record the
    // current team as the one that undo returns to. A refresh of the same node must not do this.
    if (NodePID != nodePID) SuggestedTeam.clear();
    NodePID = nodePID;
    Refresh();
}

// Rebuilds the whole page from NodePID, and can be called again at any time. With -1 or an unknown
// node, the page stays as it is.
void BattleSelectContent::Refresh() {
    const NodeDataTableEntry* node = NodePID < 0 ? nullptr : NodesDataTable::Instance()->GetValue(NodePID);
    if (!node) return;
    CurrentKeys = DataLayer::Instance()->UserKeyData->keys;
    PendingSubchapter = node->Subsection;
    PendingDifficulty = Player().CurrentBattleTier();
    PendingBattle = BattlesDataTable::Instance()->GetEntry(node->BattlePID);
    // The name and the type of the node are shown even if it has no battle, so this comes before
    // the test below.
    ShowNode(*node);
    if (!PendingBattle) return;

    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    const bool is_side = battles.IsSideBattle(PendingBattle->PID);
    // A battle is over only if it can't be repeated and has been won at the current difficulty.
    // Progress is stored separately for the main path, hence the last argument.
    const bool is_over = battles.IsSingleCompleteBattle(PendingBattle->PID) &&
                         Player().GetBattleProgressBit(PendingBattle->PID, PendingDifficulty, !is_side);
    for (const auto& part : {RewardPanelParent, TeamPanelParent, ButtonsPanelParent}) SetShown(part, !is_over);
    if (is_over) return ShowCompleted();

    PopulateTeamMembers();  // may switch to another team, so it comes before the suggestion
    PopulateSuggestedTeam();
    // Needs the results of both calls above: the suggestion itself, and the member widgets that
    // CallForMore counts.
    SetupSuggestedTeamUI();
    // This page may have shown a completed battle before, so what ShowCompleted hid or showed has
    // to be reversed.
    for (const auto& part : {MedalsPanel, RoundInfoPanel}) SetShown(part, true);
    for (const auto& part : {SingleComptedBattle, ComingSoonDisplay}) SetShown(part, false);
    // Comes after PopulateTeamMembers, because the levels of the friendlings depend on the leader
    // of the team, and the team may just have been switched.
    PopulateFriendlingOptions();
    if (Provisions) Provisions->Refresh();
    SelectBattle(PendingBattle, PendingDifficulty, PendingSubchapter);
    CloseFriendlingPressed();
}

void BattleSelectContent::ShowNode(const NodeDataTableEntry& node) {
    const NodesDataTable& nodes = *NodesDataTable::Instance();
    const BattlesDataTable& battles = *BattlesDataTable::Instance();
    const bool is_side = ExtensionMethods::IsSideNode(node.NodeType);
    // For act 1, chapter 2 and node 35, the name has the id A1_C2_N35 and the description
    // A1_C2_N35_words.
    const std::string id =
        "A" + engine::ToText(node.Act) + "_C" + engine::ToText(node.Chapter) + "_N" + engine::ToText(node.PID);
    SetWords(NodeName, LocaliseOr(id));
    SetWords(NodeWords, LocaliseOr(id + "_words"));
    SetWords(NodeLabel, is_side ? ""
                                : Localise("LOC_BATTLE_SELECT_NODE_NUMBER",
                                           nodes.GetNodeDisplayString(node.PID).value_or(std::string())));

    // The boss and side signs are only for battles that can't be repeated, and boss takes
    // precedence over side. The rest get the default sign, so exactly one of the three applies.
    // The tutorial sign is independent and can appear next to any of them.
    const bool is_single = battles.IsSingleCompleteBattle(node.BattlePID);
    SetShown(NodeTypeBoss, is_single && battles.IsBossBattle(node.BattlePID));
    SetShown(NodeTypeSide, is_single && !battles.IsBossBattle(node.BattlePID) && battles.IsSideBattle(node.BattlePID));
    SetShown(NodeTypeDefault, !is_single);
    SetShown(NodeTypeTutorial, node.PID <= Global::CConfig->LastTutorialNodeID);
}

// For a battle that has been won and can't be repeated; at present, there are none. If it is the last one of the story,
// the page says that the next chapter is still being written.
void BattleSelectContent::ShowCompleted() {
    // The last battle of the story is the one with the highest PID among the main nodes. Side
    // nodes are left out, since their battles could have higher numbers.
    int latest = -1;
    for (const auto& [pid, node] : NodesDataTable::Instance()->Data)
        if (ExtensionMethods::IsMainNode(node->NodeType)) latest = std::max(latest, node->BattlePID);
    const bool is_latest = PendingBattle->PID == latest;
    SetShown(ComingSoonDisplay, is_latest);
    for (const auto& part : {SingleComptedBattle, MedalsPanel, RoundInfoPanel}) SetShown(part, !is_latest);
    // SelectBattle isn't called for a completed battle, so the difficulty has to be set on the
    // entry here, before the enemies are shown.
    PendingBattle->SetUserSelectedTier(PendingDifficulty);
    SetElementIcons(*PendingBattle);
    SetMedals();
}

// The entry must not be null, since the steps below dereference it. It is taken by value, so
// Refresh can pass PendingBattle itself.
void BattleSelectContent::SelectBattle(std::shared_ptr<BattleTableEntry> entry, BattleTier difficulty, int subchapter) {
    PendingBattle = std::move(entry);
    PendingDifficulty = difficulty;
    PendingSubchapter = subchapter;
    SetShown(EnhanceButton, FeatureController::IsPlaceOpen(State::Enhance()));
    // Comes before the enemies and the rewards because it also sets the difficulty on the entry.
    SetupBattleRating();
    SetElementIcons(*PendingBattle);
    SetMedals();
    SetChallenge();
    SetRewardCards(*PendingBattle, PendingDifficulty);
    SetupRaidButtons();
}

// ---- Enemies ----

void BattleSelectContent::SetElementIcons(const BattleTableEntry& entry) {
    // The page is reused, so all rounds are hidden first and only those that this battle has are
    // shown again. Rounds beyond the number of widgets are left out.
    for (const engine::Ref<BattleRound>& round : Rounds) round->GetObject()->SetActive(false);
    for (size_t i = 0; i < std::min(entry.Rounds.size(), Rounds.size()); ++i) {
        const BattleTableRoundEntry& round = entry.Rounds[i];
        BattleRound& widget = *Rounds[i];
        const bool is_last = i + 1 == entry.Rounds.size();
        // Only the last round of a boss battle gets the boss sign. A round with DoEnemyCollection
        // gets the other sign instead, so the two never appear together.
        const bool has_boss = !round.DoEnemyCollection && is_last && entry.BattleType == BattleType::Boss;
        widget.GetObject()->SetActive(true);
        SetShown(widget.WranglerIndicator, round.DoEnemyCollection);
        SetShown(widget.BossIndicator, has_boss);
        if (widget.ToolTip)
            widget.ToolTip->MessageKey = round.DoEnemyCollection ? "TOOLTIP_BATTLE_AI_ROUND"
                                         : has_boss              ? "TOOLTIP_BATTLE_BOSS_ROUND"
                                                                 : "TOOLTIP_BATTLE_ROUNDS";
        SetWords(widget.Title, Localise("LOC_BATTLE_SELECT_ROUND", int(i) + 1));
        const auto& monsters = round.Monsters();
        for (size_t k = 0; k < widget.RoundEntries.size(); ++k) {
            BattleRoundEntry& place = *widget.RoundEntries[k];
            place.GetObject()->SetActive(k < monsters.size());
            if (k >= monsters.size()) continue;
            const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(monsters[k].PID));
            // A creature that isn't in the catalogue is shown with the element Light.
            const auto look = std::ranges::find(ElementalIcons, species ? species->Element : ElementType::Light,
                                                &ElementalSpriteData::ElementType);
            if (look == ElementalIcons.end()) continue;
            if (place.BG) place.BG->SetSprite(look->ElementBG);
            if (place.Icon) place.Icon->SetSprite(look->ElementIcon);
        }
    }
    ShowEnemies(entry);
}

// Shows one enemy of each species. If there are too many, those of the last rounds are shown.
void BattleSelectContent::ShowEnemies(const BattleTableEntry& entry) {
    // Collected from the last enemy of the last round backwards, so that the resize below drops
    // the earliest species. With three places and the rounds A B, C and D A, this gives A, D, C,
    // B. It is cut to A, D, C and reversed to C, D, A.
    std::vector<const ContentMonsterData*> kinds;
    for (auto round = entry.Rounds.rbegin(); round != entry.Rounds.rend(); ++round)
        for (auto enemy = round->Monsters().rbegin(); enemy != round->Monsters().rend(); ++enemy) {
            const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(enemy->PID));
            if (species && !engine::Contains(kinds, species)) kinds.push_back(species);
        }
    // With fewer species than places, this adds nulls, which the reversal moves to the start. The
    // places at the back stay empty and those in front are filled.
    kinds.resize(Enemies.size());
    std::ranges::reverse(kinds);
    enemies_.resize(kinds.size());
    float left = 0, right = 0;
    for (size_t place = 0; place < kinds.size(); ++place) {
        if (!Enemies[place]) continue;
        // An empty place counts as 0, so it doesn't widen the range. With enemies at -100 and 60,
        // the parent is moved by 20 to centre them.
        const float side = kinds[place] ? Enemies[place]->AnchoredPosition().x : 0;
        left = std::min(left, side), right = std::max(right, side);
        // The same species keeps its model, so a refresh of the same battle doesn't load anything
        // again.
        if (enemies_[place] == kinds[place]) continue;
        // Has to be set before LoadEnemy starts, which reads its species from here. It also tells
        // a load that is still running that its model is no longer wanted.
        enemies_[place] = kinds[place];
        Enemies[place]->GetObject()->DestroyChildren();
        if (kinds[place]) Start(LoadEnemy(place));
    }
    // Centre the enemies, however many there are.
    if (!Enemies.empty() && Enemies[0])
        engine::RectTransform::Of(Enemies[0]->GetObject()->Parent())->SetAnchoredPosition({-(left + right) / 2, 0});
}

engine::Routine BattleSelectContent::LoadEnemy(size_t place) {
    // Kept in a local variable, because ShowEnemies can change the entry while the model loads.
    // Comparing the two afterwards shows whether the model still belongs here.
    const ContentMonsterData* species = enemies_[place];
    const engine::Ref<engine::Object> model = co_await MonsterFactory::LoadMonsterModelForUIContentDataAsync(
        species, Enemies[place]->GetObject(), {.scaleFactor = Enemies[place]->Size().x, .dynamicScale = true});
    if (!model || enemies_[place] == species) co_return;
    // The page has been reused for another battle meanwhile.
    MonsterFactory::Instance()->UnloadMonsterModel(model, true);
    if (enemies_[place]) co_await LoadEnemy(place);
}

void BattleSelectContent::SetMedals() {
    const bool is_main = ExtensionMethods::IsMainNode(PendingBattle->BattleType);
    const int earned = int(Player().GetBattleMedalEarned(PendingBattle->PID, PendingDifficulty, is_main));
    // The value of the medal is used as a count, so a medal of value 2 lights the first two
    // images.
    for (size_t i = 0; i < Medals.size(); ++i)
        if (Medals[i]) Medals[i]->SetSprite(int(i) < earned ? MedalActive : MedalInactive);
}

// Shows a challenge of the battle, if possible one that the player hasn't completed yet.
void BattleSelectContent::SetChallenge() {
    if (!Challenge) return;
    const ChallengeTableEntry* shown = nullptr;
    // The first challenge of the battle is taken in any case, and each later one replaces it only
    // if it is still open. If the first is done and the second is open, the second is shown. If
    // all are done, the first one stays.
    for (const auto& [pid, entry] : ChallengesDataTable::Instance()->Data)
        if (entry->BattlePID == PendingBattle->PID && (!shown || !Player().IsChallengeComplete(pid)))
            shown = entry.get();
    Challenge->GetObject()->SetActive(shown);
    SetShown(ChallengeTask, shown);
    if (!shown) return;
    const bool is_done = Player().IsChallengeComplete(shown->PID);
    SetShown(ChallengeDone, is_done);
    std::string words = BattleChallengeBase::Describe(shown->prefix_id, shown->challenge_value, shown->suffix_id);
    SetWords(ChallengeTask, words);
    // The tooltip names only the first reward, and only while the challenge is open. Once it is
    // done, a line saying so takes its place.
    const auto rewards = UtilityMethods::GetRewardsFromString(shown->Rewards, RewardSourceType::Invalid);
    if (is_done) {
        words += "\n" + Localise("LOC_CHALLENGE_DONE");
    } else if (!rewards.empty()) {
        const RewardData& gift = rewards.front();
        words += "\n" + Localise("LOC_CHALLENGE_GIFT", gift.Quantity,
                                 CurrencyIconTable::Instance()->GetCurrencyName(gift.RewardType, gift.Quantity,
                                                                                gift.ObjectId));
    }
    // The tooltip gets the finished text rather than a text id, with the line about the gift or
    // the completion, which ChallengeTask leaves out.
    Challenge->MessageKey = words;
}

// ---- The player's team ----

void BattleSelectContent::SetupBattleRating() {
    // Rating and Strength take no difficulty, so it has to be set on the entry before they are
    // called.
    PendingBattle->SetUserSelectedTier(PendingDifficulty);
    TotalDisplayedBattleRating = PendingBattle->Rating();
    SetWords(BattleRating, WriteCount(PendingBattle->Strength()));
    if (!BattleRating) return;
    const int team = Player().UserTeamData.GetCurrentTeamRating();
    switch (UtilityMethods::CompareTeamRatingToBattleRatingExtended(team, *PendingBattle)) {
        case BattleRatingLevel::Above:
            return BattleRating->SetColor(TeamAboveBattleRating);
        case BattleRatingLevel::Within:
            return BattleRating->SetColor(TeamWithinBattleRating);
        case BattleRatingLevel::Below:
            return BattleRating->SetColor(TeamBelowBattleRating);
        case BattleRatingLevel::WithinLower:
            return BattleRating->SetColor(TeamWithinLowerBattleRating);
    }
}

void BattleSelectContent::PopulateTeamMembers() {
    // The widgets are made on the first call and reused for every later battle.
    while (TeamMembers.size() < kTeamSize && TeamMemberTemplate)
        TeamMembers.emplace_back(engine::Copy(TeamMemberTemplate, TeamRoot));
    UserData& user = *DataLayer::Instance()->UserGameData;
    // May change which team is the current one, so it has to run before CurrentTeamIndex and the
    // team's rating are read.
    UseFightingTeam(user);
    for (size_t i = 0; i < TeamMembers.size(); ++i) {
        const int muid = user.UserTeamData.GetTeamMember(user.UserTeamData.CurrentTeamIndex, int(i));
        TeamMembers[i]->Populate(MonsterCollection::Instance()->GetMonsterData(muid), int(i));
    }
    SetWords(TeamRating, WriteCount(user.UserTeamData.GetCurrentTeamRating()));
}

// ---- Buttons ----

void BattleSelectContent::BattlePressed() {
    BattleSelectView& view = *BattleSelectView::Instance();
    // There are several pages, and the view starts the battle from its current one, so this page
    // has to be made current first.
    view.SetCurrentContentPanel(*this);
    view.TryEnterBattle();
}

void BattleSelectContent::OpenBuyKeysPrompt() {
    BattleSelectView::Instance()->ShowKeyPurchasePrompt();
}

void BattleSelectContent::Enhance() {
    // The first fighter becomes the target before the screen changes, so that the screen opens
    // with it. Without fighters, the target stays as it was.
    if (const auto team = Fighters(); !team.empty()) EnhanceSystem::Instance()->SetTargetMonster(team.front(), true);
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    StateManager::ChangeState<State::Enhance>();
}

void BattleSelectContent::EditTeamPressed() {
    StateManager::ChangeState<State::MonsterCollection>();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
}

void BattleSelectContent::CheatSkip() {
    BattleSelectView::Instance()->CheatSkip();
}

}  // namespace game

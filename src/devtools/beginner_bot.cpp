#include "devtools/beginner_bot.h"

#include "battle/results/defeat_screen.h"
#include "battle/select/company.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/consumables.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/records/user_key_data.h"
#include "data/rules/feature_controller.h"
#include "data/rules/prices.h"
#include "devtools/console/debug_console.h"
#include "devtools/team_care.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/platform/device.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "map/chapter_map.h"
#include "map/farming.h"
#include "map/land/map_lens.h"
#include "map/map_manager.h"
#include "map/node.h"
#include "map/props/path_blockers.h"
#include "monsters/progression/enhance_system.h"
#include "navigation/state_manager.h"
#include "rewards/gacha/gacha_system.h"
#include "shop/shop.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

using engine::Finger::Tap;

namespace game {
namespace {

const UserData& User() {
    return *DataLayer::Instance()->UserGameData;
}

constexpr int kFirstEvening = 9;  // the battle that ends the first evening
constexpr int kFirstStones = 5;   // once this battle is won, or any was lost, creatures are fed between battles
constexpr int kLastBattle = 84;   // the last battle of the story
constexpr float kPoorMove = 2;    // a special is better than a move that is worth less than this
constexpr double kMaxSecondsBetweenTaps = 0.6;  // of one move, if `Thought` is set
constexpr float kHealBelow = 0.4f;              // below this share of its health, a creature is given a healing item
constexpr float kHealBelowAfterDefeat = 0.6f;   // the same in a battle that was lost before
constexpr int kReservedItems = 12;              // of each kind; whatever exceeds this is used freely
constexpr int kHealingItemsNeeded = 6;          // for a battle that was lost twice
constexpr int kTriesWithProvisions = 3;  // after more defeats than this, training the team comes before buying items
constexpr int kSecondWinds = 3;  // revivals in one fight that the player pays for after kTriesWithProvisions defeats
// Share by which the team must grow for each defeat after the first, before the next attempt.
constexpr float kTeamGrowthPerDefeat = 0.04f;
constexpr int kMaxEveningsOfTraining = 3;  // then the player tries again in any case

// Taps an obstacle on the map that a hand points at. Returns false if none is on the screen.
bool ClearTheWay() {
    const engine::Vec2 screen = engine::Device().screen_size;
    for (const auto* obstacle : engine::Object::FindAll<InteractablePathBlocker>()) {
        if (!obstacle->Hint || !obstacle->Hint->ActiveInHierarchy() || !MapLens::Now()) continue;
        const engine::Vec2 place = MapLens::Picture() * MapLens::Now()->See(obstacle->GetObject()->Position()).at;
        if (!engine::Rect{0, 0, screen.x, screen.y}.Contains(place)) continue;
        engine::Input::Press(place);
        engine::Input::Release(place);
        return true;
    }
    return false;
}

// Returns whether a fight is running without a conversation or lesson: then there is nothing to tap outside the board.
bool IsWatching() {
    const auto* fight = StateManager::IsState<State::Battle>() ? TagTeamCombatSystem::TypedInstance() : nullptr;
    return fight && fight->TypedCombatFlow && !fight->TypedCombatFlow->IsOver && BeginnerBot::Dialogue().empty() &&
           BeginnerBot::Tutorial().empty();
}

bool SendTeammate() {
    return Tap("LeftTabButton0") || Tap("LeftTabButton1");
}

bool CallBetterFighter() {
    const CombatantBase* better = FindBetterFighter();
    return better && better->TagTab && better->TagTab->Button && Tap(better->TagTab->Button->GetObject());
}

bool AddToTeam() {
    if (Tap("Use")) return true;
    const UserTeamData& team = *DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    for (const auto& [id, monster] : DataLayer::Instance()->PlayerMonsterInitData)
        if (!engine::Contains(team.Members, id) && Tap("Monster" + std::to_string(id) + "Button")) return true;
    return false;
}

bool HatchMonster() {
    if (Tap("Single")) return true;
    for (const engine::Button* button : engine::Object::FindAll<engine::Button>())
        if (button->Name().starts_with("PanelButton_") && Tap(button->GetObject())) return true;
    return false;
}

// Uses an item. Healing ones and shields are for a creature with little health left. All others are used while the
// player has plenty of them, and those that strengthen a creature also in the last round. With `saves`, for battles
// that the player hasn't lost yet, only items that they have plenty of are used.
bool UseItem(bool saves) {
    const TagTeamCombatSystem& fight = *TagTeamCombatSystem::TypedInstance();
    const ConsumableActivationPanel* items = fight.ConsumableActivationPanel;
    const TeamBase* team = fight.CombatFlow ? fight.CombatFlow->LeftTeam.Get() : nullptr;
    const CombatantBase* front = team ? team->CurrentCombatant.Get() : nullptr;
    if (!items || !items->IsEnabled || !front || front->IsKnockedOut()) return false;
    const bool is_in_need = front->CurrentHealthPercentage() <= (saves ? kHealBelow : kHealBelowAfterDefeat),
               is_last_round = fight.CurrentRoundIndex + 1 >= int(fight.BattleData->Rounds.size());
    return std::ranges::any_of(items->ConsumableSlots, [&](const engine::Ref<ConsumableActivator>& slot) {
        const auto* item = ContentLayer::GetDataObject<ContentConsumableData>(slot->ConsumablePID);
        const int held = item ? consumables::Held(item->PID) : 0;
        if (held <= (saves ? kReservedItems : 0)) return false;
        const bool heals = engine::EnumName(item->CombatEffect).starts_with("ConsumableHeal") ||
                           item->CombatEffect == EffectType::ConsumableShield,
                   strengthens = item->CombatEffect == EffectType::ConsumableStatBoost;
        const bool helps = heals ? is_in_need : held > kReservedItems || (strengthens && is_last_round);
        return helps && consumables::CanHelp(item->PID) && Tap(slot->ActivationButton->GetObject());
    });
}

bool IsOn(std::initializer_list<const char*> screens) {
    return std::ranges::any_of(
        screens, [](const char* name) { return StateManager::CurrentState() == State::Type::Find(name); });
}

// Taps the first of these objects that can be tapped.
bool TapFirst(std::vector<std::string_view> names) {
    std::vector<std::pair<size_t, engine::Object*>> targets;
    for (const auto* rect : engine::Object::FindAll<engine::RectTransform>())
        if (const auto name = std::ranges::find(names, rect->Name()); name != names.end())
            targets.emplace_back(name - names.begin(), rect->GetObject());
    std::ranges::stable_sort(targets, {}, &std::pair<size_t, engine::Object*>::first);
    return std::ranges::any_of(targets, [](const auto& target) { return Tap(target.second); });
}

// Returns the item that the bot buys for battles that it keeps losing: the cheapest one that heals.
const ContentConsumableData& Provisions() {
    const ContentConsumableData* cheapest = nullptr;
    for (const auto& [pid, item] : ContentLayer::GetTableContents<ContentConsumableData>())
        if (item->IsPurchasable && item->CombatEffect == EffectType::ConsumableHealLow) cheapest = item;
    return *cheapest;
}

// Returns the first battle that the player repeats to grow stronger. Those of the first evening have lessons.
int FirstPractice(BattleTier tier) {
    return tier == BattleTier::Normal ? kFirstEvening + 1 : 0;
}

}  // namespace

void BeginnerBot::BeginEvening() {
    ++evening_;
    rests_until_ = 0;  // engine::Clock starts again at 0
    round_ = {};
    side_battles_.clear();
}

void BeginnerBot::Play() {
    const double now = engine::Clock::RealNow();
    if (StateManager::IsChangingState() || DebugConsole::IsAtWork() || now < rests_until_) return;
    rests_until_ = now + Pace;
    Act();
}

bool BeginnerBot::Fight() {
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board || board->AutoPlay || !board->InputController) return false;
    const CombatFlowBase* flow = CombatSystemBase::Instance()->CombatFlow.Get();
    const CombatantBase* front = flow && flow->LeftTeam ? flow->LeftTeam->CurrentCombatant.Get() : nullptr;
    if (!board->InputController->IsEnabled())  // the board is also locked until a defeated creature is replaced
        return front && front->IsKnockedOut() && ((hand_ == Hand::Thinking && CallBetterFighter()) || SendTeammate());
    const std::string tutorial = Tutorial();
    if (tutorial == "first_lift" || tutorial == "second_lift") return Tap("Column3");
    if (tutorial == "first_drop") return Tap("Column5");
    if (tutorial == "special_used") return Tap("SpecialButton");
    if (Dialogue() == "first_argument" && tutorial.empty()) return false;  // the conversation comes first
    return hand_ == Hand::Auto ? board->ToggleAutoPlay() : Move();
}

// Makes one tap at most. A move takes three: two blocks are picked up, then dropped. Before a move, the player may also
// use an item or a special, or send another creature.
bool BeginnerBot::Move() {
    DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
    const DropGameBoard& board = *system.GameBoardInstance;
    if (!system.IsAtRest() || board.IsPickingUp() || board.IsInTransition() || board.IsInConsumable()) return false;
    const int held = system.Controller()->BankedItems;
    const auto tap = [](int column) { return Tap("Column" + std::to_string(column + 1)); };
    if (held == 0) {
        if (Thought > 0 && !std::exchange(has_thought_, true)) {
            rests_until_ += Thought * engine::RandomFloat(0.7f, 1.3f);
            return true;
        }
        move_ = {};
        if (Tap("Confirm")) return true;  // an item that was never used before asks for confirmation
        const auto* battle = TagTeamCombatSystem::TypedInstance();  // null in the arena
        if (battle && UseItem(!defeats_.contains({User().CurrentBattleTier(), battle->BattleData->PID}))) return true;
        if (hand_ == Hand::Thinking && CallBetterFighter()) return true;
        if (hand_ == Hand::Simple) move_ = FindFirstMatch();
        if (hand_ == Hand::Thinking) move_ = FindBestMove();
        // A thinking player saves the special for a turn in which no move is worth much.
        if ((hand_ != Hand::Thinking || move_.worth < kPoorMove) && Tap("SpecialButton")) return true;
        if (hand_ == Hand::Hinted && IsHintDue()) return false;
        if (hand_ == Hand::Hinted) move_ = ReadHint();
    }
    if (held >= 2) has_thought_ = false;
    if (Thought > 0) rests_until_ = std::min(rests_until_, engine::Clock::RealNow() + kMaxSecondsBetweenTaps);
    const int column = move_.columns[size_t(std::min(held, 2))];
    const bool has_plan = column >= 0 && (held < 2 || board.Columns[size_t(column)]->CanReceiveItems());
    return tap(has_plan ? column : engine::RandomInt(0, int(board.Columns.size())));
}

bool BeginnerBot::LeaveDefeat() {
    const auto* fight = TagTeamCombatSystem::TypedInstance();
    const DefeatScreen* screen = fight ? fight->DefeatScreenComponent.Get() : nullptr;
    if (!screen || !screen->GetObject()->ActiveInHierarchy()) return false;
    const Place battle = {User().CurrentBattleTier(), fight->BattleData->PID};
    // After repeated defeats in this battle, the player pays to be revived.
    const auto lost = defeats_.find(battle);
    const bool pays = lost != defeats_.end() && lost->second.count >= kTriesWithProvisions &&
                      fight->RevivesUsed < kSecondWinds &&
                      DataLayer::Instance()->UserCurrencyData->HardCurrency >= Global::GConfig->ReviveCost;
    if (pays) return Tap("Revive");
    if (!Tap("Leave")) return false;
    // A defeat in an earlier battle, which has been won before, doesn't count.
    if (battle.second < Next().second && HasWon(battle.second, battle.first)) return true;
    Defeats& defeats = defeats_[battle];
    defeats = {defeats.count + 1, team_care::Strength(), evening_};
    practices_ = std::min(defeats.count, 3);
    return true;
}

int BeginnerBot::FindStones(MedalQuality victory) {
    const UserData& user = User();
    const Place next = Next();
    const auto has_won = [&](int battle) { return user.GetBattleMedalEarned(battle, next.first, true) >= victory; };
    for (int battle = next.second - 1; battle >= FirstPractice(next.first); --battle)
        if (has_won(battle) && team_care::BringsWhatIsMissing(battle)) return battle;
    // If none of these battles suits, the game may know another one that gives the stones which a creature needs.
    for (const auto& monster : Fighters()) {
        if (!team_care::LacksStones(*monster)) continue;
        engine::OrderedMap<BattleTier, ResourceNodeData> places;
        const unsigned stone = ContentManaStoneData::GetManaStonePID(monster->Element);
        const bool is_open = UtilityMethods::IsNodeAvailableForResource(stone, next.first, places);
        const ResourceNodeData* place = places.Find(next.first);
        if (is_open && place && place->NodePID < next.second && has_won(place->NodePID)) return place->NodePID;
    }
    return -1;
}

BeginnerBot::Place BeginnerBot::Next() {
    const BattleTier tier = User().CurrentBattleTier();
    return {tier, NodesDataTable::GetLatestNodePID(tier)};
}

// Returns how many healing items the player still has to buy for this battle; 0 or less: none. Auto play uses no items.
int BeginnerBot::MissingProvisions(const Place& battle) const {
    const auto lost = defeats_.find(battle);
    if (lost == defeats_.end() || lost->second.count < 2 || hand_ == Hand::Auto) return 0;
    return kHealingItemsNeeded - consumables::Held(Provisions().PID);
}

// Returns whether the player has lost this battle even with healing items: then coins go to the team first.
bool BeginnerBot::FeedsFirst(const Place& battle) const {
    const auto lost = defeats_.find(battle);
    return lost != defeats_.end() && lost->second.count > kTriesWithProvisions;
}

bool BeginnerBot::BuyProvisions() {
    const ContentConsumableData& item = Provisions();
    if (MissingProvisions(Next()) <= 0 ||
        !DataLayer::Instance()->UserCurrencyData->HasSufficientCurrency(item.GetCostType(), item.GetCostValue(), 0))
        return false;
    if (!Dispatcher::Instance()->IsServerBusy()) Shop::Instance()->PurchaseItem(item);
    return true;
}

bool BeginnerBot::HasGrownFor(const Place& battle) const {
    const auto lost = defeats_.find(battle);
    if (lost == defeats_.end() || lost->second.count < 2) return true;
    const Defeats& last = lost->second;
    if (last.count <= kTriesWithProvisions && hand_ != Hand::Auto && MissingProvisions(battle) <= 0) return true;
    return evening_ >= last.evening + std::min(last.count - 1, kMaxEveningsOfTraining) ||
           float(team_care::Strength()) >= float(last.strength) * (1 + kTeamGrowthPerDefeat * float(last.count - 1));
}

bool BeginnerBot::HasEnough() const {
    const Place next = Next();
    return next.second <= FirstPractice(next.first) && !HasGrownFor(next);
}

// If the player has a reason to repeat an earlier battle, opens one that gives stones for the team; otherwise one of
// the last four, or any once all battles are won. A player who is too weak for the next battle tries side paths first.
bool BeginnerBot::Practise() {
    MapManager& map = *MapManager::Instance();
    if (!map.LoadedChapter()) return false;
    const Place next = Next();
    const int first = FirstPractice(next.first), latest = next.second;
    const bool is_at_the_end = HasWon(kLastBattle, next.first), has_to_grow = !is_at_the_end && !HasGrownFor(next);
    const bool gathers = Gathers && !std::exchange(has_gathered_, true) && FindStones() >= 0;
    if (is_at_the_end || has_to_grow || gathers) practices_ = std::max(practices_, 1);
    if (practices_ == 0) return false;
    // Each chest takes a key. While there are new battles, the player saves keys for the chests there.
    const bool saves_keys = !is_at_the_end && DataLayer::Instance()->UserKeyData->keys < (has_to_grow ? 1 : 2);
    if (latest <= first || saves_keys) return practices_ = 0;
    if (has_to_grow && practice_ < 0 && TrySideBattle()) return true;
    if (practice_ < 0) {
        practice_ = std::max(first, latest - engine::RandomInt(1, is_at_the_end ? latest - first : 5));
        if (const int stones = FindStones(); stones >= 0) practice_ = stones;
        if (!map.LoadedChapter()->FindNode(practice_)) {
            map.TravelToNode(practice_);
            return true;
        }
    }
    practices_ = std::max(practices_ - 1, 0);
    Node* place = map.LoadedChapter()->FindNode(std::exchange(practice_, -1));
    if (place) place->TryShowBattleSelect(true);
    return place;
}

// Accepts the team that the game suggests. After two defeats, every other attempt uses a team of the player's choice.
bool BeginnerBot::ChooseTeam() {
    const NodeDataTableEntry* node = Node::SelectedNode ? Node::SelectedNode->NodeData() : nullptr;
    const auto battle = node ? BattlesDataTable::Instance()->GetEntry(node->BattlePID) : nullptr;
    const auto lost = battle ? defeats_.find({User().CurrentBattleTier(), battle->PID}) : defeats_.end();
    if (lost == defeats_.end() || lost->second.count < 2 || lost->second.count % 2 == 1) return Tap("Use");
    return team_care::ChooseStrikers(*battle);
}

// Opens a battle on a side path that isn't won yet. Each is tried only once per evening.
bool BeginnerBot::TrySideBattle() {
    const ChapterMap* chapter = HasWon(kFirstEvening) ? MapManager::Instance()->LoadedChapter() : nullptr;
    if (!chapter) return false;
    const UserData& user = User();
    for (const engine::Ref<Node>& place : chapter->Nodes) {
        const NodeDataTableEntry* node = place ? place->NodeData() : nullptr;
        if (!node || node->BattlePID < Global::GConfig->StartingSidePathID || !place->PersistentData ||
            place->PersistentData->State < NodeState::Unlocked ||
            user.GetBattleProgressBit(node->BattlePID, user.CurrentBattleTier(), false) ||
            !HasGrownFor({user.CurrentBattleTier(), node->BattlePID}) || !side_battles_.insert(node->BattlePID).second)
            continue;
        place->TryShowBattleSelect(true);
        return true;
    }
    return false;
}

// Does what the player does between battles, while no lesson or conversation is open. This begins when they know what
// stones are for, or have lost a battle.
bool BeginnerBot::Prepare() {
    const bool is_first_evening = !HasWon(kFirstEvening);
    if ((!HasWon(kFirstStones) && defeats_.empty()) || !Dialogue().empty() || !Tutorial().empty()) return false;
    if (StateManager::IsState<State::Battle>()) return false;      // a fight is running, or its results are on screen
    if (!EventSystemSingleton::PermitInput("Barn")) return false;  // something else comes first, such as a conversation
    if (StateManager::IsState<State::BattleSelect>()) return ChooseTeam();
    if (Fetches && !is_first_evening && round_.Go()) return true;
    const bool is_in_gacha = StateManager::IsState<State::Gacha>(),
               is_growing = StateManager::IsState<State::Enhance>();
    if (!is_in_gacha && !is_growing && !StateManager::IsState<State::Map>()) return false;
    if (!is_in_gacha && !is_growing && !is_first_evening && team_care::Promote()) return true;
    const bool feeds_first = FeedsFirst(Next());
    if (!is_in_gacha && !is_growing && !feeds_first && BuyProvisions()) return true;
    const bool can_feed = Feeds && !is_in_gacha && FeatureController::IsFeatureUnlocked(Feature::LevelUp) &&
                          (feeds_first || MissingProvisions(Next()) <= 0);
    const auto hungry = can_feed ? team_care::FindHungry(Saves) : nullptr;
    if (is_growing) return Tap(hungry && hungry == EnhanceSystem::Instance()->TargetMonster ? "LevelUp" : "Back");
    if (hungry) {
        EnhanceSystem::Instance()->SetTargetMonster(hungry, true);
        StateManager::ChangeState<State::Enhance>();
        return true;
    }
    if (feeds_first && !is_in_gacha && BuyProvisions()) return true;
    const bool saves = Saves || practices_ > 0 || feeds_first || !HasGrownFor(Next());
    const ContentGachaData* gacha = is_first_evening || Hatches <= 0 ? nullptr : team_care::FindGacha(saves);
    if (!gacha) return !is_in_gacha && Practise();
    GachaSystem& gachas = *GachaSystem::Instance();
    if (!is_in_gacha) {
        StateManager::ChangeState<State::Gacha>();
    } else if (gachas.TargetGacha != gacha) {
        gachas.OpenGacha(*gacha);
    } else {
        if (!(team_care::CanHatchBasket(*gacha) && Tap("Multi")) && !Tap("Single")) return false;
        --Hatches;
    }
    return true;
}

void BeginnerBot::Act() {
    if (Tap("SystemMessageOK")) return;  // this message blocks the game until it is confirmed
    const std::string tutorial = Tutorial();
    if (StateManager::IsState<State::BattlePvP>()) return void(Fight());
    if (StateManager::IsState<State::Battle>() && (LeaveDefeat() || Fight())) return;
    if (HasWon(kFirstEvening) && IsWatching()) return;
    if (Prepare()) return;
    if (tutorial == "team_opened" && Tap("ChooseTeam")) return;
    if ((tutorial == "team_second" || tutorial == "team_third") && AddToTeam()) return;
    if (tutorial == "grown" && Tap("LevelUp")) return;
    if (tutorial == "chest_seen" && TapFirst({"Onwards", "OpenChestButton", "SkipAllButton", "Leave"})) return;
    if (tutorial == "drawn" && StateManager::IsState<State::Gacha>() && HatchMonster()) return;
    if (Dialogue().empty() && tutorial.empty() && IsOn({"Gacha", "Enhance", "LoginCalendar", "DailyLogin", "Quest"}) &&
        Tap("Back"))
        return;
    if (Dialogue().empty() && StateManager::IsState<State::LoginCalendar>()) return void(Tap("Open") || Tap("Back"));
    if (Dialogue().empty() && StateManager::IsState<State::Hub>() && Tap("Map")) return;
    if (TapFirst({"AcceptTerms", "StatementButton", "Cancel", "Close", "Later", "Onwards", "OpenChestButton",
                  "SkipAllButton", "SkipChestButton", "Confirm", "She", Companion, "Wintermoth", "Fight", "Go",
                  "Leave"}))
        return;
    // Places on the map aren't buttons, so the map itself is asked to travel to the next battle.
    if (StateManager::IsState<State::Map>() && EventSystemSingleton::PermitInput("Node") && !ClearTheWay())
        if (!TrySideBattle()) {
            has_gathered_ = false;
            MapManager::Instance()->TravelToUnlockedNode();
        }
}

bool BeginnerBot::IsIdle() {
    return StateManager::IsState<State::Map>() && !StateManager::IsChangingState() && HasWon(kFirstEvening) &&
           Dialogue().empty() && Tutorial().empty();
}

bool BeginnerBot::HasWon(int battle, BattleTier tier) {
    return DataLayer::UserDataInitialised &&
           DataLayer::Instance()->UserGameData->GetBattleProgressBit(battle, tier, true);
}

std::string BeginnerBot::Dialogue() {
    const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
    return dialogues && dialogues->IsRunning() ? dialogues->CurrentDialogue()->ID : "";
}

std::string BeginnerBot::Tutorial() {
    return TutorialSystem::IsNull() ? "" : TutorialSystem::Instance()->CurrentPhaseID();
}

}  // namespace game

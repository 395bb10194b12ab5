/*
 * Plays the game as a newcomer would, by tapping the interface. Play is the entry point and is
 * meant to be called once a frame; when enough time has passed it lets Act look at the current
 * screen, and Act tries its options in order until one of them does something. In a battle Fight
 * comes first and either follows the lesson, switches on auto play or hands over to Move, while
 * Prepare does the feeding and hatching between battles. A result of false means that nothing was
 * done, so the next option gets its chance. The plan of a move stays in move_ between looks, and
 * the rest is read anew from the game's singletons.
 */
#include "devtools/beginner.h"

#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/hud/combat_tag_tab.h"
#include "core/input_gate.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "engine/base/random.h"
#include "engine/platform/device.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "engine/ui/input.h"
#include "map/land/map_lens.h"
#include "map/map_manager.h"
#include "map/props/path_blockers.h"
#include "monsters/monster_collection.h"
#include "monsters/monster_data.h"
#include "monsters/monster_upgrade_data_table.h"
#include "monsters/progression/enhance_system.h"
#include "rewards/gacha/gacha_system.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

using engine::Finger::Tap;

namespace game {
namespace {

constexpr double kLooks = 0.3;    // seconds between two taps
constexpr int kFirstEvening = 9;  // ends with this battle
constexpr float kPoorMove = 2;    // a special does more

// Something stands in the way, and a hand points at it.
bool ClearTheWay() {
    // The press below needs a point on the screen, so the obstacle's position in the world is
    // first seen through the map's lens and then scaled to the picture. An obstacle outside the
    // screen is passed over in favour of the next one: on a screen 1080 wide, a place at x = 1200
    // doesn't count.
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

bool SendAnother() {
    return Tap("LeftTabButton0") || Tap("LeftTabButton1");
}

// False when there is no better fighter or its tab has no button, so that callers can fall back on
// SendAnother.
bool CallBetterFighter() {
    const CombatantBase* better = FindBetterFighter();
    return better && better->TagTab && better->TagTab->Button && Tap(better->TagTab->Button->GetObject());
}

// Adds one creature at most per call. "Use" goes first, and the creatures are only tried when it
// can't be tapped.
bool AddToTeam() {
    if (Tap("Use")) return true;
    const UserTeamData& team = *DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    // Members of the team are skipped, so the tap can only bring in somebody new. The buttons
    // carry the id in their names: 12 gives "Monster12Button".
    for (const auto& [id, creature] : DataLayer::Instance()->PlayerMonsterInitData)
        if (std::ranges::find(team.Members, id) == team.Members.end() && Tap("Monster" + std::to_string(id) + "Button"))
            return true;
    return false;
}

// A panel is only tapped while "Single" can't be, so opening one and calling from it take separate
// looks.
bool CallCreature() {
    if (Tap("Single")) return true;
    for (const engine::Button* button : engine::Object::FindAll<engine::Button>())
        if (button->Name().starts_with("PanelButton_") && Tap(button->GetObject())) return true;
    return false;
}

// The dearest that he can pay for; null when there is none.
const ContentGachaData* FindHatchery() {
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const ContentGachaData* best = nullptr;
    for (const ContentGachaData* hatchery : GachaSystem::GetAvailableGachas()) {
        const auto& price = hatchery->StandardRoll.StandardCost;
        // A free spin counts as payment, even with an empty purse.
        const bool can_pay = GachaSystem::Instance()->FreeSpinsAvailable(hatchery) > 0 ||
                             purse.HasSufficientCurrency(price.CostType, price.CostValue, 0);
        // The first payable hatchery stands until a payable Premium one replaces it, and a later
        // Premium one replaces that in turn. Prices aren't compared with each other.
        if (can_pay && (!best || hatchery->Type == GachaType::Premium)) best = hatchery;
    }
    return best;
}

// Of those who go with him, one who can grow now; null when there is none.
std::shared_ptr<MonsterData> FindHungry() {
    const DataLayer& records = *DataLayer::Instance();
    for (const int id : records.UserGameData->UserTeamData.GetCurrentTeamData()->Members) {
        // Negative ids are skipped without a lookup.
        const auto creature = id < 0 ? nullptr : MonsterCollection::Instance()->GetMonsterData(id);
        if (!creature || !creature->CanLevelUp()) continue;
        const int price =
            MonsterUpgradeDataTable::Instance()->CalculateLevelUpSCCost(creature->Level, creature->Rarity);
        // Owning exactly the price is enough. The order of the team decides, not the price or the
        // level.
        if (records.UserCurrencyData->SoftCurrency >= price) return creature;
    }
    return nullptr;
}

}  // namespace

void Beginner::Play() {
    const double now = engine::Clock::RealNow();
    // Returning here leaves looks_until_ as it is, so he looks again as soon as the change of
    // state is over.
    if (StateManager::IsChangingState() || now < looks_until_) return;
    // The wait starts whether or not Act finds something to do: after a look at 10.0 the next one
    // comes at 10.3 at the earliest.
    looks_until_ = now + kLooks;
    Act();
}

bool Beginner::Fight() {
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    // Once auto play is on, Fight steps aside and Act goes on to the other buttons.
    if (!board || board->AutoPlay || !board->InputController) return false;
    if (!board->InputController->IsEnabled())  // his creature has fallen
        return (hand_ == Hand::Thinking && CallBetterFighter()) || (hand_ != Hand::Auto && SendAnother());
    const std::string lesson = Lesson();
    if (lesson == "first_lift") return Tap("Column3");
    if (lesson == "first_drop") return Tap("Column5");
    if (lesson == "special_used") return Tap("SpecialButton");
    if (lesson == "turn_taken") return SendAnother();
    // False lets Act reach the buttons that carry the talk on.
    if (Talk() == "first_argument" && lesson.empty()) return false;  // listens first
    // The check for AutoPlay above makes sure that this toggle can only switch it on.
    return hand_ == Hand::Auto ? board->ToggleAutoPlay() : Move();
}

// A tap of it.
bool Beginner::Move() {
    DropCollectionSystem& system = *DropCollectionSystem::TypedInstance();
    const DropGameBoard& board = *system.GameBoardInstance;
    // The plan and the number of held items are only read from a board that has come to rest.
    if (!system.IsAtRest() || board.IsPickingUp() || board.IsInTransition()) return false;
    const int held = system.Controller()->BankedItems;
    const auto tap = [](int column) { return Tap("Column" + std::to_string(column + 1)); };
    // A move is planned while nothing is held and then kept for the taps that follow. Until the
    // first item is picked up, each look plans afresh.
    if (held == 0) {
        move_ = {};
        if (hand_ == Hand::Thinking && CallBetterFighter()) return true;
        if (hand_ == Hand::Simple) move_ = FindFirstMatch();
        if (hand_ == Hand::Thinking) move_ = FindBestMove();
        // Who thinks keeps a special for a turn in which the board has little to give.
        if ((hand_ != Hand::Thinking || move_.worth < kPoorMove) && Tap("SpecialButton")) return true;
    }
    // The number of held items picks the step: 0 and 1 take the first two columns, 2 or more the
    // third. Columns count from 0 but their buttons from 1, so column 2 is "Column3". A negative
    // column means no plan, and a random one is tapped instead.
    const int column = move_.columns[size_t(std::min(held, 2))];
    return tap(column < 0 ? engine::RandomInt(0, int(board.Columns.size())) : column);
}

// Once the first evening is over, and nobody wants anything of him.
bool Beginner::Prepare() {
    // Talks and lessons have their own branches in Act, which would be starved if he went off to
    // feed or hatch.
    if (!HasWon(kFirstEvening) || !Talk().empty() || !Lesson().empty()) return false;
    if (StateManager::IsState<State::BattleSelect>()) return Tap("Use");
    const bool is_in_hatchery = StateManager::IsState<State::Gacha>(),
               is_growing = StateManager::IsState<State::Enhance>();
    if (!is_in_hatchery && !is_growing && !StateManager::IsState<State::Map>()) return false;
    // In the hatchery feeding isn't considered, so he goes on hatching until he can't pay; then
    // Prepare gives up and Act taps "Back".
    const auto hungry = is_in_hatchery ? nullptr : FindHungry();
    // He levels up the target for as long as it is the hungry one. Otherwise he goes back, and the
    // next look at the map picks another creature or a hatchery.
    if (is_growing) return Tap(hungry && hungry == EnhanceSystem::Instance()->TargetMonster ? "LevelUp" : "Back");
    if (hungry) {
        // The target has to be set as well as the state, because the branch for Enhance above
        // leaves again if the target isn't the hungry creature.
        EnhanceSystem::Instance()->SetTargetMonster(hungry, true);
        StateManager::ChangeState<State::Enhance>();
        return true;
    }
    const ContentGachaData* hatchery = FindHatchery();
    if (!hatchery) return false;
    GachaSystem& hatcheries = *GachaSystem::Instance();
    // One step per look: enter the hatcheries, open the chosen one, then hatch. The choice is made
    // again each time, so he moves to another one when his money no longer reaches.
    if (!is_in_hatchery) {
        StateManager::ChangeState<State::Gacha>();
    } else if (hatcheries.TargetGacha != hatchery) {
        hatcheries.OpenGacha(*hatchery);
    } else {
        return Tap("Single");
    }
    return true;
}

// The order is the priority, and at most one option succeeds per look. Lessons come before the
// general buttons, and travelling on the map is the last resort.
void Beginner::Act() {
    const std::string lesson = Lesson();
    if (StateManager::IsState<State::Battle>() && Fight()) return;
    if (Prepare()) return;
    if (lesson == "team_opened" && Tap("ChooseTeam")) return;
    if ((lesson == "team_second" || lesson == "team_third") && AddToTeam()) return;
    if (lesson == "grown" && Tap("LevelUp")) return;
    if (lesson == "drawn" && StateManager::IsState<State::Gacha>() && CallCreature()) return;
    const bool is_beside_the_way = StateManager::IsState<State::Gacha>() || StateManager::IsState<State::Enhance>();
    if (Talk().empty() && lesson.empty() && is_beside_the_way && Tap("Back")) return;
    // In the hub the look ends here even if "Map" can't be tapped.
    if (Talk().empty() && StateManager::IsState<State::Hub>()) return void(Tap("Map"));
    // The first name that can be tapped wins, so his own Companion is preferred to "Wintermoth",
    // and "Leave" is tried last.
    for (const char* button : {"AcceptTerms", "PlayAsGuest", "StatementButton", "Cancel", "Close", "Onwards",
                               "OpenChestButton", "SkipAllButton", "SkipChestButton", "Confirm", "She",
                               Companion.c_str(), "Wintermoth", "Fight", "Go", "Leave"})
        if (Tap(button)) return;
    // The place on the map is no button.
    if (StateManager::IsState<State::Map>() && EventSystemSingleton::PermitInput("Node") && !ClearTheWay())
        MapManager::Instance()->TravelToUnlockedNode();
}

bool Beginner::HasWon(int battle) {
    // Asked first, so that progress isn't read before the user's data is there; until then no
    // battle counts as won.
    return DataLayer::UserDataInitialised &&
           DataLayer::Instance()->UserGameData->GetBattleProgressBit(battle, BattleTier::Normal, true);
}

std::string Beginner::Talk() {
    const DialogueSystem* dialogues = DialogueSystem::IsNull() ? nullptr : DialogueSystem::Instance();
    return dialogues && dialogues->IsRunning() ? dialogues->CurrentDialogue()->ID : "";
}

std::string Beginner::Lesson() {
    return TutorialSystem::IsNull() ? "" : TutorialSystem::Instance()->CurrentPhaseID();
}

}  // namespace game

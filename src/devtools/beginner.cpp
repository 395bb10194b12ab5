#include "devtools/beginner.h"

#include "board/system/drop_collection_system.h"
#include "core/input_gate.h"
#include "core/state/state_manager.h"
#include "data/layer/data_layer.h"
#include "data/records/user_data.h"
#include "engine/ui/button.h"
#include "engine/ui/finger.h"
#include "map/map_manager.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"

using engine::Finger::Tap;

namespace game {
namespace {

constexpr double kLooks = 0.3;  // seconds between two taps

// The first moves by hand, then the game plays for him.
bool Fight() {
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (!board || board->AutoPlay || !board->InputController || !board->InputController->IsEnabled()) return false;
    const std::string lesson = Beginner::Lesson();
    if (lesson == "first_lift") return Tap("Column3");
    if (lesson == "first_drop") return Tap("Column5");
    if (lesson == "special_used") return Tap("SpecialButton");
    return Beginner::Talk() != "first_argument" || lesson == "second_move" ? board->ToggleAutoPlay() : false;
}

void AddToTeam() {
    if (Tap("Use")) return;
    const UserTeamData& team = *DataLayer::Instance()->UserGameData->UserTeamData.GetCurrentTeamData();
    for (const auto& [id, creature] : DataLayer::Instance()->PlayerMonsterInitData)
        if (std::ranges::find(team.Members, id) == team.Members.end() && Tap("Monster" + std::to_string(id) + "Button"))
            return;
}

void CallCreature() {
    if (Tap("Single")) return;
    for (const engine::Button* button : engine::Object::FindAll<engine::Button>())
        if (button->Name().starts_with("PanelButton_") && Tap(button->GetObject())) return;
}

void Act() {
    const std::string lesson = Beginner::Lesson();
    if (StateManager::IsState<State::Battle>() && Fight()) return;
    if (lesson == "team_opened") return void(Tap("ChooseTeam"));
    if (lesson == "team_second" || lesson == "team_third") return AddToTeam();
    if (lesson == "drawn" && StateManager::IsState<State::Gacha>()) return CallCreature();
    if (Beginner::Talk().empty() && StateManager::IsState<State::Gacha>() && Tap("Back")) return;
    if (Beginner::Talk().empty() && StateManager::IsState<State::Hub>()) return void(Tap("Map"));
    for (const char* button :
         {"AcceptTerms", "PlayAsGuest", "StatementButton", "Cancel", "Close", "Onwards", "OpenChestButton",
          "SkipAllButton", "SkipChestButton", "Confirm", "She", "Thistlewig", "Wintermoth", "Fight", "Go", "Leave"})
        if (Tap(button)) return;
    // The place on the map is no button.
    if (StateManager::IsState<State::Map>() && EventSystemSingleton::PermitInput("Node"))
        MapManager::Instance()->TravelToUnlockedNode();
}

}  // namespace

void Beginner::Play() {
    const double now = engine::Clock::RealNow();
    if (StateManager::IsChangingState() || now < looks_until_) return;
    looks_until_ = now + kLooks;
    Act();
}

bool Beginner::HasWon(int battle) {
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

// What in the game completes a phase of the running tutorial.

#include "battle/results/defeat_screen.h"
#include "battle/select/battle_select_view.h"
#include "board/system/drop_collection_system.h"
#include "board/system/drop_controller.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/util/extension_methods.h"
#include "content/util/parsing.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/player_incubator_data.h"
#include "engine/base/contains.h"
#include "frame/pop_up_handler.h"
#include "map/map_manager.h"
#include "meta/calendars/login_calendar_system.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/progression/incubator_system.h"
#include "navigation/state_manager.h"
#include "notify/push_notification_popup.h"
#include "rewards/gacha/gacha_system.h"
#include "start/game_base_loader.h"
#include "tutorial/tutorial_system.h"

using enum game::TutorialCompletionType;

namespace game {
namespace {

// Return a condition for CompletePhase(): whether the CompletionParameter, a list of numbers, contains this number.
auto ListContains(uint64_t number) {
    return [number](const std::string& parameter) {
        const std::vector<std::string> numbers = ExtensionMethods::SplitToStrings(parameter, '|');
        return engine::Contains(numbers, std::to_string(number));
    };
}
auto IsEmptyOrContains(uint64_t number) {
    return [number](const std::string& parameter) { return parameter.empty() || ListContains(number)(parameter); };
}

// Whether a creature of the player has exactly the given grade now: "12|B" is the creature with id 12, and grade B.
bool HasGrade(const std::string& parameter) {
    const std::vector<std::string> pieces = ExtensionMethods::SplitToStrings(parameter, '|');
    if (pieces.size() < 2) return false;
    const std::vector<int> monster = ExtensionMethods::SplitToInts(pieces[0], '|');
    if (monster.empty()) return false;
    const auto data = DataLayer::Instance()->PlayerMonsterInitData.Find(monster[0]);
    return data && MonsterGrade(int(data->grd)) == UtilityMethods::ParseEnum(pieces[1], MonsterGrade::D);
}

// Whether all enemies of the last round are defeated, even if the last one is still falling.
bool IsWon(const TagTeamCombatSystem& fight) {
    return fight.OpponentTeam && !fight.OpponentTeam->Combatants.empty() &&
           fight.CurrentRoundIndex + 1 >= fight.RoundCount() &&
           std::ranges::all_of(fight.OpponentTeam->Combatants,
                               [](const engine::Ref<CombatantBase>& enemy) { return !enemy || enemy->IsKnockedOut(); });
}

DropController* BoardController() {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    return board ? board->Controller() : nullptr;
}

}  // namespace

void TutorialSystem::CompletePhase(TutorialCompletionType type, const Fits& fits) {
    if (!TutorialRunning() || !CurrentPhase || CurrentPhase->CompletionType() != type) return;
    if (!fits || fits(CurrentPhase->CompletionParameter)) CompleteTutorialPhase(CurrentPhase->ID);
}

void TutorialSystem::CompletePhase(TutorialCompletionType type, const std::string& parameter) {
    CompletePhase(type, [&](const std::string& expected) { return expected == parameter; });
}

// ---- Events observed at all times ----

// Whether the player's record shows that they have made this choice.
bool TutorialSystem::HasChosen(const UserData& user, TutorialCompletionType choice) {
    return (choice == GenderSelected && user.gender != Gender::Invalid) ||
           (choice == StarterMonsterSelected && user.starter_pid != -1) ||
           (choice == FactionSelected && user.faction != 0u);
}

void TutorialSystem::CheckPhaseOf(const UserData& user) {
    CompletePhase(TeamMemberSelected, [&](const std::string& place) {
        const UserTeamData* team = user.UserTeamData.GetCurrentTeamData();
        const std::vector<int> number = ExtensionMethods::SplitToInts(place, '|');
        if (!team || number.size() != 1 || number[0] < 1 || number[0] > int(team->Members.size())) return false;
        const bool has_too_few = DataLayer::Instance()->PlayerMonsterInitData.Count() < number[0];
        return has_too_few || team->Members[size_t(number[0] - 1)] != -1;
    });
    for (const auto choice : {GenderSelected, StarterMonsterSelected, FactionSelected})
        if (HasChosen(user, choice)) CompletePhase(choice);
}

// A choice that the player made before the phase asked for it counts, too, and so does a place in the team that is
// already filled.
engine::Routine TutorialSystem::CheckNewPhase() {
    co_await engine::NextFrame();
    if (TutorialRunning()) CheckPhaseOf(*DataLayer::Instance()->UserGameData);
}

// A blow that defeats an enemy can also take its health below the threshold that a phase waits for. The threshold is
// checked first, so that the next phase can still notice the defeat.
void TutorialSystem::HandleOpponentDamage(const CombatantBase& victim) {
    CompletePhase(OpponentHealthThresholdReached, [&](const std::string& threshold) {
        const std::vector<float> part = UtilityMethods::SplitToFloats(threshold, '|');
        return !part.empty() && victim.CurrentHealthPercentage() <= part[0];
    });
    if (victim.IsKnockedOut()) CompletePhase(OpponentDefeated);
}

// ---- Events observed while a tutorial runs ----

void TutorialSystem::RegisterObservers() {
    const engine::SubscriptionOwner* owner = &tutorial_subscriptions_.emplace();
    if (!MonsterCollectionSystem::IsNull()) {
        using Collection = MonsterCollectionSystem;
        Collection& collection = *Collection::Instance();
        collection.MonsterSelectedEvent.Add(owner, [this](const Collection::MonsterArgs& args) {
            CompletePhase(MonsterSelected, IsEmptyOrContains(uint64_t(args.MonsterMUID)));
        });
        collection.MonsterUsedEvent.Add(owner, [this](const Collection::MonsterArgs& args) {
            CompletePhase(MonsterUsed, ListContains(uint64_t(args.MonsterMUID)));
        });
        collection.TeamMemberSelectedEvent.Add(owner, [this](const Collection::MonsterIndexArgs& args) {
            CompletePhase(TeamPanelSelected, std::to_string(args.Index));
        });
        collection.TeamMonsterDepositedEvent.Add(owner, [this](const Collection::MonsterIndexArgs& args) {
            CompletePhase(TeamMonsterDeposited, ListContains(uint64_t(args.Index)));
        });
        collection.MonsterInfoShownEvent.Add(owner, [this] { CompletePhase(MonsterInfoShown); });
        collection.MonsterDexShownEvent.Add(owner, [this] { CompletePhase(MonsterDexShown); });
    }
    if (!IncubatorSystem::IsNull())
        IncubatorSystem::Instance()->EggSelectedEvent.Add(owner, [this](const IncubatorSystem::EggArgs& args) {
            CompletePhase(EggSelected, IsEmptyOrContains(args.EggPID));
        });
    if (!GachaSystem::IsNull())
        GachaSystem::Instance()->GachaSelectedEvent.Add(
            owner, [this](const GachaArgs& args) { CompletePhase(GachaSelected, IsEmptyOrContains(args.GachaPID)); });
    if (!PopUpHandler::IsNull())
        PopUpHandler::Instance()->OnPushNotificationsClosedEvent.Add(
            owner, [this] { CompletePhase(PushNotificationsClosed); });
    for (const auto& [id, incubator] : DataLayer::Instance()->PlayerIncubators) incubator->RegisterObserver(this);
    DataLayer::Instance()->PlayerMonsterInitData.CollectionChanged.Add(owner, [this](const auto& change) {
        if (change.Action == CollectionAction::Replace) CompletePhase(MonsterUpgraded, HasGrade);
        if (change.Action == CollectionAction::Add) CompletePhase(MonsterAdded);
    });
}

void TutorialSystem::DeregisterObservers() {
    tutorial_subscriptions_.reset();
    phase_subscriptions_.reset();
    if (DataLayer::IsNull()) return;
    for (const auto& [id, incubator] : DataLayer::Instance()->PlayerIncubators) incubator->DeregisterObserver(this);
}

void TutorialSystem::HandlePropertyChange(const PropertyChangedEventArgs<PlayerIncubatorData>& e) {
    if (e.Property == "EggPID") CompletePhase(e.Data.EggPID != 0u ? EggIncubated : EggHatched);
}

// ---- Events observed during one phase ----

void TutorialSystem::OnPhaseStarted(const TutorialPhaseData& phase) {
    Start(CheckNewPhase());
    const engine::SubscriptionOwner* owner = &phase_subscriptions_.emplace();
    const TutorialCompletionType type = phase.CompletionType();
    const auto complete = [this, type] { CompletePhase(type); };
    CombatSystemBase* combat = CombatSystemBase::IsNull() ? nullptr : CombatSystemBase::Instance();
    TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    switch (type) {
        case BattleColumnSelected:
            if (DropController* board = BoardController())
                board->ColumnTappedEvent.Add(
                    owner, [this](DropColumnContainer*, const DropColumnContainer::ColumnTappedArgs& args) {
                        CompletePhase(BattleColumnSelected, [&](const std::string& columns) {
                            const auto names = ExtensionMethods::SplitToStrings(columns, '|');
                            return engine::Contains(names, args.Column->GetObject()->Name());
                        });
                    });
            break;
        case BlockSwapped:
            if (DropController* board = BoardController()) board->BlocksSwappedEvent.Add(owner, complete);
            break;
        case BattleResultsShown:
            if (combat) combat->BattleResultShown.Add(owner, complete);
            break;
        case BattleComplete:
            if (combat) combat->BattleComplete.Add(owner, complete);
            break;
        case MonsterTagged:
            if (story)
                story->TeamTagEvent.Add(owner, [this](TagTeam*, const TagTeam::TeamTagEventArgs& args) {
                    const auto& teams = DataLayer::Instance()->UserGameData->UserTeamData;
                    const int combatant =
                        args.Combatant && args.Combatant->MonsterData ? args.Combatant->MonsterData->MUID : -1;
                    const int place = teams.MonsterIndexInTeam(combatant, teams.CurrentTeamIndex);
                    CompletePhase(MonsterTagged, [place](const std::string& expected) {
                        return expected.empty() || expected == std::to_string(place);
                    });
                });
            break;
        case MonsterSpecialReady:
            if (story) story->MonsterSpecialReadyEvent.Add(owner, complete);
            break;
        case MonsterSpecialUsed:
            if (story) story->MonsterSpecialUsedEvent.Add(owner, complete);
            break;
        case PlayerSpecialReady:
            if (story) story->PlayerSpecialReadyEvent.Add(owner, complete);
            break;
        case PlayerSpecialUsed:
            if (story) story->PlayerSpecialUsedEvent.Add(owner, complete);
            break;
        case InteractableTapped:
            if (!MapManager::IsNull()) MapManager::Instance()->MapInteractableTapped.Add(owner, complete);
            break;
        case AdditionalContentAccepted:
            if (!GameBaseLoader::IsNull())
                GameBaseLoader::Instance()->AdditionalContentAcceptedEvent.Add(owner, complete);
            break;
        case CalendarDayClaimed:
            if (!LoginCalendarSystem::IsNull()) LoginCalendarSystem::Instance()->DayClaimedEvent.Add(owner, complete);
            break;
        case CompleteRaid:
            if (!BattleSelectView::IsNull()) BattleSelectView::Instance()->RaidCompleteEvent.Add(owner, complete);
            break;
        case SkipIncubationTapped:
            if (!IncubatorSystem::IsNull()) IncubatorSystem::Instance()->SkipIncubationTappedEvent.Add(owner, complete);
            break;
        default:
            break;  // other types don't need a subscription for each phase
    }
}

void TutorialSystem::OnPhaseEnded(const TutorialPhaseData&) {
    phase_subscriptions_.reset();
}

// Returns false if the tutorial waits for something in a battle that is over, or on a screen that the player has left.
// Also returns false after a defeat: a lesson would only annoy the player then.
bool TutorialSystem::CanGoOn() const {
    const TagTeamCombatSystem* story = TagTeamCombatSystem::TypedInstance();
    const DefeatScreen* defeat = story ? story->DefeatScreenComponent.Get() : nullptr;
    if (defeat && defeat->GetObject()->ActiveInHierarchy()) return false;
    const bool is_fighting =
        !CombatSystemBase::IsNull() && !(story && story->TypedCombatFlow && story->TypedCombatFlow->IsOver);
    if (!is_fighting && IsAboutFight(CurrentTutorial->TriggerType())) return false;
    if (!CurrentPhase) return true;
    const TutorialCompletionType type = CurrentPhase->CompletionType();
    // Once the battle is won, remarks such as "it is getting weak" would come too late.
    if (CurrentPhase->Complete) return !(IsAboutFight(type) && story && IsWon(*story));
    // A tutorial that waits for a purchase ends when the player leaves the market. Otherwise it would still be running
    // when they do other things: the arena, for example, would give them an opponent for beginners.
    if (type == TutorialCompletionType::PurchaseComplete) return StateManager::IsState<State::Shop>();
    if (type == TutorialCompletionType::PushNotificationsClosed) return PushNotificationPopup::IsOpen();
    if (type == TutorialCompletionType::BattleResultsShown) return StateManager::IsState<State::Battle>();
    if (IsAboutScreen(type)) return !StateManager::CurrentState().IsMajor();
    return is_fighting || !IsAboutFight(type);
}

// Whether the tutorial comments on something that has just happened in a battle.
bool TutorialSystem::IsAboutFight(TutorialTriggerType type) {
    return type == TutorialTriggerType::HitByStrongerElement || type == TutorialTriggerType::MonsterDied;
}

// Whether the phase takes place on a screen that opens over the map or the town.
bool TutorialSystem::IsAboutScreen(TutorialCompletionType type) {
    static constexpr TutorialCompletionType kMoments[] = {
        TeamMemberSelected,     MonsterUsed,     MonsterSelected,        TeamPanelSelected,    MonsterInfoShown,
        GenderSelected,         EggIncubated,    StarterMonsterSelected, FactionSelected,      MonsterAdded,
        MonsterLevelUpComplete, MonsterUpgraded, EnhanceRefreshed,       TeamMonsterDeposited, MonsterDexShown,
        SkipIncubationTapped,   EggSelected,     GachaSelected};
    return engine::Contains(kMoments, type);
}

bool TutorialSystem::IsAboutFight(TutorialCompletionType type) {
    static constexpr TutorialCompletionType kMoments[] = {
        BattleColumnSelected, BlockSwapped,       MonsterTagged,      MonsterSpecialReady,
        MonsterSpecialUsed,   PlayerSpecialReady, PlayerSpecialUsed,  OpponentHealthThresholdReached,
        OpponentDefeated,     BattleBoosterUsed,  ElementGuideOpened, ConsumablePopupShown,
        ElementGuideClosed};
    return engine::Contains(kMoments, type);
}

}  // namespace game

// What in the game starts a tutorial.

#include "arena/pvp_arena_system.h"
#include "battle/battle_loader.h"
#include "board/system/drop_collection_system.h"
#include "combat/system/tag_team_combat_system.h"
#include "content/config/client_config.h"
#include "content/global.h"
#include "content/tables/battle_table_entry.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/nodes_data_table.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_pvp_data.h"
#include "data/rules/arena_rules.h"
#include "data/rules/feature_controller.h"
#include "engine/base/contains.h"
#include "frame/auto_open_state_system.h"
#include "map/hub/hub_controller.h"
#include "map/map_manager.h"
#include "meta/calendars/login_calendar_system.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/progression/enhance_system.h"
#include "monsters/progression/incubator_system.h"
#include "navigation/screen_transition.h"
#include "navigation/state_manager.h"
#include "start/upgrade_messages_view.h"
#include "tutorial/tutorial_system.h"

using engine::Routine;
using engine::Until;

namespace game {

SYSTEM(TutorialSystem)

namespace {

using Trigger = TutorialTriggerType;
using Completion = TutorialCompletionType;

// Splits a TriggerParameter whose parts are numbers, so that "2|5|31" gives {2, 5, 31}. What the
// numbers mean depends on the trigger: act, chapter and node for the map triggers, a list of
// battles for HitByStrongerElement, and a level with optional extras for LevelUp.
std::vector<int> Numbers(const std::string& parameter) {
    return ExtensionMethods::SplitToInts(parameter, '|');
}

// The player's record knows tutorials by Index, not by ID. LoadTutorial() doesn't look at the
// record, so callers have to ask this first unless they want to repeat a completed tutorial, as
// HandleDamage() does.
bool IsNewTo(const UserData& user, const TutorialData& tutorial) {
    return !user.IsTutorialComplete(tutorial.Index);
}

// Needs another fighter in the team who is still standing. Empty slots and the fighter itself
// don't count, so this is false for a team of one, and also for a fighter without a team.
bool CanBeReplaced(const CombatantBase& fighter) {
    return fighter.Team && std::ranges::any_of(fighter.Team->Combatants, [&](const engine::Ref<CombatantBase>& other) {
               return other && other != &fighter && !other->IsKnockedOut();
           });
}

// Whether the tutorial is about levelling up. It lets the player touch only the button for that, which is hidden
// without stones, so CheckCondition() makes the tutorial wait for them. Nor may it start if the player has already
// levelled up their first creature, even if the game ended before the tutorial was recorded as complete.
bool LetsMonsterGrow(const TutorialData& tutorial) {
    return engine::Contains(tutorial.Phases, Completion::MonsterLevelUpComplete, &TutorialPhaseData::CompletionType);
}

// The fallback for ListenTo(): a system without an overload of its own counts as ready as soon as
// its instance exists. The overloads below win for their own classes and those derived from them,
// and hold back the subscription until the system has set itself up.
bool IsReady(const engine::Component&) {
    return true;
}
bool IsReady(const CombatSystemBase& combat) {
    return combat.Initialised;
}
bool IsReady(const LoginCalendarSystem& calendar) {
    return calendar.IsInitialised;
}

}  // namespace

// ---- Conditions ----

bool TutorialSystemBase::CheckCondition(const std::string& TutorialID) const {
    // An unknown id gives false. The test for growth stands before the switch because it applies
    // whatever condition the tutorial names, even if it names none.
    const TutorialData* tutorial = Tutorials.Find(TutorialID);
    if (!tutorial || (LetsMonsterGrow(*tutorial) && !EnhanceSystem::CanBeginToGrow())) return false;
    const UserData& user = Player();
    switch (tutorial->Condition()) {
        case TutorialCondition::DailyGachaAvailable:
            return false;
        // Having no faction isn't enough, since that is also true of a player who hasn't got far
        // enough to choose one. The progress bit for FactionUnlockNode must be set as well.
        case TutorialCondition::NoFaction:
            return user.faction == 0u &&
                   user.GetBattleProgressBit(Global::CConfig->FactionUnlockNode, BattleTier::Normal, true);
        case TutorialCondition::HasFaction:
            return user.faction != 0u;
        // This is about the story battle that is going on now. Outside such a battle there is
        // nothing to check, and the condition doesn't hold.
        case TutorialCondition::BattleNotCompleted: {
            const TagTeamCombatSystem* combat = TagTeamCombatSystem::TypedInstance();
            return combat && combat->BattleData &&
                   !user.GetBattleProgressBit(combat->BattleData->PID, BattleTier::Normal, true);
        }
        // Holds only while the creature chosen in EnhanceSystem can't gain another level without a
        // higher grade, and such a grade exists. No system or no target means false.
        case TutorialCondition::EnhanceTargetMaxForGrade: {
            const MonsterData* target =
                EnhanceSystem::IsNull() ? nullptr : EnhanceSystem::Instance()->TargetMonster.get();
            return target && target->IsAtMaxLevelForGrade() && !target->IsAtMaxGrade();
        }
        case TutorialCondition::HardModeUnlocked:
            return FeatureController::IsFeatureUnlocked(Feature::HardMode);
        case TutorialCondition::FlaggedAsRunnable:
            return engine::Contains(FlaggedAsRunnable, TutorialID);
        case TutorialCondition::EggForFreeNest:
            return IncubatorSystem::HasEggForFreeIncubator();
        case TutorialCondition::NothingOpensByItself:
            return !AutoOpenStateSystem::Instance()->IsAnyStateToAutoOpen();
        // Any condition without a case above counts as met, so a new TutorialCondition restricts
        // nothing until it gets a case here.
        default:
            return true;
    }
}

// Compares the whole text, so "12" doesn't match "12|13". Triggers with lists or several numbers
// need the overload with a predicate.
bool TutorialSystem::StartFirst(Trigger trigger, const std::string& parameter) {
    return StartFirst(trigger, [&](const TutorialData& tutorial) { return tutorial.TriggerParameter == parameter; });
}

// Tries the candidates by index until one loads. A refusal by LoadTutorial() doesn't end the
// search: if tutorials 4 and 7 share a trigger and the condition of 4 doesn't hold, 7 gets its
// chance. LoadTutorial() must stay last in the test, because it changes the current tutorial. An
// empty predicate accepts every parameter.
bool TutorialSystem::StartFirst(Trigger trigger, const Matches& matches) {
    // LoadTutorial() doesn't check this itself, and would replace the tutorial that is running.
    if (TutorialRunning()) return false;
    for (const auto& [id, tutorial] : Tutorials)
        if (tutorial.TriggerType() == trigger && IsNewTo(Player(), tutorial) && (!matches || matches(tutorial)) &&
            LoadTutorial(id, true))
            return true;
    return false;
}

// Queues the first tutorial with this trigger that may wait until the running one has ended.
void TutorialSystem::QueueFirst(Trigger trigger, const std::string& parameter) {
    // There is room for one waiting tutorial only. The first to come keeps the place, and later
    // ones are dropped, not lined up behind it.
    if (!QueuedTutorial.empty()) return;
    for (const auto& [id, tutorial] : Tutorials) {
        if (!tutorial.WaitUntilActiveTutCompletion || tutorial.TriggerType() != trigger) continue;
        if (tutorial.TriggerParameter != parameter || !IsNewTo(Player(), tutorial)) continue;
        // The running tutorial may not be on record as complete yet, so it can pass the tests
        // above when its own trigger fires again. Without this line it could queue itself.
        if (&tutorial == CurrentTutorial) continue;
        // Started, not awaited, because the routine lasts until the running tutorial has ended.
        // Conditions aren't checked here, so the first match takes the place even if
        // LoadTutorial() refuses it later.
        Start(QueueTutorial(id, true));
        return;
    }
}

// ---- Subscriptions ----

Routine TutorialSystem::OnLoaded() {
    // ListenTo() loops forever, so each call is started as a routine of its own. Awaiting the
    // first would keep everything below from running.
    Start(ListenTo<CombatSystemBase>(&TutorialSystem::Subscribe));
    Start(ListenTo<EnhanceSystem>(&TutorialSystem::Subscribe));
    Start(ListenTo<HubController>(&TutorialSystem::Subscribe));
    // The steps below read the player's record, for instance SkipChoicesMade() and
    // RegisterObserver(), so they have to wait until it has arrived.
    co_await Until([] { return !DataLayer::IsNull() && DataLayer::Instance()->UserGameData; });
    Start(ListenTo<LoginCalendarSystem>(&TutorialSystem::Subscribe));
    Start(ListenTo<PvPArenaSystem>(&TutorialSystem::Subscribe));
    Start(ListenTo<MonsterCollectionSystem>(&TutorialSystem::Subscribe));
    SkipChoicesMade();
    Player().RegisterObserver(this);
    BattleLoader::Instance()->BattleStartedEvent.Add(this, [this](const BattleLoader::BattleLoadedArgs& args) {
        HandleBattle(Trigger::BattleStart, Completion::BattleStart, args.BattlePID);
    });
    BattleLoader::Instance()->BattleLoadedEvent.Add(this, [this](const BattleLoader::BattleLoadedArgs& args) {
        HandleBattle(Trigger::BattleLoaded, Completion::BattleLoaded, args.BattlePID);
    });
    Start(ListenTo<MapManager>(&TutorialSystem::Subscribe));
}

// The game may have ended after the player made a choice, but before its tutorial was complete. Completing it here
// spares them a second question, and opens the tutorials that require this one.
void TutorialSystem::SkipChoicesMade() {
    // One phase whose choice has been made is enough to complete the whole tutorial. Those already
    // on record are passed over, so nothing is sent for them again.
    for (const auto& [id, tutorial] : Tutorials)
        if (IsNewTo(Player(), tutorial) && std::ranges::any_of(tutorial.Phases, [](const TutorialPhaseData& phase) {
                return HasChosen(Player(), phase.CompletionType());
            }))
            SendCompletion(tutorial);
}

// Some systems are destroyed with their screen, so this subscribes again to each new instance.
template <class System>
Routine TutorialSystem::ListenTo(void (TutorialSystem::*subscribe)(System& source)) {
    for (;;) {
        co_await Until([] { return !System::IsNull() && IsReady(*System::Instance()); });
        const engine::Ref<System> source = System::Instance();
        (this->*subscribe)(*source);
        // Waits for the end of this very instance, not for System::IsNull(). If a new instance
        // took its place between two checks, IsNull() might not be seen to be true, and the new
        // one would get no subscriptions.
        co_await Until([source] { return !source; });
    }
}

void TutorialSystem::Subscribe(CombatSystemBase& combat) {
    combat.BattleBoosterUsed.Add(this, [this] { CompletePhase(Completion::BattleBoosterUsed); });
    combat.ConsumablePopupShown.Add(this, [this] { CompletePhase(Completion::ConsumablePopupShown); });
    // The two events above exist in every kind of combat, those below only in story battles. For
    // other combats the cast gives null and the subscription ends here.
    auto* story = dynamic_cast<TagTeamCombatSystem*>(&combat);
    if (!story) return;
    story->ElementGuideOpened.Add(this, [this] { CompletePhase(Completion::ElementGuideOpened); });
    story->ElementGuideClosed.Add(this, [this] { CompletePhase(Completion::ElementGuideClosed); });
    story->DamageTakenEvent.Add(this, [this](TeamBase*, const CombatSystemBase::DamageTakenEventArgs& damage) {
        if (damage.Combatant) HandleDamage(*damage.Combatant, damage.Type);
    });
    story->OpponentDamageTakenEvent.Add(this, [this](TeamBase*, const CombatSystemBase::DamageTakenEventArgs& damage) {
        if (damage.Combatant) HandleOpponentDamage(*damage.Combatant);
    });
}

void TutorialSystem::Subscribe(EnhanceSystem& enhance) {
    enhance.Refreshed.Add(this, [this] { CompletePhase(Completion::EnhanceRefreshed); });
    // One level-up either serves the running tutorial or starts a new one, not both. Even if it
    // completes the last phase, no other tutorial starts from the same event.
    enhance.LevelUpEnd.Add(this, [this] {
        if (TutorialRunning())
            CompletePhase(Completion::MonsterLevelUpComplete);
        else
            StartFirst(Trigger::MonsterLevelUpComplete);
    });
}

void TutorialSystem::Subscribe(HubController& hub) {
    // The hub names the tutorial itself, so there is no search, and the two tests that
    // StartFirst() would make are made here.
    hub.HubTutorialTriggered.Add(this, [this](const TutorialData& tutorial) {
        if (!TutorialRunning() && IsNewTo(Player(), tutorial)) LoadTutorial(tutorial.ID, true);
    });
    hub.HubBuildingTappedEvent.Add(this, [this](BuildingType building) {
        // The predicate receives the parameter of the phase. A name that is no building type is
        // parsed as Invalid, so it doesn't match a tap on a real building.
        CompletePhase(Completion::HubBuildingTapped, [building](const std::string& parameter) {
            return engine::ParseEnum(parameter, BuildingType::Invalid) == building;
        });
    });
}

void TutorialSystem::Subscribe(LoginCalendarSystem& calendar) {
    calendar.FirstCalendarActivated.Add(this, [this] { Start(HandleFirstCalendar()); });
}

void TutorialSystem::Subscribe(PvPArenaSystem& arena) {
    // The event carries the completion type of the tapped button, so one handler serves all the
    // buttons.
    arena.OnArenaButtonsTapped.Add(this, [this](Completion button) { CompletePhase(button); });
}

void TutorialSystem::Subscribe(MonsterCollectionSystem& collection) {
    collection.MonsterCollectionShownEvent.Add(this, [this] {
        if (!TutorialRunning()) {
            StartFirst(Trigger::MonsterCollectionShown);
            return;
        }
        // The same event can complete a phase of the running tutorial and also call for another
        // tutorial, which then has to wait for its turn.
        CompletePhase(Completion::MonsterCollectionShown);
        QueueFirst(Trigger::MonsterCollectionShown);
    });
}

void TutorialSystem::Subscribe(MapManager& map) {
    // Builds the handler for one trigger, so that the three map events share their matching. The
    // handler outlives this method, which is why it holds copies of this and trigger, not
    // references.
    const auto at_node = [this](Trigger trigger) {
        return [this, trigger](const NodeSelectedEventArgs& args) {
            const NodePlacementData& node = args.NodeData;
            // Compared as a whole: "2|5|31" matches only act 2, chapter 5, node 31, and a
            // parameter with fewer or more numbers matches no node.
            const std::vector<int> place = {node.ActID, node.ChapterID, node.NodeID};
            StartFirst(trigger,
                       [&](const TutorialData& tutorial) { return Numbers(tutorial.TriggerParameter) == place; });
        };
    };
    map.NodeSelectedEvent.Add(this, at_node(Trigger::NodeSelected));
    map.NodePassedEvent.Add(this, at_node(Trigger::NodePassed));
    map.MapInteractableActivated.Add(this, at_node(Trigger::InteractableActivated));
}

// ---- Screens and battles ----

void TutorialSystem::OnEnterState(State::All, State::Type) {
    // The name comes from StateManager, not from the arguments, so parameters of StateEnter and
    // StateExit must be spelled like the names of its states.
    const std::string state(StateManager::CurrentState().Name());
    if (TutorialRunning()) {
        CompletePhase(Completion::StateEnter, state);
        QueueFirst(Trigger::StateEnter, state);
    } else {
        StartFirst(Trigger::StateEnter, state);
    }
}

// Unlike OnEnterState(), this queues nothing: a tutorial for StateExit whose moment comes while
// another one runs has to wait for the next exit.
void TutorialSystem::OnExitState(State::All, State::Type) {
    const std::string state(StateManager::CurrentState().Name());
    if (TutorialRunning())
        CompletePhase(Completion::StateExit, state);
    else
        StartFirst(Trigger::StateExit, state);
}

// Phases are completed on any difficulty, but new tutorials start only on the Normal tier. The
// battle's id is compared as text, so battle 120 needs the parameter "120".
void TutorialSystem::HandleBattle(Trigger trigger, Completion completion, int battle) {
    if (TutorialRunning())
        CompletePhase(completion, std::to_string(battle));
    else if (BattleLoader::Instance()->DifficultyTier == BattleTier::Normal)
        StartFirst(trigger, std::to_string(battle));
}

// Until the player has won this battle, the tutorial about hits by a stronger element starts even if it is complete
// already, unless its RequiredNotComplete prevents that.
void TutorialSystem::HandleDamage(const CombatantBase& victim, ElementType element) {
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    const TagTeamCombatSystem* combat = TagTeamCombatSystem::TypedInstance();
    // Only story battles count, and only while the player makes the moves. A missing board is
    // taken as no auto-play.
    if (TutorialRunning() || (board && board->AutoPlay) || !combat || !combat->BattleData) return;
    const int battle = combat->BattleData->PID;
    // The parameter is a list here: "12|15" covers battles 12 and 15.
    const auto is_here = [battle](const TutorialData& tutorial) {
        return std::ranges::count(Numbers(tutorial.TriggerParameter), battle) > 0;
    };
    if (ExtensionMethods::IsStrongerElement(victim.CombatantElement, element) &&
        !Player().GetBattleProgressBit(battle, BattleTier::Normal, true))
        for (const auto& [id, tutorial] : Tutorials)
            if (tutorial.TriggerType() == Trigger::HitByStrongerElement && is_here(tutorial) && LoadTutorial(id, true))
                return;
    // Reached only if the hit has started no tutorial above, so a single hit can't start two.
    if (victim.IsKnockedOut() && CanBeReplaced(victim))  // the tutorial is about switching to a teammate
        StartFirst(Trigger::MonsterDied);
}

// A tutorial that waits for something in the fight ends when the battle is won. The very first one (index 0) counts as
// complete after any victory, however much of it the player has seen: they aren't new any more.
void TutorialSystem::HandleVictory() {
    // The event that the phase waits for can't come once the fight is over, and the tutorial would
    // hang. Leave() records no completion, so the tutorial may come again, except the one with
    // index 0, which is sent as complete just below.
    if (TutorialRunning() && CurrentPhase && IsAboutFight(CurrentPhase->CompletionType())) Leave();
    for (const auto& [id, tutorial] : Tutorials)
        if (tutorial.Index == 0 && IsNewTo(Player(), tutorial)) SendCompletion(tutorial);
}

// ---- The player's record ----

void TutorialSystem::HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) {
    const UserData& user = e.Data;
    // Must come before the test for a running tutorial. If the victory ends a tutorial about the
    // fight, one for BattleFinishedFirstTime can still start in this same call.
    if (e.Property == "BattleProgressT1") HandleVictory();
    // While a tutorial runs, a change in the record can only serve its phase. A level gained
    // meanwhile starts no LevelUp tutorial, and none is queued for later.
    if (TutorialRunning()) return CheckPhaseOf(user);
    // The previous medal tells a first victory from a repeated one. If LastBattleBitSet is 45, the
    // tutorial with the parameter "45" starts.
    if (e.Property == "BattleProgressT1" && StateManager::IsState<State::Battle>() &&
        user.LastBattlePreviousMedal == MedalQuality::Incomplete)
        StartFirst(Trigger::BattleFinishedFirstTime, std::to_string(user.LastBattleBitSet));
    if (e.Property == "lvl") HandleLevelUp(user);
}

// Tutorials about a new level are marked as complete as soon as they start.
void TutorialSystem::HandleLevelUp(const UserData& user) {
    const auto& arena = DataLayer::Instance()->PvPData;
    // Either sign is enough. Arena data that hasn't been loaded counts as no trophies.
    const bool plays_arena = UtilityMethods::PlayedArenaTutorial() || (arena && arena->Trophies > 0);
    const int place = StateManager::IsState<State::Battle>() ? 0 : 1;
    // "7" matches any player who reaches level 7. "7|4|1" also asks for at least 4 monsters, a
    // place outside battle (0 would mean in battle) and no arena experience. A parameter with two
    // numbers, or more than three, matches nobody. The level must be equal, so a jump from 6 to 8
    // passes over "7".
    const bool has_begun = StartFirst(Trigger::LevelUp, [&](const TutorialData& tutorial) {
        const std::vector<int> numbers = Numbers(tutorial.TriggerParameter);
        if (numbers.empty() || numbers[0] != user.lvl) return false;
        if (numbers.size() == 1) return true;
        return !plays_arena && numbers.size() == 3 && user.monster_count >= numbers[1] && numbers[2] == place;
    });
    if (has_begun && CurrentTutorial) SendCompletion(*CurrentTutorial);
}

// ---- The first calendar ----

Routine TutorialSystem::HandleFirstCalendar() {
    // Each wait is passed once and not checked again, so the player may have moved on when the
    // second one ends. If another tutorial has begun by then, StartFirst() does nothing.
    co_await Until(
        [] { return StateManager::IsState<State::Map>() || ScreenTransition::Instance()->IsTransitionActive(); });
    // A view that doesn't exist has no messages to show, so it doesn't hold up the tutorial.
    co_await Until(
        [] { return UpgradeMessagesView::IsNull() || !UpgradeMessagesView::Instance()->HasPendingOrActiveMessages(); });
    StartFirst(Trigger::FirstCalendarActivated,
               std::to_string(ChaptersDataTable::GetLatestChapterPID(BattleTier::TierCount)));
}

// ---- Tutorials that a victory makes unnecessary ----

void TutorialSystem::SkipTutorialOfBattle(int battlePID) {
    const int node = NodesDataTable::Instance()->GetNodePIDForBattle(battlePID);
    for (const auto& [id, tutorial] : Tutorials) {
        const std::vector<int> place = Numbers(tutorial.TriggerParameter);
        // Only the third number is compared, so act and chapter don't matter here. The test for
        // size has to come before place[2], since other triggers have shorter parameters or none.
        if (tutorial.TriggerType() != Trigger::NodeSelected || place.size() < 3 || place[2] != node) continue;
        if (IsNewTo(Player(), tutorial)) SendCompletion(tutorial);
        // Ends the search at the first tutorial for the node, even if it was complete already.
        // Further ones for the same node are left alone.
        return;
    }
}

}  // namespace game

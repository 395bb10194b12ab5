#pragma once
// Starts tutorials when something in the game triggers them, and completes their phases when the player has done what
// they ask for. The tutorials themselves are written in assets/content/story/tutorials.json.
//
//   if (TutorialSystem::Instance()->TutorialRunning()) return;      // no offers during a tutorial

#include <functional>

#include "core/record/data_object.h"
#include "tutorial/tutorial_system_base.h"

namespace game {

class CombatSystemBase;
class CombatantBase;
class EnhanceSystem;
class HubController;
class LoginCalendarSystem;
class MapManager;
class MonsterCollectionSystem;
class PlayerIncubatorData;
class PvPArenaSystem;
class UserData;
enum class ElementType;

class TutorialSystem final : public TutorialSystemBase,
                             public IDataObserver<UserData>,
                             public IDataObserver<PlayerIncubatorData> {
public:
    void OnEnterState(State::All, State::Type previousState) override;
    void OnExitState(State::All, State::Type nextState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<PlayerIncubatorData>& e) override;

    // Marks the tutorial for the battle's map node as complete: a player who has won the battle doesn't need it.
    void SkipTutorialOfBattle(int battlePID);

    DESCRIBE(TutorialSystem)

private:
    // ---- What starts a tutorial, unless another one is running: tutorial_triggers.cpp ----
    using Matches = std::function<bool(const TutorialData&)>;
    bool StartFirst(TutorialTriggerType trigger, const Matches& matches = {});
    bool StartFirst(TutorialTriggerType trigger, const std::string& parameter);
    void QueueFirst(TutorialTriggerType trigger, const std::string& parameter = {});

    engine::Routine OnLoaded() override;
    template <class System>
    engine::Routine ListenTo(void (TutorialSystem::*subscribe)(System& source));
    void Subscribe(CombatSystemBase& combat);
    void Subscribe(EnhanceSystem& enhance);
    void Subscribe(HubController& hub);
    void Subscribe(LoginCalendarSystem& calendar);
    void Subscribe(PvPArenaSystem& arena);
    void Subscribe(MonsterCollectionSystem& collection);
    void Subscribe(MapManager& map);
    void HandleBattle(TutorialTriggerType trigger, TutorialCompletionType completion, int battle);
    void HandleDamage(const CombatantBase& victim, ElementType element);
    void HandleVictory();
    void HandleLevelUp(const UserData& user);
    engine::Routine HandleFirstCalendar();
    void SkipChoicesMade();

    // ---- What completes a phase: tutorial_phases.cpp ----
    using Fits = std::function<bool(const std::string& parameter)>;
    void CompletePhase(TutorialCompletionType type, const Fits& fits = {});  // no-op unless the phase waits for this
    void CompletePhase(TutorialCompletionType type, const std::string& parameter);
    void CheckPhaseOf(const UserData& user);
    engine::Routine CheckNewPhase();
    void HandleOpponentDamage(const CombatantBase& victim);
    void RegisterObservers() override;
    void DeregisterObservers() override;
    void OnPhaseStarted(const TutorialPhaseData& phase) override;
    void OnPhaseEnded(const TutorialPhaseData& phase) override;
    bool CanGoOn() const override;
    static bool HasChosen(const UserData& user, TutorialCompletionType choice);
    static bool IsAboutFight(TutorialCompletionType type);
    static bool IsAboutFight(TutorialTriggerType type);
    static bool IsAboutScreen(TutorialCompletionType type);

    // Own the subscriptions that end with the tutorial, and those that end with its phase.
    std::optional<engine::SubscriptionOwner> tutorial_subscriptions_, phase_subscriptions_;
};

}  // namespace game

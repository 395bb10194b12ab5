#pragma once
// Runs a tutorial from start to end: plays its dialogue, steps through its phases, lets the player touch only what the
// phase allows, and tells the server when the tutorial is complete. Only one tutorial runs at a time.
//
// TutorialSystem observes the game, and decides when a tutorial starts and when a phase is complete.

#include <optional>
#include <string>
#include <string_view>
#include <vector>

#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/player.h"
#include "engine/base/ordered_map.h"
#include "engine/core/event.h"
#include "navigation/state_handlers.h"
#include "tutorial/tutorial_data.h"

namespace game {

class TutorialSystem;
class UserData;

class TutorialSystemBase
    : public ListenerHandlerSingleton<TutorialSystem, IMessageHandler<MTutorialComplete, MsgSender::Server>,
                                      IStateHandler<State::All>> {
public:
    // ---- Events, with the id of the tutorial or phase ----
    engine::Event<const std::string&> TutorialLoadedEvent, TutorialStartedEvent, TutorialCompletedEvent;
    engine::Event<const std::string&> PhaseStartedEvent, PhaseCompletedEvent;

    // ---- All tutorials ----
    bool Initialised = false;  // loading has ended, even if it failed, and triggers are observed
    engine::Routine LoadTutorialData();
    void SetTutorials(TutorialsData data);
    engine::OrderedMap<std::string, TutorialData> Tutorials;  // by id, sorted by index
    engine::OrderedMap<std::string, TutorialPhaseData*> Phases;
    TutorialPhaseData* GetPhaseData(const std::string& PhaseID) const;  // null if there is no such phase

    // ---- The current tutorial, and the next one ----
    bool TutorialsProhibited = false;  // while set, LoadTutorial() does nothing
    bool TutorialRunning() const { return is_running_; }
    TutorialData* CurrentTutorial = nullptr;
    // Stays set when the phase is complete, until the next one starts or the tutorial ends.
    TutorialPhaseData* CurrentPhase = nullptr;
    std::string CurrentPhaseID() const { return CurrentPhase ? CurrentPhase->ID : ""; }
    std::vector<std::string> FlaggedAsRunnable;  // ids of tutorials that a dialogue has released
    std::string QueuedTutorial;                  // id of the tutorial that waits for its turn; empty: none

    // Makes this the current tutorial. Returns false if it may not start now, for instance because its conditions don't
    // hold. Doesn't check whether another tutorial is running, or whether the player has completed this one.
    bool LoadTutorial(const std::string& TutorialID, bool AutoStart);
    // Loads the tutorial when the running one has ended, unless by then the player has completed it, or has left the
    // screen of its trigger StateEnter. No-op if another tutorial is queued already.
    engine::Routine QueueTutorial(std::string tutorialID, bool autoStart);
    void StartTutorial();
    bool SuitsPlayer(const TutorialData& tutorial) const;  // checks its condition, and which tutorials are complete
    bool CheckCondition(const std::string& TutorialID) const;
    bool CheckNodeRequirement(const std::string& TutorialID) const;

    // Starts a phase of the current tutorial. If the tutorial has a current phase already, that one must be complete,
    // and the new one the next in order. Otherwise, this does nothing.
    void StartTutorialPhase(const std::string& PhaseID);
    void StartTutorialPhase(const TutorialPhaseData& PhaseData) { StartTutorialPhase(PhaseData.ID); }
    void CompleteTutorialPhase(const std::string& PhaseID);  // CompletionCount says how many calls it takes

    // ---- The end of a tutorial ----
    engine::Routine CompleteTutorial();       // ends the tutorial when the server has replied, or after a timeout
    engine::Routine MarkTutorialCompleted();  // records the completion on the server, but the tutorial keeps running
    engine::Routine MarkTutorialCompleted(std::string target);
    void EndTutorialWithoutCompletion();
    void Leave();                                       // ends the dialogue, and the tutorial without completion
    void SendCompletion(const TutorialData& tutorial);  // doesn't wait for the server's reply
    bool IsLoginCalendarTutorialComplete() const { return true; }

    // ---- What the player may touch ----
    static bool PermitInput(std::string_view objectName);  // a refusal can make the dialogue box shake
    static bool PermitDrag();
    // Returns true while a tutorial runs that lets the player play on: in a story battle, or at its results, during a
    // phase that permits touching "All".
    static bool IsPlayingOn();
    static void PurchaseComplete(unsigned objectTID);         // completes a phase that waits for this purchase
    void InjectPermittedObjects(const std::string& objects);  // "A|B"; see InjectedObjectNames
    void InvalidInput();
    void FingerDown() { IsFingerDown = true; }
    void FingerUp() { IsFingerDown = false; }
    bool IsFingerDown = false;

protected:
    static UserData& Player();
    virtual void RegisterObservers() = 0;  // called when a tutorial starts
    virtual void DeregisterObservers() = 0;
    virtual engine::Routine OnLoaded() = 0;
    virtual void OnPhaseStarted(const TutorialPhaseData& phase) {}
    virtual void OnPhaseEnded(const TutorialPhaseData& phase) {}
    virtual bool CanGoOn() const { return true; }  // if false, Watch() ends the tutorial

private:
    engine::Routine Handle(MTutorialComplete::SMsg reply) override;
    engine::Routine RunTutorialDialogue();
    engine::Routine StartAfterOffer();
    bool HasLeftItsScreen() const;
    State::Type screen_;  // where the player was, or was going, at the last StartTutorial()
    engine::TaskHandle dialogue_, start_after_offer_;
    engine::Task<bool> Record(const TutorialData* tutorial);

    // ---- Release of a player who is stuck ----
    engine::Routine Watch();
    bool IsPlayerStuck() const;
    void GiveUp();
    std::vector<std::string> given_up_;  // ids of tutorials that don't start again until the game is reloaded

    bool is_running_ = false;
    const TutorialData* completing_ = nullptr;  // the tutorial for which CompleteTutorial() is waiting; null: none
    int completions_sent_ = 0, completions_answered_ = 0;  // the server answers in order
    double TimeOfLastSuccessfulInput = 0;                  // server time of the last input in a phase, even if refused
};

}  // namespace game

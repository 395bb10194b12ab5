#pragma once
// Leads a tutorial from its first word to its end: plays its conversation, steps through its phases, lets the player
// touch only what the phase names, and tells the server when he has learned it. One runs at a time.
//
// What in the game begins a tutorial and ends a phase is the business of TutorialSystem.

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
    // ---- What it tells, with the id of the tutorial or of the phase ----
    engine::Event<const std::string&> TutorialLoadedEvent, TutorialStartedEvent, TutorialCompletedEvent;
    engine::Event<const std::string&> PhaseStartedEvent, PhaseCompletedEvent;

    // ---- All that there are ----
    bool Initialised = false;  // the table is there, and the game's moments are watched
    engine::Routine LoadTutorialData();
    void SetTutorials(TutorialsData data);
    engine::OrderedMap<std::string, TutorialData> Tutorials;  // by id, in the order of their indices
    engine::OrderedMap<std::string, TutorialPhaseData*> Phases;
    TutorialPhaseData* GetPhaseData(const std::string& PhaseID) const;  // null: none

    // ---- One of them ----
    bool TutorialsProhibited = false;  // none may begin
    bool TutorialRunning() const { return is_running_; }
    TutorialData* CurrentTutorial = nullptr;
    TutorialPhaseData* CurrentPhase = nullptr;  // also when it is complete, until the next one starts
    std::string CurrentPhaseID() const { return CurrentPhase ? CurrentPhase->ID : ""; }
    std::vector<std::string> FlaggedAsRunnable;  // others have asked for these
    std::string QueuedTutorial;                  // begins after the one that runs; empty: none

    // False when it may not begin now. Doesn't ask whether another one runs, or whether he knows it already.
    bool LoadTutorial(const std::string& TutorialID, bool AutoStart);
    // After the one that runs, if he is still new to it and where it belongs. The first one wins.
    engine::Routine QueueTutorial(std::string tutorialID, bool autoStart);
    void StartTutorial();
    bool SuitsPlayer(const TutorialData& tutorial) const;  // by its condition, and by what he has learned
    bool CheckCondition(const std::string& TutorialID) const;
    bool CheckNodeRequirement(const std::string& TutorialID) const;

    void StartTutorialPhase(const std::string& PhaseID);  // the next one only, when the one before is complete
    void StartTutorialPhase(const TutorialPhaseData& PhaseData) { StartTutorialPhase(PhaseData.ID); }
    void CompleteTutorialPhase(const std::string& PhaseID);  // once more, for a phase that wants it several times

    // ---- Its end. The server's word is waited for ----
    engine::Routine CompleteTutorial();
    engine::Routine MarkTutorialCompleted();  // the tutorial itself goes on
    engine::Routine MarkTutorialCompleted(std::string target);
    void EndTutorialWithoutCompletion();
    void Leave();  // ends the tutorial and its conversation: what it was about is over
    void SendCompletion(const TutorialData& tutorial);  // tells the server; nobody waits for an answer
    bool IsLoginCalendarTutorialComplete() const { return true; }

    // ---- What the player may touch ----
    static bool PermitInput(std::string_view objectName);  // a refusal shows in the conversation
    static bool PermitDrag();
    static bool IsPlayingOn();  // in a battle or at its results, where he may touch what he likes meanwhile
    static void PurchaseComplete(unsigned objectTID);         // the player has bought this
    void InjectPermittedObjects(const std::string& objects);  // names with "|" between, for the running phase
    void InvalidInput();
    void FingerDown() { IsFingerDown = true; }
    void FingerUp() { IsFingerDown = false; }
    bool IsFingerDown = false;

protected:
    static UserData& Player();
    virtual void RegisterObservers() = 0;  // while a tutorial runs
    virtual void DeregisterObservers() = 0;
    virtual engine::Routine OnLoaded() = 0;
    virtual void OnPhaseStarted(const TutorialPhaseData& phase) {}
    virtual void OnPhaseEnded(const TutorialPhaseData& phase) {}
    virtual bool CanGoOn() const { return true; }  // what the running one waits for can still happen

private:
    engine::Routine Handle(MTutorialComplete::SMsg reply) override;
    engine::Routine RunTutorialDialogue();
    engine::Routine StartAfterOffer();
    bool HasLeftItsScreen() const;
    State::Type screen_;  // where the running one was meant to begin
    engine::TaskHandle dialogue_, start_after_offer_;
    engine::Task<bool> Record(const TutorialData* tutorial);

    // ---- Nobody stays locked in ----
    engine::Routine Watch();
    bool IsPlayerStuck() const;
    void GiveUp();
    std::vector<std::string> given_up_;  // they don't begin again before the next start of the game

    bool is_running_ = false;
    const TutorialData* completing_ = nullptr;             // while its completion is on the way to the server
    int completions_sent_ = 0, completions_answered_ = 0;  // the server answers in order
    double TimeOfLastSuccessfulInput = 0;                  // game time; or of a refusal soon after
};

}  // namespace game

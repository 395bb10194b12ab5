#pragma once
// Tutorials as designers write them: what starts a tutorial, under which conditions, the dialogue that plays while it
// runs, and its phases. A phase waits for something to happen, usually an action of the player, and says what they may
// touch until then.
//
// Lists in a string are separated by "|". A map node is written as three numbers: act, chapter and node.

#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

// What starts a tutorial. The comments say what the TriggerParameter holds. For LevelUp, "12" is the new level.
// "12|9|1" also requires at least 9 creatures, and a player who is new to the arena; the last number is 0 if the player
// must be in a battle, and 1 if they must not.
DESCRIBED_ENUM(TutorialTriggerType, None, StateEnter, StateExit,  // the name of the screen
               BattleStart,                                       // the battle; only at normal difficulty
               NodeSelected,                                      // the map node
               BattleFinishedFirstTime,                           // the battle; only in the story, at normal difficulty
               LevelUp,
               HitByStrongerElement,  // the battles in which the tutorial may start, each until the player has won it
               MonsterDied,
               HubBuildingSelected,    // the BuildingType, and the PID of the node that must be passed
               InteractableActivated,  // the map node
               NodePassed,             // the map node
               MonsterLevelUpComplete,
               FirstCalendarActivated,    // the latest chapter that the player has reached
               CollectNineArenaMonsters,  // the number of creatures that the player needs
               AutoOpenCheck,  // none. Starts on the map or in the town, after the screens that open by themselves
               MonsterCollectionShown,
               BattleLoaded,  // like BattleStart, but before the opening dialogue
               Count)

// What must hold before a tutorial may start. DailyGachaAvailable never holds. NoFaction: the player can choose a
// house, and hasn't done so yet. FlaggedAsRunnable: a dialogue has released the tutorial with "<queue_tut=...>".
// EggForFreeNest: the player has both an egg and a free nest. NothingOpensByItself: no calendar, news or other screen
// waits in the AutoOpenStateSystem. Such a screen would cover what the tutorial has just shown.
DESCRIBED_ENUM(TutorialCondition, None, DailyGachaAvailable, NoFaction, HasFaction, BattleNotCompleted,
               EnhanceTargetMaxForGrade, HardModeUnlocked, FlaggedAsRunnable, EggForFreeNest, NothingOpensByItself,
               Count)

// What completes a phase. The handlers in tutorial_*.cpp show which types read the CompletionParameter, and how.
DESCRIBED_ENUM(TutorialCompletionType, Manual, StateEnter, StateExit, PurchaseComplete, BattleStart,
               BattleColumnSelected, BattleResultsShown, TeamMemberSelected, MonsterUsed, MonsterSelected,
               MonsterTagged, MonsterSpecialReady, MonsterSpecialUsed, PlayerSpecialReady, PlayerSpecialUsed,
               TeamPanelSelected, MonsterInfoShown, OpponentHealthThresholdReached, OpponentDefeated, GenderSelected,
               StarterMonsterSelected, MonsterLevelUpComplete, BattleBoosterUsed, EggIncubated, EggHatched,
               FactionSelected, HubBuildingTapped, MonsterEquipped, MonsterUpgraded, MonsterAdded, InteractableTapped,
               BattleComplete, AdditionalContentAccepted, BlockSwapped, EnhanceRefreshed, ConsumablePopupShown,
               CalendarDayClaimed, TeamMonsterDeposited, ArenaButtonTapped, ArenaProfileButtonTapped, ArenaProfileSaved,
               ArenaEditTeamTapped, ArenaEditTeamComplete, ArenaLeaderboardTapped, ArenaLeaderboardClosed,
               ArenaSearchButtonTapped, ArenaBattleButtonTapped, ArenaBattleComplete, ArenaRewardsTapped,
               ArenaRewardsTourComplete, ElementGuideClosed, ElementGuideOpened, MonsterDexShown,
               MonsterCollectionShown, SkipIncubationTapped, CompleteRaid, EggSelected, GachaSelected,
               PushNotificationsClosed, BattleLoaded, Count)

struct TutorialPhaseData {
    std::string ID;           // unique among the phases of all tutorials
    int CompletionCount = 1;  // how often the phase must be completed; counts down while it runs
    bool AutoStartNextPhase = false;
    int Index = 0;  // position among the phases of the tutorial, from 1
    // The objects that the player may touch, such as "BattleButton|Drag"; "Drag" allows dragging. With "All" in the
    // list, the player may touch everything but the other objects in it.
    std::string InputAllowedObjectName;
    std::string CompletionTypeString = "Manual";
    std::string CompletionParameter;

    TutorialCompletionType CompletionType() const {
        return engine::ParseEnum(CompletionTypeString, TutorialCompletionType::Manual);
    }

    // ---- Set by the game, not by designers ----
    bool FinalPhase = false;
    bool Complete = false;
    int StartingCompletionCount = 1;
    std::string InjectedObjectNames;  // added to InputAllowedObjectName until the tutorial ends
    void Reset() {
        Complete = false;
        InjectedObjectNames.clear();
        CompletionCount = StartingCompletionCount;
    }

    DESCRIBE(TutorialPhaseData, fields(ID, CompletionCount, AutoStartNextPhase, Index, InputAllowedObjectName,
                                       CompletionTypeString, CompletionParameter))
};

struct TutorialData {
    std::string ID;
    int Index = 0;                // the bit in the player's record that marks it as complete
    int PrerequisiteIndex = -1;   // index of a tutorial that must be complete; negative: none
    int RequiredNotComplete = 0;  // index of a tutorial that must not be complete; 0: none
    std::string DialogueID;
    bool CompleteOnDialogueEnd = false;
    std::string TriggerTypeString = "None", TriggerParameter;
    std::string ConditionRequired;
    int NodeCompleteRequirement = -1;  // a battle of the story that must be won; below 1: none
    // If triggered while another tutorial runs, this one may start after it: see QueueTutorial(). Works only with the
    // triggers StateEnter and MonsterCollectionShown.
    bool WaitUntilActiveTutCompletion = false;
    std::vector<TutorialPhaseData> Phases;

    TutorialTriggerType TriggerType() const { return engine::ParseEnum(TriggerTypeString, TutorialTriggerType::None); }
    TutorialCondition Condition() const { return engine::ParseEnum(ConditionRequired, TutorialCondition::None); }

    DESCRIBE(TutorialData, fields(ID, Index, PrerequisiteIndex, RequiredNotComplete, DialogueID, CompleteOnDialogueEnd,
                                  TriggerTypeString, TriggerParameter, ConditionRequired, NodeCompleteRequirement,
                                  WaitUntilActiveTutCompletion, Phases))
};

struct TutorialsData {
    std::vector<TutorialData> Tutorials;
    DESCRIBE(TutorialsData, fields(Tutorials))
};

}  // namespace game

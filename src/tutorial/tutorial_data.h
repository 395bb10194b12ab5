#pragma once
// Tutorials as designers write them: what begins one, what must hold before it may, the conversation that plays while
// it runs, and its phases. A phase waits for one thing that the player does, and says what he may touch meanwhile.
//
// Lists in a text are separated by "|". Places on the map are three numbers: act, chapter and node.

#include <string>
#include <vector>

#include "engine/data/describe.h"

namespace game {

// What begins a tutorial, and what its TriggerParameter says.
DESCRIBED_ENUM(TutorialTriggerType, None, StateEnter, StateExit,  // the name of the screen
               BattleStart,                                       // a battle of the story, on its normal road
               NodeSelected,                                      // a place on the map
               BattleFinishedFirstTime,                           // a battle, won for the first time
               LevelUp,               // a level; or a level, how many creatures, and 0 for in a battle or 1 for not
               HitByStrongerElement,  // battles, while they have not been won
               MonsterDied,
               HubBuildingSelected,    // a BuildingType, and from which node on
               InteractableActivated,  // a place on the map, as the next one
               NodePassed, MonsterLevelUpComplete,
               FirstCalendarActivated,    // a chapter
               CollectNineArenaMonsters,  // how many creatures
               AutoOpenCheck,             // nothing else is to open on the map or in the town
               MonsterCollectionShown,
               BattleLoaded,   // as BattleStart, but before anybody has spoken
               MonsterIsWeak,  // battles: one of the player's has less than half of its health
               Count)

// What must hold before it may begin. FlaggedAsRunnable: another tutorial has asked for it. EggForFreeNest: one lies in
// the basket.
DESCRIBED_ENUM(TutorialCondition, None, DailyGachaAvailable, NoFaction, HasFaction, BattleNotCompleted,
               EnhanceTargetMaxForGrade, HardModeUnlocked, FlaggedAsRunnable, EggForFreeNest, Count)

// What ends a phase. Those that take a CompletionParameter are in tutorial_phases.cpp.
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
    std::string ID;  // no other phase of any tutorial has it
    int CompletionCount = 1;
    bool AutoStartNextPhase = false;
    int Index = 0;                       // its place among the phases, from 1 on
    std::string InputAllowedObjectName;  // "BattleButton|Drag"; with "All": everything but those named
    std::string CompletionTypeString = "Manual";
    std::string CompletionParameter;

    TutorialCompletionType CompletionType() const {
        return engine::ParseEnum(CompletionTypeString, TutorialCompletionType::Manual);
    }

    // ---- While it runs ----
    bool FinalPhase = false;
    bool Complete = false;
    int StartingCompletionCount = 1;
    std::string InjectedObjectNames;  // allowed as well, this time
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
    int Index = 0;                // its bit in the player's record
    int PrerequisiteIndex = -1;   // the one that must be behind him; negative: none
    int RequiredNotComplete = 0;  // the one that must not be; 0: none
    std::string DialogueID;
    bool CompleteOnDialogueEnd = false;
    std::string TriggerTypeString = "None", TriggerParameter;
    std::string ConditionRequired;
    int NodeCompleteRequirement = -1;           // a battle of the story that must be won; below 1: none
    bool WaitUntilActiveTutCompletion = false;  // begins after the one that runs, instead of never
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

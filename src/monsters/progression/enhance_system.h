#pragma once
// The screen on which a creature gains levels, for mana stones and a few coins. Set the creature first:
//
//   EnhanceSystem::Instance()->SetTargetMonster(monster, true);
//   StateManager::ChangeState<State::Enhance>();
//
// Tutorials refer to the button "LevelUp" by name. They can start or continue at LevelUpEnd.

#include <memory>

#include "content/types/states.h"
#include "content/types/vocabulary.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/monsters.h"
#include "data/rules/prices.h"
#include "engine/core/event.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentMonsterData;
class EnhanceContent;
class MonsterData;
class TeamData;

class EnhanceSystem final
    : public ListenerHandlerSingleton<EnhanceSystem, IMessageHandler<MLevelUp, MsgSender::Server>,
                                      IMessageHandler<MEquipRune, MsgSender::Server>, IStateHandler<State::Enhance>,
                                      IStateDataHandler<State::Enhance>> {
public:
    // ---- The creature ----
    std::shared_ptr<MonsterData> TargetMonster;
    const ContentMonsterData* TargetMonsterContent = nullptr;
    // If the screen is open and shows another creature, it changes at once. `refreshLockState` is false for a newer
    // record of the same creature: the lock that the player has set on this screen is kept.
    void SetTargetMonster(std::shared_ptr<MonsterData> monster, bool refreshLockState);
    static bool CanBeginToGrow();  // whether the player's first creature has level 1, and can gain another now

    engine::Event<> LevelUpBegin, LevelUpEnd, EquipBegin, EquipEnd, Refreshed;

    // ---- What it shows: enhance_display.cpp ----
    engine::Ref<EnhanceContent> ContentComponent;  // null while the screen isn't loaded
    void Refresh();
    void ShowEnhanceUI(bool loadMonster);
    void SetProjectedLevel(int level);
    void UpdateProjection();
    void SetStats(const MonsterData& originalMonster, const MonsterData* newMonster);
    int CurrentProjectedLevel = 0;  // the level that the player has chosen to reach
    int CurrentProjectedLevelIncrementOverride = 0;
    bool UseWildTokens = false;  // the next level also costs wild stones, which suit all elements
    int ResourceNodeID = -1;     // the map node with more stones; -1: go to the market

    // ---- Gaining levels ----
    void EnhancePressed();
    void NotEnoughManaStonesButtonPressed();
    void ProjectLevelIncrementButtonPressed() { Project(CurrentProjectedLevel + 1); }
    void ProjectLevelDecrementButtonPressed() { Project(CurrentProjectedLevel - 1); }
    void Hop();

    // ---- Lock, team and other screens: enhance_team.cpp ----
    // The lock that the server knows; the lock as the player has set it; whether they have touched it since.
    bool InitialLockState = false, ChangeLockState = false, CheckLockChange = false;
    void ToggleLock();
    void UpdateLock();

    int CurrentLeaderMUID = -1;  // the team's leader; -1: not read from the team yet
    void UpdateMonsterButtons();
    void NextMonster() { Step(1); }
    void PrevMonster() { Step(-1); }
    void TeamLeaderButtonPressed();
    void SwitchLeaders();

    void UpgradePressed();
    void GotoTokensPressed();
    void ShowMonsterInfo();
    void ShowManaStoneToolTip(bool wildcard);

    // The level and the grade that a draft asks for; -1 and Unset: any. After a level-up, the screen closes if the
    // creature has exactly this level or grade.
    int TargetLevel = -1;
    MonsterGrade TargetGrade = MonsterGrade::Unset;
    void SetDraftTargets(int level, MonsterGrade grade);
    void ResetDraftTargets() { SetDraftTargets(-1, MonsterGrade::Unset); }
    void CheckDraftEnhanceTargets();

    // At present unused: for donations, the houses give what UtilityMethods::GetTokensFromReputation() returns.
    static int GetMonsterTokenDonationRewardValue(const MonsterInitData& m);

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::Enhance, State::Type previousState) override;
    void OnExitState(State::Enhance, State::Type nextState) override;

    DESCRIBE(EnhanceSystem, base(engine::Component))

private:
    engine::Routine Handle(MLevelUp::SMsg reply) override;
    engine::Routine Handle(MEquipRune::SMsg reply) override;
    std::shared_ptr<MonsterData> TakeOver(const std::string& record);
    void DoLevelUp();
    void AskForLevel();
    engine::Routine Grow(std::shared_ptr<MonsterData> before);
    void EndGrowth();
    void Project(int level);

    struct Stones {
        int held, cost;
        bool Enough() const { return held >= cost; }
    };
    UtilityMethods::LevelPrice Price() const;  // of all levels up to the chosen one
    Stones ElementStones() const;
    Stones WildStones() const;  // most levels cost none
    bool HasEnoughStones() const { return ElementStones().Enough() && WildStones().Enough(); }

    void ShowNoNextLevel();
    void ShowUpgradeLayout();
    void ShowLevelUpLayout();
    void ShowCosts();
    void ShowWayToStones();
    static void ShowStoneBars(bool shown, ElementType element, bool wild);
    engine::Routine LoadMonster();
    void UnloadMonster();

    TeamData* SourceTeams() const;  // the teams of the screen that the player came from; null if it has none
    void Step(int by);
    void SendLock();
    void RememberLock();
    void LeaveMonsterInfo();

    bool is_target_set_ = false;      // SetTargetMonster was called for this visit
    bool comes_from_battle_ = false;  // the player came here from a battle
    engine::TaskHandle model_, growth_;
    std::shared_ptr<MonsterData> before_growth_;
    int wanted_level_ = 0;               // the level to reach; each step is a request of its own
    engine::Ref<engine::Object> place_;  // parent of the model
};

}  // namespace game

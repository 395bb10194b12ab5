#pragma once
// The screen on which a creature grows: it eats mana stones, for a few coins, and gains a level. Name the creature
// first:
//
//   EnhanceSystem::Instance()->SetTargetMonster(creature, true);
//   StateManager::ChangeState<State::Enhance>();
//
// What tutorials lead to, by name: "LevelUp" stands below, "Back" is the way back. LevelUpEnd tells that the creature has
// grown.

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
    // ---- With whom it opens ----
    std::shared_ptr<MonsterData> TargetMonster;
    const ContentMonsterData* TargetMonsterContent = nullptr;
    // Without a refresh it keeps the lock that the player has set on this screen. Another one is shown at once where
    // the screen is open.
    void SetTargetMonster(std::shared_ptr<MonsterData> monster, bool refreshLockState);
    static bool CanBeginToGrow();  // with whom it opens when nobody is named, and who has never grown yet

    engine::Event<> LevelUpBegin, LevelUpEnd, EquipBegin, EquipEnd, Refreshed;

    // ---- What it shows: enhance_display.cpp ----
    engine::Ref<EnhanceContent> ContentComponent;  // while it is loaded
    void Refresh();
    void ShowEnhanceUI(bool loadMonster);
    void SetProjectedLevel(int level);
    void UpdateProjection();
    void SetStats(const MonsterData& originalMonster, const MonsterData* newMonster);
    int CurrentProjectedLevel = 0;  // that the player asks for
    int CurrentProjectedLevelIncrementOverride = 0;
    bool UseWildTokens = false;  // this level also takes stones that suit all
    int ResourceNodeID = -1;     // where on the map there are more stones

    // ---- To grow ----
    void EnhancePressed();
    void NotEnoughManaStonesButtonPressed();
    void ProjectLevelIncrementButtonPressed() { Project(CurrentProjectedLevel + 1); }
    void ProjectLevelDecrementButtonPressed() { Project(CurrentProjectedLevel - 1); }
    void Hop();  // the creature hops for joy

    // ---- Lock, team and other ways: enhance_team.cpp ----
    bool InitialLockState = false, ChangeLockState = false, CheckLockChange = false;
    void ToggleLock();
    void UpdateLock();

    int CurrentLeaderMUID = -1;  // as chosen here; -1: not read from the team yet
    void UpdateMonsterButtons();
    void NextMonster() { Step(1); }
    void PrevMonster() { Step(-1); }
    void TeamLeaderButtonPressed();
    void SwitchLeaders();

    void UpgradePressed();
    void GotoTokensPressed();
    void ShowMonsterInfo();
    void ShowManaStoneToolTip(bool wildcard);

    // A draft may want somebody of a certain level or grade: then the screen closes as soon as he has it. -1: any.
    int TargetLevel = -1;
    MonsterGrade TargetGrade = MonsterGrade::Unset;
    void SetDraftTargets(int level, MonsterGrade grade);
    void ResetDraftTargets() { SetDraftTargets(-1, MonsterGrade::Unset); }
    void CheckDraftEnhanceTargets();

    // Tokens that a house gives for the creature.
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
    bool HurryToNextLevel();
    void DoLevelUp();
    void AskForLevel();
    engine::Routine Grow(std::shared_ptr<MonsterData> before);
    void EndGrowth();
    void Project(int level);

    struct Stones {
        int held, cost;
        bool Enough() const { return held >= cost; }
    };
    UtilityMethods::LevelPrice Price() const;  // of all levels that are asked for
    int HighestLevelToAskFor() const;
    Stones ElementStones() const;
    Stones WildStones() const;  // none needed at most levels
    bool HasEnoughStones() const { return ElementStones().Enough() && WildStones().Enough(); }

    void ShowNoNextLevel();
    void ShowUpgradeLayout();
    void ShowLevelUpLayout();
    void ShowCosts();
    void ShowWayToStones();
    void ShowWhatBringsMore();
    static void ShowStoneBars(bool shown, ElementType element, bool wild);
    engine::Routine LoadMonster();
    void UnloadMonster();

    TeamData* SourceTeam() const;  // from which the player came; null for none
    void Step(int by);
    void SendLock();
    void TakeLock();
    void LeaveMonsterInfo();

    bool is_named_ = false;           // the creature, for this visit
    bool comes_from_battle_ = false;  // the player has just lost one
    engine::TaskHandle model_, growth_;
    std::shared_ptr<MonsterData> before_growth_;
    int wanted_level_ = 0;               // the level to reach; it rises one by one
    bool stones_fly_ = false;            // the first part of its growth
    engine::Ref<engine::Object> place_;  // of the model
};

}  // namespace game

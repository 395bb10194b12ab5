#pragma once
// Shows a team and lets the player change it: a row of places that take creatures, and the team's strength. The tabs
// for the player's three teams are in teams/team_tabs.h.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "data/monsters/monster_data.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "teams/team_slots.h"

namespace game {

class MonsterTile;
class UserData;
class UserPvPData;

// One place of a team.
class TeamMemberPanel final
    : public ListenerHandlerComponent<IStateHandler<State::All>, IStateHandler<State::MonsterCollection>>,
      public IDataObserver<UserData>,
      public IDataObserver<UserPvPData> {
public:
    engine::Ref<MonsterTile> Tile;
    engine::Ref<engine::Object> EmptySlot, LeaderIcon, InstructionText, RemoveButton, EnhanceNotification, Button;
    engine::Ref<engine::Object> Aim;  // shown while the player drags a creature over this place
    engine::Ref<TeamMemberSlot> TokenSlot;
    engine::Ref<game::StatComparison> StatComparison;

    int TeamMemberIndex = 0;
    std::shared_ptr<MonsterData> MemberMonsterData;  // null: the place is free
    bool Initialised = false;

    void Initialise(int index);
    void PopulatePanel();
    void UpdateInfo();
    void CleanUp();
    bool IsMonsterAssignedToSlot() const { return MemberMonsterData != nullptr; }

    void ShowInstructionText(bool show);
    void ShowEmptySlot(bool show);
    void ShowMonsterObject(bool show);
    void ShowAim(bool show);
    void ShowComparison(std::shared_ptr<const MonsterData> incoming, MonsterComparisonType type);
    void HideComparison();

    // ---- Buttons ----
    void Tap();  // takes the creature that the player is placing; else selects the member, or removes it from a letter
    void UseMonster();
    void RemoveMonster();
    void ShowMonsterInfo();
    void Enhance();
    void Upgrade();

    void OnEnable() override;
    void OnDisable() override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) override;
    void OnEnterState(State::All, State::Type) override {}
    void OnExitState(State::All, State::Type nextState) override;
    using IStateHandler<State::MonsterCollection>::OnEnterState;
    using IStateHandler<State::MonsterCollection>::OnExitState;

    DESCRIBE(TeamMemberPanel, base(engine::Component),
             fields(Tile, Aim, LeaderIcon, RemoveButton, EnhanceNotification, Button, TokenSlot, StatComparison),
             optional(EmptySlot, InstructionText),
             method(Tap, UseMonster, RemoveMonster, ShowMonsterInfo, Enhance, Upgrade))

private:
    void AnimateArrival();
    engine::TaskHandle landing_;
};

class TeamPanel final : public engine::Component {
public:
    int TeamMemberCount = kTeamSize;
    engine::Ref<TeamMemberPanel> TeamMemberPanelPrefab;  // copied for each place that the scene lacks
    std::vector<engine::Ref<TeamMemberPanel>> TeamMemberPanels;
    bool Initialised = false;

    engine::Routine Initialise();
    void CleanUp();
    TeamMemberSlot* GetEmptySlot() const;  // the first free one; null if there is none

    DESCRIBE(TeamPanel, base(engine::Component), fields(TeamMemberCount, TeamMemberPanels),
             optional(TeamMemberPanelPrefab))
};

// The row of places with the team's strength. For the arena, it says instead how many places are taken, until the teams
// of all rounds are full.
class TeamsPanel final : public engine::Component {
public:
    engine::Ref<game::TeamPanel> TeamPanel;
    engine::Ref<engine::Text> TeamRating, TeamRatingWord, TeamIncompleteText;
    bool IsPvPTeam = false;
    engine::Ref<engine::Object> TeamSectionObject, TeamRatingObject, TeamIncompleteObject;
    engine::Ref<engine::Object> OneTeamObject;  // replaces TeamSectionObject if only one team fights
    int roundsInFight = 1;

    engine::Routine Initialise();
    void UpdateTeamRating();
    void CleanUp();

    void Update() override;

    DESCRIBE(TeamsPanel, base(engine::Component), fields(TeamPanel, TeamRating, IsPvPTeam),
             optional(TeamRatingWord, TeamIncompleteText, TeamSectionObject, TeamRatingObject, TeamIncompleteObject,
                      OneTeamObject))

private:
    void CountTo(int rating);
    int rating_ = -1;  // the strength on screen; -1: none yet
};

}  // namespace game

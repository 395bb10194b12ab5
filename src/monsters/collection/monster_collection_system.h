#pragma once
// The screen of the player's creatures: a grid to filter and sort, their teams, and the register of all species except
// bosses. Four more screens use its content: arena teams show the same grid with other parts around it; donations,
// drafts and upgrades have lists of their own (for the last two, see collection_guest.h).
//
//   if (MonsterCollectionSystem::Instance()->CanAddMonster(true, 1, {})) Hatch();      // if false, a pop-up says why
//
// Tutorials can refer to these objects by name: "Monster7Button" is the player's creature 7, "Use" sends it into the
// team, and "TeamPanel1" to "TeamPanel3" are the places there. Each place has a button of its own, such as
// "TeamPanelButton1". A tutorial that limits the input must permit both the place and its button.

#include "content/types/states.h"
#include "core/base/listeners.h"
#include "core/record/data_object.h"
#include "engine/core/event.h"
#include "engine/scene/reference.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentMonsterData;
class ICollectionGuest;
class ITokenSlot;
class MonsterCollectionItem;
class MonsterCollectionView;
class MonsterData;
class MonsterSelecter;
class TeamMemberPanel;
class TeamsPanel;
class UserData;
class UserPvPData;
enum class MonsterComparisonType;

DESCRIBED_ENUM(CollectionState, OwnedMonsters, MonsterDex)
DESCRIBED_ENUM(Sorting, Rating, Grade, Rarity, Level)
DESCRIBED_ENUM(SortingOrder, Descending, Ascending)

class MonsterCollectionSystem final
    : public ListenerHandlerSingleton<MonsterCollectionSystem, IStateHandler<State::MonsterCollection>,
                                      IStateHandler<State::TeamBuildingPvP>, IStateHandler<State::Conversion>,
                                      IStateHandler<State::TeamBuildingSelect>, IStateHandler<State::Upgrade>,
                                      IStateDataHandler<State::MonsterCollection>,
                                      IStateDataHandler<State::TeamBuildingPvP>, IStateDataHandler<State::Conversion>,
                                      IStateDataHandler<State::TeamBuildingSelect>, IStateDataHandler<State::Upgrade>>,
      public IDataObserver<UserData>,
      public IDataObserver<UserPvPData> {
public:
    using Monsters = std::vector<std::shared_ptr<MonsterData>>;
    using Species = std::vector<const ContentMonsterData*>;

    // ---- The two views, and events ----
    CollectionState State = CollectionState::OwnedMonsters;
    unsigned InventoryItemPID = 0;  // a species, or the wild token of a rarity: the register scrolls to it and opens it
    bool IsFromBag = false;         // set with InventoryItemPID, since 0 is also the PID of a species
    void SetState(CollectionState state, bool updateList);

    struct MonsterArgs {
        int MonsterMUID;
    };
    struct MonsterIndexArgs {
        int Index;  // the place in the team
    };
    engine::Event<> CollectionStateChangedEvent, MonsterInfoShownEvent, MonsterDexShownEvent,
        MonsterCollectionShownEvent;
    engine::Event<const MonsterArgs&> MonsterSelectedEvent, MonsterUsedEvent;
    engine::Event<const MonsterIndexArgs&> TeamMemberSelectedEvent, TeamMonsterDepositedEvent;

    // ---- Room for more creatures ----
    static bool IsMonsterCollectionSpaceAvailable(int monsterCount);
    bool CanAddMonster(bool showPopup, int monsterCount, std::function<void()> OnClosePopup = {});

    // ---- The list: collection_filter.cpp ----
    // Creatures with any bit of ExclusionFilterBits are left out (see data/rules/filter_bits.h). StateFilter holds the
    // bits that the current screen always excludes, PersistentFilter those that a tutorial excludes until the player
    // chooses an element.
    std::uint64_t StateFilter = 0, PersistentFilter = 0, ExclusionFilterBits = 0;
    Sorting CurrentSorting = Sorting::Rating;
    SortingOrder CurrentSortingOrder = SortingOrder::Descending;
    Monsters FilteredList;
    Species DexList;
    void UpdateFilteredList();
    Monsters GetFilteredList() const;
    bool SetSorting(Sorting sort, bool update);  // false if nothing has changed
    bool SetSortingOrder(SortingOrder order, bool update);
    bool SetFilterBits(std::uint64_t filterBits, bool update);
    void UpdateSortingAndFilter(Sorting sort, SortingOrder order, std::uint64_t filterBits, bool update);
    std::shared_ptr<MonsterData> GetMonsterDataByIndex(int index) const;  // null if out of range
    bool IsNewMonsterOwned() const;
    // Adds the bits of traits that the current draft doesn't accept.
    std::uint64_t FilterMonstersForTeamBuilding(std::uint64_t teamBuildingFilter) const;

    // ---- The register: view/monster_dex.cpp ----
    static Species GetEncyclopediaList();
    int GetOwnedMonsterDexCount() const;
    static int GetHatchAvailableMonsterDexCount();
    void CheckMonsterDexHatchAvailable() const;  // lights or clears the register's badge
    void OpenMonsterDex();
    void ShowWildTokenSummonPopup(int rarity);

    // ---- Choosing a creature, and carrying it into a team: collection_choice.cpp ----
    engine::Ref<MonsterSelecter> Selecter, TeamMemberSelecter;
    void SelectMonster(MonsterCollectionItem* item);
    void SelectTeamMember(TeamMemberPanel* panel);
    void HideSelecters();
    void UpdateSelectedOnMonsters();
    ITokenSlot* GetFreeTeamMemberSlot() const;  // null if there is none
    bool HasTeam() const { return TeamsPanelComponent; }
    void CancelMonsterToken();
    void UpdateComparison(MonsterComparisonType comparisonType);
    void OpenFor(State::Type screen, std::shared_ptr<MonsterData> monster);  // State::Enhance or State::Upgrade
    std::shared_ptr<MonsterData> Target;  // the creature that OpenFor's screen shows first

    // ---- The loaded screen ----
    engine::Ref<MonsterCollectionView> ContentComponent;
    engine::Ref<TeamsPanel> TeamsPanelComponent;  // of the last screen that had a team; others don't reset it
    bool Initialised = false, Initialising = false;
    void ResetContentRect();
    void ScrollToTop();
    engine::Routine RefreshTeamPanel();
    void ShowTeamMonsters(bool show);
    engine::Routine MoveToHub();
    static bool IsGachaOpen();
    void GoToGacha();

    ICollectionGuest* Guest() const { return guest_; }
    void SetGuest(ICollectionGuest* guest) { guest_ = guest; }

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::MonsterCollection, State::Type previousState) override;
    void OnExitState(State::MonsterCollection, State::Type nextState) override;
    using IStateHandler<State::MonsterCollection>::StateListenerPriority;
    int StateListenerPriority(State::TeamBuildingPvP) const override { return 2; }
    void OnEnterState(State::TeamBuildingPvP, State::Type previousState) override;
    void OnExitState(State::TeamBuildingPvP, State::Type nextState) override;
    int StateListenerPriority(State::Conversion) const override { return 1; }
    void OnEnterState(State::Conversion, State::Type previousState) override;
    void OnExitState(State::Conversion, State::Type nextState) override;
    int StateListenerPriority(State::TeamBuildingSelect) const override { return 1; }
    void OnEnterState(State::TeamBuildingSelect, State::Type previousState) override;
    void OnExitState(State::TeamBuildingSelect, State::Type nextState) override;
    int StateListenerPriority(State::Upgrade) const override { return 1; }
    void OnEnterState(State::Upgrade, State::Type previousState) override;
    void OnExitState(State::Upgrade, State::Type nextState) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserData>& e) override;
    void HandlePropertyChange(const PropertyChangedEventArgs<UserPvPData>& e) override;

    DESCRIBE(MonsterCollectionSystem, base(engine::Component))

private:
    friend MonsterCollectionView;
    engine::Routine Initialise();
    void EnterTeamScreen(const engine::Ref<engine::Object>& anchor, CollectionState state);
    void ShowTeam(const engine::Ref<engine::Object>& anchor);  // uses the team panel below the anchor
    void LeaveTeamScreen();
    void OnTeamChanged();
    void HandleTokenGenerated(ITokenSlot* from);
    void HandleTokenDeposited();

    ICollectionGuest* guest_ = nullptr;
    engine::TaskHandle alignment_;  // scrolls a tapped creature into view, then opens its selecter
    int loads_ = 0;                 // how many of the five screens are loaded
};

}  // namespace game

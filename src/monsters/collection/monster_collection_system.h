#pragma once
// The screen of the player's creatures: all that he owns, filtered and sorted, and his teams; and the book of all that
// there are. Four more screens are the same one with other things around the grid: the teams for the arena, drafts,
// upgrades and donations. Whoever runs those fills the grid as its guest (see collection_guest.h).
//
//   if (MonsterCollectionSystem::Instance()->CanAddMonster(true, 1, {})) Hatch();      // else it says why not
//
// What tutorials lead to, by name: "Monster7Button" is the player's creature 7, then "Use" sends it into the team,
// where it takes "TeamPanel1" to "TeamPanel3"; those have buttons of their own, "TeamPanelButton1" and so on. Whoever
// limits the input must leave open the place as well as the button.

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

    // ---- What opens next ----
    CollectionState State = CollectionState::OwnedMonsters;
    unsigned InventoryItemPID = 0;  // a creature's, or that of the wild token of a rarity: the book opens there
    bool IsFromBag = false;         // goes with it: the first kind has the number 0
    void SetState(CollectionState state, bool updateList);

    struct MonsterArgs {
        int MonsterMUID;
    };
    struct MonsterIndexArgs {
        int Index;  // of the place in the team
    };
    engine::Event<> CollectionStateChangedEvent, MonsterInfoShownEvent, MonsterDexShownEvent,
        MonsterCollectionShownEvent;
    engine::Event<const MonsterArgs&> MonsterSelectedEvent, MonsterUsedEvent;
    engine::Event<const MonsterIndexArgs&> TeamMemberSelectedEvent, TeamMonsterDepositedEvent;

    // ---- Room for more ----
    static bool IsMonsterCollectionSpaceAvailable(int monsterCount);
    bool CanAddMonster(bool showPopup, int monsterCount, std::function<void()> OnClosePopup = {});

    // ---- The list: collection_filter.cpp ----
    // Creatures with any of these bits are left out: see data/rules/filter_bits.h.
    std::uint64_t StateFilter = 0, PersistentFilter = 0, ExclusionFilterBits = 0;
    Sorting CurrentSorting = Sorting::Rating;
    SortingOrder CurrentSortingOrder = SortingOrder::Descending;
    Monsters FilteredList;
    Species DexList;
    void UpdateFilteredList();
    Monsters GetFilteredList() const;
    bool SetSorting(Sorting sort, bool update);  // false when it was so before
    bool SetSortingOrder(SortingOrder order, bool update);
    bool SetFilterBits(std::uint64_t filterBits, bool update);
    void UpdateSortingAndFilter(Sorting sort, SortingOrder order, std::uint64_t filterBits, bool update);
    std::shared_ptr<MonsterData> GetMonsterDataByIndex(int index) const;  // null beyond the list
    bool IsNewMonsterOwned() const;
    // The same word, and all that the present draft has no use for.
    std::uint64_t FilterMonstersForTeamBuilding(std::uint64_t teamBuildingFilter) const;

    // ---- The book: view/monster_dex.cpp ----
    static Species GetEncyclopediaList();
    int GetOwnedMonsterDexCount() const;
    static int GetHatchAvailableMonsterDexCount();
    void CheckMonsterDexHatchAvailable() const;  // lights its badge, or puts it out
    void OpenMonsterDex();
    void ShowWildTokenSummonPopup(int rarity);

    // ---- Choosing one, and carrying it into a team: collection_choice.cpp ----
    engine::Ref<MonsterSelecter> Selecter, TeamMemberSelecter;
    void SelectMonster(MonsterCollectionItem* item);
    void SelectTeamMember(TeamMemberPanel* panel);
    void HideSelecters();
    void UpdateSelectedOnMonsters();
    ITokenSlot* GetFreeTeamMemberSlot() const;  // null when the team is full
    bool HasTeam() const { return TeamsPanelComponent; }
    void CancelMonsterToken();
    void UpdateComparison(MonsterComparisonType comparisonType);
    void OpenFor(State::Type screen, std::shared_ptr<MonsterData> monster);  // where it grows
    std::shared_ptr<MonsterData> Target;                                     // with whom that screen opens

    // ---- While it is loaded ----
    engine::Ref<MonsterCollectionView> ContentComponent;
    engine::Ref<TeamsPanel> TeamsPanelComponent;  // of the present screen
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
    void ShowTeam(const engine::Ref<engine::Object>& anchor);  // that of the screen
    void LeaveTeamScreen();
    void OnTeamChanged();
    void HandleTokenGenerated(ITokenSlot* from);
    void HandleTokenDeposited();

    ICollectionGuest* guest_ = nullptr;
    engine::TaskHandle alignment_;  // until a creature that was tapped can be seen
    int loads_ = 0;                 // screens that have loaded it
};

}  // namespace game

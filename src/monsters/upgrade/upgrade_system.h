#pragma once
// The apothecary: upgrades a creature to its next grade. Other creatures help with that, and leave the player for good.
// The screen is that of the collection, with other lists. It opens with a list of all creatures, or with one of them:
//
//   UpgradeSystem::Instance()->SetTargetMonster(monster);
//   StateManager::ChangeState<State::Upgrade>();
//
// Three functions check whether a creature can be upgraded, each more strictly than the previous one. CanRise: there is
// a next grade, or a boost to try for. IsUpgradable: there are also enough helpers. CanRiseNow: the apothecary is open,
// and the player can give these helpers up, as they are neither in a team nor locked. Only tell the player about the
// last one. MonsterData::CanUpgrade stores the answer of IsUpgradable, and is updated whenever the collection changes.

#include <map>

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/record/observable_dictionary.h"
#include "data/messages/monsters.h"
#include "engine/base/ordered_map.h"
#include "monsters/collection/collection_guest.h"
#include "navigation/state_handlers.h"

namespace game {

class UpgradeContent;

class UpgradeSystem final
    : public ListenerHandlerSingleton<UpgradeSystem, IMessageHandler<MUpgrade, MsgSender::Server>,
                                      IMessageHandler<MAutoUpgrade, MsgSender::Server>, IStateHandler<State::Upgrade>,
                                      IStateDataHandler<State::Upgrade>>,
      public ICollectionGuest {
public:
    using Monsters = std::vector<std::shared_ptr<MonsterData>>;

    void Initialise();  // must be called once the player's creatures are loaded
    bool Initialised = false;
    void SetTargetMonster(std::shared_ptr<MonsterData> target);

    // ---- What can be upgraded ----
    bool IsUpgradable(const MonsterData* data) const;
    // Counts only helpers that the player can give up. Always false while the apothecary isn't open to the player.
    bool CanRiseNow(const MonsterData& monster) const;
    Monsters GetUpgradeMaterials(const MonsterData* data) const;  // includes those in a team, and locked ones
    void CalculateUpgradableMonster();                            // updates CanUpgrade of all creatures, and both lists
    int CountMonstersThatCanRiseNow(ElementType element) const;
    // Whether to show the badge for upgrades. Only members of teams and the ten strongest creatures count: among
    // hundreds, there is nearly always one that can be upgraded.
    bool CanOneOfTheBestRise() const;

    // ---- What the screen shows ----
    enum class UpgradeState {
        Invalid = -1,
        ListView,
        MonsterSelected,
        UpgradeConfirmation,
        BoostConfirmation,
        MonsterUpgradeAnim
    };
    UpgradeState CurrentState = UpgradeState::Invalid;
    void EnterState(UpgradeState state);
    engine::Ref<UpgradeContent> Content;  // null while the screen isn't loaded

    ListOrder CurrentOrder;
    Monsters UpgradeableMonsters, NonUpgradeableMonsters;  // split by CanRiseNow()
    std::shared_ptr<MonsterData> SelectedMonster;          // null while the lists are shown
    Monsters SelectedMonsterMaterials;                     // SelectedMonster itself, then all that could help it
    void ClearFilterIfCurrentIsEmpty();
    void GoOnAfterUpgrade();

    // ---- What the player does ----
    void MonsterTapped(MonsterCollectionItem& item);
    void OnSubStateBackButtonPressed();
    void DoUpgrade();  // with the helpers in the slots
    void DoAutoUpgrade(engine::OrderedMap<int, std::vector<int>> monsters);

    // ---- As the guest of the collection ----
    ListOrder* Order() override { return &CurrentOrder; }
    void UpdateFilteredList() override;
    std::shared_ptr<MonsterData> GetMonster(MonsterCollectionItem::DataSource source, int index) override;
    void UpdateSelected(MonsterCollectionItem& item) override;
    bool OnTap(MonsterCollectionItem& item) override;
    bool OnBack() override;
    void OnLockChanged() override { MonsterCollectionChanged({}); }  // locked creatures don't help

    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    void OnEnterState(State::Upgrade, State::Type previousState) override;
    void OnExitState(State::Upgrade, State::Type nextState) override;

    DESCRIBE(UpgradeSystem, base(engine::Component))

private:
    void OnSingletonDestroy() override;
    engine::Routine Handle(MUpgrade::SMsg reply) override;
    engine::Routine Handle(MAutoUpgrade::SMsg reply) override;
    void MonsterCollectionChanged(const CollectionChange<int, MonsterData>& change);
    void RefreshSelectedMonsterGrid();
    void ClearMonsterDataUpgradeFlags();

    std::map<ElementType, int> rising_;  // how many creatures of each element can be upgraded now
    std::shared_ptr<MonsterData> OnEnterTargetMonster;
    State::Type DirectSelectPreviousState;  // the screen that sent a creature here; none once the lists were shown
    bool is_changing_collection_ = false;   // more changes follow; the lists are rebuilt after the last one
};

}  // namespace game

#pragma once
// The apothecary: upgrades a creature to its next grade. Other creatures help with that, and leave the player for good.
// The screen is that of the collection, with other lists. It opens with a list of all creatures, or with one of them:
//
//   UpgradeSystem::Instance()->SetTargetMonster(creature);
//   StateManager::ChangeState<State::Upgrade>();
//
// MonsterData::CanUpgrade is updated with each change of the collection, but also counts helpers that are in a team or
// locked. Before you tell the player that a creature can be upgraded, ask CanRiseNow, which leaves those out.

#include <deque>
#include <map>

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/record/observable_dictionary.h"
#include "data/messages/monsters.h"
#include "data/monsters/promotion_plan.h"
#include "monsters/collection/collection_guest.h"
#include "navigation/state_handlers.h"

namespace game {

class MonsterUpgradeMaterial;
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
    int CountCreaturesThatCanRiseNow(ElementType element) const;
    // Whether to show the badge for upgrades. Only members of teams and the ten strongest creatures count: among
    // hundreds, there is nearly always one that can be upgraded.
    bool CanOneOfTheBestRise() const;
    // Returns the creature to upgrade first, while the target's possible helpers are still below the grade that they
    // need. Null if no such upgrade is possible, or if the target's helpers must be of its own species, or can be any.
    std::shared_ptr<MonsterData> FindFirstStep(const MonsterData& target) const;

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
    void GoToFirstStep();  // selects the result of FindFirstStep; its upgrade leads back to the present creature
    void GoOnAfterUpgrade();

    // ---- What the player does ----
    void MonsterTapped(MonsterCollectionItem& item);
    void OnSubStateBackButtonPressed();
    void DoUpgrade();                           // with the helpers in the slots
    void DoWholeWay(const PromotionPlan& way);  // all steps in a row; only the last one is animated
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
    void TakeStep();
    void RefreshSelectedMonsterGrid();
    void ClearMonsterDataUpgradeFlags();

    std::map<ElementType, int> rising_;  // how many creatures of each element can be upgraded now
    std::shared_ptr<MonsterData> OnEnterTargetMonster;
    State::Type DirectSelectPreviousState;   // the screen that sent a creature here; none once the lists were shown
    int wish_ = -1;                          // the creature to return to after GoToFirstStep; -1: none
    std::deque<PromotionPlan::Step> steps_;  // upgrades that are still to be requested
    Monsters gone_;                          // the helpers of all steps so far
    bool is_changing_collection_ = false;    // more changes follow; the lists are rebuilt after the last one
};

}  // namespace game

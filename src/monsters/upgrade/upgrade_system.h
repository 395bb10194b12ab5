#pragma once
// The apothecary: a creature rises to its next grade, and others, who help, move to the lake for good. The screen is
// that of the collection with other lists in it. It opens with a list of all creatures, or with one of them:
//
//   UpgradeSystem::Instance()->SetTargetMonster(creature);
//   StateManager::ChangeState<State::Upgrade>();
//
// Which creatures have helpers who would suit is known all the time: MonsterData::CanUpgrade. Whatever tells the player
// that one can rise asks CanRiseNow.

#include <deque>
#include <map>

#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "core/record/observable_dictionary.h"
#include "data/messages/monsters.h"
#include "data/monsters/promotion_way.h"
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

    void Initialise();  // once the player's creatures are there
    bool Initialised = false;
    void SetTargetMonster(std::shared_ptr<MonsterData> target);

    // ---- What can be upgraded ----
    bool IsUpgradable(const MonsterData* data) const;
    bool CanRiseNow(const MonsterData& monster) const;            // without anybody who is in a team or has a lock on
    Monsters GetUpgradeMaterials(const MonsterData* data) const;  // whoever suits, also those who stay
    void CalculateUpgradableMonster();                            // anew, with the lists
    int CountWhoCanRiseNow(ElementType element) const;
    // For the badge. Only members of teams and the ten strongest count: among hundreds somebody always could rise.
    bool CanOneOfTheBestRise() const;
    // Whom to upgrade first, so that somebody comes to the grade that the target's helpers need. Null when it takes
    // more creatures than there are, or nobody else.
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
    engine::Ref<UpgradeContent> Content;  // while it is loaded

    ListOrder CurrentOrder;
    Monsters UpgradeableMonsters, NonUpgradeableMonsters;  // who can rise now, and the others
    std::shared_ptr<MonsterData> SelectedMonster;          // null in the list
    Monsters SelectedMonsterMaterials;                     // that one first, then who could help
    void ClearFilterIfCurrentIsEmpty();
    void GoToFirstStep();  // from the chosen one; afterwards the screen comes back to him
    void GoOnAfterUpgrade();

    // ---- What the player does ----
    void MonsterTapped(MonsterCollectionItem& item);
    void OnSubStateBackButtonPressed();
    void DoUpgrade();                          // with those in the slots
    void DoWholeWay(const PromotionWay& way);  // one after the other; the last one is seen
    void DoAutoUpgrade(engine::OrderedMap<int, std::vector<int>> monsters);

    // ---- For the collection's grid, filter and way back ----
    ListOrder* Order() override { return &CurrentOrder; }
    void UpdateFilteredList() override;
    std::shared_ptr<MonsterData> GetMonster(MonsterCollectionItem::DataSource source, int index) override;
    void UpdateSelected(MonsterCollectionItem& item) override;
    bool OnTap(MonsterCollectionItem& item) override;
    bool OnBack() override;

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

    std::map<ElementType, int> rising_;  // so many can rise now
    std::shared_ptr<MonsterData> OnEnterTargetMonster;
    State::Type DirectSelectPreviousState;  // from where the player came with a creature; none: with nobody
    int wish_ = -1;                         // who is to rise in the end, while others do it for him
    std::deque<PromotionWay::Step> steps_;  // that the player has asked for, and aren't done yet
    Monsters gone_;                         // all who have helped since the first of these steps
    bool is_changing_collection_ = false;   // many at once: the lists follow when all is done
};

}  // namespace game

#pragma once
// The tile of a creature, in the collection, on teams, on cards and elsewhere. In the collection's grid, it shows the
// creature at its index in the list. There a tap selects the creature, and it can be picked up (monsters/tokens).
//
//   tile->Get<MonsterCollectionItem>()->PopulateFromMonsterData(monster);

#include "content/types/states.h"
#include "core/record/observable_dictionary.h"
#include "data/monsters/monster_data.h"
#include "engine/anim/animator.h"
#include "engine/ui/button.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"
#include "ui/scroll/conveyor_grid.h"

namespace game {

class ContentMonsterData;
class MonsterTile;
class TeamMemberMonsterSlot;

class MonsterCollectionItem final : public ConveyorListItem,
                                    public IStateHandler<State::MonsterCollection>,
                                    public IStateHandler<State::TeamBuildingSelect>,
                                    public IStateHandler<State::TrophyRoad> {
public:
    // The list that the tile's index refers to.
    enum class DataSource {
        Collection,
        DraftsReady,
        DraftsCompatible,
        DraftsIncompatible,
        Upgradeable,
        NonUpgradeable,
        SelectedMonsterMaterials
    };
    enum class eItemState { Idle = 0, SelectedTeam = 1, Disabled = 5, Selected = 6, Highlighted = 7 };

    std::shared_ptr<MonsterData> ItemData;        // null for none
    const ContentMonsterData* DexData = nullptr;  // for a tile that shows a species; nothing sets it yet
    DataSource Source = DataSource::Collection;
    std::shared_ptr<MonsterData> ForcedUpdateItem;  // shown by the next Refresh, instead of the list's creature
    eItemState itemState = eItemState::Idle;

    void Populate(int index) override;
    void Refresh() override;
    void PopulateFromMonsterData(std::shared_ptr<MonsterData> data);
    void UpdateSelected();
    void SetLevel();
    void SetBoostContribution();
    void Dim(bool dimmed);
    void Highlight(bool highlight);
    void SetItemState(eItemState state);

    // ---- What the player can do with the creature ----
    void Tap();
    void ShowMonsterInfo();
    void UseMonster();  // puts the creature into a free place of the team; if there is none, the player taps a place
    void Enhance();
    void Upgrade();
    void Unlock();
    void Donate();
    void DonateLocked();
    void SetTeam(int teamIndex, int teamMemberIndex);
    bool MonsterAvailableForTeam(int teamIndex) const;
    std::vector<std::string> GetPermittedInputs() const;  // while the player chooses a place for the creature
    void UpdateLock();                                    // shows whether the creature is locked
    bool CanBeCarried() const;
    void SetAway(bool away);  // paler while its creature is being carried

    // ---- Parts; any can be missing ----
    engine::Ref<MonsterTile> Tile;
    engine::Ref<engine::Button> SelectionButton;
    engine::Ref<engine::Animator> ItemAnimator;
    engine::Ref<engine::Object> LoadingIndicator, Drafted, Highlighted, SelectedForConversion, NewNotification,
        EnhanceNotification, HatchNotification, LockNotification, UpgradeBoostParent;
    engine::Ref<engine::Text> ConversionStoneCount, UpgradeBoostNumber;
    engine::Ref<TeamMemberMonsterSlot> TokenSlot;
    engine::Color IncompatibleColor;
    struct ColourTier {
        int Cap = 0;
        engine::Color Colour;
        DESCRIBE(MonsterCollectionItem::ColourTier, fields(Cap, Colour))
    };
    std::vector<ColourTier> UpgradeColourTiers;
    // The objects that can be tapped while the player chooses a place in the team: the places, the tabs of the
    // comparison, and the ways back.
    static const std::vector<std::string> TeamInputs;

    void OnEnable() override;
    void OnDisable() override;
    void OnEnterState(State::MonsterCollection, State::Type) override { SetInteractable(true); }
    void OnExitState(State::MonsterCollection, State::Type nextState) override;
    void OnEnterState(State::TrophyRoad, State::Type) override { SetInteractable(true); }
    void OnExitState(State::TrophyRoad, State::Type) override { SetInteractable(false); }
    void OnEnterState(State::TeamBuildingSelect, State::Type) override {}
    void OnExitState(State::TeamBuildingSelect, State::Type) override { SetInteractable(false); }

    DESCRIBE(MonsterCollectionItem, base(ConveyorListItem),
             fields(Tile, SelectionButton, IncompatibleColor, UpgradeColourTiers),
             optional(ItemAnimator, LoadingIndicator, Drafted, Highlighted, SelectedForConversion, NewNotification,
                      EnhanceNotification, HatchNotification, LockNotification, UpgradeBoostParent,
                      ConversionStoneCount, UpgradeBoostNumber, TokenSlot),
             method(Tap))

protected:
    void OnListenerAwake() override;
    void OnListenerDestroy() override;

private:
    void PopulateFromOwned();
    void Dress();
    void SetInteractable(bool interactable);
    void DisableNewNotification();
    void OnCollectionChanged(const CollectionChange<int, MonsterData>& change);

    bool is_in_list_ = false;  // false for a single tile, which its owner fills
};

DESCRIBE_ENUM(MonsterCollectionItem::DataSource, Collection, DraftsReady, DraftsCompatible, DraftsIncompatible,
              Upgradeable, NonUpgradeable, SelectedMonsterMaterials)

}  // namespace game

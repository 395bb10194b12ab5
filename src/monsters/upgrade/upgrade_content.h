#pragma once
// The content of the screen for upgrades: two lists, of creatures that can be upgraded now and of the others; or one
// creature, with slots for its helpers. The template "apothecary/apothecary" is part of the collection's.

#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/scroll_view.h"
#include "engine/ui/text.h"
#include "monsters/upgrade/upgrade_material.h"
#include "monsters/upgrade/upgrade_system.h"
#include "monsters/view/monster_widgets.h"
#include "ui/scroll/conveyor_grid.h"

namespace game {

class AutoUpgradePopUp;
class AutoUpgradeResult;
class ToolTipComponent;
class UpgradeAnimationHandler;
class UpgradeChanges;
class UpgradeConfirmation;

class UpgradeContent final : public engine::Component {
public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Monsters = UpgradeSystem::Monsters;

    void Open();  // hides the collection's own list and title
    void Close();
    void Show(UpgradeSystem::UpgradeState state);

    // ---- The lists ----
    void ShowLists();
    void RefreshMonsterCount();

    // ---- The selected creature, and its helpers ----
    Monsters GetCurrentMaterialData() const;  // the helpers in the slots
    void OnSuggestUpgrade();                  // fills empty slots with the weakest helpers
    bool CanSuggestButtonBeUsed() const;
    void HandleMaterialMonsterTap(MonsterCollectionItem& item);
    void HandleMaterialTap(MonsterUpgradeMaterial& slot);
    bool IsMaterialCostFulfilled() const;
    std::string GetLocalisedMaterialTooltipMsg() const;  // says what fits into an empty slot

    // ---- Called by the buttons ----
    void OnPreviewUpgrade() { System().EnterState(UpgradeSystem::UpgradeState::UpgradeConfirmation); }
    void OnPreviewBoost() { System().EnterState(UpgradeSystem::UpgradeState::BoostConfirmation); }
    void Back();
    void ShowMonsterInfo();
    void OpenInfoPopup();
    void OpenAutoUpgrade();
    void ChooseAnother();

    // ---- Pop-ups ----
    Ref<UpgradeConfirmation> UpgradeConfirmationPopup, BoostConfirmationPopup;
    Ref<game::AutoUpgradePopUp> AutoUpgradePopUp;
    Ref<AutoUpgradeResult> UpgradeResult;
    Ref<UpgradeAnimationHandler> Moment;

    DESCRIBE(UpgradeContent, base(engine::Component),
             fields(UpgradeConfirmationPopup, BoostConfirmationPopup, AutoUpgradePopUp, UpgradeResult, Moment,
                    UpgradeListView, UpgradeSelectMonsterHeader, NonUpgradeSelectMonsterHeader, MonsterCount, Lists,
                    UpgradableGrid, NonUpgradableGrid, AutoUpgradeButton, InfoButton, UpgradeInfoPopup),
             fields(UpgradeMonsterView, MonsterName, MonsterGradeNow, MonsterGradeNext, GradeNow, GradeNext,
                    MonsterRarity, MonsterRarityTooltip, MonsterElement, NextGrade, MonsterContainer,
                    MonsterLoadingWidget, Changes, UpgradeRequirement, UpgradeMaterials, SelectedMonsterMaterialsGrid,
                    UpgradeButton, UpgradeButtonSuggest, UpgradeButtonDisabled, BoostButton, BoostButtonDisabled,
                    BoostChance),
             method(Back, OnPreviewUpgrade, OnPreviewBoost, OnSuggestUpgrade, ShowMonsterInfo, OpenInfoPopup,
                    OpenAutoUpgrade, ChooseAnother))

private:
    static UpgradeSystem& System() { return *UpgradeSystem::Instance(); }
    const UpgradeData& Step() const;  // the rules for the selected creature's next upgrade or boost
    bool IsBoost() const;
    std::vector<MonsterUpgradeMaterial*> Slots() const;  // those in use: as many helpers as this upgrade can take
    void PopulateSelectedMonsterData();
    void ResetUpgradeMaterials();
    void PutInto(MonsterUpgradeMaterial& slot, std::shared_ptr<MonsterData> monster);
    void Empty(MonsterUpgradeMaterial& slot);
    void RefreshButtons();
    void RefreshTiles() const;
    engine::Routine LoadSelectedMonster();
    void ClearMonster();

    // ---- The lists ----
    Ref<engine::Object> UpgradeListView, UpgradeSelectMonsterHeader, NonUpgradeSelectMonsterHeader, AutoUpgradeButton,
        InfoButton, UpgradeInfoPopup;
    Ref<engine::Text> MonsterCount;
    Ref<engine::ScrollView> Lists;
    Ref<ConveyorGrid> UpgradableGrid, NonUpgradableGrid, SelectedMonsterMaterialsGrid;

    // ---- The selected creature ----
    Ref<engine::Object> UpgradeMonsterView, MonsterContainer, MonsterLoadingWidget, NextGrade;
    Ref<engine::Text> MonsterName, GradeNow, GradeNext, UpgradeRequirement, BoostChance;
    Ref<engine::Image> MonsterGradeNow, MonsterGradeNext, MonsterElement;
    Ref<RarityStars> MonsterRarity;
    Ref<ToolTipComponent> MonsterRarityTooltip;
    Ref<UpgradeChanges> Changes;
    std::vector<Ref<MonsterUpgradeMaterial>> UpgradeMaterials;
    Ref<engine::Object> UpgradeButton, UpgradeButtonSuggest, UpgradeButtonDisabled, BoostButton, BoostButtonDisabled;
    bool SuggestedMonsterButtonUsable = false;

    Ref<engine::Object> LoadedMonster, place_;  // the model, and its parent
    std::shared_ptr<MonsterData> shown_;        // the creature of that model
    engine::TaskHandle model_;
};

}  // namespace game

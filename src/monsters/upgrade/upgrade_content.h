#pragma once
// What is seen of the apothecary: the lists of those who can rise and those who can't yet; and one of them, with the
// slots for his helpers and everybody who could be one. The template is "apothecary/apothecary", in the collection.

#include "data/monsters/promotion_way.h"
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
class MovingOut;
class ToolTipComponent;
class UpgradeAnimationHandler;
class UpgradeChanges;
class UpgradeConfirmation;

class UpgradeContent final : public engine::Component {
public:
    template <class T>
    using Ref = engine::Ref<T>;
    using Monsters = UpgradeSystem::Monsters;

    void Open();  // with the collection around it
    void Close();
    void Show(UpgradeSystem::UpgradeState state);

    // ---- Everybody ----
    void ShowLists();
    void RefreshMonsterCount();

    // ---- One of them, and who helps ----
    Monsters GetCurrentMaterialData() const;  // in the slots
    void OnSuggestUpgrade();                  // the weakest of those who may go
    bool CanSuggestButtonBeUsed() const;
    void HandleMaterialMonsterTap(MonsterCollectionItem& item);
    void HandleMaterialTap(MonsterUpgradeMaterial& slot);
    bool IsMaterialCostFulfilled() const;
    std::string GetLocalisedMaterialTooltipMsg() const;  // what an empty slot waits for

    // ---- Its buttons ----
    void OnPreviewUpgrade() { System().EnterState(UpgradeSystem::UpgradeState::UpgradeConfirmation); }
    void OnPreviewBoost() { System().EnterState(UpgradeSystem::UpgradeState::BoostConfirmation); }
    void Back();
    void ShowMonsterInfo();
    void OpenInfoPopup();
    void OpenAutoUpgrade();
    void ChooseAnother();
    void OnFirstStep();
    void OnWholeWay();

    // ---- What opens over it ----
    Ref<UpgradeConfirmation> UpgradeConfirmationPopup, BoostConfirmationPopup;
    Ref<game::AutoUpgradePopUp> AutoUpgradePopUp;
    Ref<AutoUpgradeResult> UpgradeResult;
    Ref<UpgradeAnimationHandler> Moment;
    Ref<MovingOut> Question;

    DESCRIBE(UpgradeContent, base(engine::Component),
             fields(UpgradeConfirmationPopup, BoostConfirmationPopup, AutoUpgradePopUp, UpgradeResult, Moment, Question,
                    UpgradeListView, UpgradeSelectMonsterHeader, NonUpgradeSelectMonsterHeader, MonsterCount, Lists,
                    UpgradableGrid, NonUpgradableGrid, AutoUpgradeButton, InfoButton, UpgradeInfoPopup),
             fields(UpgradeMonsterView, MonsterName, MonsterGradeNow, MonsterGradeNext, GradeNow, GradeNext,
                    MonsterRarity, MonsterRarityTooltip, MonsterElement, NextGrade, MonsterContainer,
                    MonsterLoadingWidget, Changes, UpgradeRequirement, UpgradeMaterials, SelectedMonsterMaterialsGrid,
                    UpgradeButton, UpgradeButtonSuggest, UpgradeButtonDisabled, BoostButton, BoostButtonDisabled,
                    BoostChance, FirstStepButton, WholeWayButton),
             method(Back, OnPreviewUpgrade, OnPreviewBoost, OnSuggestUpgrade, ShowMonsterInfo, OpenInfoPopup,
                    OpenAutoUpgrade, ChooseAnother, OnFirstStep, OnWholeWay))

private:
    static UpgradeSystem& System() { return *UpgradeSystem::Instance(); }
    const UpgradeData& Step() const;  // to the next grade of the chosen one
    bool IsBoost() const;
    std::vector<MonsterUpgradeMaterial*> Slots() const;  // those that count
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

    // ---- One of them ----
    Ref<engine::Object> UpgradeMonsterView, MonsterContainer, MonsterLoadingWidget, NextGrade;
    Ref<engine::Text> MonsterName, GradeNow, GradeNext, UpgradeRequirement, BoostChance;
    Ref<engine::Image> MonsterGradeNow, MonsterGradeNext, MonsterElement;
    Ref<RarityStars> MonsterRarity;
    Ref<ToolTipComponent> MonsterRarityTooltip;
    Ref<UpgradeChanges> Changes;
    std::vector<Ref<MonsterUpgradeMaterial>> UpgradeMaterials;
    Ref<engine::Object> UpgradeButton, UpgradeButtonSuggest, UpgradeButtonDisabled, BoostButton, BoostButtonDisabled;
    Ref<engine::Object> FirstStepButton, WholeWayButton;
    bool SuggestedMonsterButtonUsable = false;
    std::shared_ptr<MonsterData> first_step_;  // who could rise first, and help then
    PromotionWay way_;                         // all such steps, if there are enough helpers for them

    Ref<engine::Object> LoadedMonster, place_;  // the model, and what it stands in
    std::shared_ptr<MonsterData> shown_;        // whose model that is
    engine::TaskHandle model_;
};

}  // namespace game

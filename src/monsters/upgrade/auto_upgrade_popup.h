#pragma once
// The automatic upgrade, which raises many creatures by a grade at once. The game proposes the creatures and their
// helpers. The player can switch off single rows. At the end, AutoUpgradeResult shows the upgraded creatures.

#include "data/monsters/auto_upgrade.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/long_list.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace game {

class AutoUpgradePopUp final : public engine::Component {
public:
    void Show(const AutoUpgradePlan& plan);  // also selects the tab of its grade
    void OnClickCancel();
    void OnClickConfirm();

    struct Row {
        int MonsterToUpgrade = 0;
        std::vector<int> Materials;
        bool IsToggleOn = true;
        bool IsLocked = false;  // one of these creatures is locked, so the row can't be switched on
    };
    std::vector<Row> Rows;  // the locked ones last
    void ToggleRow(int index);
    void OnToggleAllRows(bool isOn);

    void OnChangeGrade(int tab);  // shows the creatures of another grade
    void OnSelectedRarity(int selection);

    void OnStart() override;

    DESCRIBE(AutoUpgradePopUp, base(engine::Component),
             fields(Grades, GradeTabs, RarityDropDown, RowList, Description, ConfirmButton, ToggleAllButton, NoResult),
             method(OnClickCancel, OnClickConfirm, OnToggleAllRows, OnChangeGrade, OnSelectedRarity))

private:
    void ShowPlan(const AutoUpgradePlan& plan);
    void SetAutoUpgradeMonsters(const AutoUpgradePlan& plan);
    void CreateRarityDropDown(ContentRarity chosen);
    void GenerateList();
    void Refresh();
    int Selected() const;

    std::vector<MonsterGrade> Grades;  // by tab
    engine::Ref<engine::ToggleGroup> GradeTabs;
    engine::Ref<engine::Dropdown> RarityDropDown;
    engine::Ref<engine::LongList> RowList;
    engine::Ref<engine::Text> Description;
    engine::Ref<engine::Button> ConfirmButton;
    engine::Ref<engine::Toggle> ToggleAllButton;
    engine::Ref<engine::Object> NoResult;

    MonsterGrade SelectedMonsterGrade = MonsterGrade::Unset;
    std::vector<ContentRarity> RaritiesInGrade;
    int currentRarityIndex = 0;
};

// Shows the upgraded creatures, page by page: a light flies to each tile, which then shows the new grade.
// The fewer creatures, the larger the tiles. A tap skips to the end of the animation.
class AutoUpgradeResult final : public engine::Component {
public:
    void ShowResult(std::vector<int> replacedMUIDs, int helpers);
    void OnClickContinue();  // after the animation, shows the next page or closes

    DESCRIBE(AutoUpgradeResult, base(engine::Component),
             fields(UpgradedMonsters, Card, PageNumber, Title, Words, Onwards, Rays, Flash, perScreenItems),
             method(OnClickContinue))

private:
    void ShowPage();
    engine::Routine RaiseInTurn();
    engine::Async<void> Raise(engine::Ref<engine::Object> card, int monster);
    void CloseScreen();

    engine::Ref<engine::GridLayoutGroup> UpgradedMonsters;
    engine::Ref<engine::Object> Card;  // the template for one creature
    engine::Ref<engine::Text> PageNumber, Title, Words;
    engine::Ref<engine::Object> Onwards, Rays, Flash;
    std::vector<int> ReplacedMUIDs;
    int currentPage = 1, perScreenItems = 16;
};

}  // namespace game

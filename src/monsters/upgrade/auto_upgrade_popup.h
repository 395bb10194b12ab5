#pragma once
// Everybody, before supper: many creatures rise by a grade in one step. The game proposes who, and who helps whom, but
// leaves out whom the player's teams need; he crosses out what he doesn't like, and is shown who leaves before they go.
// Then he sees all who have risen.

#include "data/monsters/auto_upgrade.h"
#include "engine/ui/button.h"
#include "engine/ui/dropdown.h"
#include "engine/ui/layout_groups.h"
#include "engine/ui/long_list.h"
#include "engine/ui/text.h"
#include "engine/ui/toggle.h"

namespace game {

class MovingOut;

class AutoUpgradePopUp final : public engine::Component {
public:
    void Show(const AutoUpgradePlan& plan);  // and the tabs follow it
    void OnClickCancel();
    void OnClickConfirm();

    struct Row {
        int MonsterToUpgrade = 0;
        std::vector<int> Materials;
        bool IsToggleOn = true;
        bool IsLocked = false;  // one of them has a lock on: it is only shown
    };
    std::vector<Row> Rows;  // the locked ones last
    void ToggleRow(int index);
    void OnToggleAllRows(bool isOn);

    void OnChangeGrade(int tab);  // of those who rise
    void OnSelectedRarity(int selection);

    void OnStart() override;

    DESCRIBE(AutoUpgradePopUp, base(engine::Component),
             fields(Grades, GradeTabs, RarityDropDown, RowList, Description, ConfirmButton, ToggleAllButton, NoResult,
                    Question),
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
    engine::Ref<MovingOut> Question;

    MonsterGrade SelectedMonsterGrade = MonsterGrade::Unset;
    std::vector<ContentRarity> RaritiesInGrade;
    int currentRarityIndex = 0;
};

// Page by page: a light comes to each from the lake, and he gets his new grade. The fewer there are, the larger they
// stand there. A tap takes it to its end.
class AutoUpgradeResult final : public engine::Component {
public:
    void ShowResult(std::vector<int> replacedMUIDs, int helpers);
    void OnClickContinue();  // the next page, or out

    DESCRIBE(AutoUpgradeResult, base(engine::Component),
             fields(UpgradedMonsters, Card, PageNumber, Title, Words, Onwards, Rays, Flash, perScreenItems),
             method(OnClickContinue))

private:
    void ShowPage();
    engine::Routine RaiseInTurn();
    engine::Async<void> Raise(engine::Ref<engine::Object> card, int monster);
    void CloseScreen();

    engine::Ref<engine::GridLayoutGroup> UpgradedMonsters;
    engine::Ref<engine::Object> Card;  // of one of them
    engine::Ref<engine::Text> PageNumber, Title, Words;
    engine::Ref<engine::Object> Onwards, Rays, Flash;
    std::vector<int> ReplacedMUIDs;
    int currentPage = 1, perScreenItems = 16;
};

}  // namespace game

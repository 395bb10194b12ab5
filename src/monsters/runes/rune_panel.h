#pragma once
// The panel with the runes that a creature wears, and those in the player's bag. All screens share it:
//
//   if (EnhanceRunePanel* panel = GlobalRunePopup::Panel()) panel->Show(slot, monster, [this] { Refresh(); });
//
// The callback runs after each change. By then the player's collection has a new record of the creature.

#include <functional>

#include "core/base/listeners.h"
#include "data/monsters/monster_data.h"
#include "engine/ui/image.h"
#include "engine/ui/long_list.h"
#include "engine/ui/popup.h"
#include "engine/ui/text.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentRuneData;

class EnhanceRunePanel final : public engine::Component {
public:
    void Show(int runeIndex, std::shared_ptr<MonsterData> target, std::function<void()> onChange);
    void Hide();

    int RuneIndex = 0;  // the chosen slot
    std::shared_ptr<MonsterData> TargetMonster;
    std::vector<const ContentRuneData*> Runes;  // in the player's bag, the rarest first
    const ContentRuneData* Selected = nullptr;  // the rune in the slot; if the slot is free, the rune to put there
    const ContentRuneData* Equipped() const;    // the rune in the slot; null if the slot is free

    // ---- Called by the buttons ----
    void ChoosePlace(int runeIndex);
    void OnEquip();  // puts Selected into the slot
    void OnClickRemoveButton();
    void GoToCrafting();

    void OnStart() override;
    void OnDisable() override;

    DESCRIBE(EnhanceRunePanel, base(engine::Component),
             fields(Title, Places, MonsterRoot, Ground, RuneList, Empty, Chosen, ChosenSign, ChosenKind, ChosenName,
                    ChosenWords, ChosenAffinity, ChosenPrice, EquipButton, RemoveButton, CraftingButton),
             method(ChoosePlace, OnEquip, OnClickRemoveButton, GoToCrafting, Hide))

private:
    bool DoesAnything(const ContentRuneData& rune) const;  // for TargetMonster
    bool Suits(const ContentRuneData& rune) const;
    void Refresh();
    void ShowPlaces();
    void ShowChosen();
    void HandleChange();
    engine::Routine LoadMonster();

    std::function<void()> OnChange;
    engine::Ref<engine::Text> Title, ChosenName, ChosenWords, ChosenAffinity, ChosenPrice;
    std::vector<engine::Ref<engine::Object>> Places;
    engine::Ref<engine::Object> MonsterRoot, Empty, Chosen, ChosenKind, EquipButton, RemoveButton, CraftingButton;
    engine::Ref<engine::Image> Ground, ChosenSign;
    engine::Ref<engine::LongList> RuneList;
    engine::Ref<engine::Object> model_;
    engine::TaskHandle loading_;
};

// Asks before a rune is taken off: for a price the player keeps it, otherwise it is destroyed.
class RuneRemoveConfirm final : public engine::Component {
public:
    void OnEnable() override { ShowPurse(true); }
    void OnDisable() override { ShowPurse(false); }
    void Show(int runeIndex, std::shared_ptr<MonsterData> target);
    void OnClickConfirmDestroyButton() { Remove(false); }
    void OnClickConfirmSaveButton();

    DESCRIBE(RuneRemoveConfirm, base(engine::Component), fields(DonateCostIcon, DonateCostText),
             method(OnClickConfirmDestroyButton, OnClickConfirmSaveButton))

private:
    void ShowPurse(bool show);
    void Save() { Remove(true); }
    void Remove(bool keepRune);

    engine::Ref<engine::Image> DonateCostIcon;
    engine::Ref<engine::Text> DonateCostText;
    int RuneIndex = 0;
    std::shared_ptr<MonsterData> TargetMonster;
};

// Gives all screens access to the two panels.
class GlobalRunePopup final : public ListenerHandlerSingleton<GlobalRunePopup, IStateHandler<State::All>> {
public:
    engine::Ref<EnhanceRunePanel> RuneInventoryPanel;
    engine::Ref<game::RuneRemoveConfirm> RuneRemoveConfirm;
    static EnhanceRunePanel* Panel() { return IsNull() ? nullptr : Instance()->RuneInventoryPanel.Get(); }

    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(GlobalRunePopup, base(engine::Component), fields(RuneInventoryPanel, RuneRemoveConfirm))
};

}  // namespace game

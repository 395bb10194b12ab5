/*
 * Taps two panels of a group and checks that one stays selected at a time, that a tap brings up
 * the confirm button, and that hiding the group doesn't lose the choice.
 */
#include "ui/controls/selection_panel.h"

#include "engine/core/engine_test.h"

using namespace game;
using engine::Object;

TEST(SelectionPanel, OnlyTheLastTappedPanelIsSelected) {
    engine::Loop::Restart();
    auto* group = Object::Create("Group")->Add<SelectionPanelManager>();
    group->ConfirmButton = Object::CreateInactive("Confirm");
    for (const char* name : {"Sword", "Shield"})
        group->SelectionPanels.push_back(Object::Create(name)->Add<SelectionPanel>());
    engine::Loop::Step();
    EXPECT_EQ(group->SelectedPanel(), nullptr);

    SelectionPanel *sword = group->SelectionPanels[0], *shield = group->SelectionPanels[1];
    sword->OnClick();
    shield->OnClick();
    // A second tap on the same panel must not deselect it.
    shield->OnClick();
    EXPECT_EQ(group->SelectedPanel(), shield);
    // The index is the panel's place in SelectionPanels, 0 for the sword and 1 for the shield.
    EXPECT_EQ(shield->Index, 1);
    EXPECT_TRUE(shield->Active());
    EXPECT_FALSE(sword->Active());
    EXPECT_TRUE(group->ConfirmButton->ActiveSelf());
    group->HideSelection();
    EXPECT_FALSE(group->GetObject()->ActiveSelf());
    group->ShowSelection();
    EXPECT_TRUE(group->GetObject()->ActiveSelf());
    EXPECT_EQ(group->SelectedPanel(), shield);
    engine::Loop::Restart();
}

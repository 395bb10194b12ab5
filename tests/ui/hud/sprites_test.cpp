/*
 * Checks how sprites, images and value labels turn their settings into geometry, renderer values
 * and text. Each test builds its objects directly in code, sets fields or calls setters, and
 * compares the result with exact numbers. The row layout and the glow are given frames to apply
 * their settings first, while image corners and label texts are read right after the setter.
 */
#include "engine/core/engine_test.h"
#include "ui/hud/icon_value_pair.h"
#include "ui/hud/skewed_image.h"
#include "ui/hud/sprite_effects.h"
#include "ui/hud/sprite_layout.h"

using namespace game;
using engine::Object;
using engine::Vec2;

class SpritesTest : public EngineTest {};

TEST_F(SpritesTest, SpritesFillTheirRow) {
    Object* row = Object::Create("Row");
    row->Add<engine::SpriteRenderer>()->SetSize({300, 50});
    auto* layout = row->Add<SpriteLayout>();
    layout->Padding = {20, 0};
    layout->Horizontal = true;
    engine::Loop::Step();
    std::vector<Object*> cells;
    for (int i = 0; i < 4; ++i) {
        cells.push_back(Object::Create("Cell", row));
        cells.back()->Add<engine::SpriteRenderer>();
    }
    // An object with a SpriteLayoutElement gets no share of the row. Counted as a fifth cell, it
    // would shrink the others to 280 / 5 = 56.
    Object::Create("Frame", row)->Add<SpriteLayoutElement>();
    EXPECT_EQ(cells[0]->LocalPosition().x, 0);  // the layout follows in the next frame
    engine::Loop::RunFrames(2);
    // The padding is taken off the width once, not per side: (300 - 20) / 4 = 70 for each cell.
    // The row then starts at -140, which puts the first centre at -140 + 35 = -105.
    for (int i = 0; i < 4; ++i) EXPECT_EQ(cells[size_t(i)]->LocalPosition().x, -105 + 70 * i);
    EXPECT_EQ(cells[0]->Get<engine::SpriteRenderer>()->Size(), (Vec2{70, 50}));
}

TEST_F(SpritesTest, SkewAndFillAmountMoveTheCorners) {
    auto* image = Object::Create("Bar")->Add<SkewAndTaperedImage>();
    image->GetRect()->SetSizeDelta({200, 40});
    using Corners = std::array<Vec2, 4>;
    EXPECT_EQ(image->Corners(), (Corners{{{-100, -20}, {-100, 20}, {100, 20}, {100, -20}}}));
    image->SetFillAmount(0.5f);
    EXPECT_EQ(image->Corners()[2].x, 0);
    // The fill must be whole again, or the right corners below would still be cut off at the
    // middle.
    image->SetFillAmount(1);
    image->SkewX = 10;
    image->TaperRight = 0.5f;
    // The corners run from bottom left over top left and top right to bottom right. The skew moves
    // the top by +10 and the bottom by -10, and the taper halves the height of the right side from
    // 20 to 10 without lessening its skew.
    EXPECT_EQ(image->Corners(), (Corners{{{-110, -20}, {-90, 20}, {110, 10}, {90, -10}}}));
}

TEST_F(SpritesTest, DisablingTheGlowRemovesTheOutline) {
    Object* sprite = Object::Create("Sprite");
    auto* renderer = sprite->Add<engine::SpriteRenderer>();
    auto* glow = sprite->Add<SpriteGlow>();
    glow->OutlineWidth = 3;
    engine::Loop::Step();
    EXPECT_EQ(renderer->Overrides().GetFloat("_Outline"), 1);
    EXPECT_EQ(renderer->Overrides().GetFloat("_OutlineSize"), 3);
    glow->SetEnabled(false);
    EXPECT_EQ(renderer->Overrides().GetFloat("_Outline"), 0);
    // Only the switch is cleared; the width stays in the overrides.
    EXPECT_EQ(renderer->Overrides().GetFloat("_OutlineSize"), 3);
}

TEST_F(SpritesTest, FloatsAreRoundedToSevenDigits) {
    Object* object = Object::Create("Attack");
    auto* pair = object->Add<FloatIconValuePair>();
    pair->SetValue(2);  // must not fail without a text
    pair->ValueText = object->Add<engine::Text>();
    pair->SetValue(0.1f + 0.2f);
    EXPECT_EQ(pair->ValueText->Content(), "0.3");
}

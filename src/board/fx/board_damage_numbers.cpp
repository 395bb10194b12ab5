/*
 * Lends flying texts from a pool to blocks that are about to burst. Init fills the pool with
 * inactive copies of the template, RequestFlyingNumber claims a free text for a block and writes
 * the number, and AnimComplete gives it back. PendingUse marks the claimed texts.
 */
#include "board/fx/board_damage_numbers.h"

#include <algorithm>

#include "board/core/drop_block.h"
#include "content/localisation/localise_count.h"
#include "engine/base/number.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(BoardFlyingText)
REGISTER(BoardDamageNumbers)

void BoardFlyingText::AnimComplete() {
    PendingUse = false;
    GetObject()->SetActive(false);
}

void BoardDamageNumbers::Init() {
    if (!NumberTemplate) return;
    // Texts already in the pool count, so a second call does not exceed MaxActiveNumbers.
    while (int(FlyingTextPool.size()) < MaxActiveNumbers) {
        BoardFlyingText* number = engine::Copy(NumberTemplate, GetObject());
        number->GetObject()->SetActive(false);
        FlyingTextPool.push_back(number);
    }
}

void BoardDamageNumbers::RequestFlyingNumber(DropBlock* targetBlock, float number, engine::Color colour, bool) {
    if (number <= 0 || !targetBlock) return;
    const auto free = std::ranges::find_if(FlyingTextPool, [](const auto& text) { return text && !text->PendingUse; });
    BoardCollectableBase* behaviour = targetBlock->ActiveCollectable;
    // No text has been claimed yet, so a number that finds no free text or no collectable is
    // simply dropped.
    if (free == FlyingTextPool.end() || !behaviour) return;
    BoardFlyingText& text = **free;
    text.PendingUse = true;
    behaviour->FlyingTextRef = *free;  // shown as the block bursts
    text.GetObject()->SetPosition(targetBlock->GetObject()->Position());
    if (!text.FlyingText) return;
    text.FlyingText->SetContent(WriteCount(engine::FloorToInt(number)));
    text.FlyingText->SetOutlineColor(colour);
}

}  // namespace game

/*
 * Shows the pending blocks of a column as small pictures on its preview tile. SetPreviewColours()
 * replaces the earlier pictures with a copy of PreviewTemplate for each block, and ActivePreviews
 * keeps them until ClearPreview() destroys them. A copy looks up its sprite and colour by block
 * type, and ice also shows the type inside.
 */
#include "board/core/drop_block.h"
#include "board/core/drop_column_container.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"

namespace game {

REGISTER(PreviewTile)
REGISTER(SpawnPreviewItem)

void PreviewTile::Initialise(DropGameBoard* gameBoardInstance, DropColumnContainer* parentColumn, int coordinateX,
                             int coordinateY) {
    GameBoardTile::Initialise(gameBoardInstance, parentColumn, coordinateX, coordinateY);
    // Sprite may only be filled in by the base call, so this has to follow it.
    Renderer = Sprite;
}

void PreviewTile::SetPreviewColours(const std::vector<DropBlock*>& pendingItems, bool reverseOrder) {
    if (PreviewRoot) PreviewRoot->SetLocalRotation({});
    // Comes before the check for a template, so old previews vanish even if no new ones can be
    // made.
    ClearPreview();
    if (!PreviewTemplate || !PreviewRoot) return;

    const float tile_height = GetHeight();
    const engine::Vec2 size = {(Renderer ? Renderer->Size().x : 1) * PreviewWidthScale,
                               tile_height * PreviewHeightScale};
    float remaining = float(pendingItems.size());
    for (const DropBlock* block : pendingItems) {
        SpawnPreviewItem* preview = engine::Copy(PreviewTemplate, PreviewRoot);
        preview->Init(block->CurrentType(), size);
        if (block->CurrentType() == BlockType::Ice) preview->ShowBelow(block->PreviousType);
        // With a tile height of 1, a size.y of 0.2 and 3 blocks, y runs down through 0.3, 0.1 and
        // -0.1, or in reverse order up through 0.3, 0.5 and 0.7.
        const float y = reverseOrder ? tile_height - (0.5f + remaining) * size.y : (remaining - 1.5f) * size.y;
        preview->GetObject()->SetLocalPosition({0, y, 0});
        ActivePreviews.emplace_back(preview->GetObject());
        --remaining;
    }
}

void PreviewTile::ClearPreview() {
    for (const auto& preview : ActivePreviews)
        if (preview) preview->Destroy();
    ActivePreviews.clear();
}

void SpawnPreviewItem::Init(BlockType pendingType, engine::Vec2 size) {
    SetPreviewColours(pendingType);
    if (PreviewImage) PreviewImage->SetSize(size);
}

const SpawnPreviewItem::PreviewData* SpawnPreviewItem::Find(BlockType type) const {
    const auto data = std::ranges::find(PreviewDataList, type, &PreviewData::Type);
    return data == PreviewDataList.end() ? nullptr : &*data;
}

void SpawnPreviewItem::SetPreviewColours(BlockType pendingType) {
    if (!PreviewImage) return;
    const PreviewData* data = Find(pendingType);
    // A type without an entry gets the default sprite and keeps the colour the image had.
    PreviewImage->SetSprite(data ? data->PreviewSprite : DefaultSprite);
    if (data) PreviewImage->SetColor(data->PreviewColour);
}

void SpawnPreviewItem::ShowBelow(BlockType type) {
    const PreviewData* data = Find(type);
    if (!Below || !PreviewImage || !data) return;
    Below->SetSprite(data->PreviewSprite);
    // Copies the size that Init() has set, so Init() has to come first.
    Below->SetSize(PreviewImage->Size());
    Below->GetObject()->SetActive(true);
}

}  // namespace game

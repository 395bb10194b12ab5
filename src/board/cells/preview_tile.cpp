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
    Renderer = Sprite;
}

void PreviewTile::SetPreviewColours(const std::vector<DropBlock*>& pendingItems, bool reverseOrder) {
    if (PreviewRoot) PreviewRoot->SetLocalRotation({});
    ClearPreview();
    if (!PreviewTemplate || !PreviewRoot) return;

    const float tile_height = GetHeight();
    const engine::Vec2 size = {(Renderer ? Renderer->Size().x : 1) * PreviewWidthScale,
                               tile_height * PreviewHeightScale};
    float left = float(pendingItems.size());
    for (const DropBlock* block : pendingItems) {
        SpawnPreviewItem* preview = engine::Copy(PreviewTemplate, PreviewRoot);
        preview->Init(block->CurrentType(), size);
        const float y = reverseOrder ? tile_height - (0.5f + left) * size.y : (left - 1.5f) * size.y;
        preview->GetObject()->SetLocalPosition({0, y, 0});
        ActivePreviews.emplace_back(preview->GetObject());
        --left;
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

void SpawnPreviewItem::SetPreviewColours(BlockType pendingType) {
    if (!PreviewImage) return;
    const auto data = std::ranges::find(PreviewDataList, pendingType, &PreviewData::Type);
    if (data == PreviewDataList.end()) return PreviewImage->SetSprite(DefaultSprite);
    PreviewImage->SetSprite(data->PreviewSprite);
    PreviewImage->SetColor(data->PreviewColour);
}

}  // namespace game

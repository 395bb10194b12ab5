#include "monsters/upgrade/moving_out.h"

#include <algorithm>

#include "content/catalogue/creatures.h"
#include "content/catalogue/reward_data.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_data.h"
#include "data/rules/loss.h"
#include "engine/base/contains.h"
#include "engine/ui/layout.h"
#include "engine/ui/popup.h"
#include "ui/creature_tile.h"
#include "ui/popups/information_pop_up.h"

namespace game {

REGISTER(MovingOut)

static Loss LossOf(const std::shared_ptr<MonsterData>& monster) {
    return UtilityMethods::GetLoss(*monster, FateOfRunes::GivenBack);
}

// Whether the player will have no other creature of this species.
static bool IsLastOfItsKind(const MonsterData& monster, const std::vector<std::shared_ptr<MonsterData>>& leaving) {
    return std::ranges::none_of(DataLayer::Instance()->PlayerMonsters.List(), [&](const auto& other) {
        return other->TID == monster.TID && !engine::Contains(leaving, other);
    });
}

void NameGreatestLoss(const engine::Ref<engine::Text>& text, const std::vector<std::shared_ptr<MonsterData>>& leaving,
                      const char* words) {
    const auto dearest = std::ranges::max_element(leaving, {}, LossOf);
    const bool is_rare =
        dearest != leaving.end() && UtilityMethods::IsPrecious(*(*dearest)->InitData, FateOfRunes::GivenBack);
    SetShown(text, is_rare);
    if (is_rare) SetWords(text, Localise(words, (*dearest)->BaseData->InterfaceName));
}

void SayRunesStayed(const std::vector<RewardData>& returned) {
    int runes = 0;
    for (const RewardData& reward : returned)
        if (reward.RewardType == ZXObjectType::Rune && reward.Quantity > 0) runes += reward.Quantity;
    if (runes > 0)
        InformationPopUp::ShowInfoPopUp(LocaliseForm("LOC_DONATE_RUNES_RETURNED_H", runes),
                                        LocaliseForm("LOC_DONATE_RUNES_RETURNED_B", runes), InformationType::Positive,
                                        false);
}

void MovingOut::Ask(std::vector<std::shared_ptr<MonsterData>> leaving, std::function<void()> onConfirmed) {
    on_confirmed_ = std::move(onConfirmed);
    std::ranges::stable_sort(leaving, std::greater(), LossOf);
    const int count = int(leaving.size());
    SetWords(Title, LocaliseCount("LOC_UPGRADE_MANY", count));
    NameGreatestLoss(SomebodyRare, leaving);
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
    if (!Leaving) return;
    // The list is as high as its rows, up to a limit; then it scrolls.
    constexpr int kInARow = 4;
    constexpr float kRowHeight = 263, kMost = 620;
    const float height = std::min(kMost, 66 + kRowHeight * float((count + kInARow - 1) / kInARow));
    Leaving->Get<engine::LayoutElement>()->SetHeight({height, height});
    Leaving->Show(count, [leaving = std::move(leaving)](engine::Object& tile, int index) {
        const MonsterData& monster = *leaving[size_t(index)];
        tile.Part<CreatureTile>("Tile").Show(monster);
        tile.Part<CreatureTile>("Tile").SetNew(IsLastOfItsKind(monster, leaving));  // this ribbon says "None left"
    });
}

void MovingOut::OnConfirm() {
    Get<engine::Popup>()->Close();
    if (const auto go = std::exchange(on_confirmed_, nullptr)) go();
}

}  // namespace game

/*
 * Puts into words what happens when creatures leave: which of them is the greatest loss, and how
 * many runes came back from them.
 */
#include "monsters/upgrade/moving_out.h"

#include <algorithm>

#include "content/catalogue/monsters.h"
#include "content/catalogue/reward_data.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_data.h"
#include "data/rules/loss.h"
#include "ui/popups/information_pop_up.h"

namespace game {

void NameGreatestLoss(const engine::Ref<engine::Text>& text, const std::vector<std::shared_ptr<MonsterData>>& leaving,
                      const char* words) {
    // If several creatures are an equal loss, the first is named. An empty list gives end(), which
    // must be ruled out before dearest is dereferenced.
    const auto dearest =
        std::ranges::max_element(leaving, {}, [](const auto& monster) { return UtilityMethods::GetLoss(*monster); });
    const bool is_rare = dearest != leaving.end() && UtilityMethods::IsPrecious(**dearest);
    SetShown(text, is_rare);
    if (is_rare) SetWords(text, Localise(words, (*dearest)->BaseData->InterfaceName));
}

void SayRunesStayed(const std::vector<RewardData>& returned) {
    // Adds up all entries to show a single message: two rune rewards of 2 and 3 are reported as 5.
    int runes = 0;
    for (const RewardData& reward : returned)
        if (reward.RewardType == ZXObjectType::Rune && reward.Quantity > 0) runes += reward.Quantity;
    if (runes > 0)
        InformationPopUp::ShowInfoPopUp(LocaliseForm("LOC_DONATE_RUNES_RETURNED_H", runes),
                                        LocaliseForm("LOC_DONATE_RUNES_RETURNED_B", runes), InformationType::Positive,
                                        false);
}

}  // namespace game

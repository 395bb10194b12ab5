/*
 * Builds the creature of an event from its species and packs it as a reward of one monster, with
 * its record as JSON in the metadata. MakeGuest can return null but GuestReward takes a reference,
 * so check the pointer in between.
 */
#include "server/events/event_monster.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/types/object_type.h"
#include "core/record/serialisable_data_list.h"
#include "data/rules/reward_strings.h"
#include "engine/data/formats.h"

namespace game {

std::shared_ptr<MonsterInitData> MakeGuest(unsigned species, const std::string& background) {
    if (!ContentLayer::GetDataObject<ContentMonsterData>(species)) return nullptr;
    auto guest = UtilityMethods::GenerateMonsterInitialistionData(species, 1, 0, false);
    guest->BackgroundOverride = background;
    return guest;
}

RewardData GuestReward(const MonsterInitData& guest, RewardSourceType source, const std::string& sourceData) {
    // The guest stays with the caller, so the list gets a clone.
    return {.RewardType = ZXObjectType::Monster,
            .Quantity = 1,
            .RewardMetaData = engine::ToJson(SerialisableDataList<MonsterInitData>({guest.Clone()})),
            .TrackingSource = source,
            .TrackingSourceData = sourceData};
}

}  // namespace game

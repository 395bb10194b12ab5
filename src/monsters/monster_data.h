#pragma once
// A creature as the game works with it: what is stored of it, and all that follows from that and from its species.

#include "data/records/data_object.h"
#include "data/vocabulary.h"
#include "monsters/monster_init_data.h"

namespace game {

class MonsterData final : public BaseDataObject<MonsterData> {
public:
    Property<int> MUID{this, "MUID"};
    Property<unsigned> TID{this, "TID"};
    Property<int> Level{this, "Level"};
    Property<MonsterGrade> Grade{this, "Grade"};
    Property<ElementType> Element{this, "Element"};
    Property<ContentRarity> Rarity{this, "Rarity"};
    Property<int> Rating{this, "Rating"};  // how strong it is, all in all
    std::shared_ptr<MonsterInitData> InitData;

    DESCRIBE(MonsterData, fields(MUID, TID, Level, Grade, Element, Rarity, Rating))
};

}  // namespace game

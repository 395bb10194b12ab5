#pragma once
// The tile of a creature in lists and teams: its picture in the frame of its rarity, with element, grade, level and
// stars. The template is "ui/creature_tile"; its Button handles taps.
//
//   list->Show(count, [&](engine::Object& tile, int index) { tile.Get<MonsterTile>()->Show(*monsters[index]); });

#include "content/types/vocabulary.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class ContentMonsterData;
class MonsterData;

class MonsterTile final : public engine::Component {
public:
    void Show(const MonsterData& monster);                              // a certain creature, with its level
    void ShowKind(const ContentMonsterData& kind, MonsterGrade grade);  // any creature of this species, without a level
    void ShowShadow(const ContentMonsterData& kind, bool seen);         // a species that the player hasn't owned yet
    void ShowEmpty();                                                   // an empty slot
    void SetChosen(bool chosen);
    void SetNew(bool is_new);

private:
    enum class Look { Monster, Shadow, Empty };
    void Dress(Look look, const ContentMonsterData* kind);
    void ShowGrade(const ContentMonsterData& kind, MonsterGrade grade);
    void Set(const char* part, bool visible);

    DESCRIBE(MonsterTile, base(Component))
};

}  // namespace game

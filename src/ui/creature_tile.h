#pragma once
// A creature on a small plate, as it stands in lists, teams and choices: its picture in the frame of its rarity,
// element, grade, level and stars. The template is "ui/creature_tile"; what happens on a tap is its Button's.
//
//   list->Show(count, [&](engine::Object& tile, int index) { tile.Get<CreatureTile>()->Show(*creatures[index]); });

#include "content/types/vocabulary.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

class ContentMonsterData;
class MonsterData;

class CreatureTile final : public engine::Component {
public:
    void Show(const MonsterData& creature);                             // one of the player's
    void ShowKind(const ContentMonsterData& kind, MonsterGrade grade);  // one to fight, or to win
    void ShowShadow(const ContentMonsterData& kind, bool seen);         // not one of his yet
    void ShowEmpty();                                                   // a place for one
    void SetChosen(bool chosen);
    void SetNew(bool is_new);

private:
    enum class Look { Creature, Shadow, Empty };
    void Dress(Look look, const ContentMonsterData* kind);
    void ShowGrade(const ContentMonsterData& kind, MonsterGrade grade);
    void Set(const char* part, bool visible);

    DESCRIBE(CreatureTile, base(Component))
};

}  // namespace game

/*
 * Fills one tile with a creature, a species, a silhouette or nothing. Each of these goes through
 * Dress() first, which switches the parts and sets the sprites for the chosen look, so that a tile
 * can be used again for something else. Level, grade and changes to the picture are added
 * afterwards. SetNew() and SetChosen() must also come later, because Dress() clears both marks.
 */
#include "ui/monster_tile.h"

#include "content/catalogue/monsters.h"
#include "data/monsters/monster_data.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

REGISTER(MonsterTile)

using engine::Image;
using engine::Text;

namespace {

const engine::Color kHidden{0.2f, 0.26f, 0.5f};  // the silhouette of a creature that the player has never seen

std::string ElementSign(ElementType element) {
    return "painted:element," + engine::ToLower(engine::EnumName(element));
}

}  // namespace

void MonsterTile::Show(const MonsterData& monster) {
    Dress(Look::Monster, monster.BaseData);
    GetObject()->Part<Text>("Level").SetContent(engine::ToText(*monster.Level));
    ShowGrade(*monster.BaseData, monster.Grade);
    SetNew(monster.New);
    for (const char* part : {"Shine", "Twinkles"}) Set(part, monster.InitData && monster.InitData->IsShiny);
    Set("WellFed", monster.InitData && monster.InitData->IsBoosted());
}

void MonsterTile::ShowKind(const ContentMonsterData& kind, MonsterGrade grade) {
    Dress(Look::Monster, &kind);
    // Dress() has made this part visible, and a reused tile would still show its last level.
    GetObject()->Part<Text>("Level").SetContent("");
    ShowGrade(kind, grade);
}

// Both cases keep the locked frame. An unseen species stays a silhouette without its element; a
// seen one gets its picture back, dimmed and slightly transparent.
void MonsterTile::ShowShadow(const ContentMonsterData& kind, bool seen) {
    Dress(Look::Shadow, &kind);
    Set("Element", seen);
    if (!seen) return;
    auto& picture = GetObject()->Part<Image>("Picture");
    picture.SetWhite(0);
    picture.SetColor({0.55f, 0.55f, 0.66f, 0.85f});
}

void MonsterTile::ShowEmpty() {
    Dress(Look::Empty, nullptr);
}

void MonsterTile::SetChosen(bool chosen) {
    Set("Chosen", chosen);
}

void MonsterTile::SetNew(bool is_new) {
    Set("New", is_new);
}

void MonsterTile::Set(const char* part, bool visible) {
    // A part that the tile lacks is skipped.
    if (engine::Object* found = GetObject()->Child(part)) found->SetActive(visible);
}

void MonsterTile::Dress(Look look, const ContentMonsterData* kind) {
    engine::Object& tile = *GetObject();
    // Without a kind both are false, and the tile becomes an empty slot whatever the look.
    const bool known = look == Look::Monster && kind, is_shadow = look == Look::Shadow && kind;
    const int rarity = kind ? int(kind->Rarity) : 0;
    for (const char* part : {"Light", "Shade", "Level", "Plate", "Stars", "Grade", "Class"}) Set(part, known);
    for (const char* part : {"Shine", "Twinkles", "WellFed"}) Set(part, false);
    for (const char* part : {"Back", "Picture", "Element"}) Set(part, known || is_shadow);
    Set("Place", !known && !is_shadow);
    SetNew(false);
    SetChosen(false);
    Get<Image>()->SetSprite(engine::FindSprite(known       ? "ui/frame_" + engine::ToText(rarity)
                                               : is_shadow ? "ui/frame_locked"
                                                           : "ui/slot"));
    // Sprites of an earlier creature remain, but their parts are hidden above.
    if (!kind) return;

    auto& picture = tile.Part<Image>("Picture");
    picture.SetSprite(engine::FindSprite(kind->InterfaceImageName));
    // White and colour are set for both looks, because a reused tile may still have those of a
    // shadow.
    picture.SetWhite(is_shadow ? 1 : 0);
    picture.SetColor(is_shadow ? kHidden : engine::Color());
    tile.Part<Image>("Back").SetSprite(engine::FindSprite(is_shadow ? "ui/back_locked" : kind->BackgroundImageName));
    tile.Part<Image>("Element").SetSprite(engine::FindSprite(ElementSign(kind->Element)));
    tile.Part<Image>("Class").SetSprite(MonsterFactory::Instance()->GetMonsterClassIcon(kind->Class));
    const auto& stars = tile.Part<engine::RectTransform>("Stars").GetObject()->Children();
    // A rarity of 0 shows one star and a rarity of 2 shows three.
    for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) <= rarity);
}

void MonsterTile::ShowGrade(const ContentMonsterData& kind, MonsterGrade grade) {
    // Unset and MAX are no grades to show: they hide the badge and keep the picture.
    const bool has_one = grade > MonsterGrade::Unset && grade < MonsterGrade::MAX;
    Set("Grade", has_one);
    if (!has_one) return;
    // Replaces the picture that Dress() has set, so ShowGrade() has to come after it. Look 0 keeps
    // that picture.
    if (MonsterFactory::GetLook(grade) > 0)
        GetObject()->Part<Image>("Picture").SetSprite(MonsterFactory::Instance()->GetMonsterSprite(kind, grade));
    const std::string name(engine::EnumName(grade));
    GetObject()->Part<Image>("Grade").SetSprite(
        engine::FindSprite("monster_thumbnails_atlas/grade_" + engine::ToLower(name)));
    // A name of one letter is shown as it is, a longer one as its first letter and a plus sign.
    GetObject()->Part<Text>("Grade/Label").SetContent(name.substr(0, 1) + (name.size() > 1 ? "+" : ""));
}

}  // namespace game

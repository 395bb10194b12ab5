// Pictures, colours and names of creatures. Most pictures are in one atlas.

#include <cmath>

#include "bodies/body.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "data/monsters/monster_factory.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"

namespace game {

using engine::Color;
using engine::Sprite;
using engine::ToText;

namespace {

// Added only when a picture is searched for. The keys of AtlasSprites don't contain it.
constexpr const char* kAtlas = "monster_thumbnails_atlas/";
constexpr Color kCategoryColor{1, 0.82f, 0.28f};

// By element: light, dark, fire, earth, water. Other elements have no colour.
constexpr Color kElementColors[] = {
    {1, 0.85f, 0.4f}, {0.66f, 0.47f, 0.94f}, {1, 0.46f, 0.3f}, {0.5f, 0.82f, 0.4f}, {0.38f, 0.7f, 1}};

// The names of enum values become parts of picture names, so renaming a value also changes which
// picture is looked up.
template <class E>
std::string Lower(E value) {
    return engine::ToLower(engine::EnumName(value));
}

// The table is indexed by the enum's number, so its order must match the first five elements. The
// cast turns a negative number into a huge one, which this one comparison also rejects.
bool HasColor(ElementType element) {
    return size_t(element) < std::size(kElementColors);
}

// A grade and its plus grade share a card.
std::string Letter(MonsterGrade grade) {
    // Keeps only the first character, so a grade's name has to begin with its letter. The plus is
    // a separate picture: see GetMonsterCardPlusGradeSprite().
    return Lower(grade).substr(0, 1);
}

std::string ForMythical(std::string name, bool mythical) {
    return mythical ? name + "_m" : name;
}

// Writes the colour as eight hex digits, opacity last, in a tag around the text.
std::string InColor(const std::string& text, Color color) {
    std::string digits;
    for (const float part : {color.r, color.g, color.b, color.a}) {
        constexpr char kDigits[] = "0123456789ABCDEF";
        // Each part must lie between 0 and 1, because the result picks digits from the table. 0.82
        // becomes 209, which is 13 * 16 + 1, so "D1".
        const int value = int(std::lround(part * 255));
        digits += {kDigits[value / 16], kDigits[value % 16]};
    }
    return "<color=#" + digits + ">" + text + "</color>";
}

}  // namespace

Sprite MonsterFactory::GetAtlasSprite(const std::string& name) {
    const auto [entry, is_new] = AtlasSprites.try_emplace(name);
    // Searches only on the first request for a name. A missing picture is remembered as an empty
    // sprite, so it isn't searched for again either.
    if (is_new) entry->second = engine::FindSprite(kAtlas + name);
    return entry->second;
}

Sprite MonsterFactory::GetMonsterSprite(const ContentMonsterData& monster) {
    return GetAtlasSprite(monster.MonsterID + "_thumbnail");
}

// Returns one of two kinds of name. A creature without a drawn body gets the full path of its
// thumbnail. Others get their id, plus the look if it isn't the first: "tindersnap" for look 0,
// "tindersnap+2" for look 2.
std::string MonsterFactory::GetFigure(const ContentMonsterData& monster, MonsterGrade grade) {
    if (!bodies::FindCreature(monster.MonsterID)) return kAtlas + monster.MonsterID + "_thumbnail";
    const int look = GetLook(grade);
    return monster.MonsterID + (look ? "+" + ToText(look) : "");
}

Sprite MonsterFactory::GetMonsterSprite(const ContentMonsterData& monster, MonsterGrade grade) {
    // The thumbnail already serves for the first look. A creature without a body must also leave
    // here, as GetFigure() would return a path, which doesn't belong behind "painted:tile,".
    if (GetLook(grade) == 0 || !bodies::FindCreature(monster.MonsterID)) return GetMonsterSprite(monster);
    return engine::FindSprite("painted:tile," + GetFigure(monster, grade));
}

// Unlike the tile above, the face is painted for the first look too. Only creatures without a body
// fall back to the thumbnail, which then ignores the grade.
Sprite MonsterFactory::GetMonsterHead(const ContentMonsterData& monster, MonsterGrade grade) {
    if (!bodies::FindCreature(monster.MonsterID)) return GetMonsterSprite(monster);
    return engine::FindSprite("painted:face," + GetFigure(monster, grade));
}

Sprite MonsterFactory::GetMonsterOnStage(const ContentMonsterData& monster) {
    const Sprite plain = GetMonsterSprite(monster);
    // The outline is requested by extending the sprite's name, so an empty sprite is returned
    // unchanged instead of becoming a name with nothing but an outline.
    return plain ? Sprite::Parse(plain.Name() + " outline:#1a0a33,5") : plain;
}

// ---- Icons ----

Sprite MonsterFactory::GetMonsterElementIcon(ElementType element) {
    return GetAtlasSprite("element_" + Lower(element) + "_icon");
}
Sprite MonsterFactory::GetMonsterInfoElementSprite(ElementType element) {
    // Elements with a higher number than Inert have no symbol.
    return element <= ElementType::Inert ? engine::FindSprite("painted:element," + Lower(element)) : Sprite();
}
Sprite MonsterFactory::GetMonsterElementBackground(ElementType element) {
    // Only the elements with a colour have a background, so the others don't reach the atlas.
    return HasColor(element) ? GetAtlasSprite("background_" + Lower(element)) : Sprite();
}
Sprite MonsterFactory::GetMonsterClassIcon(MonsterClass monsterClass) {
    return GetAtlasSprite("mon_class_" + Lower(monsterClass));
}
Sprite MonsterFactory::GetMonsterClassStatIcon(MonsterClass monsterClass) {
    return GetAtlasSprite("stat_" + Lower(monsterClass) + "_icon");
}
Sprite MonsterFactory::GetMonsterCategoryIcon(MonsterCategory category, bool active) {
    return GetAtlasSprite("mon_type_" + Lower(category) + (active ? "_active" : ""));
}
Sprite MonsterFactory::GetGradeIcon(MonsterGrade grade) {
    return GetAtlasSprite("grade_" + Lower(grade));
}
Sprite MonsterFactory::GetTokenFrameByRarity(ContentRarity rarity) {
    return GetAtlasSprite("token_frame_" + Lower(rarity));
}
Sprite MonsterFactory::GetTokenBGByRarity(ContentRarity rarity) {
    return GetAtlasSprite("token_bg_" + Lower(rarity));
}
Sprite MonsterFactory::GetMonsterCombatRarirtyIcon(ContentRarity rarity) {
    // Uses the rarity's number as it is, while the frames below add 1: number 2 means
    // "mon_rarity_2" but "collection_frame_rarity_3".
    return GetAtlasSprite("mon_rarity_" + ToText(int(rarity)));
}
Sprite MonsterFactory::GetMonsterCollectionRarirtyIcon(ContentRarity rarity) {
    return GetAtlasSprite("mon_rarity_" + ToText(int(rarity)));
}
Sprite MonsterFactory::GetRarityIcon() {
    return GetAtlasSprite("rarity_star");
}
Sprite MonsterFactory::GetRarityBGIcon() {
    return GetAtlasSprite("rarity_star_empty");
}
Sprite MonsterFactory::GetModifierIcon(ModifierType type, bool opponent) {
    // Comes from the text sprites, not from the atlas, so AtlasSprites doesn't keep it.
    return engine::FindTextSprite(Lower(type) + (opponent ? "_down" : "_up"));
}

// ---- The card of a creature ----

Sprite MonsterFactory::GetMonsterCardBG(const MonsterData& monster) {
    // The order of the checks is the order of precedence: shiny, then the creature's own
    // background, then boosted, then the grade. A shiny creature therefore never shows its own
    // background.
    const bool mythical = monster.Rarity == ContentRarity::Mythical;
    // Both names are written out because the plain one ends in "_1", which "_m" replaces.
    // ForMythical() would append to it instead.
    if (monster.InitData->IsShiny)
        return GetAtlasSprite(mythical ? "collection_frame_item_plus_m" : "collection_frame_item_plus_1");
    // The override counts only if its picture exists. Otherwise the checks go on as if there were
    // none.
    if (const std::string& own = monster.InitData->BackgroundOverride; !own.empty())
        if (const Sprite background = GetAtlasSprite(ForMythical(own, mythical))) return background;
    if (monster.InitData->IsBoosted()) return GetAtlasSprite(ForMythical("collection_boosted_bg", mythical));
    return GetMonsterCardDefaultGradeBG(monster.Grade, mythical);
}
Sprite MonsterFactory::GetMonsterCardDefaultGradeBG(MonsterGrade grade, bool mythical) {
    return GetAtlasSprite(ForMythical("grade_bg_" + Letter(grade), mythical));
}
Sprite MonsterFactory::GetMonsterCardPlusGradeSprite(MonsterGrade grade) {
    return MonsterUpgradeDataTable::IsPlusGrade(grade) ? GetAtlasSprite("grade_plus") : Sprite();
}
Sprite MonsterFactory::GetGradeFrame(MonsterGrade grade, bool mythical) {
    return GetAtlasSprite(ForMythical("grade_frame_" + Letter(grade), mythical));
}
Sprite MonsterFactory::GetMonsterCollectionRarityFrame(const MonsterData& monster) {
    // Number 0 gets the starter frame, whatever its rarity. The item frame below makes no such
    // exception.
    return GetAtlasSprite(monster.MUID == 0 ? "collection_frame_item_starter"
                                            : "collection_frame_rarity_" + ToText(int(*monster.Rarity) + 1));
}
Sprite MonsterFactory::GetMonsterCollectionItemRarityFrame(const MonsterData& monster) {
    return GetAtlasSprite("collection_frame_item_rarity_" + ToText(int(*monster.Rarity) + 1));
}
Sprite MonsterFactory::GetMonsterCollectionItemElementSprite(ElementType element) {
    return GetAtlasSprite("icon_bg_" + Lower(element));
}

// ---- Colours and names ----

Color MonsterFactory::GetMonsterElementColor(ElementType element) {
    return HasColor(element) ? kElementColors[size_t(element)] : Color();
}

std::string MonsterFactory::GetMonsterElementText(ElementType element, bool includeColorTags) {
    const std::string name = LocaliseOr("FILTER_" + engine::ToUpper(engine::EnumName(element)));
    // An element without a colour still gets a tag, with white in it.
    return includeColorTags ? InColor(name, GetMonsterElementColor(element)) : name;
}

std::string MonsterFactory::GetMonsterCategoryText(MonsterCategory category, bool includeColorTags) {
    const std::string name = LocaliseOr("FILTER_CAT_" + engine::ToUpper(engine::EnumName(category)));
    // All categories share one colour, unlike the elements.
    return includeColorTags ? InColor(name, kCategoryColor) : name;
}

std::string MonsterFactory::GetMonsterRarityText(int rarity) {
    // The number goes into the key unchanged, so the caller has to add the 1.
    return LocaliseOr("FILTER_RARITY_" + ToText(rarity));
}

}  // namespace game

#pragma once
// The register of all species except bosses, by rarity. A species that the player has never seen is a shadow, one that
// they have seen but never owned is grey. Tokens are counted here, and can be exchanged for creatures.

#include "engine/ui/text.h"
#include "monsters/view/monster_tokens.h"

namespace game {

class MonsterDexItem final : public engine::Component {
public:
    const ContentMonsterData* DexData = nullptr;
    engine::Ref<engine::Object> HatchNotification, ShinyMark, Tokens;
    engine::Ref<engine::Text> TokenCount;

    void Initialise(const ContentMonsterData& data);
    void Refresh();
    void SetTokens(bool isSeen);
    void OnTap();
    void ShowMonsterInfo();

    DESCRIBE(MonsterDexItem, base(engine::Component), fields(HatchNotification, ShinyMark, Tokens, TokenCount),
             method(OnTap))
};

class MonsterDexSection final : public engine::Component {
public:
    engine::Ref<MonsterDexItem> ItemTemplate;
    engine::Ref<engine::Object> Grid;  // parent of the items
    engine::Ref<engine::Text> SectionTitle;
    engine::Ref<WildTokenSummonItem> WildTokenItem;
    std::vector<engine::Ref<MonsterDexItem>> MonsterItems;
    ContentRarity Rarity{};

    void Initialise(ContentRarity category);
    void Refresh();
    void CleanUp();

    DESCRIBE(MonsterDexSection, base(engine::Component), fields(ItemTemplate, Grid, SectionTitle, WildTokenItem))
};

class MonsterDexContent final : public engine::Component {
public:
    engine::Ref<MonsterDexSection> SectionTemplate;
    engine::Ref<engine::Object> Content;
    std::vector<engine::Ref<MonsterDexSection>> DexSections;

    void Initialise();
    void Refresh();
    void CleanUp();
    // Returns the item of this species, or the whole section for the PID of a wild token. Null before Initialise.
    engine::RectTransform* GetMonsterDexItem(ContentRarity rarity, unsigned monsterPID) const;
    void SnapTo(const engine::RectTransform& item);
    void SnapToFirstSummonable();  // scrolls to the first species with enough tokens

    DESCRIBE(MonsterDexContent, base(engine::Component), fields(SectionTemplate, Content))
};

// A species on a plain card.
class MonsterCodexItem final : public engine::Component {
public:
    engine::Ref<engine::Image> MonsterImage, ElementBG, ElementImage, CategoryImage, GradeImage;
    engine::Color SeenColour;
    const ContentMonsterData* MonsterData = nullptr;

    void Populate(const ContentMonsterData& monsterData);
    void OnClick();

    DESCRIBE(MonsterCodexItem, base(engine::Component),
             fields(MonsterImage, ElementBG, ElementImage, CategoryImage, SeenColour), optional(GradeImage),
             method(OnClick))
};

}  // namespace game

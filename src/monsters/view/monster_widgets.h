#pragma once
// Small components that each show one thing about a creature.

#include "data/monsters/monster_data.h"
#include "engine/ui/button.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class ContentMonsterData;
class ContentRuneData;
class MonsterInfoPanel;

// One of a creature's places for runes.
class InfoRuneSlot final : public engine::Component {
public:
    enum class SlotMode { OwnedMonster, FakeMonster };  // FakeMonster: its runes can't be changed
    int Index = 0;
    engine::Ref<engine::Object> Populated, Locked, Empty, ActiveAffinity, EmptySlotNotification;
    engine::Ref<engine::Image> IconFrame, RuneIcon, AffinityIcon;
    engine::Ref<engine::Text> EffectString;  // how much the rune does for the creature

    const ContentRuneData* Content = nullptr;  // null for none
    std::shared_ptr<MonsterData> Monster;
    SlotMode RuenSlotMode = SlotMode::OwnedMonster;

    void Setup(std::shared_ptr<MonsterData> monster, SlotMode mode, bool refreshMonsterWithSelf);
    void ShowEffect(const MonsterData& wearer);  // `wearer`: Monster, or a copy of it with more levels
    void Reset();
    void OnClick();

    DESCRIBE(InfoRuneSlot, base(engine::Component),
             fields(Index, Populated, Locked, Empty, ActiveAffinity, EmptySlotNotification, IconFrame, RuneIcon,
                    AffinityIcon, EffectString),
             method(OnClick))
};

// Switches between the creature's strength now and at its highest grade and level.
enum class eMonsterInfoPanelStatsState { Current, Maxed, None };
class MonsterInfoPanelStatsToggle final : public engine::Component {
public:
    engine::Ref<engine::Object> ViewMaxStatsButton, ViewCurrentStatsButton;
    engine::Ref<MonsterInfoPanel> monsterInfoPanel;
    eMonsterInfoPanelStatsState PanelStatsState = eMonsterInfoPanelStatsState::Current;

    void SetStatsState(eMonsterInfoPanelStatsState state);
    void ShowMaxStats();
    void ShowCurrentStats();

    DESCRIBE(MonsterInfoPanelStatsToggle, base(engine::Component),
             fields(ViewMaxStatsButton, ViewCurrentStatsButton, monsterInfoPanel),
             method(ShowMaxStats, ShowCurrentStats))
};

// Has a row of stars for each rarity, and shows one of them.
class RarityStars final : public engine::Component {
public:
    struct StarContainer {
        engine::Ref<engine::Object> Root;
        DESCRIBE(RarityStars::StarContainer, fields(Root))
    };
    std::vector<StarContainer> StarContainers;
    void Setup(int rarity);  // does nothing for an unknown rarity
    DESCRIBE(RarityStars, base(engine::Component), fields(StarContainers))
};

// Shows a token: that of a species, or the wild one of a rarity.
class MonsterCoin final : public engine::Component {
public:
    engine::Ref<engine::Image> Monster, FrameImage, BGImage;
    engine::Ref<RarityStars> Rarity;
    const ContentMonsterData* Content = nullptr;
    ContentRarity TokenRarity{};

    void SetMonster(const ContentMonsterData& mon);
    void SetMonster(const MonsterInitData& mon);
    void SetMonster(const MonsterData& mon) { SetMonster(*mon.BaseData); }
    void SetRarity(ContentRarity rarity);
    void SetToken(unsigned pid);  // the PID of a species or of a wild token, as in a reward

    DESCRIBE(MonsterCoin, base(engine::Component), fields(Monster, FrameImage, BGImage, Rarity))

private:
    void Dress(ContentRarity rarity, bool is_wild);
};

class MonsterTokenBar final : public engine::Component {
public:
    engine::Ref<MonsterCoin> Coin;
    engine::Ref<engine::Text> Amount;
    engine::Ref<engine::Component> TooltipZone;
    ContentRarity CachedRarity = ContentRarity::Invalid;

    void SetRarity(ContentRarity rarity);
    void RarityTokenPressed();

    DESCRIBE(MonsterTokenBar, base(engine::Component), fields(Coin, TooltipZone), optional(Amount),
             method(RarityTokenPressed))
};

// Each of the next four components shows the picture for a value. Unknown values change nothing.
class MonsterStarIcon final : public engine::Component {
public:
    engine::Ref<engine::Image> imageHolder;
    engine::Sprite oneStar, twoStar, threeStar, fourStar, fiveStar;
    void SetNumStars(int numStars);
    DESCRIBE(MonsterStarIcon, base(engine::Component),
             fields(imageHolder, oneStar, twoStar, threeStar, fourStar, fiveStar))
};

class MonsterStatIcon final : public engine::Component {
public:
    enum class PlaceHolderStatEnum { attack, blind, confusion, empower, fear, heal, poison, shield, stun, weaken };
    engine::Ref<engine::Image> imageHolder;
    engine::Sprite attackIcon, blindIcon, confusionIcon, empowerIcon, fearIcon, healIcon, poisonIcon, shieldIcon,
        stunIcon, weakenIcon;
    void SetStatIcon(PlaceHolderStatEnum theStat);
    DESCRIBE(MonsterStatIcon, base(engine::Component),
             fields(imageHolder, attackIcon, blindIcon, confusionIcon, empowerIcon, fearIcon, healIcon, poisonIcon,
                    shieldIcon, stunIcon, weakenIcon))
};

class MonsterTypeIcon final : public engine::Component {
public:
    engine::Ref<engine::Image> imageHolder;
    engine::Sprite lightIcon, darkIcon, fireIcon, earthIcon, waterIcon;
    void SetElementType(ElementType element);
    DESCRIBE(MonsterTypeIcon, base(engine::Component),
             fields(imageHolder, lightIcon, darkIcon, fireIcon, earthIcon, waterIcon))
};

class MonsterBackground final : public engine::Component {
public:
    engine::Ref<engine::Image> imageHolder;
    engine::Sprite lightBackground, darkBackground, fireBackground, earthBackground, waterBackground;
    void SetElementType(ElementType element);
    DESCRIBE(MonsterBackground, base(engine::Component),
             fields(imageHolder, lightBackground, darkBackground, fireBackground, earthBackground, waterBackground))
};

// A species with its element and class, on a card. No screen uses it at present.
class MonsterItem final : public engine::Component {
public:
    engine::Ref<engine::Image> RarityBackground, MonsterIcon, RarityFrame, GradeIcon, ElementIcon, ClassIcon;
    void Set(const ContentMonsterData& monsterData);
    DESCRIBE(MonsterItem, base(engine::Component),
             fields(RarityBackground, MonsterIcon, RarityFrame, GradeIcon, ElementIcon, ClassIcon))
};

// Lets an animation choose a picture by its number.
class AnimationDrivenFrameSetter final : public engine::Component {
public:
    engine::Ref<engine::Image> TargetImage;
    std::string SpriteSequenceName;
    void SetSpriteFrame(int frame);
    DESCRIBE(AnimationDrivenFrameSetter, base(engine::Component), fields(TargetImage, SpriteSequenceName),
             method(SetSpriteFrame))
};

}  // namespace game

#pragma once
// Floating texts: damage and healing over the creatures, and praise over the board. Both have a fixed number of text
// objects. A text object is free again when its animator is back in the idle state.

#include <string>
#include <vector>

#include "content/types/combat_words.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

class FlyingNumber final : public engine::Component {
public:
    engine::Ref<engine::Text> TextBox;
    engine::Ref<engine::Text> TextBoxCritFX, TextBoxCritFX2;  // in two-line texts: a word, and the amount below it
    engine::Ref<engine::Animator> Anim;
    FlyingNumberType CurrentType = FlyingNumberType::Invalid;
    int Value = 0;  // sum of all values that were added while it is visible
    bool InUse = false, InCritUse = false;

    DESCRIBE(FlyingNumber, base(Component), fields(TextBox, TextBoxCritFX, TextBoxCritFX2, Anim))
};

// Belongs on the idle state of a number's animator, and frees the number.
class FlyingNumberIdleAnimEvent final : public engine::StateHook {
public:
    engine::Ref<FlyingNumber> MyFlyingNumber;
    void OnStateEnter(engine::Animator& animator) override;
    DESCRIBE(FlyingNumberIdleAnimEvent, base(engine::StateHook))
};

class FlyingNumbers final : public engine::Component {
public:
    // With `reuseLastTypeNumber`, adds to a number of the same type that is still visible, as for the blows of one
    // attack.
    void PlayFlyingNumber(FlyingNumberType type, int value, bool reuseLastTypeNumber = false);

    engine::Color BasicColour, BasicOutline, Critical, CriticalOutline, PoisonColour, PoisonOutline, MissColour,
        MissOutline, DangerColour, DangerOutline, HealColour, HealOutline, ElementalWeakColour, ElementalWeakOutline,
        ElementalStrongColour, ElementalStrongOutline, StunnedColour, StunnedOutline, ConfusedColour, ConfusedOutline,
        BlockedColour, BlockedOutline, DrainedColour, DrainedOutline;
    engine::Sprite DefenseIcon, HealIcon, CritIcon;
    int BasicTextSize = 76, LargeTextSize = 92;
    std::vector<engine::Ref<FlyingNumber>> Numbers;

    std::string MissLocalisationID = "COMBAT_MISS", CritLocalisationID = "COMBAT_CRITICAL",
                WeakLocalisationID = "COMBAT_WEAK", StrongLocalisationID = "COMBAT_STRONG",
                StunnedLocalisationID = "COMBAT_STUNNED", ConfusedLocalisationID = "COMBAT_CONFUSED",
                BigHitLocalisationID = "COMBAT_BIG_HIT", BlockedLocalisationID = "COMBAT_BLOCK",
                DrainLocalisationID = "COMBAT_DRAIN", FearLocalisationID = "COMBAT_FEARED";
    std::string Miss, Crit, Weak, Strong, Stunned, Confused, BigHit, Blocked, Drained, Feared;  // the localised texts

    int CritStat = 0;                      // for a critical hit: 1 + the critical numbers already visible; otherwise 0
    static inline int BasicAnimIndex = 0;  // next flight path for plain numbers, shared by all displays

    void OnStart() override { Start(Localise()); }

    DESCRIBE(FlyingNumbers, base(Component),
             fields(BasicColour, BasicOutline, Critical, CriticalOutline, PoisonColour, PoisonOutline, MissColour,
                    MissOutline, DangerColour, DangerOutline, HealColour, HealOutline, ElementalWeakColour,
                    ElementalWeakOutline, ElementalStrongColour, ElementalStrongOutline, StunnedColour, StunnedOutline,
                    ConfusedColour, ConfusedOutline, BlockedColour, BlockedOutline, DrainedColour, DrainedOutline,
                    DefenseIcon, HealIcon, CritIcon, BasicTextSize, LargeTextSize, Numbers))

private:
    engine::Routine Localise();
    bool IsUp(FlyingNumberType type) const;
    FlyingNumber* Choose(FlyingNumberType type, bool reuse) const;
    void AnimateNumber(FlyingNumber& number, int value, engine::Color colour, engine::Color outline, int size,
                       bool reuse);
    void AnimateText(FlyingNumber& number, const std::string& text, engine::Color colour, engine::Color outline,
                     int size, FlyingNumberType type, int crit, bool reuse);
};

// A word of praise, which flies up over the board.
class FlyingText final : public engine::Component {
public:
    engine::Ref<engine::Text> TextBox;
    engine::Ref<engine::Image> GlowSprite;
    engine::Ref<engine::Animator> Anim;

    DESCRIBE(FlyingText, base(Component), fields(TextBox, GlowSprite, Anim))
};

class FlyingTexts final : public engine::Component {
public:
    // Shows the word with this index near a position in the world, one second later. Larger matches have a higher
    // index.
    void PlayFlyingText(engine::Vec3 position, int TextIndex);
    void Hush();  // hides all words, because something more important is shown

    std::vector<std::string> FlyingTextLocalisationID = {"COMBAT_GREAT",   "COMBAT_AWESOME",   "COMBAT_WONDERFUL",
                                                         "COMBAT_AMAZING", "COMBAT_FANTASTIC", "COMBAT_SHATTERING",
                                                         "COMBAT_COSMIC"};
    std::vector<std::string> FlyingText;  // the localised words
    std::vector<engine::Color> Outlines, Glows;
    std::vector<engine::Ref<game::FlyingText>> FlyingTs;
    engine::Ref<game::FlyingText> FreeText;  // shows the latest word

    void OnStart() override { Start(Localise()); }

    DESCRIBE(FlyingTexts, base(Component), fields(Outlines, Glows, FlyingTs))

private:
    engine::Routine Localise();
    engine::Routine FlyText(engine::Vec3 position, int index);
    void AnimateNumber(game::FlyingText& text, int index);
};

}  // namespace game

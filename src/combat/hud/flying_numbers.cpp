/*
 * Shows numbers that fly over a creature and words of praise over the board, both from fixed sets
 * of reusable objects. PlayFlyingNumber() picks a number of the same type to add to, or a free
 * one, and lets AnimateNumber() or AnimateText() fill and start it. The number stays taken until
 * its animator enters the idle state, where FlyingNumberIdleAnimEvent clears it for the next use.
 * Praise takes another path: PlayFlyingText() chooses an object, and FlyText() fills and places it
 * after a second. The words for both come from Localise(), which waits until the texts are loaded.
 */
#include "combat/hud/flying_numbers.h"

#include <algorithm>
#include <array>

#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "core/optional_parts.h"
#include "engine/anim/motion.h"
#include "engine/base/text.h"
#include "engine/scene/reference.h"

namespace game {

using Type = FlyingNumberType;

REGISTER(FlyingNumber)
REGISTER(FlyingNumberIdleAnimEvent)
REGISTER(FlyingNumbers)
REGISTER(FlyingText)
REGISTER(FlyingTexts)

namespace {

// A format may hold a line break as two characters, a backslash and an n; they become a real one
// after the value is filled in.
std::string Filled(const std::string& format, int value) {
    return engine::Replace(StringUtil::BuildStringFormat(format, WriteCount(value)), "\\n", "\n");
}

void Colour(const engine::Ref<engine::Text>& text, engine::Color face, engine::Color edge) {
    if (!text) return;
    text->SetColor(face);
    text->SetOutlineColor(edge);
    text->SetUnderlayColor(edge);
}

void Size(const engine::Ref<engine::Text>& text, int size) {
    if (text) text->SetFontSize(float(size));
}

// Whether a number of this type shows normal blows of an attack, neither critical nor blocked.
bool IsBlow(Type type) {
    return type == Type::Basic || type == Type::BigHit || type == Type::ElementalWeak || type == Type::ElementalStrong;
}

bool AreTextsLoaded() {
    return !LocalisationManager::IsNull() && LocalisationManager::Instance()->IsLoaded;
}

}  // namespace

void FlyingNumberIdleAnimEvent::OnStateEnter(engine::Animator& animator) {
    if (!MyFlyingNumber) MyFlyingNumber = animator.Get<FlyingNumber>();
    if (!MyFlyingNumber) return;
    // These are reset together: a leftover Value of 30 would turn the next 20 into 50, and a
    // leftover type would make a new number look like a running one.
    MyFlyingNumber->InUse = MyFlyingNumber->InCritUse = false;
    MyFlyingNumber->CurrentType = Type::Invalid;
    MyFlyingNumber->Value = 0;
}

// ---- Numbers over a creature ----

engine::Routine FlyingNumbers::Localise() {
    co_await engine::Until(AreTextsLoaded);
    Miss = game::Localise(MissLocalisationID);
    Crit = game::Localise(CritLocalisationID);
    Weak = game::Localise(WeakLocalisationID);
    Strong = game::Localise(StrongLocalisationID);
    Stunned = game::Localise(StunnedLocalisationID);
    Confused = game::Localise(ConfusedLocalisationID);
    BigHit = game::Localise(BigHitLocalisationID);
    Blocked = game::Localise(BlockedLocalisationID);
    Drained = game::Localise(DrainLocalisationID);
    Feared = game::Localise(FearLocalisationID);
}

bool FlyingNumbers::IsUp(Type type) const {
    return std::ranges::any_of(Numbers, [type](const auto& number) { return number && number->CurrentType == type; });
}

FlyingNumber* FlyingNumbers::Choose(Type type, bool reuse) const {
    const auto find = [&](auto matches) {
        const auto found =
            std::ranges::find_if(Numbers, [&](const auto& number) { return number && matches(*number); });
        return found == Numbers.end() ? nullptr : found->Get();
    };
    // Without reuse, or if no number of this type is up, a free one is taken. Null means that all
    // are busy, and the caller then drops the new number.
    FlyingNumber* same = reuse ? find([&](const FlyingNumber& number) { return number.CurrentType == type; }) : nullptr;
    return same ? same : find([](const FlyingNumber& number) { return !number.InUse; });
}

void FlyingNumbers::PlayFlyingNumber(Type type, int value, bool reuse) {
    CritStat = 0;
    if (type == Type::Invalid) return;
    // With a critical 50 on screen, a reusing basic 20 turns that number into 70 instead of flying
    // beside it.
    if (reuse && IsBlow(type) && IsUp(Type::Critical)) type = Type::Critical;  // later blows add to the critical number
    FlyingNumber* number = Choose(type, reuse);
    if (!number) return;
    number->InUse = true;
    number->Value += value;
    const int total = number->Value;
    const auto text = [&](const std::string& content, engine::Color colour, engine::Color outline, int size,
                          int crit = 0) { AnimateText(*number, content, colour, outline, size, type, crit, reuse); };
    const auto plain = [&](engine::Color colour, engine::Color outline) {
        AnimateNumber(*number, total, colour, outline, BasicTextSize, reuse);
    };
    switch (type) {
        case Type::Poison:
            plain(PoisonColour, PoisonOutline);
            break;
        case Type::Heal:
            plain(HealColour, HealOutline);
            break;
        case Type::DangerZone:
            plain(DangerColour, DangerOutline);
            break;
        case Type::Critical:
            // Counted before AnimateText() marks this number, so a first critical gets 1 and a
            // second one beside it gets 2, which selects another clip.
            CritStat =
                1 + int(std::ranges::count_if(Numbers, [](const auto& shown) { return shown && shown->InCritUse; }));
            text(WriteCount(total), Critical, CriticalOutline, LargeTextSize, CritStat);
            break;
        case Type::ElementalWeak:
            text(Filled(Weak, total), ElementalWeakColour, ElementalWeakOutline, BasicTextSize);
            break;
        case Type::ElementalStrong:
            text(Filled(Strong, total), ElementalStrongColour, ElementalStrongOutline, LargeTextSize);
            break;
        case Type::Miss:
            text(Miss, MissColour, MissOutline, BasicTextSize);
            break;
        case Type::Blocked:
            text(WriteCount(total), BlockedColour, BlockedOutline, LargeTextSize);
            break;
        case Type::Stunned:
            text(Stunned, StunnedColour, StunnedOutline, BasicTextSize);
            break;
        case Type::Feared:
            text(Feared, StunnedColour, StunnedOutline, BasicTextSize);
            break;
        case Type::Confused:
            text(Filled(Confused, total), ConfusedColour, ConfusedOutline, BasicTextSize);
            break;
        case Type::BigHit:
            text(Filled(BigHit, total), Critical, CriticalOutline, LargeTextSize);
            break;
        case Type::Drained:
            text(WriteCount(total), DrainedColour, DrainedOutline, LargeTextSize);
            break;
        default:
            plain(BasicColour, BasicOutline);
    }
    number->CurrentType = type;  // set last: the calls above treat a number without a type as new
}

void FlyingNumbers::AnimateNumber(FlyingNumber& number, int value, engine::Color colour, engine::Color outline,
                                  int size, bool reuse) {
    Colour(number.TextBox, colour, outline);
    Size(number.TextBox, size);
    SetWords(number.TextBox, WriteCount(value));
    if (number.Anim) number.Anim->SetEnabled(true);
    // A running number just gets its new words and colours; playing a path again would throw it
    // back to the start.
    if (reuse && number.CurrentType != Type::Invalid) return;
    static constexpr std::array kPaths = {"Flying", "Flying1", "Flying2", "Flying3"};
    // The index steps through the four paths and wraps after the last: 3 plays Flying3 and leaves
    // 0. AnimateText() raises it without wrapping, so it can arrive here as 4 or more; then the
    // first path is played and the count restarts at 0.
    const int path = std::exchange(BasicAnimIndex, BasicAnimIndex + 1);
    const bool known = path >= 0 && path < int(kPaths.size());
    if (!known || path + 1 == int(kPaths.size())) BasicAnimIndex = 0;
    if (number.Anim) number.Anim->Play(kPaths[known ? size_t(path) : 0]);
}

void FlyingNumbers::AnimateText(FlyingNumber& number, const std::string& text, engine::Color colour,
                                engine::Color outline, int size, Type type, int crit, bool reuse) {
    // True for a fresh number. A reused one keeps the clip it is in, so the trigger below does
    // nothing for it.
    const bool starts = !reuse || number.CurrentType == Type::Invalid;
    const auto trigger = [&](const char* name) {
        if (starts && number.Anim) number.Anim->Trigger(name);
    };
    // A reused number already has its colours. Setting them again would show, for one frame, lines that its clip hides.
    if (starts)
        for (const auto& line : {number.TextBox, number.TextBoxCritFX, number.TextBoxCritFX2})
            Colour(line, colour, outline);
    // The main text is emptied, because the object may still hold words from an earlier use as a
    // single line.
    const auto two_lines = [&](const std::string& label) {
        SetWords(number.TextBox, "");
        SetWords(number.TextBoxCritFX, label);
        SetWords(number.TextBoxCritFX2, text);
    };
    if (crit >= 1) {
        number.InCritUse = true;
        two_lines(Crit);
        trigger(crit == 1 ? "PlayCrit" : "PlayCrit2");
    } else if (type == Type::Drained || type == Type::Blocked) {
        // Has to follow the general colouring above, which gives this line the same colours as its
        // label; the amount appears in the basic ones.
        if (type == Type::Blocked) Colour(number.TextBoxCritFX2, BasicColour, BasicOutline);
        two_lines(type == Type::Drained ? Drained : Blocked);
        Size(number.TextBoxCritFX, size);
        trigger(type == Type::Drained ? "PlayDrained" : "PlayBlocked");
    } else {
        for (const auto& line : {number.TextBox, number.TextBoxCritFX}) {  // the second text flashes around the first
            SetWords(line, text);
            Size(line, size);
        }
        if (starts) ++BasicAnimIndex;
        trigger("Play");
    }
    if (number.Anim) number.Anim->SetEnabled(true);
    // As its clip isn't restarted, a reused number gets a short punch instead.
    if (!starts) engine::Motion::Punch(number.TextBox, 0.3f, 0.3f);
}

// ---- Praise over the board ----

engine::Routine FlyingTexts::Localise() {
    co_await engine::Until(AreTextsLoaded);
    // Emptied first, so that a second run replaces the words instead of adding them again. Their
    // positions match those of the ids.
    FlyingText.clear();
    for (const std::string& id : FlyingTextLocalisationID) FlyingText.push_back(game::Localise(id));
}

void FlyingTexts::PlayFlyingText(engine::Vec3 position, int TextIndex) {
    // A cascade brings several words, but there is room for only one: a new word replaces the visible one.
    const auto is_up = [](const auto& word) { return word && word->Anim && !word->Anim->IsIn("Idle"); };
    const auto shown = std::ranges::find_if(FlyingTs, is_up);
    const auto place =
        shown != FlyingTs.end() ? shown : std::ranges::find_if(FlyingTs, [](const auto& word) { return !!word; });
    if (place == FlyingTs.end()) return;
    // FlyText() reads this after its wait, so another call within that second can still change
    // which object is used.
    FreeText = *place;
    Start(FlyText(position, TextIndex));
}

void FlyingTexts::Hush() {
    // Must come first: a word still waiting out its second in FlyText() would otherwise appear
    // after the hush.
    StopAllTasks();
    for (const auto& word : FlyingTs)
        if (word && word->Anim && !word->Anim->IsIn("Idle")) word->Anim->Trigger("Leave");
}

engine::Routine FlyingTexts::FlyText(engine::Vec3 position, int index) {
    co_await engine::Seconds(1);
    // Checked after the wait. If the texts aren't loaded yet, the list is empty and nothing is
    // shown.
    if (index < 0 || index >= int(FlyingText.size()) || !FreeText) co_return;
    engine::Vec3 place = GetObject()->WorldMatrix().Inverse() * position;
    // Comes before the measuring below, since the width depends on the words set here.
    AnimateNumber(*FreeText, index);
    constexpr float kHalfScreen = 540, kPopUpScale = 1.15f;
    constexpr float kBelowTheCount = -100;  // keeps the text below the cascade counter
    const float width = FreeText->TextBox ? FreeText->TextBox->RenderedSize().x * kPopUpScale : 0;
    // A text measured at 400 takes up 460 when it pops up, which leaves 310 to either side; a
    // place at 600 is first pulled in to 390 and then held at 310. A text wider than the screen
    // gets 0 and sits in the middle, and the max keeps the limits of the clamp in order.
    const float room = std::max(kHalfScreen - width / 2, 0.0f);
    place.x = std::clamp(place.x * 0.65f, -room, room);
    // A place at 200 moves down to -100, while one at -300 stays.
    place.y = std::min(place.y, kBelowTheCount);
    FreeText->GetObject()->SetLocalPosition(place);
    co_await engine::NextFrame();
}

void FlyingTexts::AnimateNumber(game::FlyingText& text, int index) {
    const auto of = [&](const std::vector<engine::Color>& colours) {
        // The last colour serves all higher indexes: with 3 colours, index 5 gets the third. The
        // index must not be negative, which FlyText() has checked.
        return colours.empty() ? engine::Color() : colours[std::min(size_t(index), colours.size() - 1)];
    };
    if (text.TextBox) {
        text.TextBox->SetOutlineColor(of(Outlines));
        text.TextBox->SetUnderlayColor(of(Outlines));
        text.TextBox->SetContent(FlyingText[size_t(index)]);
    }
    if (text.GlowSprite) text.GlowSprite->SetColor(of(Glows));
    if (!text.Anim) return;
    text.Anim->SetEnabled(true);
    text.Anim->Trigger("Play");
}

}  // namespace game

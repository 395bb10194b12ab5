/*
 * Plays the scene in which one creature or several come out of an egg, as a chain of coroutines
 * over shared state. HatchEgg and HatchMega store the creature and go through Hatch, which resets
 * and fills the scene, runs ShowEgg, Reveal and, for a group, ShowOthers, and then waits until
 * LeaveScreen sets Finished. The model loads alongside, and MonsterObject is the signal that it is
 * there; Reveal may not start before that. MemberMonsterData says which creature is shown, while
 * CanExitNow and Exiting decide whether taps on the list, rerolls and leaving are accepted.
 */
#include "monsters/hatch/egg_hatch.h"

#include <algorithm>
#include <cmath>

#include "bodies/limbs.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/gachas.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/util/time_text.h"
#include "core/input_gate.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "engine/actor/effects.h"
#include "engine/anim/motion.h"
#include "engine/anim/skeleton.h"
#include "engine/base/colors.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/ui/letters.h"
#include "monsters/hatch_system.h"
#include "rewards/gacha/gacha_drop_rates.h"
#include "rewards/gacha/gacha_system.h"
#include "ui/monster_tile.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

using engine::Color;
using engine::Ease;
using engine::Image;
using engine::Object;
using engine::Ref;
using engine::Routine;
using engine::Seconds;
using engine::Sprite;
using engine::Vec2;
namespace Motion = engine::Motion;

namespace game {

REGISTER(EggHatch)

namespace {

constexpr float kNestHeight = -290;  // y of an egg in the nest, from the middle of the screen
constexpr float kRollHeight = 330;   // y of the eggs that roll past
constexpr float kEggsApart = 300;

Sprite EggPicture(int rarity, const char* part = "") {
    return Sprite::Parse("painted:egg," + std::to_string(rarity) + part);
}

// Needs the sounds of the five rarities to follow each other in the enum: rarity 2 gives the
// second one after `first`.
SoundEvent Sound(SoundEvent first, int rarity) {
    return SoundEvent(int(first) + std::clamp(rarity, 0, 4));
}

// Changes the alpha and keeps the colour that the light has at the call. Where a caller doesn't
// wait, the change runs on beside the next steps.
engine::Async<void> Glow(const Ref<Image>& light, float alpha, Motion::Timing timing) {
    return Motion::Change(light, &Image::Color, &Image::SetColor, light->Color().WithAlpha(alpha), timing);
}

}  // namespace

void EggHatch::OnStart() {
    OtherMonsters->WhenTapped("", [this](int index) { MonsterTapped(index); });
}

// ---- The whole scene ----

Routine EggHatch::HatchEgg(Monster m, unsigned eggPID) {
    // A group left from an earlier HatchMega would bring back its list and hide the button for
    // rerolls.
    group_.clear();
    MemberMonsterData = std::move(m);
    co_await Hatch(eggPID);
}

Routine EggHatch::HatchMega(Monster mainMon, std::vector<Monster> otherMons, unsigned eggPID) {
    // mainMon must be the same object as its entry in otherMons, because the list finds the chosen
    // creature by comparing pointers.
    group_ = std::move(otherMons);
    MemberMonsterData = std::move(mainMon);
    co_await Hatch(eggPID);
}

Routine EggHatch::Hatch(unsigned egg_pid) {
    const bool from_gacha = HatchSystem::Instance()->SourceState == State::Gacha();
    SetMonster(egg_pid);
    EventSystemSingleton::AllowInput();
    auto& show = *Get<engine::TapToHurry>();
    co_await show.Run(this, ShowEgg(from_gacha));
    co_await engine::Until([] { return !HatchSystem::Instance()->Waiting; });
    // Reveal uses MonsterObject without a test, so the model must be there first. If loading
    // fails, LoadModel stores the holder instead, which also ends this wait.
    co_await engine::Until([this] { return bool(MonsterObject); });
    co_await show.Run(this, Reveal());
    if (!group_.empty()) co_await show.Run(this, ShowOthers());
    CanExitNow = true;
    Motion::Arrive(Onwards);
    if (OffersReroll()) {
        const ContentGachaData& gacha = *GachaSystem::Instance()->PendingGachaData;
        SetPicture(GachaRerollCurrencyIcon, CurrencyIconTable::Instance()->GetCurrencyIcon(gacha.RerollCostType, 0, 0));
        SetWords(GachaRerollCostText, UtilityMethods::LocaliseNumberSeperators(gacha.RerollCostValue));
        Motion::Arrive(GachaRerollButton);
    }
    // The caller waits on this routine, so it stays open until LeaveScreen is done.
    co_await engine::Until([this] { return Finished; });
}

bool EggHatch::OffersReroll() const {
    if (!group_.empty() || !GachaRerollButton || HatchSystem::Instance()->SourceState != State::Gacha()) return false;
    const auto* gacha = GachaSystem::IsNull() ? nullptr : GachaSystem::Instance()->PendingGachaData;
    return gacha && gacha->RerollCostType != 0;
}

void EggHatch::Reroll() {
    if (!CanExitNow || Exiting || !OffersReroll()) return;
    CanExitNow = false;  // the player can't leave while the curtain is closed
    StopLoops();
    Start(GachaSystem::Instance()->GachaReroll());
}

void EggHatch::ResetGacha() {
    ClearModel();
    Finished = Exiting = CanExitNow = false;
    for (const Ref<Object>& each : {Egg, Line, RStars, Stats, Onwards, GachaEggs, MonsterHolder}) SetShown(each, false);
    for (const Ref<Image>& each : {LowerShell, UpperShell}) SetShown(each, false);
    for (const Ref<engine::Text>& each : {Hint, MonsterName, StatBoost, Story}) SetShown(each, false);
    SetShown(OtherMonsters, false);
    SetShown(GachaRerollButton, false);
    for (const auto* lights : {&Cracks, &CrackLights})
        for (const Ref<Image>& each : *lights) each->SetColor(each->Color().WithAlpha(0));
    // Sets the alpha alone, so that the colours stay as they are for Glow later.
    for (const Ref<Image>& each : {Rays, Halo, Inner, White}) each->SetColor(each->Color().WithAlpha(0));
    // Takes back the darkening that Crack has added to the shell.
    Shell->SetColor({});
    // LeaveScreen faded these out; without this, they would stay invisible in the next play.
    for (const Ref<Object>& part : Parts()) Motion::SetFade(part, 1);
}

void EggHatch::SetMonster(unsigned egg_pid) {
    ResetGacha();
    const auto* egg = ContentLayer::GetDataObject<ContentSubCurrencyData>(egg_pid);
    // An unknown egg takes the rarity of the creature. Paintings and sounds are chosen by 0 to 4,
    // hence the clamp.
    EggTier = std::clamp(int(egg ? egg->Rarity : *MemberMonsterData->Rarity), 0, 4);
    Shell->SetSprite(EggPicture(EggTier));
    LowerShell->SetSprite(EggPicture(EggTier, "_lower"));
    UpperShell->SetSprite(EggPicture(EggTier, "_upper"));
    if (!Nests.empty()) {
        const Color twigs = Nests[std::min(size_t(*MemberMonsterData->Category), Nests.size() - 1)];
        for (Image* side : {Nest->Get<Image>(), NestBack.Get()}) side->SetColor(twigs);
    }
    // Not awaited: the creature loads while the egg plays. It must come after ResetGacha, which
    // clears MonsterObject.
    Start(LoadModel(MemberMonsterData));
    Dress();
}

void EggHatch::Dress() {
    const MonsterData& monster = *MemberMonsterData;
    const Color tone = MonsterFactory::GetMonsterElementColor(monster.Element);
    // Keeps the alpha, so the rays take the new tone without lighting up too early, and keep their
    // glow when the creature is switched.
    Rays->SetColor(tone.WithAlpha(Rays->Color().a));
    MonsterName->SetContent(monster.BaseData->InterfaceName);
    Story->SetContent(Localise(monster.BaseData->MonsterID + "_desc"));
    ElementIcon->SetSprite(monster.ElementIcon());
    ElementName->SetContent(MonsterFactory::GetMonsterElementText(monster.Element, false));
    // The data counts rarity from 0, the text from 1; in the same way, rarity 2 lights stars 0, 1
    // and 2 below.
    RarityName->SetContent(MonsterFactory::GetMonsterRarityText(int(*monster.Rarity) + 1));
    const auto& stars = RStars->Children();
    for (size_t i = 0; i < stars.size(); ++i) stars[i]->SetActive(int(i) <= int(*monster.Rarity));
    SetPicture(CategoryIcon, monster.MonsterCategoryIcon());
    SetPicture(ClassIcon, MonsterFactory::Instance()->GetMonsterClassIcon(monster.BaseData->Class));
    SetPicture(StatClassIcon, MonsterFactory::Instance()->GetMonsterClassStatIcon(monster.BaseData->Class));
    ShowStats(monster);
}

void EggHatch::ShowStats(const MonsterData& monster) {
    SetWords(MonsterLevel, Localise("LV_MEMBER_PANEL", *monster.Level));
    SetWords(MonsterMaxLevel, Localise("LV_MAX_MEMBER_PANEL", monster.MaxLevelForGrade()));
    SetWords(HealthValueText, WriteCount(monster.Health));
    SetWords(AttackValueText, WriteCount(monster.Attack));
    SetWords(AbilityValueText, LocalisationManager::Instance()->LocalizePercent(monster.Ability));
    SetWords(RatingValueText, WriteCount(monster.Rating));
}

// A shiny creature is stronger: the numbers first show an ordinary one of its species, then this one.
Routine EggHatch::ShowPlus() {
    // Works on a copy, so that clearing the boosts doesn't weaken the real creature.
    const auto record = MemberMonsterData->InitData->Copy();
    // Whole percent, rounded down: 0.125 gives 12. Below one percent there is nothing to show, and
    // the numbers stay as they are.
    const int boost = engine::FloorToInt(record->BoostAttack * 100);
    if (boost <= 0) co_return;
    record->BoostAttack = record->BoostHealth = record->BoostAbility = 0;
    if (const auto ordinary = MonsterFactory::Instance()->GenerateMonsterData(record)) ShowStats(*ordinary);
    SetWords(StatBoost, Localise("GACHA_PLUS_STAT", boost));
    SetShown(StatBoost, true);
    co_await Motion::Arrive(StatBoost);
    ZXAudioManager::PlayOneShot(SoundEvent::EnhancedMonster);
    ShowStats(*MemberMonsterData);
    for (const auto& value : {HealthValueText, AttackValueText, AbilityValueText, RatingValueText})
        Motion::Punch(value, 0.3f);
    co_await Seconds(0.3f);
}

Routine EggHatch::LoadModel(Monster monster) {
    // Starts to paint the creature, so that it is ready when the shell breaks.
    bodies::LimbsOf(MonsterFactory::GetFigure(*monster->BaseData, monster->Grade));
    const Ref<Object> model = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(
        monster, MonsterHolder, {.scaleFactor = 480, .dynamicScale = true});
    if (!model) {
        MonsterObject = MonsterHolder;  // without a model, the scene goes on with an empty holder
        co_return;
    }
    // A tap may have chosen another creature during the load. A model that comes too late is
    // unloaded and doesn't replace the newer one.
    if (monster != MemberMonsterData) co_return MonsterFactory::Instance()->UnloadMonsterModel(model.Get(), true);
    model->SetName("Monster");
    if (auto* voice = model->GetInChildren<CombatSoundData>(true)) voice->Initialise();
    MonsterObject = model;
}

void EggHatch::ClearModel() {
    const Ref<Object> model = std::exchange(MonsterObject, nullptr);
    // The holder is part of the scene, so it isn't unloaded when LoadModel has stored it for want
    // of a model.
    if (model && model != MonsterHolder && !MonsterFactory::IsNull())
        MonsterFactory::Instance()->UnloadMonsterModel(model.Get(), true);
}

// ---- The egg ----

Routine EggHatch::ShowEgg(bool from_gacha) {
    Glow(Halo, 0.35f, 0.6f);
    if (from_gacha) co_await RollEggs();
    ZXAudioManager::PlayOneShot(Sound(SoundEvent::EggRarity1, EggTier));
    // After the roll, the egg falls from 130, a little below the row; otherwise it falls from
    // 1300.
    Egg->SetLocalPosition({0, from_gacha ? kRollHeight - 200 : 1300});
    Egg->SetLocalAngles({});
    SetShown(Egg, true);
    co_await Motion::Fall(Egg, {0, kNestHeight}, 0, 4600);
    Motion::Squash(Nest, 0.06f);
    Burst("egg_dust", {0, kNestHeight + 20});
    Hint->SetContent(Localise(group_.empty() ? "LOC_HATCH_SOMEBODY" : "LOC_HATCH_SEVERAL"));
    SetShown(Hint, true);
    engine::Letters::Arrive(Hint, engine::Letters::kRise);
    co_await Seconds(0.5f);
    for (int index = 0; index < 3; ++index) co_await Crack(index);
}

// Eggs roll past. Their rarities are drawn by the odds of the hatchery; only the one that stops is the player's.
Routine EggHatch::RollEggs() {
    const auto& eggs = GachaEggs->Children();
    // With 7 eggs, steps is 14 + 3 = 17, so the row goes round twice and then egg 17 % 7 = 3 stops
    // in the middle.
    const int count = int(eggs.size()), steps = 2 * count + count / 2;
    const RarityShares shares = GetRarityShares(GachaSystem::Instance()->LastRolledGachaTable);
    for (int i = 0; i < count; ++i) {
        const int rarity = i == steps % count ? EggTier : DrawRarity(shares);
        eggs[size_t(i)]->Get<Image>()->SetSprite(EggPicture(rarity));
        Motion::SetFade(eggs[size_t(i)], 1);  // faded out at the end of the previous roll
        eggs[size_t(i)]->SetActive(true);
    }
    Motion::SetFade(GachaEggs, 1);
    SetShown(GachaEggs, true);
    ZXAudioManager::PlayLooping(SoundEvent::MusEggGacha);  // continues the hatchery's music
    ZXAudioManager::PlayOneShot(SoundEvent::EggGachaStart);
    co_await Motion::Tween(GachaEggs, "roll", {2.1f, Ease::Out}, [this, count, steps](float way) {
        for (int i = 0; i < count; ++i) {
            // The 8 rounds added keep fmod positive, since the row moves back by at most 2.5
            // rounds. Places past half a round move to the other side: with 7 eggs, 5 becomes -2,
            // and an egg that leaves on the left comes in again on the right.
            float place = std::fmod(float(i) - way * float(steps) + float(count) * 8, float(count));
            if (place > float(count) / 2) place -= float(count);
            Object& egg = *GachaEggs->Children()[size_t(i)];
            // An egg shrinks by a tenth per place, down to 0.7, and sinks along an arc: two places
            // away it is 64 lower.
            const float size = 1 - 0.1f * std::min(std::abs(place), 3.0f);
            egg.SetLocalPosition({place * kEggsApart, kRollHeight - 16 * place * place});
            egg.SetLocalScale({size, size, 1});
            egg.SetLocalAngles({0, 0, -place * 5});
        }
    });
    ZXAudioManager::Stop(SoundEvent::MusEggGacha, 1);
    ZXAudioManager::PlayOneShot(SoundEvent::EggGachaStop);
    co_await Motion::Punch(eggs[size_t(steps % count)], 0.18f, 0.3f);
    for (int i = 0; i < count; ++i)
        if (i != steps % count) Motion::Fade(eggs[size_t(i)], 0, 0.2f);
    // Hidden at once, without fading, because ShowEgg shows Egg in its stead right after this
    // routine.
    eggs[size_t(steps % count)]->SetActive(false);
    Motion::Fade(GachaEggs, 0, {0.2f, Ease::Linear, 0.1f});
}

// With each crack, more light comes out, and the shell darkens, so that the light stands out.
Routine EggHatch::Crack(int index) {
    const float strength = float(index + 1);
    ZXAudioManager::PlayOneShot(SoundEvent::IncubatorOpen, {.pitch = 0.85f + 0.15f * float(index)});
    // The new crack takes the place of the one before, which fades out in a tenth of a second.
    if (index > 0) {
        Glow(Cracks[size_t(index - 1)], 0, 0.1f);
        Glow(CrackLights[size_t(index - 1)], 0, 0.1f);
    }
    Glow(Cracks[size_t(index)], 0.95f, 0.05f);
    CrackLights[size_t(index)]->SetColor(CrackLights[size_t(index)]->Color().WithAlpha(1));
    // The first crack becomes a dark line. The later ones keep shining, because the shell is darker by then: at half
    // this brightness, they would have the colour of the shell, and vanish.
    Glow(CrackLights[size_t(index)], index == 0 ? 0.3f : 0.85f, 0.7f);
    Glow(Inner, 0.16f * strength, 0.3f);
    // The tint grows to 0.28, 0.56 and 0.84. It starts from Color() and not from the current
    // colour, so the steps don't add up.
    Motion::Change(Shell, &Image::Color, &Image::SetColor,
                   engine::Lerp(Color(), *engine::ParseColor("#6a78c8"), 0.28f * strength), 0.25f);
    Burst("egg_chips", {0, kNestHeight + 240});
    Motion::Wiggle(Nest, 1.2f * strength, 0.6f);
    co_await Motion::Wiggle(Egg, 6 + 4 * float(index), 0.62f);
    co_await Seconds(0.22f - 0.07f * float(index));
}

// ---- The creature ----

Routine EggHatch::Reveal() {
    Motion::Fade(Hint, 0, 0.2f);
    Glow(Inner, 1, {0.55f, Ease::In});
    ZXAudioManager::PlayOneShot(SoundEvent::MusEggSeq);
    co_await Motion::Act(Egg, "breath", 0.55f, [](float way) {  // the egg trembles
        // Both grow with `way`: the swing reaches up to 2.6, and at the end the egg is 1.1 wide
        // and 0.86 high.
        return engine::Pose{.angle = std::sin(way * 38) * 2.6f * way,
                            .scale = {1 + 0.1f * way * way, 1 - 0.14f * way * way}};
    });

    ZXAudioManager::Stop(SoundEvent::MusEggSeq, 0.1f);
    ZXAudioManager::PlayOneShot(SoundEvent::MusEggExplode);
    PlayLoops();
    ZXAudioManager::PlayOneShot(SoundEvent::SummonMonster);
    // The flash covers the change from the whole egg to its two halves; nothing waits between here
    // and there, so it happens in a single step.
    White->SetColor(White->Color().WithAlpha(0.95f));
    Glow(White, 0, {0.6f, Ease::Out});
    SetShown(Egg, false);
    SetShown(Hint, false);
    // Undoes the fade from the start, so that the next hint is visible again.
    Motion::SetFade(Hint, 1);
    SetShown(LowerShell, true);
    SetShown(UpperShell, true);
    Motion::Squash(LowerShell, 0.1f, 0.5f);
    // An earlier play has left the upper half where its flight ended.
    UpperShell->GetObject()->SetLocalPosition({0, kNestHeight + 240});
    UpperShell->GetObject()->SetLocalAngles({});
    Motion::MoveInArc(UpperShell, {-900, -600}, 900, {1.1f, Ease::Linear});
    Motion::Turn(UpperShell, 175, {1.1f, Ease::Linear});
    Burst("egg_burst", {0, kNestHeight + 300});
    Glow(Inner, 0, 0.3f);
    Glow(Rays, 0.6f, 0.3f);
    Glow(Halo, 0.7f, 0.3f);

    SetShown(MonsterHolder, true);
    MonsterFactory::SetWhite(MonsterObject.Get(), 1);
    MonsterHolder->SetLocalScale({0.3f, 0.3f, 1});
    co_await Motion::Scale(MonsterHolder, {1, 1}, {0.5f, Ease::OutBack});
    // Holds its own reference to the model, since it runs on beside the following steps.
    Motion::Tween(MonsterHolder, "white", 0.45f,
                  [model = MonsterObject](float way) { MonsterFactory::SetWhite(model.Get(), 1 - way); });
    if (const auto* voice = MonsterObject->GetInChildren<CombatSoundData>(true))
        ZXAudioManager::PlayMonsterSound(voice->GoingVictorious, true);
    co_await Seconds(0.2f);
    co_await Introduce();
}

Routine EggHatch::Introduce() {
    Burst("confetti", {0, 300});
    SetShown(MonsterName, true);
    engine::Letters::Arrive(MonsterName);
    co_await Seconds(0.4f);
    Motion::Arrive(Line);
    SetShown(RStars, true);
    Motion::ArriveInTurn(RStars, {.from = {}, .scale = 0, .seconds = 0.34f, .apart = 0.14f, .delay = 0.25f});
    co_await Seconds(0.5f);
    // Without a skeleton, the creature gets no animation here. With one, it greets the player and
    // then goes on to idle; models without CombatAnimationData use the two default names.
    if (auto* actor = MonsterObject->GetInChildren<engine::Skeleton>(true)) {
        const auto* names = actor->Get<CombatAnimationData>();
        actor->Set(names ? names->GoingVictoriousAnimation : "going_victorious");
        actor->Queue(names ? names->IdleAnimation : "idle", true);
    }
    Motion::Arrive(Stats);
    // Comes after Stats, because ShowPlus changes the numbers shown there.
    if (MemberMonsterData->InitData->IsShiny) co_await ShowPlus();
    if (!group_.empty()) co_return;
    SetShown(Story, true);
    co_await Motion::Arrive(Story);
}

// Starts the hum of the light and, three seconds before the fanfare ends, music that loops until the player leaves.
void EggHatch::PlayLoops() {
    ZXAudioManager::PlayLooping(SoundEvent::EggLoopRarity1, 0);
    // Needs the fanfare to be playing already, as Reveal makes sure. With 10 seconds left, the
    // timer runs for 7; with 3 or less, the looping music is not started.
    const float rest = ZXAudioManager::GetRemainingDuration(SoundEvent::MusEggExplode) - 3;
    if (rest > 0)
        EggSFXLoopTimer =
            TimerManager::AddTimer(rest, 1, this, [] { ZXAudioManager::PlayLooping(SoundEvent::MusEggLoop, 1); });
}

void EggHatch::StopLoops() {
    // Also cancels music that hasn't begun, or it would start after the player has left.
    TimerManager::ClearTimer(std::exchange(EggSFXLoopTimer, {}));
    for (const SoundEvent loop : {SoundEvent::MusEggGacha, SoundEvent::MusEggLoop, SoundEvent::EggLoopRarity1})
        ZXAudioManager::Stop(loop, 0.5f);
}

// ---- Several creatures at once ----

Routine EggHatch::ShowOthers() {
    SetShown(OtherMonsters, true);
    OtherMonsters->Show(int(group_.size()), [this](Object& tile, int index) {
        const Monster& monster = group_[size_t(index)];
        tile.Get<MonsterTile>()->Show(*monster);
        tile.Get<MonsterTile>()->SetNew(false);  // here the mark would seem to say that the species is new
        // MonsterTapped calls Refresh after a change, so that this mark moves to the new creature.
        tile.Get<MonsterTile>()->SetChosen(monster == MemberMonsterData);
    });
    co_await Seconds(0.5f);
}

void EggHatch::MonsterTapped(int index) {
    if (!CanExitNow || Exiting || index < 0 || index >= int(group_.size())) return;
    if (group_[size_t(index)] == MemberMonsterData) return;
    // Must come before SwitchMonster, which waits for MonsterObject: the old model would end that
    // wait at once.
    ClearModel();
    MemberMonsterData = group_[size_t(index)];
    OtherMonsters->Refresh();
    Start(SwitchMonster(MemberMonsterData));
}

Routine EggHatch::SwitchMonster(Monster to) {
    Dress();
    engine::Letters::Arrive(MonsterName);
    Start(LoadModel(to));
    co_await engine::Until([this] { return bool(MonsterObject); });
    // After quick taps, several of these routines can wake at the same model; the one for the
    // creature now shown plays the punch.
    if (to == MemberMonsterData) co_await Motion::Punch(MonsterHolder);
}

// ---- Tool tips ----

namespace {

// The enumerator's name becomes part of a text key, so renaming one needs a new key in the texts.
template <class E>
std::string Upper(E value) {
    return engine::ToUpper(engine::EnumName(value));
}

}  // namespace

void EggHatch::ShowClassToolTip() {
    ToolTipManager::Instance()->Show("CLASS_" + Upper(MemberMonsterData->BaseData->Class) + "_INFO", ClassIcon.Get());
}
void EggHatch::ShowCategoryToolTip() {
    ToolTipManager::Instance()->Show("TOOLTIP_TYPE_" + Upper(*MemberMonsterData->Category), CategoryIcon.Get());
}
void EggHatch::ShowRarityToolTip() {
    ToolTipManager::Instance()->Show("TOOLTIP_RARITY_" + Upper(*MemberMonsterData->Rarity), RarityName.Get());
}
void EggHatch::ShowElementToolTip() {
    ToolTipManager::Instance()->Show("TOOLTIP_ELEMENT_" + Upper(*MemberMonsterData->Element), ElementIcon.Get());
}

// ---- Leaving ----

// Returns everything that fades out. The ground stays until the next screen is there. Otherwise the map or the town
// below would be seen for a moment, even if the player goes somewhere else.
std::vector<Ref<Object>> EggHatch::Parts() const {
    std::vector<Ref<Object>> parts;
    for (const auto& child : GetObject()->Children())
        if (Ground != child) parts.emplace_back(child);
    return parts;
}

void EggHatch::Exit() {
    if (!CanExitNow || Exiting) return;
    // Set before the routine starts, so further taps on leaving, rerolling or the list are
    // refused.
    Exiting = true;
    Start(LeaveScreen());
}

Routine EggHatch::LeaveScreen() {
    StopLoops();
    // MonsterObject can be empty here, if a newly tapped creature is still loading.
    if (auto* actor = MonsterObject ? MonsterObject->GetInChildren<engine::Skeleton>(true) : nullptr)
        actor->Set("going_offscreen");
    for (const Ref<Object>& part : Parts()) Motion::Fade(part, 0, 0.25f);
    // As long as the fades above, so the model goes when it can't be seen any more.
    co_await Seconds(0.25f);
    ClearModel();
    // Comes last, because it lets Hatch end, and with it the wait of the caller.
    Finished = true;
}

void EggHatch::Burst(const char* effect, Vec2 at) {
    engine::PlayEffect(effect, Effects.Get(), at);
}

}  // namespace game

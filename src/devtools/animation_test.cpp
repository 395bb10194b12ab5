/*
 * Runs a test scene in which two creatures face each other and play their animations, sounds and
 * effects on request. A selecter offers the models in a dropdown and raises an event with the
 * chosen bundle; the system then loads that creature into its Side and connects the skeleton's
 * events and the skin buttons. Most actions go through Play, and events inside the clips come back
 * to HandleEvent, which starts effects and the opponent's hits. A special attack blocks new
 * actions on both sides until its background effect ends.
 */
#include "devtools/animation_test.h"

#include <algorithm>

#include "bodies/figure.h"
#include "combat/team/combatant_base.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/loader/data_loader.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/canvas.h"
#include "ui/zx_audio_manager.h"

using engine::Object;
using engine::Ref;
using engine::Routine;

namespace game {

REGISTER(MonsterPrefabSelecter, AnimationTestSystem)

namespace {

constexpr std::string_view kModel = "mon_", kBundle = "_bundle";
// One grade for each look that a painted creature has as it grows.
constexpr MonsterGrade kLooks[] = {MonsterGrade::D, MonsterGrade::C, MonsterGrade::B};

std::string ModelOf(const AssetBundleInfo& bundle) {
    return engine::Replace(bundle.Name, kBundle, "");
}

// Returns the species that a bundle's model is named after; null if there is none.
const ContentMonsterData* PaintedMonster(const AssetBundleInfo& bundle) {
    return UtilityMethods::FirstRecord<ContentMonsterData>(
        [&](const ContentMonsterData& species) { return std::string(kModel) + species.MonsterID == ModelOf(bundle); });
}

}  // namespace

// ---- The choice ----

Routine MonsterPrefabSelecter::Fill() {
    co_await engine::Until([] { return ContentLayer::Instance()->IsInitialised; });
    if (!DropdownList) co_return;
    DropdownList->Changed.Add(this, &MonsterPrefabSelecter::PrefabSelectionChanged);

    std::vector<AssetBundleInfo> bundles;
    for (const auto& [name, bundle] : BundleLoader::Instance()->AssetBundleMetaData)
        if (name.starts_with(kModel)) bundles.push_back(bundle);
    for (const auto& [pid, species] : ContentLayer::GetTableContents<ContentMonsterData>()) {
        AssetBundleInfo painted;
        painted.Name = std::string(kModel) + species->MonsterID + std::string(kBundle);
        // A species without a bundle gets an entry with nothing but a name; LoadMonster tells it
        // apart because BundleLoader doesn't know that name.
        if (!std::ranges::count(bundles, painted.Name, &AssetBundleInfo::Name)) bundles.push_back(painted);
    }
    std::ranges::stable_sort(bundles, {}, &AssetBundleInfo::Name);

    std::vector<engine::Dropdown::Option> options;
    for (const AssetBundleInfo& bundle : bundles) {
        // The key is the option's place in the dropdown, which PrefabSelectionChanged later gets
        // as its index.
        MonsterBundleList[int(options.size())] = bundle;
        options.push_back({.text = ModelOf(bundle)});
    }
    DropdownList->SetOptions(options);
    DropdownList->SetQuietly(first);
    // Announces the first choice directly, without relying on the dropdown's event. If `first`
    // isn't in the list, nothing is raised.
    PrefabSelectionChanged(first);
}

void MonsterPrefabSelecter::PrefabSelectionChanged(int index) {
    const AssetBundleInfo* bundle = MonsterBundleList.Find(index);
    if (!bundle) return;
    SelectedBundleInfo = *bundle;
    BundleSelectionChangedEvent.Raise(this, {*bundle});
}

// ---- The creature on each side ----

void AnimationTestSystem::OnStart() {
    const std::array selecters = {Team1Selecter, Team2Selecter};
    for (int team = 0; team < 2; ++team)
        selecters[size_t(team)]->BundleSelectionChangedEvent.Add(
            this, [this, team](MonsterPrefabSelecter*, const MonsterBundleEventArgs& args) {
                ChangeMonster(team, args.BundleInfo);
            });
}

void AnimationTestSystem::ChangeMonster(int team, const AssetBundleInfo& bundle) {
    Side& side = sides_[size_t(team)];
    // While `change` is set, a new choice is dropped, not queued, so that two loads don't fill the
    // same side.
    if (!side.change) side.change = Start(LoadMonster(team, bundle));
}

// `bundle` is a copy because the routine can outlive the argument of its caller.
Routine AnimationTestSystem::LoadMonster(int team, AssetBundleInfo bundle) {
    Side& side = sides_[size_t(team)];
    if (side.Monster) side.Monster->Destroy();
    // Starting from a fresh Side clears what belonged to the old creature, such as its skeleton
    // and sounds. The buttons are kept for reuse, and `change` has to survive because it stands
    // for this very load.
    side = {.Monster = engine::Copy(CombatantPrefab, GetObject()),
            .SkinButtons = std::move(side.SkinButtons),
            .species = PaintedMonster(bundle),
            .change = side.change};
    Ref<Object> model;
    if (BundleLoader::Instance()->Knows(bundle.Name)) {
        const Ref<Object> original =
            co_await DataLoader::LoadAsync<Object>(ModelOf(bundle), bundle.Name, AssetBundleLoadType::Cached);
        if (original) model = engine::Copy(original, side.Monster.Get());
    } else if (side.species) {
        // A painted creature is built from monster data instead of a bundle. Grade D is entry 0 of
        // kLooks, so the model starts with the look of the first skin button.
        auto stored = std::make_shared<MonsterInitData>();
        stored->tid = side.species->PID;
        stored->lvl = 1;
        stored->grd = int(MonsterGrade::D);
        model = co_await MonsterFactory::LoadMonsterModelForCombatAsync(
            MonsterFactory::Instance()->GenerateMonsterData(stored), side.Monster);
    }
    // Without a model or a CombatantBase, the side has no skeleton, and Play and PlayDeath then do
    // nothing.
    if (model && side.Monster->Get<CombatantBase>()) SetUp(team);
}

void AnimationTestSystem::SetUp(int team) {
    Side& side = sides_[size_t(team)];
    side.SoundData = side.Monster->GetInChildren<CombatSoundData>(true);
    if (side.SoundData) side.SoundData->Initialise();
    side.CombatAnimationData = side.Monster->GetInChildren<game::CombatAnimationData>(true);
    // The skeleton is taken from the object with the animation data, so a set skeleton means that
    // the data is set, too. Play and Fall rely on this and don't test the data.
    if (side.CombatAnimationData) side.SkeletonAnimation = side.CombatAnimationData->Get<engine::Skeleton>();
    if (engine::Skeleton* skeleton = side.SkeletonAnimation.Get()) {
        BuildSkinButtons(team);
        skeleton->event.Add(this, [this, team](const engine::ClipEvent& event) { HandleEvent(team, event); });
        // Undoes the BringToFront of an attack as soon as a clip ends.
        skeleton->completed.Add(this, [this, team](const std::string&) { BringToFront(team, false); });
        for (const std::string& event : skeleton->EventNames()) {
            const auto& overrides = side.CombatAnimationData->EventOverrides;
            // An override gives the event another name. The effect is loaded under that name,
            // because HandleEvent asks for it by the name that the renamed event carries.
            const auto other = std::ranges::find(overrides, event, &AnimationEventOverride::EventToOverride);
            const std::string name = other == overrides.end() ? event : other->NewEventName;
            if (name != event) skeleton->RenameEvent(event, name);
            if (name.starts_with("fx_") && !CombatVisualFXSystem::IsNull())
                CombatVisualFXSystem::Instance()->LoadBattleEffectAsyncFireAndForget(
                    name, team == 0 ? CombatOrientation::Left : CombatOrientation::Right);
        }
        skeleton->SetMirrored(team == 0);
    }
    side.Monster->SetParent((team == 0 ? Team1Anchor : Team2Anchor).Get(), engine::Keep::Local);
    side.Monster->SetLocalPosition({});
}

// ---- Skins ----

int AnimationTestSystem::SkinCount(const Side& side) const {
    if (side.SkeletonAnimation->Get<bodies::Figure>()) return int(std::size(kLooks));
    // SetSkin doubles as a test: with skins 0, 1 and 2 it fails at 3, so the count is 3. The
    // attempts change the skin, so 0 is set again afterwards.
    int count = 0;
    while (side.SkeletonAnimation->SetSkin(count)) ++count;
    side.SkeletonAnimation->SetSkin(0);
    return count;
}

void AnimationTestSystem::BuildSkinButtons(int team) {
    Side& side = sides_[size_t(team)];
    // Buttons outlive a creature: all are hidden, then as many as needed are shown. After a
    // creature with 3 skins, one with 5 adds buttons 3 and 4.
    for (const auto& button : side.SkinButtons) button->GetObject()->SetActive(false);
    Object* root = (team == 0 ? SkinOptionRootTeam1 : SkinOptionRootTeam2).Get();
    const int count = SkinCount(side);
    for (int skin = 0; skin < count; ++skin) {
        if (size_t(skin) == side.SkinButtons.size()) {
            Object* button = engine::Copy(SkinButtonPrefab, root);
            button->GetInChildren<engine::Text>(true)->SetContent(engine::ToText(skin));
            side.SkinButtons.emplace_back(button->Get<engine::Button>());
            // Captures the team and the number, not the creature, so the button also works for the
            // next one.
            side.SkinButtons.back()->Clicked.Add(this, [this, team, skin] { ChangeSkin(team, skin); });
        }
        side.SkinButtons[size_t(skin)]->GetObject()->SetActive(true);
    }
}

void AnimationTestSystem::ChangeSkin(int team, int skin) {
    Side& side = sides_[size_t(team)];
    if (!side.SkeletonAnimation || skin < 0) return;
    // SetGrade needs the species, so a figure without one is treated like a model with numbered
    // skins.
    const bool is_painted = side.species && side.SkeletonAnimation->Get<bodies::Figure>();
    if (!is_painted)
        side.SkeletonAnimation->SetSkin(skin);
    else if (size_t(skin) < std::size(kLooks))
        MonsterFactory::SetGrade(side.Monster.Get(), *side.species, kLooks[skin]);
}

// ---- What a creature does ----

bool AnimationTestSystem::Play(int team, Animation animation, Animation then, AudioObject* CombatSoundData::* sound) {
    Side& side = sides_[size_t(team)];
    // Blocks both sides during a special attack. The result tells callers whether the clip was
    // started.
    if (IsSpecialActive || !side.SkeletonAnimation) return false;
    const game::CombatAnimationData& names = *side.CombatAnimationData;
    // The flag is true only for idle and wounded with nothing to follow; a follow-up is always
    // queued with true.
    side.SkeletonAnimation->Set(names.*animation, !then && (animation == &game::CombatAnimationData::IdleAnimation ||
                                                            animation == &game::CombatAnimationData::WoundedAnimation));
    if (then) side.SkeletonAnimation->Queue(names.*then, true);
    if (sound && side.SoundData) ZXAudioManager::PlayMonsterSound(side.SoundData.Get()->*sound, team == 0);
    return true;
}

void AnimationTestSystem::PlayAttack(int team) {
    if (Play(team, &CombatAnimationData::AttackAnimation, &CombatAnimationData::IdleAnimation,
             &CombatSoundData::AttackRegular))
        BringToFront(team, true);
}

void AnimationTestSystem::PlayCritical(int team) {
    Play(team, &CombatAnimationData::CriticalAttackAnimation, &CombatAnimationData::IdleAnimation,
         &CombatSoundData::AttackCritical);
}

void AnimationTestSystem::PlaySpecial(int team) {
    if (!Play(team, &CombatAnimationData::SpecialAttackAnimation, &CombatAnimationData::IdleAnimation,
              &CombatSoundData::AttackSpecial))
        return;
    BringToFront(team, true);
    // Set only after Play, which refuses to start while this is true. HandleEvent clears it when
    // the special's background effect reports "end", and uses CurrentEnemy to hide and show the
    // opponent.
    IsSpecialActive = true;
    CurrentEnemy = sides_[size_t(1 - team)].Monster;
}

void AnimationTestSystem::PlayDeath(int team) {
    if (!IsSpecialActive && sides_[size_t(team)].SkeletonAnimation) Start(Fall(team));
}

Routine AnimationTestSystem::Fall(int team) {
    const Side& side = sides_[size_t(team)];
    // Copied before the wait, because LoadMonster may replace the side meanwhile; after it, only
    // these copies are used.
    const Ref<engine::Skeleton> skeleton = side.SkeletonAnimation;
    const std::string down = side.CombatAnimationData->KOAnimation;
    if (side.SoundData) ZXAudioManager::PlayMonsterSound(side.SoundData->GoingKO, team == 0);
    co_await skeleton->Set(side.CombatAnimationData->GoingKOAnimation);
    if (skeleton) skeleton->Set(down);
}

void AnimationTestSystem::PlayHit(int team) {
    if (!Play(team, &CombatAnimationData::HitAnimation, &CombatAnimationData::IdleAnimation)) return;
    if (const Side& side = sides_[size_t(team)]; side.SoundData)
        ZXAudioManager::PlayMonsterHitSound(side.SoundData->Hit(), team == 0);
}

void AnimationTestSystem::PlayWin(int team) {
    Play(team, &CombatAnimationData::GoingVictoriousAnimation, &CombatAnimationData::VictoriousAnimation,
         &CombatSoundData::GoingVictorious);
}

void AnimationTestSystem::PlayOn(int team) {
    Play(team, &CombatAnimationData::EnterComabtAnimation);
}
void AnimationTestSystem::PlayOff(int team) {
    Play(team, &CombatAnimationData::ExitComabtAnimation);
}
void AnimationTestSystem::PlayIdle(int team) {
    Play(team, &CombatAnimationData::IdleAnimation);
}
void AnimationTestSystem::PlayWounded(int team) {
    Play(team, &CombatAnimationData::WoundedAnimation);
}

// Needs a loaded creature, which holds for a call after a successful Play or from a skeleton's
// callback.
void AnimationTestSystem::BringToFront(int team, bool front) {
    if (auto* canvas = sides_[size_t(team)].Monster->Get<engine::Canvas>())
        canvas->SetSortingLayer(front ? "Layer2" : "Layer1");
}

void AnimationTestSystem::HandleEvent(int team, const engine::ClipEvent& event) {
    const int other = 1 - team;
    // Tested first: "fx_attack" contains "att" as well but must play an effect, not a hit.
    if (engine::Contains(event.call, "fx_")) {
        // A number other than 0 places the effect on the opponent: for team 1, that is
        // Team1Anchor. The orientation still follows the acting team.
        const bool at_other = event.number != 0;
        const Ref<Object>& place = (at_other ? other : team) == 0 ? Team1Anchor : Team2Anchor;
        if (!CombatVisualFXSystem::IsNull())
            CombatVisualFXSystem::Instance()->PlayBattleEffect(
                event.call, event.text, team == 0 ? CombatOrientation::Left : CombatOrientation::Right, place, {},
                event.value, team == 0 && !at_other, false, false);
        if (!engine::Contains(event.call, "fx_special_bg")) return;
        const bool is_over = event.text == "end";
        if (is_over) IsSpecialActive = false;
        // "start" hides the opponent and "end" shows it again; other texts leave it as it is.
        if (CurrentEnemy && (is_over || event.text == "start")) CurrentEnemy->SetActive(is_over);
    } else if (event.call == "action") {
        if (event.text == "special" || event.text == "special_react") PlayHit(other);
    } else if (engine::Contains(event.call, "att") || engine::Contains(event.text, "att_")) {
        PlayHit(other);
    }
}

}  // namespace game

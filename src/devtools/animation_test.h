#pragma once
// For developers who make creatures: two creatures face each other, and buttons make them do whatever creatures do in a
// fight, with its sounds and effects. ./play --scene stage
//
// Team 0 is on the player's side, team 1 on the other. While a special runs, neither creature can do anything else.

#include <array>

#include "combat/hud/combat_visual_fx_system.h"
#include "content/bundles/bundle_loader.h"
#include "engine/ui/control_event.h"
#include "engine/ui/dropdown.h"

namespace game {

class ContentMonsterData;

struct MonsterBundleEventArgs {
    AssetBundleInfo BundleInfo;
};

// Lets the developer choose a creature: one of the models that the game downloads, or one that the game paints itself.
class MonsterPrefabSelecter final : public engine::Component {
public:
    engine::Ref<engine::Dropdown> DropdownList;
    engine::OrderedMap<int, AssetBundleInfo> MonsterBundleList;
    AssetBundleInfo SelectedBundleInfo;
    engine::Event<MonsterPrefabSelecter*, const MonsterBundleEventArgs&> BundleSelectionChangedEvent;
    engine::ControlEvent<unsigned> PrefabSelectionChangedEvent;  // scenes can set it, but nothing raises it
    int first = 0;                                               // index of the creature that is chosen at the start

    void PrefabSelectionChanged(int index);

    void OnStart() override { Start(Fill()); }

    DESCRIBE(MonsterPrefabSelecter, base(engine::Component), fields(DropdownList, PrefabSelectionChangedEvent, first),
             method(PrefabSelectionChanged))

private:
    engine::Routine Fill();
};

class AnimationTestSystem final : public engine::Component {
public:
    engine::Ref<engine::Object> Team1Anchor, Team2Anchor;
    engine::Ref<engine::Object> CombatantPrefab;
    engine::Ref<MonsterPrefabSelecter> Team1Selecter, Team2Selecter;
    engine::Ref<engine::Object> SkinOptionRootTeam1, SkinOptionRootTeam2;
    engine::Ref<engine::Object> SkinButtonPrefab;

    bool IsSpecialActive = false;
    engine::Ref<engine::Object> CurrentEnemy;  // target of the latest special; hidden while that runs

    // ---- What a creature can do ----
    void PlayAttack(int team);
    void PlayCritical(int team);
    void PlaySpecial(int team);
    void PlayDeath(int team);
    void PlayHit(int team);
    void PlayWin(int team);
    void PlayOn(int team);
    void PlayOff(int team);
    void PlayIdle(int team);
    void PlayWounded(int team);

    void ChangeTeam1Skin(int skin) { ChangeSkin(0, skin); }
    void ChangeTeam2Skin(int skin) { ChangeSkin(1, skin); }

    void OnStart() override;

    DESCRIBE(AnimationTestSystem, base(engine::Component),
             fields(Team1Anchor, Team2Anchor, CombatantPrefab, Team1Selecter, Team2Selecter, SkinOptionRootTeam1,
                    SkinOptionRootTeam2, SkinButtonPrefab),
             method(PlayAttack, PlayCritical, PlaySpecial, PlayDeath, PlayHit, PlayWin, PlayOn, PlayOff, PlayIdle,
                    PlayWounded, ChangeTeam1Skin, ChangeTeam2Skin))

private:
    struct Side {
        engine::Ref<engine::Object> Monster;  // the fighter; its model is below it
        engine::Ref<CombatSoundData> SoundData;
        engine::Ref<game::CombatAnimationData> CombatAnimationData;
        engine::Ref<engine::Skeleton> SkeletonAnimation;
        std::vector<engine::Ref<engine::Button>> SkinButtons;
        const ContentMonsterData* species = nullptr;
        engine::TaskHandle change;
    };
    using Animation = std::string game::CombatAnimationData::*;

    void ChangeMonster(int team, const AssetBundleInfo& bundle);
    engine::Routine LoadMonster(int team, AssetBundleInfo bundle);
    void SetUp(int team);
    void BuildSkinButtons(int team);
    void ChangeSkin(int team, int skin);
    int SkinCount(const Side& side) const;

    // Returns false if the creature can't do it: a special is running, or there is no creature.
    bool Play(int team, Animation animation, Animation then = nullptr, AudioObject* CombatSoundData::* sound = nullptr);
    engine::Routine Fall(int team);
    void BringToFront(int team, bool front);
    void HandleEvent(int team, const engine::ClipEvent& event);

    std::array<Side, 2> sides_;
};

}  // namespace game

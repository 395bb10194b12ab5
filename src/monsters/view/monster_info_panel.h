#pragma once
// The panel with everything about one creature: species, strength, skills, and its model. Screens share one panel; only
// the show of a chest has its own.
//
//   GlobalMonsterInfo::Panel()->Show(monster, MonsterInfoPanel::InfoState::MonsterCollection,
//                                    InfoRuneSlot::SlotMode::OwnedMonster, false, nullptr);
//   GlobalMonsterInfo::Panel()->ShowDex(species);      // a species, as in the register

#include "core/base/listeners.h"
#include "engine/anim/animator.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "monsters/view/monster_widgets.h"
#include "navigation/state_handlers.h"

namespace game {

class ContentMonsterData;
class MonsterCollectionItem;
class ModifierDescription;
class MonsterTokenInfoPanel;
enum class EffectType;
struct CombatModifierInstanceData;

class MonsterInfoPanel final : public ListenerHandlerComponent<IStateHandler<State::All>> {
public:
    enum class InfoState { MonsterCollection, Monsterdex, Gacha, DailyBonus, Chest, TeamBuilding };

    void Show(std::shared_ptr<MonsterData> monsterData, InfoState state, InfoRuneSlot::SlotMode slotMode,
              bool hideMonster, MonsterCollectionItem* item);
    void ShowDex(const ContentMonsterData& contentData);
    engine::Routine ShowChest(std::shared_ptr<MonsterData> monsterData);
    void Close();  // does nothing while the panel is still opening
    void Hide() { HideInternal(true); }
    bool InfoShowing = false;
    engine::Event<> Hidden;
    void SendLock();                               // sends the lock to the server, if the player has changed it
    static constexpr float kTimeToThinkAgain = 1;  // seconds until a changed lock is sent, if the panel stays open
    void RefreshMonster();                         // takes the newest record, and shows its lock and runes

    // ---- What the panel shows ----
    InfoState CurrentState = InfoState::MonsterCollection;
    std::shared_ptr<game::MonsterData> MonsterData;  // null while a species is shown
    const ContentMonsterData* DexData = nullptr;
    bool InfoDisplayed = false;  // true: the story is shown, not the strength
    bool Seen = false, Owned = false, OwnedPlus = false;
    engine::Ref<engine::Object> MonsterObject;  // the model

    void ShowStats(std::shared_ptr<game::MonsterData> monsterData, bool showingMonsterDex);
    void ShowMaxStats();
    void SetMonsterObjectRoot(engine::RectTransform& root);  // the model moves to this place
    void ShowCurrentStats(bool showingMonsterDex) { ShowStats(MonsterData, showingMonsterDex); }

    // ---- Called by the buttons ----
    void ToggleInfo();
    void ToggleLock();
    void EnhancePressed();
    void GoToGachaPressed();
    void ContinuePressed();
    void AgainPressed() { HideInternal(false); }
    void PrevMonster() { Browse(-1); }
    void NextMonster() { Browse(1); }
    void OnHealthPressed();
    void OnAttackPressed();
    void OnAbilityPressed();
    void SpecialLevelToolTip();
    void OnTokenPressed();
    void ShowAnimFinished() { InfoShowAnimFinished = true; }

    void OnExitState(State::All, State::Type nextState) override;

    DESCRIBE(MonsterInfoPanel, base(engine::Component),
             fields(StatPanel, InfoPanel, LoadingWidget, StatRoot, Ground, Stage, MonsterName, MonsterIDText,
                    MonsterDescription, MonsterLocation, MonsterLevelText, MonsterClassText, TypeText, RarityText,
                    MonsterCategoryText, Attack, Health, Ability, Rating, AbilityName, AbilityLevel, SpecialName,
                    TypeIcon, ClassIcon, MonsterCategoryIcon, GradeIcon, GradeText, TurnLabel, TurnButton, AbilityIcon,
                    LockImage, LockButton, LockedSprite, UnlockedSprite, RarityIcon, ModDescriptionTemplate,
                    SpecialModsRoot, LeaderModsRoot, Abilities, AbilitiesUnknown, PrevButton, NextButton, EnhanceButton,
                    MonsterTokenPanel, StatsButtonToggle, BoostedBanner, HealthStatBoosted, AttackStatBoosted,
                    AbilityStatBoosted, RuneSlots, MonsterToken, TokenCount, GoToGachaButton,
                    ModDescriptionPreloadCount),
             optional(Animator),
             method(Close, ToggleInfo, ToggleLock, EnhancePressed, GoToGachaPressed, ContinuePressed, AgainPressed,
                    PrevMonster, NextMonster, OnHealthPressed, OnAttackPressed, OnAbilityPressed, SpecialLevelToolTip,
                    OnTokenPressed, ShowAnimFinished))

private:
    using Lines = std::vector<engine::Ref<ModifierDescription>>;
    void ShowBase(const ContentMonsterData& data);
    void ShowKind(const ContentMonsterData& data, bool known);
    void OnListenerAwake() override { PreloadModDescriptionTemplates(); }
    void PreloadModDescriptionTemplates();  // creates hidden lines for skills before they are needed
    void Browse(int step);
    void UpdateLock();
    void ShowSide();
    void HideInternal(bool unload);
    void ForgetModel(bool unload);
    void Open();
    engine::Routine OpenAnimation();
    void ShowBoost(const std::string& statName, float boost, float limit, const engine::Ref<engine::Text>& at);
    engine::Routine LoadMonsterObject(std::shared_ptr<const game::MonsterData> monsterData);
    engine::Routine SetupAbilityDescription(std::shared_ptr<const game::MonsterData> monster, EffectType effect,
                                            bool is_leader);

    bool InfoShowAnimFinished = false, InitialLockState = false, CheckLockChange = false;
    engine::Ref<MonsterCollectionItem> SourceItem;
    engine::TaskHandle MonsterLoadTask, special_, leader_;
    engine::Ref<engine::Object> ModelPlace;  // parent of the present model
    Lines SpecialModDescriptions, LeaderModDescriptions;
    int ModDescriptionPreloadCount = 5;  // lines for special attacks, and as many for leader skills

    engine::Ref<engine::Animator> Animator;
    engine::Ref<engine::Object> StatPanel, InfoPanel, LoadingWidget, StatRoot, SpecialModsRoot, LeaderModsRoot,
        Abilities, AbilitiesUnknown, PrevButton, NextButton, EnhanceButton, BoostedBanner, HealthStatBoosted,
        AttackStatBoosted, AbilityStatBoosted, TurnButton, LockButton;
    engine::Ref<engine::Image> Ground, Stage, TypeIcon, ClassIcon, MonsterCategoryIcon, GradeIcon, AbilityIcon,
        LockImage;
    engine::Sprite LockedSprite, UnlockedSprite;
    engine::Ref<engine::Text> MonsterName, MonsterIDText, MonsterDescription, MonsterLocation, MonsterLevelText,
        MonsterClassText, TypeText, RarityText, MonsterCategoryText, Attack, Health, Ability, Rating, AbilityName,
        AbilityLevel, SpecialName, GradeText, TurnLabel;
    engine::Ref<RarityStars> RarityIcon;
    engine::Ref<ModifierDescription> ModDescriptionTemplate;
    engine::Ref<MonsterTokenInfoPanel> MonsterTokenPanel;
    engine::Ref<MonsterCoin> MonsterToken;
    engine::Ref<engine::Text> TokenCount;
    engine::Ref<engine::Object> GoToGachaButton;
    engine::Ref<MonsterInfoPanelStatsToggle> StatsButtonToggle;
    std::vector<engine::Ref<InfoRuneSlot>> RuneSlots;
};

// Returns whether the modifier is a skill of the creature itself: specials also have modifiers that need a rune.
bool IsSkillOfMonster(const CombatModifierInstanceData& modifier);
std::string SkillSentence(const CombatModifierInstanceData& modifier, int level);  // describes the skill in a sentence

// Gives all screens access to the shared panel.
class GlobalMonsterInfo final : public MonoSingleton<GlobalMonsterInfo> {
public:
    engine::Ref<MonsterInfoPanel> InfoPanel;
    static MonsterInfoPanel* Panel() { return IsNull() ? nullptr : Instance()->InfoPanel.Get(); }

    void Awake() override { ForceInitSingleton(); }

    DESCRIBE(GlobalMonsterInfo, base(engine::Component), fields(InfoPanel))
};

}  // namespace game

/*
 * Fills, opens and closes the panel that shows one owned or sample creature, or one species from
 * the register. Show and ShowDex first set MonsterData or DexData, because the shared steps
 * ShowBase, ShowKind and ShowStats choose what to display from them; Open then reveals the
 * finished page. The model and the two skill lists load in tasks owned by GlobalMonsterInfo, and
 * they are stopped and started again when the stats change. InfoShowing blocks a second opening,
 * and HideInternal ends the page: it drops the model and sends any changed lock.
 */
#include "monsters/view/monster_info_panel.h"

#include <algorithm>
#include <cmath>

#include "combat/hud/modifier_panel.h"
#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localisation_manager.h"
#include "content/localisation/localise_count.h"
#include "content/tables/combat_effects_data_table.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/messages/monsters.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/feature_controller.h"
#include "data/rules/lookup.h"
#include "engine/base/text.h"
#include "engine/scene/template.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/popup.h"
#include "engine/ui/scroll_view.h"
#include "monsters/collection/collection_guest.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/view/monster_collection_item.h"
#include "monsters/view/monster_tokens.h"
#include "navigation/state_manager.h"
#include "online/orvane_accounts.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;
using engine::ToUpper;

REGISTER(MonsterInfoPanel)
SYSTEM(GlobalMonsterInfo)

namespace {

constexpr int kNotStored = 2147483647;  // MUID of creatures that are only shown, but not owned. Some have 0 instead

// Builds the middle part of localisation keys from an enumerator's name. An enumerator called
// Rare, for example, gives "RARE", and so the key "TOOLTIP_RARITY_RARE". Renaming an enumerator
// therefore also changes which text is looked up.
template <class E>
std::string Upper(E value) {
    return ToUpper(engine::EnumName(value));
}

// Returns whether this very object is in the player's collection. The panel also shows copies, and creatures that the
// player doesn't own. Some of these have the MUID 0, like the player's first creature, so the MUID alone doesn't tell.
bool IsStored(const MonsterData& monster) {
    // Compares addresses, not values: a copy with the same MUID as an owned creature still counts
    // as not stored.
    return *monster.MUID != kNotStored && DataLayer::Instance()->PlayerMonsters.Find(monster.MUID).get() == &monster;
}

}  // namespace

// ---- Opening ----

void MonsterInfoPanel::Open() {
    // Set before the animation starts, so that Show and ShowDex refuse another creature from now
    // on, while Close stays without effect until OpenAnimation has set the second flag.
    InfoShowing = true;
    InfoShowAnimFinished = false;
    GetObject()->SetActive(true);
    // The list of skills may still be scrolled down from the previous creature.
    if (auto* skills = Abilities ? Abilities->Get<engine::ScrollView>() : nullptr)
        skills->SetNormalizedPosition({0, 1});
    // Must come after SetActive, as a hidden object can't start a task.
    StartFor(this, OpenAnimation());
}

// Waits for the opening animation to end, and only then lets Close work. A tap during the
// animation is dropped, not remembered.
Routine MonsterInfoPanel::OpenAnimation() {
    co_await engine::Play(Animator, "Show", this);
    InfoShowAnimFinished = true;
}

// Fills the panel for a single creature. The steps depend on each other: MonsterData must be set
// before ShowBase, which reads it to work out Seen, and Seen and OwnedPlus must be known before
// ShowStats starts to load the model.
void MonsterInfoPanel::Show(std::shared_ptr<game::MonsterData> monsterData, InfoState state,
                            InfoRuneSlot::SlotMode slotMode, bool hideMonster, MonsterCollectionItem* item) {
    // A call while another page is open is ignored, so the caller has to hide that one first.
    // Browse gets past this check in ShowDex by clearing InfoShowing itself.
    if (InfoShowing || !monsterData) return;
    // Lists, teams and letters may hold an older record, without the creature's last levels or runes.
    if (slotMode == InfoRuneSlot::SlotMode::OwnedMonster)
        if (auto now = DataLayer::Instance()->PlayerMonsters.Find(monsterData->MUID)) monsterData = std::move(now);
    if (StatsButtonToggle) StatsButtonToggle->SetStatsState(eMonsterInfoPanelStatsState::Current);
    CurrentState = state;
    MonsterData = monsterData;
    DexData = nullptr;
    SetShown(StatRoot, !hideMonster);
    ShowBase(*monsterData->BaseData);
    // Has to follow ShowBase, which clears SourceItem.
    SourceItem = item;
    InfoDisplayed = false;
    ShowSide();
    SetShown(MonsterTokenPanel, false);
    ShowKind(*monsterData->BaseData, true);
    ShowStats(monsterData, false);

    const std::string monster_class = Upper(monsterData->BaseData->Class);
    SetWords(AbilityName, Localise(monster_class + "_ABILITY_NAME"));
    SetPicture(AbilityIcon, MonsterFactory::Instance()->GetMonsterClassStatIcon(monsterData->BaseData->Class));
    const MonsterInitData& record = *monsterData->InitData;
    SetShown(BoostedBanner, record.IsBoosted());
    SetShown(HealthStatBoosted, record.BoostHealth > 0);
    SetShown(AttackStatBoosted, record.BoostAttack > 0);
    SetShown(AbilityStatBoosted, record.BoostAbility > 0);
    // The state that SendLock later compares with, to tell whether the player has really changed
    // the lock.
    InitialLockState = record.IsLocked;
    UpdateLock();
    for (const auto& slot : RuneSlots)
        if (slot) slot->Setup(monsterData, slotMode, false);
    SetShown(MonsterToken, true);
    if (MonsterToken) MonsterToken->SetMonster(*monsterData);
    SetWords(TokenCount, WriteAmount(MonsterTokens::Held(monsterData->TID)));
    SetShown(GoToGachaButton, slotMode == InfoRuneSlot::SlotMode::OwnedMonster &&
                                  !StateManager::IsState<State::Gacha>() &&
                                  FeatureController::IsPlaceOpen(State::Gacha()));
    // Samples and copies can't be enhanced, since only the very object in the collection passes
    // IsStored.
    SetShown(EnhanceButton, IsStored(*monsterData) && FeatureController::IsPlaceOpen(State::Enhance()) &&
                                !StateManager::IsState<State::Enhance>());
    Open();
}

// Fills the panel for a species. Only the address of contentData is kept, for the model's loading
// task, Browse and the tool tip of the special, so the data must outlive the page. With
// MonsterData null, the handlers for the lock, the boosts and the token return at once.
void MonsterInfoPanel::ShowDex(const ContentMonsterData& contentData) {
    if (InfoShowing) return;
    if (StatsButtonToggle) StatsButtonToggle->SetStatsState(eMonsterInfoPanelStatsState::None);
    CurrentState = InfoState::Monsterdex;
    MonsterData = nullptr;
    DexData = &contentData;
    ShowBase(contentData);
    SetShown(StatRoot, true);
    // A species has no strength side, so the page starts on the story, and ShowSide hides the
    // button that turns it.
    InfoDisplayed = true;
    ShowSide();
    ShowKind(contentData, Seen);
    ShowStats(nullptr, true);
    // For a species, ShowStats returns before it reaches these texts, so they would keep the
    // values of the last creature. When a creature is shown next, ShowStats makes them visible
    // again.
    for (const auto& text : {Attack, Health, Ability, Rating}) SetShown(text, false);
    SetShown(GradeIcon, false);
    SetShown(LockButton, false);
    SetShown(EnhanceButton, false);
    SetShown(MonsterToken, false);
    SetShown(GoToGachaButton, false);
    // ShowBase has just hidden both arrows. They are shown for species only, because Browse needs
    // DexData.
    SetShown(PrevButton, true);
    SetShown(NextButton, true);
    if (MonsterTokenPanel) MonsterTokenPanel->ShowMonsterTokenInfo(contentData);
    Open();
}

Routine MonsterInfoPanel::ShowChest(std::shared_ptr<game::MonsterData> monsterData) {
    Show(std::move(monsterData), InfoState::Chest, InfoRuneSlot::SlotMode::FakeMonster, false, nullptr);
    // Returns control to the caller once the model is there, or when the panel is no longer open.
    // The second condition keeps the caller from waiting forever if the player closes the panel
    // early or if there was no creature to show.
    co_await engine::Until([this] { return MonsterObject || !InfoShowing; });
}

// Shows what the pages of a species and of a single creature have in common.
void MonsterInfoPanel::ShowBase(const ContentMonsterData& data) {
    SourceItem = nullptr;
    for (const auto& mark : {LoadingWidget, BoostedBanner, HealthStatBoosted, AttackStatBoosted, AbilityStatBoosted,
                             PrevButton, NextButton})
        SetShown(mark, false);
    for (const auto& slot : RuneSlots)
        if (slot) slot->Reset();
    const UserData& user = *UtilityMethods::User();
    // The encyclopedia's bits are indexed by PID. On the trophy road each species counts as seen,
    // and so does the species of a stored creature, even if its bit isn't set.
    Seen = StateManager::IsState<State::TrophyRoad>() || user.encyclopediaSeen->GetBit(int(data.PID)) ||
           (MonsterData && IsStored(*MonsterData));
    Owned = user.encyclopediaOwned->GetBit(int(data.PID));
    OwnedPlus = user.encyclopediaOwnedPlus->GetBit(int(data.PID));
    MonsterCollectionSystem& collection = *MonsterCollectionSystem::Instance();
    collection.HideSelecters();
    SetWords(MonsterName, Seen ? data.InterfaceName : Localise("unknown"));
    SetWords(MonsterDescription, Seen ? Localise(data.MonsterID + "_desc") : "?");
    SetWords(MonsterLocation, Seen ? data.LocationString : "?");
    SetShown(MonsterIDText, Seen);
    SetWords(MonsterIDText, Localise("MON_ID", data.MonsterNum));
    SetPicture(Ground, MonsterFactory::Instance()->GetMonsterElementBackground(data.Element));
    SetPicture(Stage, MonsterFactory::Instance()->GetMonsterInfoElementSprite(data.Element));
    SetWords(SpecialName, Localise(data.MonsterID + "_special_name"));
    SetShown(Abilities, Seen);
    SetShown(AbilitiesUnknown, !Seen);
    // Forgets a tap on the previous creature's lock, so that a delayed SendLock which fires after
    // this page has opened doesn't send anything for the new creature.
    CheckLockChange = false;
    collection.MonsterInfoShownEvent.Raise();
}

void MonsterInfoPanel::ShowKind(const ContentMonsterData& data, bool known) {
    MonsterFactory& factory = *MonsterFactory::Instance();
    SetPicture(TypeIcon, factory.GetMonsterElementIcon(data.Element));
    SetPicture(ClassIcon, factory.GetMonsterClassIcon(data.Class));
    SetPicture(MonsterCategoryIcon, factory.GetMonsterCategoryIcon(data.Category, MonsterData != nullptr));
    if (RarityIcon) RarityIcon->Setup(int(data.Rarity));
    SetWords(TypeText, known ? MonsterFactory::GetMonsterElementText(data.Element, false) : "??");
    // The text is looked up by a number that starts at 1, while RarityIcon takes the plain enum
    // value: a rarity with the value 0 calls Setup(0), but GetMonsterRarityText(1).
    SetWords(RarityText, known ? MonsterFactory::GetMonsterRarityText(int(data.Rarity) + 1) : "??");
    SetWords(MonsterCategoryText, known ? MonsterFactory::GetMonsterCategoryText(data.Category, false) : "??");
    SetWords(MonsterClassText, Localise("CLASS_" + Upper(data.Class)));
    // Generic because the traits are of different component types. The tool tip is looked for
    // among the parents of the trait, and a trait that the layout lacks, or one without a tool
    // tip, is skipped.
    const auto explain = [](const auto& trait, const std::string& key) {
        if (auto* tip = trait ? trait->GetObject()->template GetInParents<ToolTipComponent>() : nullptr)
            tip->MessageKey = key;
    };
    explain(TypeText, "TOOLTIP_ELEMENT_" + Upper(data.Element));
    explain(Stage, "TOOLTIP_ELEMENT_" + Upper(data.Element));
    explain(MonsterCategoryText, "TOOLTIP_TYPE_" + Upper(data.Category));
    explain(MonsterClassText, "CLASS_" + Upper(data.Class) + "_INFO");
    explain(RarityText, "TOOLTIP_RARITY_" + Upper(data.Rarity));
    explain(RarityIcon, "TOOLTIP_RARITY_" + Upper(data.Rarity));
}

// Replaces the model and the numbers without touching MonsterData, so it can also show values that
// the creature doesn't have, as ShowMaxStats does. A null monsterData makes the loading task use
// DexData instead.
void MonsterInfoPanel::ShowStats(std::shared_ptr<game::MonsterData> monsterData, bool showingMonsterDex) {
    // The old task must be stopped before a new one starts, or two models could end up in the
    // panel.
    ForgetModel(true);
    // The panel may still be hidden, and couldn't start a task. So GlobalMonsterInfo runs it.
    MonsterLoadTask = GlobalMonsterInfo::Instance()->StartFor(this, LoadMonsterObject(monsterData));
    if (showingMonsterDex || !monsterData) return;
    const game::MonsterData& monster = *monsterData;
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    for (const auto& text : {Attack, Health, Ability, Rating}) SetShown(text, true);
    SetShown(GradeIcon, true);
    for (const auto& slot : RuneSlots)
        if (slot) slot->ShowEffect(monster);
    SetWords(Rating, WriteCount(monster.Rating));
    SetPicture(GradeIcon, monster.GradeIcon());
    SetWords(GradeText, UtilityMethods::GetMonsterGradeLoc(monster.Grade));
    // Current level and the highest one for this grade: a creature of level 12 whose grade allows
    // 30 is written as "12/30".
    SetWords(MonsterLevelText,
             Localise("LV_MEMBER_PANEL",
                      std::to_string(*monster.Level) + "/" + std::to_string(rules.GetMaxLevelForGrade(monster.Grade))));
    SetWords(Attack, WriteCount(monster.Attack));
    SetWords(Health, WriteCount(monster.Health));
    SetWords(Ability, LocalisationManager::Instance()->LocalizePercent(monster.Ability));
    SetWords(AbilityLevel, Localise("LOC_SPECIAL") + " · " +
                               Localise("LV_MEMBER_PANEL", rules.GetSpecialAttackLevel(monster.Level, monster.Rarity)));
    // Both tasks may still be waiting for the table of effects. An old one that went on would
    // write the previous skills into the same pooled lines as the new one.
    special_.Stop();
    leader_.Stop();
    special_ = GlobalMonsterInfo::Instance()->StartFor(
        this, SetupAbilityDescription(monsterData, engine::ParseEnum(monster.BaseData->SpecialID, EffectType::Invalid),
                                      false));
    leader_ = GlobalMonsterInfo::Instance()->StartFor(
        this, SetupAbilityDescription(monsterData, engine::ParseEnum(monster.BaseData->AbilityID, EffectType::Invalid),
                                      true));
}

// Shows the creature as it would be at the highest grade for its rarity and the highest level for
// that grade. The changes go into a copy of the record, and MonsterData stays as it is, so the
// lock and the boosts still belong to the real creature.
void MonsterInfoPanel::ShowMaxStats() {
    if (!MonsterData) return;
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    const auto record = MonsterData->InitData->Copy();
    const MonsterGrade grade = rules.GetMaximumGradeForRatity(MonsterData->Rarity);
    record->grd = int(grade);
    record->lvl = rules.GetMaxLevelForGrade(grade);
    ShowStats(MonsterFactory::Instance()->GenerateMonsterData(record), false);
}

Routine MonsterInfoPanel::LoadMonsterObject(std::shared_ptr<const game::MonsterData> monsterData) {
    SetShown(LoadingWidget, true);
    constexpr float kSize = 480;
    const ModelOnScreen look{.scaleFactor = kSize, .dynamicScale = true, .isPlus = OwnedPlus};
    if (!StatRoot) co_return;
    // Each load gets a parent of its own, which ForgetModel can destroy even while the model is
    // still on its way.
    ModelPlace = engine::Object::Create("Place", StatRoot.Get());
    ModelPlace->Add<engine::RectTransform>();
    const engine::Ref<engine::Object> model =
        monsterData ? co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(monsterData, ModelPlace, look)
                    : co_await MonsterFactory::LoadMonsterModelForUIContentDataAsync(DexData, ModelPlace, look);
    MonsterObject = model;
    // Species that the player has never seen are only shown as a shape, as in the register.
    if (model && !Seen) {
        MonsterFactory::SetWhite(model.Get(), 1);
        for (engine::Graphic* part : model->GetAllInChildren<engine::Graphic>()) part->SetColor({0.1f, 0.13f, 0.3f});
    }
    SetShown(StatRoot, true);
    SetShown(LoadingWidget, false);
}

// Also destroys the model's parent, so that a model which loads too late isn't shown.
void MonsterInfoPanel::ForgetModel(bool unload) {
    MonsterLoadTask.Stop();
    if (MonsterObject) MonsterFactory::Instance()->UnloadMonsterModel(MonsterObject.Get(), unload);
    MonsterObject = nullptr;
    if (ModelPlace) ModelPlace->Destroy();
}

// Moves the finished model to the centre of another area. It does nothing while the model is still
// loading. Afterwards the model no longer hangs under ModelPlace, which is why ForgetModel unloads
// it separately.
void MonsterInfoPanel::SetMonsterObjectRoot(engine::RectTransform& root) {
    if (!MonsterObject) return;
    MonsterObject->SetParent(root.GetObject(), engine::Keep::Local);
    MonsterObject->SetLocalPosition({root.Area().Center().x, root.Area().Center().y, 0});
}

// Tells whether a modifier belongs in the list of skills. Those without levels are left out, as
// LineOfSkill would have nothing to pick from, and so are those with a match of type "Rune".
bool IsSkillOfMonster(const CombatModifierInstanceData& modifier) {
    return !modifier.Levels.empty() && std::ranges::none_of(modifier.Matches, [](const CombatModifierMatchData& match) {
        return match.ModiferMatchType == "Rune";
    });
}

// Limits the level to the entries that exist: with 5 levels, 7 picks index 4 and -1 picks index 0.
// Levels must not be empty, as the upper limit would then be -1, below the lower one. Check
// IsSkillOfMonster first.
static UtilityMethods::ModifierLine LineOfSkill(const CombatModifierInstanceData& modifier, int level) {
    return UtilityMethods::GetModifierLine(modifier, size_t(std::clamp(level, 0, int(modifier.Levels.size()) - 1)));
}

std::string SkillSentence(const CombatModifierInstanceData& modifier, int level) {
    return UtilityMethods::GetModifierSentence(LineOfSkill(modifier, level));
}

// Fills both lists with hidden lines up to ModDescriptionPreloadCount, so that
// SetupAbilityDescription can reuse them instead of copying the template while a page opens. A
// second call adds nothing to a full list, and a missing root leaves its list empty.
void MonsterInfoPanel::PreloadModDescriptionTemplates() {
    if (!ModDescriptionTemplate) return;
    const auto preload = [this](Lines& lines, const engine::Ref<engine::Object>& root) {
        while (root && int(lines.size()) < ModDescriptionPreloadCount) {
            lines.emplace_back(engine::Copy(ModDescriptionTemplate, root.Get()));
            lines.back()->GetObject()->SetActive(false);
        }
    };
    preload(SpecialModDescriptions, SpecialModsRoot);
    preload(LeaderModDescriptions, LeaderModsRoot);
}

// Writes one line for each skill of the effect, reusing pooled lines and copying the template only
// when they run out. The old lines are hidden before the wait for the table, so the last
// creature's skills don't stay visible meanwhile, or for good if the effect is unknown.
Routine MonsterInfoPanel::SetupAbilityDescription(std::shared_ptr<const game::MonsterData> monster, EffectType effect,
                                                  bool is_leader) {
    Lines& lines = is_leader ? LeaderModDescriptions : SpecialModDescriptions;
    const engine::Ref<engine::Object> root = is_leader ? LeaderModsRoot : SpecialModsRoot;
    for (const auto& line : lines)
        if (line) line->GetObject()->SetActive(false);
    if (!root || !ModDescriptionTemplate) co_return;
    co_await engine::Until(
        [] { return !CombatEffectsDataTable::IsNull() && CombatEffectsDataTable::Instance()->IsLoaded; });
    const CombatEffectData* data = CombatEffectsDataTable::GetEffectData(effect);
    if (!data) co_return;
    const MonsterUpgradeDataTable& rules = *MonsterUpgradeDataTable::Instance();
    const int open = is_leader ? rules.GetMaxAbilitesForGrade(monster->Grade) : 99;  // specials have no locked parts
    const int level = is_leader ? int(*monster->Grade) : rules.GetSpecialStrength(*monster);  // as in a battle
    size_t count = 0;
    for (const CombatModifierInstanceData& modifier : data->Modifiers) {
        if (!IsSkillOfMonster(modifier)) continue;
        if (count == lines.size()) lines.emplace_back(engine::Copy(ModDescriptionTemplate, root.Get()));
        ModifierDescription& line = *lines[count++];
        const MonsterGrade unlock = rules.GetGradeForAbilityUnlock(int(count));
        line.SetLocked(int(count) > open,
                       unlock == MonsterGrade::Unset
                           ? ""
                           : Localise("LOC_LEADER_UNLOCK_TOOLTIP", UtilityMethods::GetMonsterGradeLoc(unlock)));
        line.SetText(UtilityMethods::GetModifierString(LineOfSkill(modifier, level)));
        SetWords(line.Sentence, SkillSentence(modifier, level));
        line.GetObject()->SetActive(true);
    }
}

// ---- Closing ----

void MonsterInfoPanel::Close() {
    if (!InfoShowAnimFinished) return;
    // In these three states the panel is one step of a show, so closing it goes through
    // ContinuePressed.
    const bool is_in_show =
        CurrentState == InfoState::Gacha || CurrentState == InfoState::DailyBonus || CurrentState == InfoState::Chest;
    if (is_in_show)
        ContinuePressed();
    else
        HideInternal(true);
}

void MonsterInfoPanel::ContinuePressed() {
    HideInternal(true);
}

// The common end of each page, which works even during the opening animation, unlike Close. A
// second call returns at once, so Hidden is raised once per opening.
void MonsterInfoPanel::HideInternal(bool unload) {
    if (!InfoShowing) return;
    ForgetModel(unload);
    InfoShowing = false;
    // Must run before SourceItem is cleared, because it also updates the lock on that tile.
    SendLock();
    SourceItem = nullptr;
    if (auto* popup = Get<engine::Popup>())
        popup->Close();
    else
        GetObject()->SetActive(false);
    Hidden.Raise();
}

// Sends the lock only if it differs from the last known state. Unlocked, locked and unlocked again
// within the delay ends where it began, and sends nothing. Once sent, the new state becomes the
// one to compare with, so the call on closing and the delayed one don't send it twice.
void MonsterInfoPanel::SendLock() {
    if (!MonsterData || !CheckLockChange || MonsterData->InitData->IsLocked == InitialLockState) return;
    InitialLockState = MonsterData->InitData->IsLocked;
    Dispatcher::Send(MLockMonster::CMsg{
        .UserID = OrvaneAccounts::UserID(), .MonsterID = MonsterData->MUID, .LockedState = InitialLockState});
    if (SourceItem && SourceItem->ItemData == MonsterData) SourceItem->UpdateLock();
    if (MonsterCollectionSystem::IsNull()) return;
    // If the panel was opened from the team, the creature's tile in the list must show the new lock, too.
    MonsterCollectionSystem::Instance()->UpdateSelectedOnMonsters();
    if (ICollectionGuest* guest = MonsterCollectionSystem::Instance()->Guest()) guest->OnLockChanged();
}

// Switches to the collection's current record of this creature, if there is one, and sets up the
// lock and the runes again. The numbers and the model are left alone.
void MonsterInfoPanel::RefreshMonster() {
    const auto now = MonsterData ? DataLayer::Instance()->PlayerMonsters.Find(MonsterData->MUID) : nullptr;
    if (!now) return;
    MonsterData = now;
    UpdateLock();
    for (const auto& slot : RuneSlots)
        if (slot) slot->Setup(now, InfoRuneSlot::SlotMode::OwnedMonster, false);
}

// Leaving the screen closes the panel without waiting for its animation. The model is released
// with `unload` false only on the way to the Enhance state.
void MonsterInfoPanel::OnExitState(State::All, State::Type nextState) {
    HideInternal(nextState != State::Enhance());
}

// ---- Buttons ----

void MonsterInfoPanel::ShowSide() {
    SetShown(InfoPanel, InfoDisplayed);
    SetShown(StatPanel, !InfoDisplayed);
    SetShown(TurnButton, MonsterData != nullptr);  // a species has no strength
    // The button names the side it leads to, not the one on show.
    SetWords(TurnLabel, Localise(InfoDisplayed ? "LOC_STRENGTH" : "LOC_STORY"));
}

void MonsterInfoPanel::ToggleInfo() {
    InfoDisplayed = !InfoDisplayed;
    ShowSide();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
}

void MonsterInfoPanel::UpdateLock() {
    // The player's first creature (MUID 0) can never leave, so it needs no lock.
    const bool has_lock = MonsterData && IsStored(*MonsterData) && *MonsterData->MUID != 0;
    SetShown(LockButton, has_lock);
    if (has_lock) SetPicture(LockImage, MonsterData->InitData->IsLocked ? LockedSprite : UnlockedSprite);
}

void MonsterInfoPanel::ToggleLock() {
    if (!MonsterData || engine::Input::IsDoubleTap()) return;
    // The record and the picture change at once, but the message waits for kTimeToThinkAgain, so
    // that a quick change of mind costs no message. If the panel closes sooner, HideInternal sends
    // it then.
    CheckLockChange = true;
    const bool locked = !MonsterData->InitData->IsLocked;
    MonsterData->InitData->IsLocked = locked;
    InformationPopUp::ShowInfoPopUp(
        locked ? "INFO_MONSTER_LOCKED_H" : "INFO_MONSTER_UNLOCKED_H",
        Localise(locked ? "INFO_MONSTER_LOCKED_B" : "INFO_MONSTER_UNLOCKED_B", MonsterData->BaseData->InterfaceName),
        InformationType::Neutral);
    ZXAudioManager::PlayOneShot(locked ? SoundEvent::IconUp : SoundEvent::IconDown);
    UpdateLock();
    InvokeLater(kTimeToThinkAgain, [this] { SendLock(); });
}

// If the panel was opened from a tile, this does the same as the tile's own button: a draft then also tells the growth
// screen which level or grade its task asks for.
void MonsterInfoPanel::EnhancePressed() {
    // The tile is only used if it holds this same record. Show may have replaced an older one by
    // the collection's, and then the screen is opened directly.
    if (SourceItem && SourceItem->ItemData == MonsterData) return SourceItem->Enhance();
    MonsterCollectionSystem::Instance()->OpenFor(State::Enhance(), MonsterData);
}

void MonsterInfoPanel::GoToGachaPressed() {
    MonsterCollectionSystem::Instance()->GoToGacha();
}

// Shows the species with the next number, or with the previous one if `step` is -1. After the last comes the first.
void MonsterInfoPanel::Browse(int step) {
    if (!DexData) return;
    const auto kinds = MonsterCollectionSystem::GetEncyclopediaList();
    const auto here = std::ranges::find(kinds, DexData);
    if (here == kinds.end()) return;
    // Adding `count` keeps the sum from going negative. Of 50 species, the first with step -1
    // gives (0 - 1 + 50) % 50 = 49, the last, and the last with step 1 gives 100 % 50 = 0.
    const int count = int(kinds.size()), next = (int(here - kinds.begin()) + step + count) % count;
    // Only lets ShowDex through. The panel isn't hidden in between, so Hidden isn't raised, but
    // the opening animation plays again.
    InfoShowing = false;
    ShowDex(*kinds[size_t(next)]);
}

// Boost and limit are fractions and are shown as whole percentages: 0.25 becomes 25. If the layout
// lacks the text to point at, the tool tip is placed at the panel itself.
void MonsterInfoPanel::ShowBoost(const std::string& statName, float boost, float limit,
                                 const engine::Ref<engine::Text>& at) {
    ToolTipManager::Instance()->Show(
        Localise("TOOLTIP_STAT_BOOST_AMOUNT", Localise(statName), std::lround(boost * 100), std::lround(limit * 100)),
        at ? at.Get() : static_cast<engine::Component*>(this), {}, false);
}

void MonsterInfoPanel::OnHealthPressed() {
    if (MonsterData)
        ShowBoost("TOOLTIP_HEALTH", MonsterData->InitData->BoostHealth,
                  MonsterUpgradeDataTable::Instance()->ConfigData.MaxBoostData.Health, Health);
}
void MonsterInfoPanel::OnAttackPressed() {
    if (MonsterData)
        ShowBoost("TOOLTIP_ATTACK", MonsterData->InitData->BoostAttack,
                  MonsterUpgradeDataTable::Instance()->ConfigData.MaxBoostData.Attack, Attack);
}
void MonsterInfoPanel::OnAbilityPressed() {
    if (MonsterData)
        ShowBoost("TOOLTIP_" + Upper(MonsterData->BaseData->Class), MonsterData->InitData->BoostAbility,
                  MonsterUpgradeDataTable::Instance()->ConfigData.MaxBoostData.Ability, Ability);
}

void MonsterInfoPanel::OnTokenPressed() {
    if (!MonsterData || !MonsterToken) return;
    // If the player has ever owned a creature of this species, the text promises "another" one.
    const char* words = Owned ? "TOOLTIP_REWARD_MONSTERTOKEN_SPECIFIC" : "LOC_COL_SUMMON_INFO";
    ToolTipManager::Instance()->Show(Localise(words, MonsterData->BaseData->InterfaceName), MonsterToken.Get(), {},
                                     false);
}

void MonsterInfoPanel::SpecialLevelToolTip() {
    // Works on both kinds of page, as one of the two pointers is set by Show or ShowDex.
    const ContentMonsterData* kind = MonsterData ? MonsterData->BaseData : DexData;
    if (!kind || !SpecialName) return;
    ToolTipManager::Instance()->Show(
        Localise(kind->MonsterID + "_special_name") + " \n " + Localise(kind->MonsterID + "_special_info"),
        SpecialName.Get(), {}, false);
}

}  // namespace game

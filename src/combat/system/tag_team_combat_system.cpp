#include "combat/system/tag_team_combat_system.h"

#include "battle/battle_challenge.h"
#include "battle/battle_loader.h"
#include "battle/battle_place.h"
#include "battle/battle_sound.h"
#include "battle/results/defeat_screen.h"
#include "battle/results/post_battle_screen.h"
#include "board/core/drop_game_board.h"
#include "board/system/drop_collection_system.h"
#include "combat/effects/combat_effect_resolver.h"
#include "combat/hud/battle_consumables.h"
#include "combat/hud/battle_controls.h"
#include "combat/hud/combat_tag_tab.h"
#include "combat/hud/combat_visual_fx_system.h"
#include "combat/hud/flying_numbers.h"
#include "content/bundles/sprite_atlas_late_binder.h"
#include "content/loader/data_loader.h"
#include "content/tables/battles_data_table.h"
#include "content/tables/chapters_data_table.h"
#include "content/tables/subchapters_data_table.h"
#include "core/state/screen_transition.h"
#include "core/state/state_manager.h"
#include "core/text/extension_methods.h"
#include "core/text/object_extensions.h"
#include "data/layer/data_layer.h"
#include "engine/scene/reference.h"
#include "engine/scene/template.h"
#include "monsters/monster_data.h"
#include "persistence/orvane_accounts.h"
#include "tutorial/dialogue/dialogue_system.h"
#include "tutorial/tutorial_system.h"
#include "ui/optional_parts.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(TagTeamCombatSystem)

void TagTeamCombatSystem::OnAwake() {
    IMessageHandler::Register(this);
    IStateHandler::Register(this);
}

void TagTeamCombatSystem::OnSingletonDestroy() {
    IMessageHandler::Remove(this);
    IStateHandler::Remove(this);
    CombatSystemBase::OnSingletonDestroy();
}

// ---- Set-up ----

engine::Routine TagTeamCombatSystem::Initialise(std::shared_ptr<BattleTableEntry> battleEntry,
                                                std::optional<FriendlingOptionData> friendlingOption) {
    if (Initialised || Initialising) co_return;
    Initialising = true;
    TakeScreens();
    CacheBattleAndRoundData(battleEntry);
    co_await engine::Until([] { return ChaptersDataTable::Instance()->IsLoaded; });
    if (!FindBackground()) {
        engine::LogError("Battle " + engine::ToText(battleEntry->PID) + " is in no part of a chapter");
        CantBeFought = true;
        co_return;
    }
    TakeTeams(friendlingOption);
    TakeChallenges();
    co_await StartFlow();
    if (!LeftTeam() || !RightTeam() || LeftTeam()->Combatants.empty() || RightTeam()->Combatants.empty()) {
        engine::LogError("Battle " + engine::ToText(battleEntry->PID) + " has a team without creatures");
        CantBeFought = true;
        co_return;
    }
    NoteOpponents();
    MysteryBoxCollected = false;
    co_await LoadBackground();

    DifficultyTier = BattleLoader::Instance()->DifficultyTier;
    IsMainPathBattle = ExtensionMethods::IsMainNode(BattleData->BattleType);
    Dispatcher::Send(MBattleRewardSeed::CMsg{.UserID = OrvaneAccounts::UserID()});
    while (!BattleRewardSeedReceived) co_await engine::NextFrame();
    BoardEvents.clear();
    ScopedDamageTotals = {{BattleScope::Attack, 0}, {BattleScope::Battle, 0}};
    if (RewardsDrawer) co_await RewardsDrawer->Initialise(RewardChest);
    WireScreens();
    co_await CombatSystemBase::Initialise(BattleData, {});
}

void TagTeamCombatSystem::TakeScreens() {
    if (CombatVisualFXSystem::Existing()) CombatVisualFXSystem::ForceInitSingleton();
    if (PostBattleScreenObj) PostBattleScreen = PostBattleScreenObj->Get<IPostBattleScreen>();
    if (PostBattleScreen) {
        PostBattleScreen->Root = PostBattleScreenObj->Child("Root");
        PostBattleScreen->Preload();
        SetShown(PostBattleScreen->Root, false);
    }
    if (RoundBannerScreenObj) RoundBanner = RoundBannerScreenObj->Get<IRoundBanner>();
}

void TagTeamCombatSystem::CacheBattleAndRoundData(std::shared_ptr<BattleTableEntry> battleEntry) {
    if (battleEntry) BattleData = std::move(battleEntry);
}

bool TagTeamCombatSystem::FindBackground() {
    const SubchapterData* place =
        FindPartOfChapter(BattleData->Act, BattleData->Chapter, BattleLoader::Instance()->SubChapterID);
    if (!place) return false;
    CombatBGAssetName = place->CombatBGAssetName;
    CombatBGBundleName = place->CombatBGBundleName;
    return true;
}

void TagTeamCombatSystem::TakeTeams(std::optional<FriendlingOptionData> friendlingOption) {
    CombatFlow = TypedCombatFlow = GetObject()->Add<TagTeamCombatFlow>();
    PlayerTeam = GetObject()->GetInChildren<PlayerTagTeam>(true);
    OpponentTeam = GetObject()->GetInChildren<AITagTeam>(true);
    if (!PlayerTeam) {
        engine::LogError("Combat System requires a LeftTeam");
        return;
    }
    PlayerTeam->SetFriendling(std::move(friendlingOption));
    PlayerTeam->TeamTaggedEvent.Add(this, &TagTeamCombatSystem::HandleTeamTagged);
}

void TagTeamCombatSystem::TakeChallenges() {
    if (BattleChallenges::IsNull()) return;
    // Between battles only the player's record knows which he has done.
    const UserData& player = *DataLayer::Instance()->UserGameData;
    for (const auto& [id, challenge] : BattleChallenges::Instance()->Challenges) {
        if (challenge->OwningBattle != BattleData->PID) continue;
        challenge->Reset();
        challenge->IsComplete = player.IsChallengeComplete(id);
        (challenge->IsComplete ? PreviouslyCompletedCombatChallenges : CombatChallenges).push_back(challenge.get());
    }
    for (BattleChallengeBase* challenge : CombatChallenges) {
        challenge->Initiliase();
        if (challenge->StartsComplete) challenge->IsComplete = true;
    }
}

engine::Routine TagTeamCombatSystem::StartFlow() {
    if (!OpponentTeam) engine::LogError("Combat System requires a RightTeam");
    if (!PlayerTeam || !OpponentTeam) co_return;
    CombatFlow->RegisterLeftTeam(PlayerTeam);
    CombatFlow->RegisterRightTeam(OpponentTeam);
    CombatFlow->CombatFlowCompleteEvent.Add(this, &TagTeamCombatSystem::CombatSequenceComplete);
    co_await CombatFlow->Initialise();
}

void TagTeamCombatSystem::NoteOpponents() {
    for (const engine::Ref<CombatantBase>& combatant : OpponentTeam->RoundCombatants)
        if (combatant) OpponentMonsterPIDs.push_back(combatant->MonsterData->TID);
}

std::string TagTeamCombatSystem::BackgroundAtlas() const {
    const size_t mark = CombatBGAssetName.find("_bg");
    return mark == std::string::npos ? "" : std::string(CombatBGAssetName).replace(mark, 3, "_atlas");
}

engine::Routine TagTeamCombatSystem::LoadBackground() {
    if (!BackgroundTransform) co_return;
    if (!BackgroundAtlas().empty()) co_await SpriteAtlasLateBinder::Instance()->ForceLoadAtlasAsync(BackgroundAtlas());
    co_await ShowPlace(BackgroundTransform, CombatBGAssetName, CombatBGBundleName);
}

void TagTeamCombatSystem::ListenToBoard() {
    DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    BlocksDestroyed.Clear();
    if (!board || !board->GameBoardInstance) return;
    board->GameBoardInstance->BlocksDestroyedEvent.Clear();
    board->GameBoardInstance->BlocksDestroyedEvent.Add(
        this,
        [this](DropGameBoard*, const DropGameBoard::BlocksDestroyedArgs& e) { BlocksDestroyed[e.Type] += e.Count; });
}

void TagTeamCombatSystem::WireScreens() {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    if (Specials && Specials->SpecialButton)
        Specials->SpecialButton->Clicked.Add(this, &TagTeamCombatSystem::SpecialActivated);
    if (RoundBanner) RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, int(BattleData->Rounds.size()));
    for (const engine::Ref<DefeatScreen>& screen :
         {DefeatScreenComponent, engine::Ref<DefeatScreen>(SurrenderScreenComponent)})
        if (screen) screen->Initialise(CommonRewardTableName, RewardChest, *BattleData);
    ListenToBoard();
    if (SpeedUpToggle) SpeedUpToggle->Changed.Add(this, &TagTeamCombatSystem::ToggleBattleSpeed);
    if (BattleUICamera && !StateManager::IsNull()) {
        OldUICamera = StateManager::Instance()->CurrentUICamera;
        StateManager::Instance()->CurrentUICamera = BattleUICamera;
    }
    if (GameHelp) ExtensionMethods::LocaliseAllTexts(GameHelp);
    if (ConsumableActivationPanel) ConsumableActivationPanel->Initialise();
    if (ConsumableSelectPopup) ConsumableSelectPopup->Initialise();
    if (ConsumableIconControl)
        for (const auto& effect : user.GetEffectsByScope(PlayerEffect::EffectScope::Battle))
            if (effect->PlayerEffect()) ConsumableIconControl->ActivateIcon(*effect->PlayerEffect());
    if (CurrentModifierPanel) CurrentModifierPanel->PreloadDescriptionPrefabs();
    for (const auto& [button, side] : {std::pair(LeftPlayerCombatEffectButton, CombatOrientation::Left),
                                       std::pair(RightPlayerCombatEffectButton, CombatOrientation::Right)})
        if (button) button->Clicked.Add(this, [this, side = side] { ShowCurrentCombatModifiers(side); });

    const bool is_learning = user.CurrentBattleTier() == BattleTier::Normal &&
                             BattlesDataTable::GetLatestBattlePID(BattleTier::Normal) <= TutorialBattleIds;
    CanShowOptionButtons = !is_learning;
    SetShown(OptionButtons, CanShowOptionButtons);
}

void TagTeamCombatSystem::OnExitState(State::Battle, State::Type) {
    if (OldUICamera && !StateManager::IsNull()) StateManager::Instance()->CurrentUICamera = OldUICamera;
    if (CombatFlow) CombatFlow->CombatFlowCompleteEvent.RemoveAll(this);
    if (PlayerTeam) PlayerTeam->TeamTaggedEvent.RemoveAll(this);
    const DropCollectionSystem* board = DropCollectionSystem::TypedInstance();
    if (board && board->GameBoardInstance) board->GameBoardInstance->BlocksDestroyedEvent.RemoveAll(this);
    for (const auto& button : {LeftPlayerCombatEffectButton, RightPlayerCombatEffectButton})
        if (button) button->Clicked.RemoveAll();
    if (SpeedUpToggle) SpeedUpToggle->Changed.RemoveAll();
    if (Specials && Specials->SpecialButton) Specials->SpecialButton->Clicked.RemoveAll();
    if (ConsumableActivationPanel) ConsumableActivationPanel->Teardown();
    if (ConsumableSelectPopup) ConsumableSelectPopup->Teardown();
    if (RewardsDrawer) RewardsDrawer->TearDown();
    TearDownTeams();
    if (!BackgroundTransform || CombatBGAssetName.empty()) return;
    if (!BackgroundAtlas().empty()) SpriteAtlasLateBinder::Instance()->ForceUnloadAtlas(BackgroundAtlas());
    DataLoader::ReturnAsset(CombatBGAssetName, true, false, false);
}

void TagTeamCombatSystem::TearDownTeams() {
    for (TagTeam* team : {LeftTeam(), RightTeam()})
        if (team) team->TearDown();
}

engine::Object* TagTeamCombatSystem::GetLeftAnchor() const {
    return PlayerTeam ? PlayerTeam->GetObject() : nullptr;
}

engine::Object* TagTeamCombatSystem::GetRightAnchor() const {
    return OpponentTeam ? OpponentTeam->GetObject() : nullptr;
}

void TagTeamCombatSystem::HandleTeamTagged(TagTeam* sender, const TagTeam::TeamTagEventArgs& e) {
    TeamTagEvent.Raise(sender, e);
}

// ---- Rounds ----

bool TagTeamCombatSystem::SetNextRound() {
    const int rounds = int(BattleData->Rounds.size());
    if (++CurrentRoundIndex >= rounds) {
        ZXAudioManager::StopBattleMusic();
        return false;
    }
    if (RoundBanner) RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, rounds);
    if (PlayerTeam->KOBanner && PlayerTeam->KOBanner->Showing) PlayerTeam->KOBanner->HideKOBanner();
    return true;
}

engine::Routine TagTeamCombatSystem::PlayRoundBanner() {
    if (!RoundBanner) co_return;
    ZXAudioManager::PlayBattleMusic();
    RoundBanner->SetRoundNumber(CurrentRoundIndex + 1, int(BattleData->Rounds.size()));
    const bool is_first_against_player =
        CurrentRoundIndex == 0 && !BattleData->Rounds.empty() && BattleData->Rounds[0].DoEnemyCollection;
    co_await RoundBanner->PlayRoundBanner(is_first_against_player, BattleData->OpponentSprite,
                                          BattleData->BattleType == BattleType::Boss);
}

engine::Routine TagTeamCombatSystem::PlayBannerExit() {
    if (RoundBanner) co_await RoundBanner->PlayBannerExitAnimation();
}

// ---- Pause, speed, leaving ----

bool TagTeamCombatSystem::CanPause() const {
    const auto is_shown = [](const engine::Object* object) { return object && object->ActiveInHierarchy(); };
    if (!ScreenTransition::IsNull() && ScreenTransition::Instance()->IsTransitionActive()) return false;
    if (TypedCombatFlow && TypedCombatFlow->IsOver) return false;
    if (DefeatScreenComponent && is_shown(DefeatScreenComponent->GetObject())) return false;
    if (PostBattleScreen && is_shown(PostBattleScreen->Root)) return false;
    if (PlayerTeam && PlayerTeam->KOBanner && PlayerTeam->KOBanner->Showing) return false;
    if (is_shown(GameHelp)) return false;
    if (!TutorialSystem::IsNull() && TutorialSystem::Instance()->TutorialRunning()) return false;
    return DialogueSystem::IsNull() || !DialogueSystem::Instance()->IsRunning();
}

void TagTeamCombatSystem::Pause() {
    if (PauseScreen) ExtensionMethods::LocaliseAllTexts(PauseScreen);
    if (CurrentModifierPanel) CurrentModifierPanel->ShowPanel(false);
    CombatSystemBase::Pause();
}

void TagTeamCombatSystem::Unpause() {
    CombatSystemBase::Unpause();
    ToggleBattleSpeed(SpeedUpToggle && SpeedUpToggle->IsOn());
}

void TagTeamCombatSystem::ToggleBattleSpeed(bool speedUp) {
    CombatSystemBase::ToggleBattleSpeed(speedUp);
    if (!BattleLoader::IsNull() && BattleLoader::Instance()->IsPostBattleInitialized) SetSpeedUpEnable(speedUp);
}

void TagTeamCombatSystem::TryEndBattle() {
    if (SurrenderScreenComponent)
        SurrenderScreenComponent->GetObject()->SetActive(true);
    else
        EndBattle();
}

void TagTeamCombatSystem::HideSurrenderScreen() {
    if (SurrenderScreenComponent) SurrenderScreenComponent->GetObject()->SetActive(false);
}

void TagTeamCombatSystem::EndBattle() {
    if (SurrenderScreenComponent) SurrenderScreenComponent->IsSurrenderPressed = true;
    HideSurrenderScreen();
    SetShown(PauseScreen, false);
    if (TypedCombatFlow) TypedCombatFlow->EndBattle();
}

// ---- What lies over the fight ----

void TagTeamCombatSystem::ShowModifiers(const CombatantBase* combatant) {
    if (!CurrentModifierPanel) return;
    if (combatant) {
        const auto* recipient = dynamic_cast<const IComModifierRecipientBase*>(combatant);
        CurrentModifierPanel->AddModifierDescriptions(
            CombatEffectResolver::Instance()->GetAllCurrentLifetimeModifiers(recipient));
        CurrentModifierPanel->SetCombatant(combatant->MonsterData, combatant->PlayerTeam);
    } else {
        CurrentModifierPanel->AddModifierDescriptions({});
    }
    CurrentModifierPanel->ShowPanel(true);
}

void TagTeamCombatSystem::ShowCurrentCombatModifiers(CombatOrientation orientation) {
    const TagTeam* team = orientation == CombatOrientation::Left    ? LeftTeam()
                          : orientation == CombatOrientation::Right ? RightTeam()
                                                                    : nullptr;
    ShowModifiers(team ? team->CurrentCombatant.Get() : nullptr);
}

void TagTeamCombatSystem::ShowSelectedCombatModifiers(CombatantBase* combatantBase) {
    ShowModifiers(combatantBase);
}

void TagTeamCombatSystem::ShowGameHelp() {
    if (GameHelpScroll) GameHelpScroll->SetNormalizedPosition({0, 1});
    SetShown(GameHelp, true);
}

void TagTeamCombatSystem::HideGameHelp() {
    SetShown(GameHelp, false);
}

void TagTeamCombatSystem::ShowElementGuidePopup() {
    SetShown(ElementGuidePopup, true);
    PlayBattleSound(SoundEvent::Tooltip);
    ElementGuideOpened.Raise();
}

void TagTeamCombatSystem::HideElementGuidePopup() {
    if (!ElementGuidePopup || !ElementGuidePopup->ActiveSelf()) return;
    ElementGuidePopup->SetActive(false);
    ElementGuideClosed.Raise();
}

void TagTeamCombatSystem::SetAutoPlayToggleEnabled(bool enabled) {
    if (AutoPlayToggle) AutoPlayToggle->SetInteractable(enabled);
}

void TagTeamCombatSystem::SetSpeedToggleEnabled(bool enabled) {
    if (SpeedUpToggle) SpeedUpToggle->SetInteractable(enabled);
}

void TagTeamCombatSystem::AutoplayInteractable(bool interactable) {
    if (!AutoPlayToggle) return;
    if (auto* button = AutoPlayToggle->GetObject()->Get<AutoPlayButton>()) button->Interactable(interactable);
}

bool TagTeamCombatSystem::IsLoaded() const {
    return BattleLoader::IsNull() || BattleLoader::Instance()->IsPostBattleInitialized;
}

void TagTeamCombatSystem::SetConsumablesEnabled(bool enabled) {
    if (ConsumableActivationPanel) ConsumableActivationPanel->SetEnabled(enabled);
}

}  // namespace game

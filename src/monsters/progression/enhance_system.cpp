#include "monsters/progression/enhance_system.h"

#include <utility>

#include "combat/hud/combat_visual_fx_system.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/layer/badges.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/records/user_data.h"
#include "data/rules/prices.h"
#include "engine/actor/effects.h"
#include "engine/anim/motion.h"
#include "engine/anim/skeleton.h"
#include "map/map_manager.h"
#include "monsters/collection/monster_collection_system.h"
#include "monsters/progression/enhance_content.h"
#include "navigation/state_manager.h"
#include "navigation/state_root_component.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "shop/missing_money.h"
#include "shop/shop_user_interface.h"
#include "ui/popups/information_pop_up.h"
#include "ui/zx_audio_manager.h"

namespace game {

using engine::Routine;
namespace Motion = engine::Motion;

SYSTEM(EnhanceSystem)

namespace {

int Held(ElementType stones) {
    return DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::ManaStone,
                                                                ContentManaStoneData::GetManaStonePID(stones));
}

// Returns the creature that the player chose at the start. The screen shows it by default, for example in a tutorial.
std::shared_ptr<MonsterData> FirstMonster() {
    const auto first = MonsterCollection::Instance()->GetMonsterData(0);
    return first ? first : MonsterCollection::Instance()->GetMonsterDataByIndex(0);
}

// Animates a number on the screen, from the old value to a higher one.
void CountUp(const engine::Ref<engine::Text>& text, int from, int to) {
    if (!text || from >= to) return;
    Motion::Tween(text, "count", {0.5f, engine::Ease::Out}, [text, from, to](float way) {
        if (text) text->SetContent(WriteCount(from + int(float(to - from) * way)));
    });
}

}  // namespace

bool EnhanceSystem::CanBeginToGrow() {
    const auto first = FirstMonster();
    return first && first->Level == 1 && first->CanLevelNow();
}

void EnhanceSystem::SetTargetMonster(std::shared_ptr<MonsterData> monster, bool refreshLockState) {
    is_target_set_ |= refreshLockState;  // refreshLockState is false for a newer record of the same creature
    const bool is_shown = ContentComponent && ContentComponent->GetObject()->ActiveSelf();
    const bool is_other = is_shown && monster && TargetMonster && monster->MUID != *TargetMonster->MUID;
    if (is_other) {
        SendLock();
        EndGrowth();
    }
    TargetMonster = std::move(monster);
    TargetMonsterContent = TargetMonster ? TargetMonster->BaseData : nullptr;
    if (!TargetMonster) return;
    if (StateManager::IsState<State::Enhance>()) StateManager::SetPage(TargetMonster->MUID);
    if (refreshLockState)
        RememberLock();
    else
        TargetMonster->InitData->IsLocked = ChangeLockState;
    if (is_other) Refresh();
}

// ---- Opening and closing ----

Routine EnhanceSystem::LoadStateData() {
    ContentComponent = ScreenContent<EnhanceContent>(State::Enhance());
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
    StashClaimed.Add(this, [this] {  // the player may have received stones
        if (!StateManager::IsState<State::Enhance>()) return;
        const int wanted = CurrentProjectedLevel;
        ShowEnhanceUI(false);
        if (CurrentProjectedLevel < wanted) Project(wanted);
    });
    co_return;
}

Routine EnhanceSystem::UnloadStateData() {
    StashClaimed.RemoveAll(this);
    ContentComponent = nullptr;
    if (!MonsterFactory::IsNull()) MonsterFactory::Instance()->ClearUnreferencedMonsters();
    co_return;
}

void EnhanceSystem::OnEnterState(State::Enhance, State::Type previousState) {
    // A player who came from a battle still counts as such after a visit to the screen for upgrades or to the market.
    const bool comes_back = previousState == State::Upgrade() || previousState == State::Shop();
    comes_from_battle_ = previousState == State::Battle() || (comes_from_battle_ && comes_back);
    // Prefer the creature that OpenFor has sent, then the one from SetTargetMonster, then the one that "back" leads to.
    if (auto sent = std::exchange(MonsterCollectionSystem::Instance()->Target, nullptr))
        SetTargetMonster(std::move(sent), true);
    else if (const auto last = MonsterCollection::Instance()->GetMonsterData(StateManager::Page());
             last && !is_target_set_)
        SetTargetMonster(last, true);
    // If no creature was set for this visit, show the one of the last visit, except to players who come from the map.
    // Its record may have been replaced since then.
    const bool keeps_target = TargetMonster && (is_target_set_ || previousState != State::Map());
    const auto current = keeps_target ? MonsterCollection::Instance()->GetMonsterData(TargetMonster->MUID) : nullptr;
    SetTargetMonster(current ? current : FirstMonster(), true);
    Refresh();
}

void EnhanceSystem::OnExitState(State::Enhance, State::Type) {
    SendLock();
    ResetDraftTargets();
    EndGrowth();
    model_.Stop();
    UnloadMonster();
    SwitchLeaders();
    MonsterCollectionSystem::Instance()->Target = nullptr;  // set by OpenFor, if it was called on this very screen
    if (ContentComponent) ContentComponent->GetObject()->SetActive(false);
    ShowStoneBars(false, ElementType::All, false);
    SetBadge(IGNType::MonsterCanLevel, false);
    is_target_set_ = false;
}

// ---- Gaining levels ----

UtilityMethods::LevelPrice EnhanceSystem::Price() const {
    return UtilityMethods::GetLevelUpPrice(*TargetMonster->InitData,
                                           std::max(CurrentProjectedLevel, TargetMonster->Level + 1));
}

EnhanceSystem::Stones EnhanceSystem::ElementStones() const {
    return {Held(TargetMonster->Element), Price().ElementStones};
}

EnhanceSystem::Stones EnhanceSystem::WildStones() const {
    return {Held(ElementType::All), Price().OddStones};
}

void EnhanceSystem::EnhancePressed() {
    if (!TargetMonster || TargetMonster->IsAtMaxLevel() || TargetMonster->IsAtMaxLevelForGrade()) return;
    EndGrowth();
    if (StateManager::IsChangingState()) return;
    if (!HasEnoughStones())
        return InformationPopUp::ShowInfoPopUp("LOC_NOT_ENOUGH_STONES_HEADER", "LOC_NOT_EONUGH_STONES_BODY_BATTLE",
                                               InformationType::Negative);
    if (!OfferMissingCurrency({ZXObjectType::SoftCurrency, Price().Coins}, this, [this] { EnhancePressed(); }))
        DoLevelUp();
}

// Each level is a request of its own, with its own price. The reply to each one triggers the next.
void EnhanceSystem::DoLevelUp() {
    before_growth_ = TargetMonster;
    wanted_level_ = CurrentProjectedLevel;
    ServerWait::Show();
    LevelUpBegin.Raise();
    AskForLevel();
}

void EnhanceSystem::AskForLevel() {
    Dispatcher::Send(MLevelUp::CMsg{.UserID = OrvaneAccounts::UserID(),
                                    .MonsterID = TargetMonster->MUID,
                                    .CurrentLevel = TargetMonster->Level,
                                    .DesiredLevel = TargetMonster->Level + 1,
                                    .Rarity = TargetMonster->Rarity,
                                    .Grade = int(*TargetMonster->Grade)});
}

// Replaces the creature's record with the one from the server. Returns null if that can't be read.
std::shared_ptr<MonsterData> EnhanceSystem::TakeOver(const std::string& record) {
    const std::shared_ptr<MonsterInitData> changed = RecordFromJson<MonsterInitData>(record);
    if (!changed) return nullptr;
    // The server may not know yet that the player has just locked or unlocked the creature.
    if (const auto before = MonsterCollection::Instance()->GetMonsterData(changed->mid))
        changed->IsLocked = *before->InitData->IsLocked;
    const int muid = MonsterCollection::Instance()->ReplaceMonsterData(changed);
    const auto monster = MonsterCollection::Instance()->GetMonsterData(muid);
    if (monster && TargetMonster && TargetMonster->MUID == muid) {
        ChangeLockState = changed->IsLocked;
        SetTargetMonster(monster, false);
    }
    return monster;
}

Routine EnhanceSystem::Handle(MLevelUp::SMsg reply) {
    RewardReceiver::ApplyRewards(reply.Results);
    const bool has_grown = TakeOver(reply.NewInitData) != nullptr;
    const auto is_here = [this] { return ContentComponent && StateManager::IsState<State::Enhance>(); };
    if (has_grown && is_here()) {
        if (TargetMonster->Level < wanted_level_) co_return AskForLevel();
        co_await engine::Until([&] { return !is_here() || ContentComponent->TargetMonsterObject; });
        if (is_here()) growth_ = StartFor(this, Grow(before_growth_ ? before_growth_ : TargetMonster));
    }
    ServerWait::Hide();
}

// Shows the new level: stones fly to the creature, it hops, and its numbers count up.
Routine EnhanceSystem::Grow(std::shared_ptr<MonsterData> before) {
    const engine::Ref<EnhanceContent> content = ContentComponent;
    if (content->Stones) content->Stones->FlyTo(content->TargetMonsterRoot);
    ZXAudioManager::PlayOneShot(SoundEvent::MonsterLevelUp);
    SetShown(content->LevelUpFX, true);
    if (content->StatIncreaseAnimator) content->StatIncreaseAnimator->Play("stat_changes_levelup");
    Hop();
    ShowEnhanceUI(false);
    for (const auto& value :
         {content->Attack, content->Ability, content->Health, content->Rating, content->RatingInSpecial})
        if (auto* animator = value ? value->Get<engine::Animator>() : nullptr) animator->Trigger("Update");
    CountUp(content->Attack, before->Attack, TargetMonster->Attack);
    CountUp(content->Health, before->Health, TargetMonster->Health);
    CountUp(content->Rating, before->Rating, TargetMonster->Rating);
    // LevelUpEnd can start a tutorial, which must not cover the animation.
    if (content->LevelUpFX)
        co_await engine::Play(content->LevelUpFX->Get<engine::Animator>(), "LevelUp",
                              content->LevelUpFX->Get<EnhanceAnimator>());
    LevelUpEnd.Raise();
}

// Stops the animation. The creature has gained its level even so, and LevelUpEnd must be raised.
void EnhanceSystem::EndGrowth() {
    if (!growth_) return;
    growth_.Stop();
    LevelUpEnd.Raise();
}

void EnhanceSystem::Hop() {
    if (!ContentComponent || !ContentComponent->TargetMonsterObject) return;
    auto* actor = ContentComponent->TargetMonsterObject->GetInChildren<engine::Skeleton>(true);
    if (!actor) return;
    actor->Set("hop");
    actor->Queue("idle", true);
}

// ---- More stones ----

void EnhanceSystem::NotEnoughManaStonesButtonPressed() {
    if (!TargetMonster || HasEnoughStones()) return;
    if (ResourceNodeID != -1) return GotoTokensPressed();
    ShopUserInterface::Instance()->QueuedShopSection = ShopSection::WildTokens;
    StateManager::ChangeState<State::Shop>();
}

// ---- Runes ----

Routine EnhanceSystem::Handle(MEquipRune::SMsg reply) {
    ServerWait::Hide();
    RewardReceiver::ApplyRewards(reply.Results);
    const auto monster = TakeOver(reply.NewInitData);
    if (!monster) co_return;
    if (StateManager::IsState<State::Enhance>()) ShowEnhanceUI(false);
    AnalyticsSystem::TrackRuneEquip(monster->TID, reply.EquippedRune, reply.EquippedRune != 0);
    EquipEnd.Raise();
    ZXAudioManager::PlayOneShot(SoundEvent::EquipRune);
}

}  // namespace game

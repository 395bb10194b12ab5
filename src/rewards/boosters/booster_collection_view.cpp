#include "rewards/boosters/booster_collection_view.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/items.h"
#include "data/layer/data_layer.h"
#include "data/layer/reward_receiver.h"
#include "data/layer/stash.h"
#include "data/records/user_booster_data.h"
#include "data/rules/shop_rules.h"
#include "engine/core/clock.h"
#include "navigation/state_root_component.h"
#include "online/analytics_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/boosters/booster_content.h"
#include "ui/zx_audio_manager.h"

using engine::Routine;

namespace game {

SYSTEM(BoosterCollectionView)

// ---- The screen ----

Routine BoosterCollectionView::LoadStateData() {
    ContentComponent = ScreenContent<BoosterContent>(State::BoosterCollection());
    if (!ContentComponent) co_return;
    ContentComponent->Initialize();
    ContentComponent->Close();
    // The stash may have contained boosters: these can now be used instead of bought.
    StashClaimed.Add(this, [this] { ContentComponent->AvailableSection->RefreshList(); });
}

Routine BoosterCollectionView::UnloadStateData() {
    StashClaimed.RemoveAll(this);
    if (ContentComponent) ContentComponent->ClearTimer();
    ContentComponent = nullptr;
    co_return;
}

void BoosterCollectionView::OnEnterState(State::BoosterCollection, State::Type) {
    if (ContentComponent) ContentComponent->ShowContent();
}
void BoosterCollectionView::OnExitState(State::BoosterCollection, State::Type) {
    if (ContentComponent) ContentComponent->Close();
}

// ---- Starting and ending boosters ----

// Asks the server to end boosters that have run out, even if their screen isn't open. Repeats that every second until
// the server has done it.
void BoosterCollectionView::Update() {
    if (engine::Clock::RealNow() < next_look_ || DataLayer::IsNull() ||
        !DataLayer::Instance()->DataLoadFinished<UserBoosterData>())
        return;
    next_look_ = engine::Clock::RealNow() + 1;
    const UserBoosterData& boosters = *DataLayer::Instance()->UserBoosterData;
    std::vector<unsigned> over;
    for (const auto& [pid, booster] : boosters.ActiveBoosters)
        if (!boosters.IsBoosterActivated(pid)) over.push_back(pid);
    for (const unsigned pid : over)
        Dispatcher::Send(MUserDeactivateBooster::CMsg{.UserID = OrvaneAccounts::UserID(), .BoosterPID = pid});
}

// Adds an active booster that ends when the server says so, however long the reply took. Replaces an earlier booster of
// the same kind, which has run out.
static void StoreActiveBooster(unsigned pid, double expires) {
    UserBoosterData& boosters = *DataLayer::Instance()->UserBoosterData;
    boosters.RemoveActiveBooster(pid);
    boosters.AddActiveBooster(pid);
    boosters.ActiveBoosters[pid].ExpirationTime = expires;
}

Routine BoosterCollectionView::Handle(MUserActivateBooster::SMsg reply) {
    ServerWait::Hide();
    if (!reply.Success) co_return;
    const unsigned pid = reply.BoosterRewardData.ObjectId;
    RewardReceiver::ApplyReward(reply.BoosterRewardData);
    StoreActiveBooster(pid, reply.ExpirationTime);
    if (ContentComponent) ContentComponent->OnActivateBoosterItem(pid);
    OnBoosterActivated.Raise(UtilityMethods::GetBoosterType(pid));
    ZXAudioManager::PlayOneShot(SoundEvent::BoosterOn);
    AnalyticsSystem::TrackBooster(pid);
}

void BoosterCollectionView::OnPurchaseBooster(unsigned boosterPID, double expires) {
    StoreActiveBooster(boosterPID, expires);
    if (ContentComponent) ContentComponent->OnPurchaseBooster(boosterPID);
    OnBoosterActivated.Raise(UtilityMethods::GetBoosterType(boosterPID));
    ZXAudioManager::PlayOneShot(SoundEvent::BoosterOn);
    AnalyticsSystem::TrackBooster(boosterPID);
}

Routine BoosterCollectionView::Handle(MUserDeactivateBooster::SMsg reply) {
    if (!reply.Success) co_return;
    End(reply.BoosterPID);
    ZXAudioManager::PlayOneShot(SoundEvent::BoosterOff);
}

Routine BoosterCollectionView::Handle(MUserDeactivateBoosterCheat::SMsg reply) {
    if (reply.Success) End(reply.BoosterPID);
    co_return;
}

// The player may have left the screen meanwhile, so this works without ContentComponent.
void BoosterCollectionView::End(unsigned boosterPID) {
    DataLayer::Instance()->UserBoosterData->RemoveActiveBooster(boosterPID);
    if (ContentComponent) ContentComponent->OnDeactivateBoosterItem(boosterPID);
    if (const auto* booster = ContentLayer::GetDataObject<ContentBoosterData>(boosterPID))
        OnBoosterDeactivated.Raise(booster->Type);
}

}  // namespace game

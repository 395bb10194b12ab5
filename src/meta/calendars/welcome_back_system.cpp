#include "meta/calendars/welcome_back_system.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"
#include "data/rules/feature_controller.h"
#include "frame/auto_open_state_system.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_reward_card.h"
#include "rewards/chests/chest_system.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(WelcomeBackSystem)

bool WelcomeBackSystem::DoWelecome() const {
    const std::vector<double>& launches = *DataLayer::Instance()->UserGameData->LaunchTimes;
    return launches.size() > 1 && FeatureController::IsFeatureUnlocked(Feature::Hub) && !RewardGivenThisSession &&
           launches[1] - launches[0] >= Global::GConfig->WelcomeBackConfig.MinimumTime;
}

bool WelcomeBackSystem::AutoOpen() {
    if (!ui || !DoWelecome()) return false;
    ShowWelecomBack();
    return true;
}

void WelcomeBackSystem::ShowWelecomBack() {
    ServerWait::Show();
    Dispatcher::Send(MUserWelcomeBack::CMsg{.UserID = OrvaneAccounts::UserID()});
}

engine::Routine WelcomeBackSystem::Handle(MUserWelcomeBack::SMsg reply) {
    ServerWait::Hide();
    RewardGivenThisSession = true;
    if (!ui) co_return;
    rewardRoot->DestroyChildren();
    ChestSystem::Instance()->GenerateCardsFromRewards(reply.Rewards, rewardRoot.Get(), {.NonChestReveal = true});
    ui->Open();
    ZXAudioManager::PlayOneShot(SoundEvent::PopupInfo);
    ZXAudioManager::PlayOneShot(SoundEvent::AchievementReward);
}

void WelcomeBackSystem::Close() {
    ui->Close();
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    AutoOpenStateSystem::Instance()->FinishCurrentOpenedScreen(this, true);
}

}  // namespace game

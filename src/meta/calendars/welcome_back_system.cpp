#include "meta/calendars/welcome_back_system.h"

#include "content/config/global_config.h"
#include "content/global.h"
#include "data/layer/data_layer.h"
#include "data/rules/feature_controller.h"
#include "engine/base/text.h"
#include "engine/ui/deliberate.h"
#include "frame/auto_open_state_system.h"
#include "online/clock/timer_manager.h"
#include "online/orvane_accounts.h"
#include "online/server_wait.h"
#include "rewards/chests/chest_system.h"
#include "ui/zx_audio_manager.h"

namespace game {

SYSTEM(WelcomeBackSystem)

bool WelcomeBackSystem::DoWelecome() const {
    const UserData& user = *DataLayer::Instance()->UserGameData;
    const std::vector<double>& launches = *user.LaunchTimes;
    if (launches.size() < 2 || RewardGivenThisSession || !FeatureController::IsFeatureUnlocked(Feature::Hub))
        return false;
    const std::string* greeted = user.GenericDataValues.Find("WelcomeBack");  // launch time at the last greeting
    return launches[1] - launches[0] >= Global::GConfig->WelcomeBackConfig.MinimumTime &&
           !(greeted && *greeted == engine::ToText(launches[1]));
}

// If the game was left open overnight, reports the first input of the new day, which counts as a launch. But a greeting
// that is due comes first: the server only keeps the last two launch times, so another one would hide the long absence.
void WelcomeBackSystem::Update() {
    if (!engine::Input::HasPlayerJustActed() || !DataLayer::UserDataInitialised || DoWelecome()) return;
    const double today = TimerManager::StartOfDay();
    const std::vector<double>& launches = *DataLayer::Instance()->UserGameData->LaunchTimes;
    if (std::exchange(noted_day_, today) == today || launches.empty() || launches.back() >= today) return;
    Dispatcher::Send(MUserPlaysToday::CMsg{.UserID = OrvaneAccounts::UserID()});
}

engine::Routine WelcomeBackSystem::Handle(MUserPlaysToday::SMsg reply) {
    DataLayer::Instance()->UserGameData->LaunchTimes = reply.LaunchTimes;
    RewardGivenThisSession = false;
    if (DoWelecome()) AutoOpenStateSystem::Instance()->Add(this);  // the game was left open during a long absence
    co_return;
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

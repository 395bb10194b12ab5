/*
 * Turns a tap into a question, and a confirmed question into a journey. The gesture is registered
 * only between OnEnable and OnDisable. TravelToNode makes all the checks and opens the pop-up;
 * ConfirmTravel runs as its answer and checks nothing again.
 */
#include "map/hud/cave_crawler.h"

#include "data/records/user_data.h"
#include "data/rules/lookup.h"
#include "frame/pop_up_handler.h"
#include "map/map_manager.h"
#include "navigation/state_manager.h"
#include "shop/purchase_confirmation.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(CaveCrawler)

void CaveCrawler::OnEnable() {
    // The gesture is made once and kept while the signpost is disabled. Adding the listener at
    // each enabling would answer one tap with several questions.
    if (!tap_) {
        tap_ = std::make_unique<engine::TapGesture>();
        tap_->BindTo(GetObject());
        tap_->Changed.Add(this, &CaveCrawler::TravelToNode);
    }
    engine::Gestures::Add(*tap_);
}

void CaveCrawler::OnDisable() {
    engine::Gestures::Remove(*tap_);
}

void CaveCrawler::TravelToNode(const engine::Gesture& gesture) {
    if (gesture.State() != engine::GestureState::Ended || TargetNode == -1 || !StateManager::IsState<State::Map>())
        return;
    // The signpost does nothing until the player has reached its target at the current difficulty.
    const UserData& user = *UtilityMethods::User();
    // The bits count from 0 and the PIDs from 1: target 41 reads bit 40.
    if (!user.GetBattleProgressBit(TargetNode - 1, user.CurrentBattleTier(), true)) return;
    PurchaseConfirmation* question = PopUpHandler::Instance()->RequestPopUp(
        PopUpHandler::PopUpType::BasicConfirmation, "LOC_CAVE_CRAWLER_TITLE",
        TravelToNextChapter ? "LOC_CRAWLER_NEXT_CHAPTER" : "LOC_CRAWLER_PREVIOUS_CHAPTER", "LOC_GENERIC_UI_CONFIRM");
    // Without a pop-up there is no journey, but the tap still sounds.
    if (question) question->WhenAnswered(this, [this] { ConfirmTravel(); });
    ZXAudioManager::PlayOneShot(SoundEvent::BtnMenuTab);
}

void CaveCrawler::ConfirmTravel() {
    MapManager::Instance()->TravelToNode(TargetNode);
    ZXAudioManager::PlayOneShot(SoundEvent::CaveCrawler);
}

}  // namespace game

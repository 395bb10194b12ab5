/*
 * Runs the reveal of a won creature as steps on a timeline. In each frame the director adds the
 * elapsed time and gives its tracks their turn, and the tracks call into an EggReward, which
 * pauses, moves or resumes the director in return. Initialise has to come first: it shows either
 * the root for a new species or the one for a known species, and the later steps read that choice
 * from whether NewRevealRoot is active.
 */
#include "monsters/hatch/egg_reward.h"

#include "combat/hud/combat_visual_fx_system.h"
#include "content/catalogue/monsters.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_data.h"
#include "engine/core/clock.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(SequenceDirector, EggReward, EggRewardAnimRoot, EggRewardActivationTrack, EggRewardTrack,
         EggRewardDeactivationTrack)

void SequenceDirector::Update() {
    if (is_paused_) return;
    time_ += engine::Clock::Delta();
    for (SequenceTrack* track : GetObject()->GetAll<SequenceTrack>()) {
        // A track may have paused the scene earlier in this loop; the remaining tracks must then
        // wait too.
        if (is_paused_) return;
        // The span includes its start but not its end: with Start 1 and Duration 2, a track is
        // active from 1 up to just below 3. time_ is read anew for each track, so a jump made by
        // one counts at once for those after it.
        track->Process(*this, time_ >= track->Start && time_ < track->End());
    }
}

engine::Routine EggReward::Initialise(std::shared_ptr<MonsterInitData> initData) {
    MonsterData = initData ? initData->Content() : nullptr;
    if (!MonsterData) co_return;
    const bool is_new = !DataLayer::Instance()->UserGameData->encyclopediaOwned->GetBit(int(MonsterData->PID));
    SetShown(NewRevealRoot, is_new);
    SetShown(ExisitingRevealRoot, !is_new);
    MonsterFactory& monsters = *MonsterFactory::Instance();
    for (const auto& image : {NewRevealMonsterImage, ExisitingRevealMonsterImage})
        SetPicture(image, monsters.GetMonsterSprite(*MonsterData));
    // A known species needs no model, so MonsterObject and MonsterSoundData stay null, and PlaySFX
    // and OnDestroy do nothing.
    if (!is_new) co_return;
    MonsterObject = co_await MonsterFactory::LoadMonsterModelForUIContentDataAsync(
        MonsterData, MonsterRoot, {.scaleFactor = 480, .dynamicScale = true});
    MonsterSoundData = MonsterObject ? MonsterObject->GetInChildren<CombatSoundData>(true) : nullptr;
    if (MonsterSoundData) MonsterSoundData->Initialise();
}

void EggReward::BeginClip(SequenceDirector& director, double end) {
    OwningDirector = &director;
    clip_end_ = end;
}

void EggReward::ActivateEggReveal() {
    if (!GetObject()->ActiveInHierarchy()) return OwningDirector->SetTime(clip_end_);  // hidden: skip the reveal
    // For a known species the scene runs on without a pause.
    if (!NewRevealRoot || !NewRevealRoot->ActiveSelf()) return;
    ActivatedEvent.Raise();
    SetShown(NewRevealAnimRoot, true);
    OwningDirector->Pause();
}

void EggReward::DeactivateEggReveal() {
    if (!NewRevealRoot || !NewRevealRoot->ActiveSelf()) return;
    DeactivatedEvent.Raise();
    if (OwningDirector) {
        // Without this jump the time would still lie within the activation clip. If that clip
        // spans 1 to 3 and the scene paused at 1.01, it goes on from 3.
        OwningDirector->SetTime(clip_end_);
        OwningDirector->Resume();
    }
    ForceEnd();
}

void EggReward::PlayRevealAnim() {
    // Level 3 plays EggReveal3; a level outside 1 to 5, such as 7, plays EggReveal0.
    const int level = RarityLevel >= 1 && RarityLevel <= 5 ? RarityLevel : 0;
    if (AnimatorComponent) AnimatorComponent->Play("EggReveal" + std::to_string(level));
}

void EggReward::CheckJump() {
    if (GetObject()->ActiveInHierarchy() && OwningDirector && OwningDirector->Time() > clip_end_) ForceEnd();
}

// CheckJump calls this in every frame after the clip, so it must only set fixed values that can be
// set repeatedly.
void EggReward::ForceEnd() {
    SetShown(NewRevealMonsterImage, true);
    if (NewRevealMonsterImage && NewRevealMonsterImage->GetObject()->Parent())
        NewRevealMonsterImage->GetObject()->Parent()->SetActive(true);
    SetShown(NewRevealEggImage, false);
    SetShown(ExisitingRevealEggImage, false);
    SetShown(NewEggHolder, true);
    if (NewEggHolder) {
        NewEggHolder->SetLocalPosition({});
        NewEggHolder->SetLocalScale({1, 1, 1});
    }
    SetShown(NewRevealAnimRoot, false);
}

void EggReward::OnDestroy() {
    if (MonsterObject && !MonsterFactory::IsNull())
        MonsterFactory::Instance()->UnloadMonsterModel(MonsterObject.Get(), true);
}

void EggRewardAnimRoot::PlaySFX() {
    if (Parent && Parent->MonsterSoundData)
        ZXAudioManager::PlayMonsterSound(Parent->MonsterSoundData->GoingVictorious, true);
}

// ---- Tracks ----

void EggRewardActivationTrack::Process(SequenceDirector& director, bool is_active) {
    if (!Reward) return;
    // Must precede the calls below, which use the director and the clip's end.
    if (!std::exchange(has_begun_, true)) Reward->BeginClip(director, End());
    if (!is_active)
        Reward->CheckJump();
    else if (TriggerOnce())
        Reward->ActivateEggReveal();
}

void EggRewardTrack::Process(SequenceDirector&, bool is_active) {
    if (Reward && is_active && TriggerOnce()) Reward->PlayRevealAnim();
}

void EggRewardDeactivationTrack::Process(SequenceDirector&, bool is_active) {
    if (Reward && is_active && TriggerOnce()) Reward->DeactivateEggReveal();
}

}  // namespace game

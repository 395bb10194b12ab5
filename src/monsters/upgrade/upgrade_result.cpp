/*
 * Plays what the player sees after an upgrade or a try for a boost, and then the page with the
 * things that the helpers leave. SetInitialData comes first: it keeps the creature as it was, and
 * the helpers, and fills the second page. TriggerUpgradeAnimation then brings the new data, resets
 * the scene and starts Run, which loads the model and plays either Rise or Fail. Two flags,
 * is_ready_ and has_more_, decide whether Continue ignores a tap, turns the page or closes and
 * hands control back to UpgradeSystem.
 */
#include "monsters/upgrade/upgrade_result.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/layer/reward_receiver.h"
#include "data/monsters/monster_factory.h"
#include "data/monsters/promotion.h"
#include "data/rules/descriptions.h"
#include "engine/actor/effects.h"
#include "engine/anim/motion.h"
#include "engine/anim/particles.h"
#include "engine/base/number.h"
#include "engine/base/text.h"
#include "engine/ui/letters.h"
#include "monsters/upgrade/upgrade_confirmation.h"
#include "monsters/upgrade/upgrade_system.h"
#include "monsters/view/monster_info_panel.h"
#include "rewards/chests/chest_reward_card.h"
#include "ui/hud/fly.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(UpgradeUnlockResult)
REGISTER(UpgradeAnimationHandler)

using engine::Async;
using engine::Ease;
using engine::Image;
using engine::Object;
using engine::Ref;
using engine::Routine;
using engine::Seconds;
namespace Motion = engine::Motion;

// ---- The second page ----

void UpgradeUnlockResult::Initialise(const MonsterData& monster,
                                     const std::vector<std::shared_ptr<MonsterData>>& materials) {
    // A creature that can be boosted keeps its grade, so it gets an empty set of unlocks. For the
    // others the unlocks come from comparing the creature with a forecast of itself after the
    // upgrade, because the server hasn't answered yet.
    const MonsterUpgradeDataTable& grades = *MonsterUpgradeDataTable::Instance();
    const auto unlocks = grades.CanBeBoosted(*monster.InitData, monster.Rarity)
                             ? UpgradeChanges::Unlocks()
                             : UpgradeChanges::GetUnlocks(monster, *UpgradeChanges::AfterUpgrade(monster));
    SetShown(RuneUnlocked, unlocks.rune);
    SetShown(AbilityUnlocked, unlocks.ability);
    if (unlocks.ability) {
        // The new grade isn't known from the server at this point, so it is taken as one above the
        // present one. The highest ability number of that grade is passed on: if the grade allows
        // 2 abilities, number 2 is described.
        const MonsterGrade next = MonsterGrade(int(*monster.Grade) + 1);
        SetUnlockedAbility(monster, next, grades.GetMaxAbilitesForGrade(next));
    }
    std::vector<std::shared_ptr<MonsterInitData>> records;
    for (const auto& material : materials) records.push_back(material->InitData);
    std::vector<RewardData> things = RewardReceiver::MergeRewardsByObjectID(UtilityMethods::GetHelperRefunds(records));
    // Entries without a quantity must go before the cards are filled. Otherwise they would take up
    // a card, count towards the extra things and keep the second page from being skipped.
    std::erase_if(things, [](const RewardData& thing) { return thing.Quantity <= 0; });
    std::ranges::stable_sort(things, {}, &RewardData::RewardType);  // stones come before runes
    for (size_t i = 0; i < RefundedThings.size(); ++i) {
        SetShown(RefundedThings[i], i < things.size());
        if (i < things.size()) RefundedThings[i]->PopulateRewardCard(things[i], false, false);
    }
    // The casts matter, since unsigned sizes would wrap below zero. With 5 cards, 7 things give 2
    // and the text "2+"; 3 things give -2, and the counter stays hidden.
    const int more = int(things.size()) - int(RefundedThings.size());
    SetShown(ExtraRunes, more > 0);
    SetWords(ExtraRunesText, std::to_string(more) + "+");
    SetShown(RefundParent, !things.empty());
    HasUnlocked = unlocks.rune || unlocks.ability;
    CanBeSkipped = things.empty();
}

// If no skill has this number, the text keeps the words it had.
void UpgradeUnlockResult::SetUnlockedAbility(const MonsterData& data, MonsterGrade newGrade, int abilityIndex) {
    if (const auto* skill = UpgradeChanges::FindSkill(*data.BaseData, abilityIndex))
        SetWords(UnlockedAbilityDesc, Localise("LOC_UPGRADE_NEW_SKILL", SkillSentence(*skill, int(newGrade))));
}

// ---- The animation ----

void Glow(const Ref<Object>& light, float alpha, Motion::Timing timing) {
    // Both a missing light and an object without an image are accepted, and nothing happens then.
    const Ref<Image> image = light ? light->Get<Image>() : nullptr;
    if (image) Motion::Change(image, &Image::Color, &Image::SetColor, image->Color().WithAlpha(alpha), timing);
}

namespace {

constexpr float kApart = 210, kLine = -330;  // the distance between two helpers; the y position of all
constexpr float kHeart = 130;                // the y position at which the helpers' light reaches the creature

// Centres the row on x = 0. Three helpers stand at -210, 0 and 210, two at -105 and 105. The count
// must be at least 1, because count - 1 is unsigned.
float PlaceOf(size_t number, size_t count) {
    return (float(number) - float(count - 1) / 2) * kApart;
}

}  // namespace

// The creature is copied, because the old grade and rating are still needed for the animation once
// the collection has changed. The helpers are held by shared pointers, so their pictures can still
// be looked up after they have left the collection.
void UpgradeAnimationHandler::SetInitialData(const MonsterData& before, const std::vector<Monster>& helpers) {
    before_ = MonsterFactory::Instance()->GenerateMonsterData(before.InitData->Copy());
    helpers_ = helpers;
    if (UnlockResult) UnlockResult->Initialise(*before_, helpers);
}

// Relies on before_ and helpers_ from SetInitialData. MonsterAttribute::Max as the attribute means
// that nothing was boosted.
void UpgradeAnimationHandler::TriggerUpgradeAnimation(Monster after, MonsterAttribute luckyBoostStat,
                                                      bool didBoostFail) {
    after_ = std::move(after);
    LuckyBoostStat = luckyBoostStat;
    GetObject()->SetActive(true);
    Reset();
    show_ = Start(Run(didBoostFail));
}

void UpgradeAnimationHandler::Reset() {
    Motion::Stop(this);
    Motion::SetFade(this, 1);
    is_ready_ = false;
    // Continue uses this flag up when it turns the page, so it has to be set anew for each
    // showing.
    has_more_ = UnlockResult && !UnlockResult->CanBeSkipped;
    for (const auto& text : {Title, Words, Lucky}) SetShown(text, false);
    SetShown(Changes, false);
    SetShown(Strength, false);
    SetShown(Onwards, false);
    SetShown(Unlocked, false);
    SetShown(UnlockResult, false);
    for (const char* light : {"Rays", "Ring", "Flash"}) {
        auto& image = GetObject()->Part<Image>(light);
        // Running motions are finished before the alpha is set, so that the 0 is written last and
        // no old glow stays visible.
        Motion::Finish(&image);
        image.SetColor(image.Color().WithAlpha(0));
    }
    Part("Boat")->SetActive(false);
    Part("Helpers")->SetActive(true);
    // Helpers, Orbs and Seats are matched by index, so the orbs and seats must have at least as
    // many children as there are places. Places beyond the number of helpers are switched off.
    const auto& places = Part("Helpers")->Children();
    for (size_t i = 0; i < places.size(); ++i) {
        const bool is_there = i < helpers_.size();
        places[i]->SetActive(is_there);
        Part("Orbs")->Children()[i]->SetActive(false);
        Object* seat = Part("Boat/Seats")->Children()[i];
        seat->SetActive(is_there);
        if (!is_there) continue;
        const engine::Sprite picture =
            MonsterFactory::Instance()->GetMonsterSprite(*helpers_[i]->BaseData, helpers_[i]->Grade);
        places[i]->Get<Image>()->SetSprite(picture);
        places[i]->SetLocalPosition({PlaceOf(i, helpers_.size()), kLine, 0});
        seat->Get<Image>()->SetSprite(picture);
        // The seats use the same row as the helpers, but closer together: 210 becomes about 71.
        seat->SetLocalPosition({PlaceOf(i, helpers_.size()) * 0.34f, 56, 0});
    }
    ShowGrade(before_->Grade);
}

void UpgradeAnimationHandler::ShowGrade(MonsterGrade grade) {
    SetPicture(Grade, MonsterFactory::Instance()->GetGradeIcon(grade));
    SetWords(GradeLabel, UtilityMethods::GetMonsterGradeLoc(grade));
}

Routine UpgradeAnimationHandler::Run(bool has_failed) {
    // Rise leaves the creature at a scale of 1.22 and a model may remain under Who, so both are
    // cleared before the next model is loaded.
    Who->SetLocalScale({1, 1, 1});
    Who->DestroyChildren();
    model_ = co_await MonsterFactory::LoadMonsterModelForUIMonsterDataAsync(before_, Who,
                                                                            {.scaleFactor = 400, .dynamicScale = true});
    // Whether this was a boost isn't passed in. It follows from the grades: if they are equal
    // before and after, only a number has grown.
    auto& show = *Get<engine::TapToHurry>();
    if (has_failed)
        co_await show.Run(this, Fail());
    else
        co_await show.Run(this, Rise(before_->Grade == *after_->Grade));
    is_ready_ = true;
    Motion::Arrive(Onwards);
}

Async<void> UpgradeAnimationHandler::Give(size_t helper) {
    // Objects can disappear while the routine waits, so it holds references and tests them again
    // after each wait before it uses them.
    const Ref<Object> from = Part("Helpers")->Children()[helper], orb = Part("Orbs")->Children()[helper];
    const Ref<Object> monster = Who, flash = Part("Flash");
    co_await Motion::Hop(from, 70, 0.34f);
    if (!from || !orb) co_return;
    orb->SetLocalPosition(from->LocalPosition());
    orb->SetLocalScale({1, 1, 1});
    orb->SetActive(true);
    Motion::Scale(orb, {0.8f, 0.8f}, 0.4f);
    co_await Motion::MoveInArc(orb, {0, kHeart}, 210, {0.42f, Ease::In});
    if (!orb) co_return;
    orb->SetActive(false);
    Motion::Punch(monster, 0.13f);
    Glow(flash, 0.3f, 0.05f);
    Glow(flash, 0, {0.2f, Ease::In, 0.05f});
}

// The helpers leave in a boat, which gets smaller in the distance. The rest of the animation doesn't wait for that.
Routine UpgradeAnimationHandler::LetThemGo() {
    const Ref<Object> boat = Part("Boat");
    Part("Helpers")->SetActive(false);
    boat->SetLocalPosition({330, -250, 0});
    boat->SetLocalScale({1, 1, 1});
    boat->SetActive(true);
    // Reset has switched off the seats without a helper, so only the occupied ones hop.
    for (Object* seat : Part("Boat/Seats")->Children())
        if (seat->ActiveSelf()) Motion::Hop(seat, 26, 0.5f);
    // 6.283 is about two pi, so one round of way is a full sine wave. The boat moves at most 7 up
    // or down and ends where it began, which hides the seam between rounds.
    Motion::Repeat(boat, "float", 2.2f,
                   [](float way) { return engine::Pose{.offset = {0, 7 * std::sin(way * 6.283f), 0}}; });
    Motion::Move(boat, {380, 10}, {6, Ease::InOut, 0.6f});
    Motion::Scale(boat, {0.34f, 0.34f}, {6, Ease::InOut, 0.6f});
    co_return;
}

Routine UpgradeAnimationHandler::GiveInTurn() {
    co_await Seconds(0.35f);
    // Give isn't awaited, so the helpers overlap. Three of them start at 0.35, 0.61 and 0.87
    // seconds. After the last start 0.86 seconds pass, enough for its hop (0.34) and the flight of
    // its orb (0.42).
    for (size_t i = 0; i < helpers_.size(); ++i) {
        Give(i);
        co_await Seconds(0.26f);
    }
    co_await Seconds(0.6f);
}

Routine UpgradeAnimationHandler::Rise(bool is_boost) {
    ZXAudioManager::PlayOneShot(SoundEvent::MonsterUpgradeSeq);
    co_await GiveInTurn();
    // The creature squats and turns white.
    const Ref<Object> model = model_;
    // This isn't awaited, but it lasts 0.42 seconds like the squat below. The creature is thus
    // white when its look changes, which hides the switch. Change both times together.
    Motion::Tween(Who, "white", {0.42f, Ease::In}, [model](float way) { MonsterFactory::SetWhite(model.Get(), way); });
    co_await Motion::Scale(Who, {1.1f, 0.82f}, {0.42f, Ease::InOut});
    // The creature stands up. Some grades give it a new look.
    MonsterFactory::SetGrade(model_.Get(), *after_->BaseData, after_->Grade);
    Glow(Part("Flash"), 1, 0.05f);
    Glow(Part("Flash"), 0, {0.5f, Ease::In, 0.05f});
    Glow(Part("Ring"), 1, 0.05f);
    Glow(Part("Ring"), 0, {0.5f, Ease::In, 0.05f});
    Part("Ring")->SetLocalScale({0.3f, 0.3f, 1});
    Motion::Scale(Part("Ring"), {1.7f, 1.7f}, {0.55f, Ease::Out});
    Part("Sparks")->Get<engine::Particles>()->Play();
    Glow(Part("Rays"), 0.5f, 0.5f);
    Motion::Tween(Who, "white", {0.5f, Ease::Out, 0.1f},
                  [model](float way) { MonsterFactory::SetWhite(model.Get(), 1 - way); });
    Motion::Scale(Who, {1.22f, 1.22f}, {0.5f, Ease::Settle});
    Motion::Hop(Who, 120, 0.55f);
    co_await LetThemGo();
    // Show what the creature has gained.
    co_await Seconds(0.2f);
    // A boost leaves the grade alone, so the badge turns only for a real upgrade. It shrinks to no
    // width, changes its picture while nothing can be seen of it, and widens again.
    if (!is_boost) {
        co_await Motion::Scale(Grade, {0, 1.15f}, {0.14f, Ease::In});
        ShowGrade(after_->Grade);
        co_await Motion::Scale(Grade, {1.2f, 1.2f}, {0.34f, Ease::OutBack});
    }
    SetWords(Title, Localise(is_boost ? "LOC_UPGRADE_LUCKY" : "LOC_UPGRADE_DONE"));
    SetShown(Title, true);
    engine::Letters::Arrive(Title);
    co_await Seconds(0.35f);
    SetWords(CurrentRating, WriteCount(before_->Rating));
    // The upper value starts at the old rating as well, and CountTo then runs it up to the new
    // one.
    SetWords(UpgradedRating, WriteCount(before_->Rating));
    Motion::Arrive(Strength, Motion::kPop);
    CountTo(UpgradedRating, before_->Rating, after_->Rating);
    if (Changes) {
        Changes->Show(*before_, *after_, true);
        Changes->MarkFullBoosts(*after_->InitData);
        SetShown(Changes, true);
        Motion::ArriveInTurn(Changes, Motion::kPop);
    }
    ZXAudioManager::PlayOneShot(SoundEvent::RewardPop);
    co_await Seconds(0.45f);
    TriggerLuckyBoostStatAnim();
    SetWords(Words, Localise(helpers_.size() == 1 ? "LOC_UPGRADE_WRITES" : "LOC_UPGRADE_WRITE"));
    Motion::Arrive(Words);
    co_await Seconds(0.25f);
    // Without a new rune slot or skill the first page ends here, and Run lets the player go on.
    if (!UnlockResult || !UnlockResult->HasUnlocked) co_return;
    Motion::Arrive(Unlocked);
    co_await Seconds(0.25f);
}

// The helpers are given up here too, so the start and the boat are the same as in Rise. Title,
// numbers and changes stay hidden, as Reset left them.
Routine UpgradeAnimationHandler::Fail() {
    ZXAudioManager::PlayOneShot(SoundEvent::MonsterUpgradeFail);
    co_await GiveInTurn();
    co_await Motion::Shake(Who);
    co_await LetThemGo();
    SetWords(Words, Localise("LOC_UPGRADE_NOT_LUCKY"));
    co_await Motion::Arrive(Words);
}

// Shows which number was boosted, if any.
void UpgradeAnimationHandler::TriggerLuckyBoostStatAnim() {
    if (LuckyBoostStat == MonsterAttribute::Max) return;
    const std::string ability = engine::ToUpper(engine::EnumName(before_->BaseData->Class)) + "_ABILITY_NAME";
    // An attribute that is neither attack nor health stands for the ability of the creature's
    // class, whose text key is built from the class name in capitals.
    const std::string stat = LuckyBoostStat == MonsterAttribute::Attack   ? "LOC_ATTACK"
                             : LuckyBoostStat == MonsterAttribute::Health ? "LOC_HEALTH"
                                                                          : ability;
    // The percentage belongs to the grade before the boost. A BoostAmount of 0.05 is shown as 5.
    const UpgradeData& step = MonsterUpgradeDataTable::Instance()->ConfigData.UpgradeDataByGrade.at(before_->Grade);
    SetWords(Lucky, Localise("LOC_BOOST_PLUS_PERCENTAGE", engine::RoundToInt(step.BoostAmount * 100), Localise(stat)));
    Motion::Arrive(Lucky, Motion::kPop);
}

// ---- Leaving ----

void UpgradeAnimationHandler::Continue() {
    // Taps during the animation or while the page turns end here.
    if (!is_ready_) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    // Reads and clears the flag in one step, so the next call closes the screen instead of showing
    // the page again.
    if (std::exchange(has_more_, false)) {
        show_ = Start(TurnPage());
        return;
    }
    Leave();
    UpgradeSystem::Instance()->GoOnAfterUpgrade();
}

// Continue does nothing until the page is visible: otherwise one tap too many would skip it.
Routine UpgradeAnimationHandler::TurnPage() {
    is_ready_ = false;
    for (const auto& text : {Title, Words, Lucky}) SetShown(text, false);
    SetShown(Unlocked, false);
    SetShown(Changes, false);
    SetShown(Strength, false);
    co_await Motion::Arrive(UnlockResult);
    is_ready_ = true;
}

void UpgradeAnimationHandler::Leave() {
    // The routine is stopped before the model is unloaded, since it would otherwise go on using
    // it. The factory may already be gone when the game shuts down, hence the test below.
    show_.Stop();
    if (model_ && !MonsterFactory::IsNull()) MonsterFactory::Instance()->UnloadMonsterModel(model_.Get(), true);
    model_ = nullptr;
    is_ready_ = false;
    GetObject()->SetActive(false);
}

}  // namespace game

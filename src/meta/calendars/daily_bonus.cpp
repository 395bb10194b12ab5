/*
 * Draws the wheel's screen and animates a turn, but decides nothing about prizes. Taps go to
 * DailyBonusSystem, which checks them and calls back here: first Show with a rolled wheel, then
 * ShowVote for the marked card, and after a turn is paid for Turn and then ShowPrize. Besides its
 * scene references the screen keeps tokens_, the options from the last Show. Card i stands for
 * tokens_[i], and ShowPrize relies on this to find the card of a token that was won, so it has to
 * run before another Show replaces the options.
 */
#include "meta/calendars/daily_bonus.h"

#include <algorithm>
#include <cmath>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "engine/anim/motion.h"
#include "engine/anim/particles.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "meta/calendars/daily_bonus_system.h"
#include "monsters/view/monster_tokens.h"
#include "rewards/hud/reward_picture.h"
#include "shop/ads.h"
#include "shop/shop_user_interface.h"
#include "ui/hud/fly.h"
#include "ui/zx_audio_manager.h"

using engine::Object;
using engine::Text;

namespace game {

REGISTER(DailyBonus)

namespace Motion = engine::Motion;

namespace {

// Wild tokens belong to no creature: they summon a random one of a rarity. Their PID says which rarity.
ContentRarity RarityOf(unsigned token) {
    const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(token);
    return kind ? kind->Rarity : UserCurrencyData::GetWCTokenRarity(token);
}

// A wild token has no entry in the catalogue, so it is named after its rarity instead of a
// creature.
std::string NameOf(unsigned token) {
    const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(token);
    return kind ? kind->InterfaceName : MonsterFactory::GetMonsterRarityText(int(RarityOf(token)) + 1);
}

// Returns "12/20": the tokens that the player has, and how many summon a creature.
std::string TokenProgress(unsigned token) {
    // Without rules for the rarity the goal is written as 0, and the card still gets its text.
    const ContentTokensData* rules = MonsterTokens::RulesOf(RarityOf(token));
    return Localise("LOC_PROGRESS_BAR", WriteCount(MonsterTokens::Held(token)),
                    rules ? rules->TokenRequiredToSummon : 0);
}

}  // namespace

// Each handler captures its index by value, because it runs long after the loop has ended. The
// system answers an accepted vote with ShowVote, so the card isn't marked here.
void DailyBonus::OnListenerAwake() {
    for (size_t i = 0; i < votes.size(); ++i)
        votes[i]->Clicked.Add(this, [i] {
            DailyBonusSystem::Instance()->Vote(i);
            ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
        });
}

void DailyBonus::Show(const DailyWheel& wheel) {
    tokens_ = wheel.Tokens;
    for (size_t i = 0; i < votes.size(); ++i) {
        Object& vote = *votes[i]->GetObject();
        // The number of cards is fixed by the template, while the number of tokens comes from the
        // roll. With three tokens and four cards, the last card is hidden and its old content
        // stays untouched.
        vote.SetActive(i < tokens_.size());
        if (i >= tokens_.size()) continue;
        vote.Part<engine::Image>("Who").SetSprite(PictureOfReward(tokens_[i]));
        vote.Part<Text>("Name").SetContent(NameOf(tokens_[i].ObjectId));
        vote.Part<Text>("Have").SetContent(TokenProgress(tokens_[i].ObjectId));
        const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(tokens_[i].ObjectId);
        // Only tokens of a particular creature have an element. Wild tokens hide the icon, so that
        // a card that showed a creature before doesn't keep its element.
        vote.Child("Element")->SetActive(kind);
        if (kind)
            vote.Part<engine::Image>("Element").SetSprite(
                engine::FindSprite("painted:element," + engine::ToLower(engine::EnumName(kind->Element))));
    }
    ShowNextTurn();
}

// Expects a wheel on which the chosen token has already been put. All fields are drawn again, not
// only the one with the token, so this also fills the wheel for the first time after Show.
void DailyBonus::ShowVote(size_t chosen, const DailyWheel& wheel) {
    for (size_t i = 0; i < votes.size(); ++i) {
        Object& vote = *votes[i]->GetObject();
        vote.Get<engine::Image>()->SetSprite(engine::FindSprite(i == chosen ? "ui/chosen_card" : "ui/card"));
        vote.Child("Tick")->SetActive(i == chosen);
    }
    for (size_t i = 0; i < places.size(); ++i) {
        // A place stays empty if the roll gave fewer prizes than there are places, or if its prize
        // is Invalid. The index still counts, so the places after it keep their positions.
        const bool has_prize = i < wheel.Prizes.size() && wheel.Prizes[i].RewardType != ZXObjectType::Invalid;
        places[i]->SetActive(has_prize);
        if (!has_prize) continue;
        const RewardData& prize = wheel.Prizes[i];
        places[i]->Part<engine::Image>("Thing").SetSprite(PictureOfReward(prize, prize.Quantity));
        const bool is_token = prize.RewardType == ZXObjectType::MonsterToken;
        places[i]->Part<Text>("Amount").SetContent(is_token ? WriteAmount(prize.Quantity) : WriteCount(prize.Quantity));
        if (is_token) Motion::Punch(places[i]->Child("Thing"));
    }
}

// Runs after each Show and each prize, and on the system's clock in between, since both the
// waiting time and the readiness of an ad change without a tap. An ad turn without a loaded ad
// counts as no turn: its button stays hidden and the text shows the waiting time.
void DailyBonus::ShowNextTurn() {
    const UserCurrencyData& purse = *DataLayer::Instance()->UserCurrencyData;
    const DailyBonusCanPlayResult left = purse.CanPlayDailyBonus();
    const bool is_free = left == DailyBonusCanPlayResult::True,
               has_ad = left == DailyBonusCanPlayResult::Ad && Ads::Instance()->IsReady(AdPlacementID::DailySpin);
    GetObject()->Child("Content/Spin")->SetActive(is_free);
    GetObject()->Child("Content/Again")->SetActive(has_ad);
    GetObject()
        ->Part<Text>("Content/Next")
        .SetContent(is_free || has_ad ? Localise("LOC_WHEEL_RULES")
                                      : Localise("LOC_DAILY_BONUS_PANEL_COMEBACK",
                                                 UtilityMethods::TimeLeft(purse.TimeUntilDailyBonusRefresh())));
}

void DailyBonus::Spin() {
    DailyBonusSystem::Instance()->Spin();
}
void DailyBonus::WatchFilm() {
    DailyBonusSystem::Instance()->WatchFilm();
}

// The wheel swings back, spins at least four times, and slows down for most of that time. Each field pushes the pointer
// aside as it passes.
engine::Async<void> DailyBonus::Turn(size_t prize) {
    // The references and angles are copied to locals, and nothing after the first co_await touches
    // a member, because the screen may be unloaded while the wheel turns.
    const engine::Ref<Object> wheel = disc, hand = pointer;
    // At least one field is assumed, so that an empty list doesn't divide by zero.
    const float field = 360.0f / float(std::max<size_t>(places.size(), 1));
    const float start = wheel->LocalAngles().z, back = start + 16;
    // The wheel stops up to 0.32 of a field off the middle. That leaves at least 0.18 of a field
    // to the border, so it stays clear which field has won.
    const float beside = engine::RandomFloat(-0.32f, 0.32f) * field;
    // An angle of field * prize brings that field to the pointer, and whole turns are taken off
    // until the way is long enough. With 8 places, prize 3, beside 5 and start 0, goal is 140 and
    // drops to -1660, because -1300 would be less than four turns. Later turns start from the
    // angle where the last one ended.
    float goal = field * float(prize) + beside;
    while (goal > start - 360 * 4) goal -= 360;
    // Both buttons stay hidden until ShowPrize calls ShowNextTurn, which decides again which of
    // them fits.
    GetObject()->Child("Content/Spin")->SetActive(false);
    GetObject()->Child("Content/Again")->SetActive(false);
    ZXAudioManager::PlayOneShot(SoundEvent::RouletteSeqPre);
    co_await Motion::Tween(wheel, "turn", {0.45f, engine::Ease::InOut},
                           [=](float way) { wheel->SetLocalAngles({0, 0, start + (back - start) * way}); });
    ZXAudioManager::PlayOneShot(SoundEvent::RouletteSeqSpin);
    co_await Motion::Tween(wheel, "turn", {4.2f, engine::Ease::Linear}, [=](float way) {
        constexpr float kSpeedUp = 0.1f;  // share of the time in which the wheel speeds up; then it slows down
        // The speed grows evenly up to kSpeedUp and the two branches meet there at 0.05 with the
        // same slope, so there is no jerk. At the end x is 0.95, which the next line scales to 1.
        // Halfway through, x is 0.45 and turned is about 0.81: most of the way is done early, and
        // the rest is a long slowing down.
        const float x = way < kSpeedUp ? way * way / (2 * kSpeedUp) : way - kSpeedUp / 2;
        const float turned = 1 - std::pow(1 - x / (1 - kSpeedUp / 2), 2.6f);
        const float angle = back + (goal - back) * turned;
        wheel->SetLocalAngles({0, 0, angle});
        // The position of the pointer within the current field, from 0 to 1. Half a field is added
        // because angle 0 is the middle of a field, not its border. The 36000 is 100 full turns,
        // thus a whole number of fields, and keeps the value positive for fmod while the angle is
        // above zero.
        const float in_field = std::fmod(-angle + field / 2 + 36000, field) / field;
        // The pointer jumps to 24 degrees at each border and falls back over the first 0.3 of the
        // field. At 0.15 it stands at 12 degrees.
        hand->SetLocalAngles({0, 0, in_field < 0.3f ? 24 * (1 - in_field / 0.3f) : 0});
    });
    if (!hand) co_return;  // the screen was unloaded meanwhile
    // The wheel may stop within the first 0.3 of a field, where the pointer is still tilted.
    hand->SetLocalAngles({});
    ZXAudioManager::Stop(SoundEvent::RouletteSeqSpin, 0.2f);  // it may still be playing if a tap cut the spin short
    ZXAudioManager::PlayOneShot(SoundEvent::RouletteWin);
}

void DailyBonus::ShowPrize(size_t prize, const std::vector<RewardData>& rewards) {
    ZXAudioManager::PlayOneShot(SoundEvent::RouletteReward);
    Object& place = *GetObject()->Child("Content/Place");
    place.Part<engine::Particles>("Sparks").Play();
    auto& flash = place.Part<engine::Image>("Flash");
    Motion::Tween(&flash, "light", {0.6f, engine::Ease::Out}, [light = engine::Ref(&flash)](float way) {
        light->SetColor(light->Color().WithAlpha(0.8f * (1 - way)));
    });
    Motion::Punch(disc, 0.04f);
    // An index beyond the places lets the gains start from the disc instead.
    const engine::Ref<Object> won = prize < places.size() ? places[prize]->Child("Thing") : disc.Get();
    Motion::Punch(won, 0.5f, 0.6f);
    std::vector<RewardData> others;
    for (const RewardData& reward : rewards) {
        // Only tokens that have a card on this screen fly to it. Other rewards, including tokens
        // of creatures that weren't among the options, are collected for ShowGains.
        const auto vote = std::ranges::find(tokens_, reward.ObjectId, &RewardData::ObjectId);
        if (reward.RewardType != ZXObjectType::MonsterToken || vote == tokens_.end()) {
            others.push_back(reward);
            continue;
        }
        // Tokens fly to the card of their creature, which shows how many the player has.
        const engine::Ref<Object> card = votes[size_t(vote - tokens_.begin())]->GetObject();
        Fly({PictureOfReward(reward), reward.Quantity}, won, card->Child("Have"),
            [card, pid = reward.ObjectId, all = reward.Quantity](int landed) {
                // The rewards are already booked when this runs, so the new count is written only
                // once the last token has landed. The ID and quantity are copied into the handler,
                // because the list of rewards may be gone by then, and the card may have been
                // unloaded.
                if (!card || landed < all) return;
                card->Part<Text>("Have").SetContent(TokenProgress(pid));
                Motion::Punch(card, 0.08f);
            });
    }
    ShopUserInterface::Instance()->ShowGains(others, won);
    ShowNextTurn();
}

}  // namespace game

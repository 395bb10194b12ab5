/*
 * Fills a card from one reward, reveals it, and answers taps on it. PopulateRewardCard chooses the
 * path: creatures and tokens have methods of their own, while other kinds get their picture and
 * name from FaceOf. A path that succeeds ends in SetReward, and the Reward kept there is what
 * OnClick and UpdateQuantity work with later, so the card must be filled first. Rarity, where a
 * path sets it, selects the clip in ShowAtOnce and the sound in OnTurned. Cards in a row are
 * measured with SizeForOneLine before SetTexts gives them a common text size.
 */
#include "rewards/chests/chest_reward_card.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/currency_icon_table.h"
#include "content/catalogue/events.h"
#include "content/catalogue/monsters.h"
#include "content/config/global_config.h"
#include "content/global.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/scene_helpers.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_factory.h"
#include "data/records/user_currency_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "data/rules/shop_rules.h"
#include "engine/base/contains.h"
#include "engine/ui/layout.h"
#include "engine/ui/text.h"
#include "monsters/view/monster_collection_item.h"
#include "monsters/view/monster_info_panel.h"
#include "monsters/view/monster_tokens.h"
#include "monsters/view/monster_widgets.h"
#include "navigation/busy.h"
#include "rewards/chests/chest_system.h"
#include "rewards/chests/chests.h"
#include "rewards/hud/reward_picture.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(ChestRewardCard)
REGISTER(RewardCardGenericAnimation)

namespace {

using Kind = ZXObjectType;

constexpr float kTokenWidth = 176, kChestWidth = 144;  // of their pictures

// Each of these clips has to call OnTurned, or the card turns without its sound. The numbers are
// rarity plus one, so 01 to 05 stand for rarities 0 to 4.
const engine::Expects<ChestRewardCard> card_expects{{"ShowCard_01", {"OnTurned"}},
                                                    {"ShowCard_02", {"OnTurned"}},
                                                    {"ShowCard_03", {"OnTurned"}},
                                                    {"ShowCard_04", {"OnTurned"}},
                                                    {"ShowCard_05", {"OnTurned"}}};

// The picture and name of an item on its card.
struct Face {
    engine::Sprite icon;
    std::string name;
    bool shortened = false;  // large quantities are abbreviated

    std::string Count(int quantity) const {
        return shortened ? WriteShortly(quantity) : UtilityMethods::LocaliseNumberSeperators(quantity);
    }
};

// The amount only helps to choose the icon; it is not the quantity of the reward. The name needs
// just singular or plural, so the count is reduced to 1 or 2: a quantity of 7 asks for the name
// with 2, and so does a quantity of 0.
Face MakeFace(const RewardData& reward, int amount, unsigned pid, bool shortened = false) {
    const CurrencyIconTable& icons = *CurrencyIconTable::Instance();
    const int kind = reward.RewardType, count = reward.Quantity == 1 ? 1 : 2;
    return {icons.GetCurrencyIcon(kind, amount, pid), icons.GetCurrencyName(kind, count, pid), shortened};
}

// Returns nullopt for creatures and tokens, whose cards look different, and for kinds of rewards that have no card.
std::optional<Face> FaceOf(const RewardData& reward) {
    const unsigned pid = reward.ObjectId;
    switch (reward.RewardType) {
        case Kind::Consumable:
        case Kind::ManaStone:
        case Kind::Rune:
            return MakeFace(reward, 1, pid, true);
        case Kind::Egg:
        case Kind::NewGachaTicket:
            return MakeFace(reward, 1, pid);
        case Kind::SeasonalSummon:
        case Kind::SeasonalBoost:
            // While a seasonal event is active, its own icon number takes the place of the
            // object's ID. Without event data the function falls through to the plain face with 0.
            if (const auto* event =
                    ContentLayer::GetDataObject<ContentSeasonalEventData>(UtilityMethods::ActiveSeasonalEvent()))
                return MakeFace(reward, 0,
                                unsigned(reward.RewardType == Kind::SeasonalSummon ? event->SummonCurrencyIcon
                                                                                   : event->BoostCurrencyIcon));
            return MakeFace(reward, 0, 0);
        case Kind::SoftCurrency:
        case Kind::HardCurrency:
        case Kind::PlayerSP:
        case Kind::FactionRep:
        case Kind::FactionToken:
        case Kind::Key:
        case Kind::RaidTicket:
            return MakeFace(reward, 0, 0);
        case Kind::Booster:
            // For boosters the amount carries the type of the booster, which is derived from the
            // object's ID.
            return MakeFace(reward, int(UtilityMethods::GetBoosterType(pid)), pid);
        default:
            // This makes an empty optional, not a Face with empty fields, so callers can tell that
            // there is nothing to show.
            return {};
    }
}

// Returns the number of the animation with which a creature is revealed: see ChestRewardCard::Rarity.
int RevealRarity(ContentRarity rarity) {
    // Several rarities share a number. Common and Uncommon both give 2, which StateName turns into
    // the suffix 03; Mythical gives 4 and so 05.
    switch (rarity) {
        case ContentRarity::Common:
        case ContentRarity::Uncommon:
            return 2;
        case ContentRarity::Rare:
        case ContentRarity::Legendary:
            return 3;
        case ContentRarity::Mythical:
            return 4;
        default:
            return 0;
    }
}

bool IsBoosted(const RewardData& reward) {
    const bool can_be = reward.RewardType == Kind::SoftCurrency || reward.RewardType == Kind::ManaStone;
    return can_be && (reward.AppliedBoosterType == BoosterType::DoubleManaStoneInBattle ||
                      reward.AppliedBoosterType == BoosterType::GoldFromBattle);
}

}  // namespace

// ---- Contents ----

void ChestRewardCard::PopulateRewardCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity) {
    if (r.RewardType == Kind::Monster) {
        // The creature is described by JSON in the metadata. If that can't be read, the card stays
        // as its template made it and Reward isn't set.
        if (const auto monster = engine::FromJson<MonsterInitData>(r.RewardMetaData))
            PopulateMonsterRewardCard(*monster, r, adEffectedRewards);
        return;
    }
    if (r.RewardType == Kind::MonsterToken) return PopulateMonsterTokenCard(r, adEffectedRewards, hideQuantity);
    const std::optional<Face> face = FaceOf(r);
    // Kinds without a face leave the card untouched, including its Reward.
    if (!face) return;
    // This is the rarity of the item's background and border, not the member Rarity, which stays
    // as it was. A negative value would become a huge size_t and fail both range checks below, so
    // the template's background would remain.
    const size_t rarity = size_t(RarityOfReward(r));
    ShowItem(face->icon, face->name);
    const ChestSystem& looks = *ChestSystem::Instance();
    if (BGSprite && rarity < looks.CardBGs.size()) BGSprite->SetSprite(looks.CardBGs[rarity]);
    if (BGBorder && rarity < looks.CardBorders.size()) BGBorder->SetSprite(looks.CardBorders[rarity]);
    ShowQuantity(face->Count(r.Quantity), hideQuantity);
    // Without the foot, the picture has the whole card to itself and moves to the middle.
    if (hideQuantity) CentrePicture();
    SetReward(r, adEffectedRewards);
    if (Desc && IsBoosted(r)) Desc->SetColor(UtilityMethods::BoosterEffectColor);
}

void ChestRewardCard::PopulateMonsterRewardCard(const MonsterInitData& initData, const RewardData& r,
                                                bool adEffectedRewards) {
    const auto monster = MonsterFactory::Instance()->GenerateMonsterData(initData.Copy());
    if (!monster) return;
    // Two scales are in use here. The member gets the number of the reveal animation, whereas the
    // text below is looked up with the creature's own rarity plus one.
    Rarity = RevealRarity(monster->BaseData->Rarity);
    SetShown(ItemCard, false);
    if (MonsterCard) {
        MonsterCard->GetObject()->SetActive(true);
        MonsterCard->PopulateFromMonsterData(monster);
    }
    // Kept for ShowMonster, which opens the info panel for this creature when the card is tapped.
    Monster = monster;
    if (RarityText) RarityText->SetContent(MonsterFactory::GetMonsterRarityText(int(monster->BaseData->Rarity) + 1));
    SetReward(r, adEffectedRewards);
}

void ChestRewardCard::PopulateMonsterTokenCard(const RewardData& r, bool adEffectedRewards, bool hideQuantity) {
    // Some tokens belong to no species. The lookup is then null, and the rarity comes from
    // UserCurrencyData instead.
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(r.ObjectId);
    // Unlike for creatures, the rarity is stored directly, without RevealRarity. A token can
    // therefore be revealed differently from the creature it belongs to.
    Rarity = int(species ? species->Rarity : UserCurrencyData::GetWCTokenRarity(r.ObjectId));
    // The coin shows for which creature the token is. With the creature's name below, it would look as if the player
    // got the creature itself.
    ShowItem({}, CurrencyIconTable::Instance()->GetCurrencyName(Kind::MonsterToken, r.Quantity == 1 ? 1 : 2));
    if (RarityText) RarityText->SetContent(MonsterFactory::GetMonsterRarityText(Rarity + 1));
    HideGround(kTokenWidth);
    // A quantity of 0 means that it isn't decided yet, for instance before the player watches an ad.
    ShowQuantity(r.Quantity == 0 ? "?" : UtilityMethods::LocaliseNumberSeperators(r.Quantity), hideQuantity);
    if (MonsterCoin) {
        MonsterCoin->GetObject()->SetActive(true);
        MonsterCoin->SetToken(r.ObjectId);
    }
    SetReward(r, adEffectedRewards);
}

void ChestRewardCard::CentrePicture() {
    if (IconSprite) IconSprite->GetRect()->SetAnchoredPosition({0, 0});
    if (MonsterCoin) MonsterCoin->Get<engine::RectTransform>()->SetAnchoredPosition({0, 0});
}

void ChestRewardCard::HideGround(float width) {
    for (const auto& part : {BGSprite, BGBorder, Shine})
        if (part) part->GetObject()->SetActive(false);
    // The layout of a row reserves this width, and Width() reports it afterwards, so
    // SizeForOneLine has to be called after it is set.
    if (auto* size = Get<engine::LayoutElement>()) size->SetPreferredWidth(width);
}

void ChestRewardCard::ShowItem(const engine::Sprite& icon, const std::string& name) {
    SetShown(ItemCard, true);
    if (MonsterCard) MonsterCard->GetObject()->SetActive(false);
    if (IconSprite) {
        // An empty sprite switches the picture off. Token cards depend on this: they pass no icon
        // and show MonsterCoin in its place.
        IconSprite->GetObject()->SetActive(bool(icon));
        IconSprite->SetSprite(icon);
    }
    if (Name) Name->SetContent(name);
}

float ChestRewardCard::Width() const {
    return Get<engine::LayoutElement>()->PreferredWidth();
}

float ChestRewardCard::SizeForOneLine() const {
    constexpr float kMargins = 20;  // beside the name, left and right together
    // The length is the name's width in units of its font size, which assumes that width grows in
    // proportion to size. A name 160 wide at size 20 has length 8; on a card 176 wide it fits at
    // (176 - 20) / 8 = 19.5. The lower limit of 1 prevents a division by zero for an empty name.
    const float length = Name->Measure(engine::Axis::Horizontal).preferred / Name->FontSize();
    return (Width() - kMargins) / std::max(length, 1.0f);
}

void ChestRewardCard::SetTexts(float size, int linesOfName) {
    constexpr float kWithoutTexts = 207;  // height of the card in its template, less the lines of its texts
    constexpr float kLineHeight = 1.25f;  // of the font
    float height = kWithoutTexts;
    // Sizes one text and adds its lines to the height of the card. Only a text with several lines
    // may wrap, so a single line can't break and outgrow the height reserved for it.
    const auto set = [&height](engine::Text& text, float font_size, int lines) {
        text.SetFontSize(font_size);
        text.SetWraps(lines > 1);
        text.Get<engine::LayoutElement>()->SetPreferredHeight(font_size * kLineHeight * float(lines));
        height += font_size * kLineHeight * float(lines);
    };
    set(*Desc, std::max(Desc->FontSize(), size), 1);
    set(*Name, size, linesOfName);
    // With a quantity at size 24 on one line and a name at size 20 on two, the height is 207 + 30
    // + 50 = 287.
    auto& card = *Get<engine::LayoutElement>();
    // Must be computed before the new height is stored. A card that grows from 257 to 287 moves
    // its pictures up by 15, half the difference. A second call with the same sizes finds no
    // difference and moves nothing.
    const float up = (height - card.PreferredHeight()) / 2;
    card.SetPreferredHeight(height);
    for (engine::RectTransform* picture : {IconSprite ? IconSprite->GetRect() : nullptr,
                                           MonsterCoin ? engine::RectTransform::Of(MonsterCoin->GetObject()) : nullptr})
        if (picture) picture->SetAnchoredPosition(picture->AnchoredPosition() + engine::Vec2{0, up});
}

void ChestRewardCard::HideQuantity() {
    SetShown(Desc, false);
}

void ChestRewardCard::ShowQuantity(const std::string& quantity, bool hide) {
    // Hiding takes away the name as well as the quantity; HideQuantity removes the quantity alone.
    // While hidden, the quantity's text isn't rewritten.
    SetShown(Foot, !hide);  // contains the name and the quantity
    if (Name) Name->SetEnabled(!hide);
    if (Desc) Desc->SetEnabled(!hide);
    if (Desc && !hide) Desc->SetContent(quantity);
}

void ChestRewardCard::ShowChest(const engine::Sprite& icon, bool showNotification) {
    // Makes ShowAtOnce play "reward_card_set_01".
    Rarity = 0;
    ShowItem(icon, CurrencyIconTable::Instance()->GetCurrencyName(Kind::Chest, 1));
    HideGround(kChestWidth);
    // The name set above stays invisible, because this hides the foot that contains it.
    ShowQuantity("", true);
    SetShown(Notification, showNotification);
    if (IconSprite) {
        // The default colour is set explicitly, so that showing the card again without a badge
        // removes the grey.
        IconSprite->SetColor(showNotification ? engine::Color(0.5f, 0.5f, 0.5f) : engine::Color());
        IconSprite->GetObject()->SetLocalScale({1.3f, 1.3f, 1.3f});
    }
    SetReward({.RewardType = Kind::Chest}, false);
}

// The sign for an ad needs three things: the caller allows it, no tutorial is running, and the
// configuration lists this kind of reward by name.
void ChestRewardCard::SetReward(const RewardData& r, bool adEffected) {
    Reward = r;
    const std::vector<std::string>& doubled = Global::GConfig->AdEffectedRewardTypes;
    ShowAdEffect(adEffected && !IsTutorialRunning() && engine::Contains(doubled, Kind::ToString(r.RewardType)));
}

void ChestRewardCard::ShowAdEffect(bool enable) {
    SetShown(AdCard, enable);
}

void ChestRewardCard::SetState(CardState state) {
    if (auto* animation = GetObject()->GetInChildren<RewardCardGenericAnimation>(true)) animation->SetState(state);
}

void ChestRewardCard::UpdateQuantity(int quantity) {
    // The sum is made in a clone, so Reward keeps its original quantity and calls don't add up.
    // With a reward of 10, UpdateQuantity(5) shows 15, and UpdateQuantity(7) after it shows 17,
    // not 22.
    RewardData sum = Reward.Clone();
    sum.Quantity += quantity;
    // Tokens have no face here. They keep their name and get the number written in full.
    const std::optional<Face> face = FaceOf(sum);
    if (face && Name) Name->SetContent(face->name);  // the name may be in the plural now
    if (Desc)
        Desc->SetContent(face ? face->Count(sum.Quantity) : UtilityMethods::LocaliseNumberSeperators(sum.Quantity));
}

std::string ChestRewardCard::StateName(std::string_view prefix, int rarity) {
    // The number is rarity plus one with at least two digits: 8 gives "09" and 9 gives "10".
    return std::string(prefix) + (rarity < 9 ? "0" : "") + engine::ToText(rarity + 1);
}

// Rarity must be final by now, since it selects the clip. A card without an animator simply stays
// as it is.
void ChestRewardCard::ShowAtOnce() {
    auto* animator = Get<engine::Animator>();
    if (!animator) return;
    animator->SetEnabled(true);
    animator->Play(StateName("reward_card_set_", Rarity));
}

engine::Routine ChestRewardCard::Deal(float delay) {
    // At scale zero the card is invisible but still active while it waits for its turn.
    GetObject()->SetLocalScale({0, 0, 0});
    co_await engine::Seconds(delay);
    GetObject()->SetLocalScale({1, 1, 1});
    auto* animator = Get<engine::Animator>();
    if (!animator) co_return;
    animator->SetEnabled(true);
    // The clip is the same here for every card; Rarity is heard when the clip calls OnTurned.
    engine::Play(animator, "ShowCard_01", this);
}

void ChestRewardCard::OnTurned() {
    constexpr SoundEvent sounds[] = {SoundEvent::ChestItem1, SoundEvent::ChestItem1, SoundEvent::ChestItem3,
                                     SoundEvent::ChestItem4, SoundEvent::ChestItem5};
    // Rarity may come straight from content data, so it is clamped to the five entries: 7 would
    // play the last sound, -1 the first.
    ZXAudioManager::PlayOneShot(sounds[std::clamp(Rarity, 0, 4)]);
}

// ---- Taps ----

void ChestRewardCard::OnClick(std::function<void()> callback) {
    // Set even if there is no button, so from now on the plain OnClick() does nothing.
    AddAnotherOnClickMethod = true;
    if (!RewardButton) return;
    // Earlier callbacks are dropped, so a tap runs only the latest one.
    RewardButton->Clicked.RemoveAll();
    RewardButton->Clicked.Add(this, std::move(callback));
}

void ChestRewardCard::OnClick() {
    if (AddAnotherOnClickMethod) return;
    // An override takes precedence even for creatures: such a card shows the words instead of the
    // info panel.
    if (TooltipOverride.empty() && Reward.RewardType == Kind::Monster) return ShowMonster();
    const std::string words =
        TooltipOverride.empty() ? UtilityMethods::ExplainReward(Reward.RewardType, Reward.ObjectId) : TooltipOverride;
    if (!words.empty()) ToolTipManager::Instance()->Show(words, this, {}, false, ParentCanvas);
}

void ChestRewardCard::ShowMonster() {
    if (!Monster) return;
    ZXAudioManager::PlayOneShot(SoundEvent::BtnAlt);
    ChestSystem& chests = *ChestSystem::Instance();
    // On the chest stage, the panel made for the show is used, and the stage is told first. It
    // hears that the panel has closed through OnHideInfo, which ChestSystem::Open connects.
    // Elsewhere the global panel opens, if there is one.
    if (ChestsRef && chests.MonsterInfo()) {
        ChestsRef->OnShowInfo();
        chests.Start(chests.MonsterInfo()->ShowChest(Monster));
    } else if (MonsterInfoPanel* panel = GlobalMonsterInfo::Panel()) {
        panel->Show(Monster, MonsterInfoPanel::InfoState::MonsterCollection, InfoRuneSlot::SlotMode::FakeMonster, false,
                    nullptr);
    }
}

// ---- The sign for an ad or a booster ----

void RewardCardGenericAnimation::SetState(CardState state) {
    // The state is remembered even without an animator to show it.
    currentState = state;
    if (CardAnimator) CardAnimator->SetInt("State", int(state));
}

void RewardCardGenericAnimation::SetTrigger(const std::string& trigger) {
    // The state goes back to idle first, so the animator doesn't still hold the previous state
    // when the trigger fires.
    SetState(CardState::reward_card_idle);
    if (CardAnimator) CardAnimator->Trigger(trigger);
}

}  // namespace game

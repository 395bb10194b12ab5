/*
 * Shows received rewards in two independent ways: as rows, and as pieces that fly to counters.
 * DisplayRewardPanels starts a routine that builds the rows from a template. A flight takes two
 * steps: an Init call sets the counters' values and starting points, then Activate or
 * ActivateWildManaStoneParticle runs them. Input is blocked during a flight, and a tap, the end of
 * the time and a disabled component all release it through OnDisable.
 */
#include "rewards/hud/currency_fly_up.h"

#include <algorithm>
#include <tuple>

#include "content/catalogue/items.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/input_gate.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/records/user_currency_data.h"
#include "engine/base/contains.h"
#include "engine/scene/template.h"
#include "frame/nav_bar_view.h"
#include "monsters/view/monster_widgets.h"
#include "rewards/hud/reward_picture.h"
#include "ui/hud/timeline_source_destination_particle_counter.h"
#include "ui/zx_audio_manager.h"

using engine::Ref;
using engine::Routine;

namespace game {

REGISTER(HubRewardPanel, CurrencyFlyUp)

namespace {

using Kind = ZXObjectType;

constexpr int kMostCoins = 40, kMostGems = 30;

const UserCurrencyData& Purse() {
    return *DataLayer::Instance()->UserCurrencyData;
}

// One piece for every 100 gained, within limits: 250 gives 2, raised to 10; 2500 gives 25; 9000
// gives 90, cut to 40.
int PiecesOfMany(int gained) {  // for coins and mana stones; each gem gets its own piece, up to kMostGems
    return std::clamp(gained / 100, 10, kMostCoins);
}

}  // namespace

// ---- Rows ----

bool HubRewardPanel::Fill(const RewardData& reward, bool only_increment) {
    const bool is_token = reward.RewardType == Kind::MonsterToken;
    const engine::Sprite picture = PictureOfReward(reward);
    if (!is_token && reward.RewardType == Kind::Monster && !picture) return false;
    RewardObjectID = reward.ObjectId;
    if (MonsterCoinObject) MonsterCoinObject->SetActive(is_token);
    // A token hides the plain icon only if there is a MonsterCoin to draw it instead; otherwise
    // the icon stays as the fallback.
    RewardIcon->GetObject()->SetActive(!is_token || !MonsterCoin);
    RewardIcon->SetSprite(picture);
    if (is_token && MonsterCoin) MonsterCoin->SetToken(reward.ObjectId);
    QuantityText->SetContent(only_increment ? "+" + UtilityMethods::LocaliseNumberSeperators(reward.Quantity)
                                            : UtilityMethods::LocaliseNumberSeperators(HeldOfReward(reward)));
    return true;
}

// The row isn't destroyed when it has faded out. HandleHide only marks it, and ShowPanels removes
// marked rows the next time it runs.
void HubRewardPanel::Show() {
    static const engine::Expects<HubRewardPanel> expects{{"Show", {"HandleHide"}}};
    engine::Play(Animator, "Show", this);
}

void CurrencyFlyUp::DisplayRewardPanels(std::vector<RewardData> mergedRewards, float displayHeight,
                                        bool onlyDisplayIncrement, float showDelay) {
    Start(ShowPanels(std::move(mergedRewards), displayHeight, onlyDisplayIncrement, showDelay));
}

Routine CurrencyFlyUp::ShowPanels(std::vector<RewardData> rewards, float height, bool only_increment, float delay) {
    if (delay > 0) co_await engine::Seconds(delay);
    if (SafeRect) {
        // Turns a share of the height into an offset from the middle. With a room of 1000, 0.75
        // gives 750 - 500 = 250, and 0.5 gives 0. Shares outside 0 to 1 are clamped, so 1.2 gives
        // 500.
        const float room = SafeRect->Size().y;
        RewardContainer->SetAnchoredPosition(
            {RewardContainer->AnchoredPosition().x, room * engine::Clamp01(height) - room / 2});
    }
    // The test also destroys the marked rows as it goes. Rows still on show are kept, so new ones
    // join them.
    std::erase_if(RewardPanels, [](const Ref<HubRewardPanel>& panel) {
        if (panel && !panel->IsFlaggedForDeletion) return false;
        if (panel) panel->GetObject()->Destroy();
        return true;
    });
    // Sorted by type, then object, then metadata, so the order of the rows doesn't depend on the
    // order in which the rewards arrived.
    std::ranges::stable_sort(rewards, {}, [](const RewardData& reward) {
        return std::tie(reward.RewardType, reward.ObjectId, reward.RewardMetaData);
    });
    for (const RewardData& reward : rewards) {
        HubRewardPanel* panel = engine::Copy(RewardPanelTemplate, RewardContainer->GetObject());
        // The copy has to exist first, because Fill writes into its widgets. A refused row is
        // destroyed before it is shown or stored.
        if (!panel->Fill(reward, only_increment)) {
            panel->GetObject()->Destroy();
            continue;
        }
        panel->Show();
        RewardPanels.emplace_back(panel);
        ZXAudioManager::PlayOneShot(SoundEvent::UIAdd);
    }
}

std::shared_ptr<MonsterInitData> CurrencyFlyUp::MonsterInitFromRewardMeta(const std::string& metaData) {
    const auto monsters = GetMonstersOfReward({.RewardMetaData = metaData});
    return monsters.empty() ? nullptr : monsters.front();
}

// ---- Flying coins, gems and stones ----

void CurrencyFlyUp::Prepare(const Counter& counter, int gained, int held, int pieces) {
    // Visibility decides who flies: Show starts only counters that are active in the hierarchy, so
    // one with no gain stays out.
    counter->GetObject()->SetActive(gained != 0);
    counter->SetValues(gained, held, gained, gained != 0 ? pieces : 5);
}

void CurrencyFlyUp::Depart(const Counter& counter, const std::vector<RewardData>& rewards, int kind, const Place& start,
                           const SourceText& sourceText) {
    // Without a reward of this kind, the counter keeps its earlier starting point and source text.
    // A null start leaves just the position as it was.
    if (!engine::Contains(rewards, kind, &RewardData::RewardType)) return;
    counter->SourceValueText() = sourceText;
    if (start) counter->GetObject()->SetPosition(start->Position());
}

void CurrencyFlyUp::InitSoftCurrency(const std::vector<RewardData>& rewards, Place start, SourceText sourceText,
                                     int currencyGained) {
    if (!SoftCurPart || SoftCurPart->Active) return;
    Depart(SoftCurPart, rewards, Kind::SoftCurrency, start, sourceText);
    Prepare(SoftCurPart, currencyGained, Purse().SoftCurrency, PiecesOfMany(currencyGained));
}

void CurrencyFlyUp::InitHardCurrency(const std::vector<RewardData>& rewards, Place start, SourceText sourceText,
                                     int currencyGained) {
    if (!HardCurPart || HardCurPart->Active) return;
    Depart(HardCurPart, rewards, Kind::HardCurrency, start, sourceText);
    Prepare(HardCurPart, currencyGained, Purse().HardCurrency, std::min(currencyGained, kMostGems));
}

void CurrencyFlyUp::InitialseCurrencyRewards(const std::vector<RewardData>& rewards, Place softCurrencyStart,
                                             SourceText scSourceText, Place hardCurrencyStart, SourceText hcSourceText,
                                             int scGained, int hcGained, SoundEvent soundEffects) {
    // One sound serves all the counters, so the last call before the flight decides which is
    // played.
    SoundEffects = soundEffects;
    InitSoftCurrency(rewards, softCurrencyStart, scSourceText, scGained);
    InitHardCurrency(rewards, hardCurrencyStart, hcSourceText, hcGained);
}

void CurrencyFlyUp::InitialiseWildManaStoneRewards(const std::vector<RewardData>&, int wildManaStoneGained,
                                                   SoundEvent soundEffects) {
    SoundEffects = soundEffects;
    if (!WildManaStonePart || WildManaStonePart->Active) return;
    const int held = Purse().GetCurrency(Kind::ManaStone, ContentManaStoneData::GetManaStonePID(ElementType::All));
    Prepare(WildManaStonePart, wildManaStoneGained, held, PiecesOfMany(wildManaStoneGained));
}

Routine CurrencyFlyUp::Activate() {
    return Fly({SoftCurPart, HardCurPart});
}
Routine CurrencyFlyUp::ActivateWildManaStoneParticle() {
    return Fly({WildManaStonePart});
}

Routine CurrencyFlyUp::Fly(std::vector<Counter> counters) {
    blocks_input_ = true;
    // The tap handler holds its own copy of the counters, because the vector is moved into Show
    // right after. If Show reaches its own Land as well, blocks_input_ is already false and the
    // input isn't released twice.
    EventSystemSingleton::LimitInput({}, [this, counters] {
        Land(counters);
        show_.Hurry();
    });
    show_ = engine::Sequence(this, Show(std::move(counters)));
    co_await show_;
}

Routine CurrencyFlyUp::Show(std::vector<Counter> counters) {
    if (NavBarView* bars = NavBarView::Existing()) bars->ShowAboveAll(true, this);  // nothing may cover their counters
    for (const Counter& counter : counters)
        if (counter && counter->GetObject()->ActiveInHierarchy() && !counter->Active) counter->Activate();
    if (SoundEffects != SoundEvent::Invalid) ZXAudioManager::PlayOneShot(SoundEffects);
    co_await engine::Seconds(1.5f);
    // Completes whatever is still flying after 1.5 seconds, so the routine doesn't wait for the
    // counters themselves.
    Land(counters);
}

void CurrencyFlyUp::Land(const std::vector<Counter>& counters) {
    for (const Counter& counter : counters)
        if (counter) counter->ForceComplete();
    OnDisable();
}

// Gives the player their input back, however the flight has ended.
void CurrencyFlyUp::OnDisable() {
    // Keeps one AllowInput for each LimitInput. After a tap the flag is false, so disabling the
    // component later does nothing; if it is disabled in mid-flight, the flag is still true and
    // the input comes back.
    if (!std::exchange(blocks_input_, false)) return;
    EventSystemSingleton::AllowInput();
    if (NavBarView* bars = NavBarView::Existing()) bars->ShowAboveAll(false, this);
}

}  // namespace game

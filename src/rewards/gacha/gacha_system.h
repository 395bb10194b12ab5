#pragma once
// The hatcheries: the player chooses one, and a creature hatches for a ticket, for coins, for a film, or for nothing
// once a day. It is rolled here and shown at once; the server rolls with the same seed, takes the price and gives it to
// him.
//
//   GachaSystem::Instance()->OpenGacha(*gacha);      // on the screen State::Gacha
//   GachaSystem::Instance()->SinglePressed();        // then State::Hatch, and back

#include <functional>

#include "content/catalogue/gachas.h"
#include "content/types/states.h"
#include "core/base/dispatcher.h"
#include "core/base/listeners.h"
#include "data/messages/rewards.h"
#include "data/records/user_currency_data.h"
#include "navigation/state_handlers.h"
#include "shop/ads.h"

namespace game {

class AssetStreamer;
class GachaContent;
class SafeZoneRectScaler;
class UserData;

struct GachaArgs {
    unsigned GachaPID = 0;
};

class GachaSystem final : public ListenerHandlerSingleton<GachaSystem, IMessageHandler<MGacha, MsgSender::Server>,
                                                          IStateHandler<State::Gacha>, IStateDataHandler<State::Gacha>>,
                          public IAdListener {
public:
    enum class GachaState { Main, Selected };  // the list of hatcheries, or one of them

    // ---- What there is ----
    static std::vector<const ContentGachaData*> GetAvailableGachas();
    static std::vector<const ContentGachaData*> GetAvailableGachasOfType(GachaType type);
    static const ContentGachaData* CurrenctElementalGacha();  // of today; null when there is none
    // The next day on which that element hatches, today included; the first of all days when it never does.
    static engine::DateTime NextElementalGachaWithElementTime(ElementType element);

    static bool IsOpen(const ContentGachaData& gacha);  // some have their days of the week

    static const UserCurrencyData& Purse();  // what the player can pay with

    // ---- What costs nothing ----
    static bool IsAllowedToWatchAd(const ContentGachaData* targetGacha, const UserData& userData,
                                   const UserCurrencyData& userCurrencyData);
    // One for a film, now: it is his turn, he has no tickets left, and there is a film.
    static bool CanHatchForFilm(const ContentGachaData& gacha);
    static bool HasGachaForNothing();
    static bool HasFreeGachaAvailable();  // or for a film
    static bool HasGachaAvailableViaTicket();
    static engine::TimeSpan GetTimeUntilNextFreeDaily();
    static bool CheckAdsReady() { return Ads::Instance()->IsReady(AdPlacementId); }
    int FreeSpinsAvailable(const ContentGachaData* gacha) const;
    int FreeGachasAvailable() const;
    double TimeUntilDailyGachaRefresh() const;

    // ---- The screen ----
    void OpenGacha(const ContentGachaData& gacha);
    void CloseGacha();
    void LockUp();  // the open one has closed for today
    void SetGachaState(GachaState state);
    void ShowGachaDropWeightPanel(const ContentGachaData& gacha);
    void ShowElementalGachaSchedule(ElementType element);
    // The next time, the hatchery that was open is open again, if it still has something for free.
    void CheckRetainStateOnEnter() { CheckForRetainState = true; }

    // ---- Hatching ----
    void SinglePressed() { Press(false); }
    void MultiPressed() { Press(true); }
    void PurchaseGacha(bool continueFromAd);
    void ApplyGachaPurchase() { PurchaseGacha(false); }  // what was missing is there now
    void CancelGachaPurchase() { pendingGacha.reset(); }
    engine::Routine GachaReroll();  // shows it once more
    bool IsPurchasing() const { return pendingGacha.has_value(); }

    engine::Event<const GachaArgs&> GachaSelectedEvent, GachaRolledEvent;

    engine::Ref<GachaContent> Content;  // while it is loaded
    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;
    const ContentGachaData* PendingGachaData = nullptr;  // of the roll that hatches now
    std::string LastRolledGachaTable;
    std::vector<int> PendingMonsterMIDs;  // the last ones, by the numbers that the server gave them
    int RerollCount = 0;
    GachaState CurrentGachaState = GachaState::Main;
    const ContentGachaData* TargetGacha = nullptr;  // the open one
    std::function<void()> AddReadyCallback;         // a film has come: the button can offer it
    engine::Ref<AssetStreamer> PromoStreamer, PreviewStreamer;

    // ---- Called by others ----
    void OnAdLoaded() override;
    void OnAdLoadFailed(const std::string& errorMsg) override;
    void OnAdFinished(AdFinishedResult result, const std::string& errorMsg) override;
    engine::Routine LoadStateData() override;
    engine::Routine UnloadStateData() override;
    int StateListenerPriority(State::Gacha) const override { return 2; }
    void OnEnterState(State::Gacha, State::Type previousState) override;
    void OnExitState(State::Gacha, State::Type nextState) override;

    DESCRIBE(GachaSystem, base(engine::Component))

private:
    static constexpr AdPlacementID AdPlacementId = AdPlacementID::DailyGacha;

    struct PendingGacha {
        const ContentGachaData* Gacha = nullptr;
        bool isMulti = false;
        enum class Step { Begun, Film, Money, Sent } step = Step::Begun;  // what it waits for
        std::vector<std::pair<unsigned, bool>> shown = {};                // who hatches, and whether it shines
    };
    void Press(bool multi);
    bool CanPay(const ContentGachaData::GachaRollData& roll);
    void Hatch(bool free, bool for_film);
    engine::Routine Handle(MGacha::SMsg reply) override;
    void CompareWithServer(const std::vector<RewardData>& rewards) const;
    void SetOwnWayBack(bool own);

    std::optional<PendingGacha> pendingGacha;
    bool CheckForRetainState = false;
    const ContentGachaData* PreviousGachaTrarget = nullptr;
};

}  // namespace game

#pragma once
// The hatcheries: the player selects one, and one or several creatures hatch, for tickets or for money. In the hatchery
// of the type Daily, one can also hatch for free each day, and another one for an ad. The client rolls the creatures
// and shows them at once. The server rolls with the same seed, takes the price, and gives the creatures to the player.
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

    // ---- Available hatcheries ----
    static std::vector<const ContentGachaData*> GetAvailableGachas();
    static std::vector<const ContentGachaData*> GetAvailableGachasOfType(GachaType type);
    static const ContentGachaData* CurrenctElementalGacha();  // today's; null if there is none
    // Returns the next day on which an element hatches, which may be today. DateTime() if it never does.
    static engine::DateTime NextElementalGachaWithElementTime(ElementType element);

    static bool IsOpen(const ContentGachaData& gacha);  // some open only on certain days of the week

    static const UserCurrencyData& Purse();  // what the player can pay with

    // ---- Free hatchings ----
    static bool IsAllowedToWatchAd(const ContentGachaData* targetGacha, const UserData& userData,
                                   const UserCurrencyData& userCurrencyData);
    // Whether a creature can hatch for an ad now. An ad must be ready. In some cohorts, players must use up their
    // tickets first, or are never offered ads.
    static bool CanHatchForFilm(const ContentGachaData& gacha);
    static bool HasFreeGacha();
    static bool HasFreeGachaAvailable();  // also true if a creature can hatch for an ad
    static bool HasGachaAvailableViaTicket();
    static engine::TimeSpan GetTimeUntilNextFreeDaily();
    static bool CheckAdsReady() { return Ads::Instance()->IsReady(AdPlacementId); }
    int FreeSpinsAvailable(const ContentGachaData* gacha) const;
    int FreeGachasAvailable() const;
    double TimeUntilDailyGachaRefresh() const;

    // ---- The screen ----
    void OpenGacha(const ContentGachaData& gacha);
    void CloseGacha();
    void SetGachaState(GachaState state);
    void ShowGachaDropWeightPanel(const ContentGachaData& gacha);
    void ShowElementalGachaSchedule(ElementType element);
    // When the player next enters the screen, the last hatchery opens again if something can still hatch there for
    // free, for an ad or for a ticket.
    void CheckRetainStateOnEnter() { CheckForRetainState = true; }

    // ---- Hatching ----
    void SinglePressed() { Press(false); }
    void MultiPressed() { Press(true); }
    void PurchaseGacha(bool continueFromAd);
    void ApplyGachaPurchase() { PurchaseGacha(false); }  // call it once the player has got the missing money
    void CancelGachaPurchase() { pendingGacha.reset(); }
    engine::Routine GachaReroll();  // shows the last hatching again, without a new roll
    bool IsPurchasing() const { return pendingGacha.has_value(); }

    engine::Event<const GachaArgs&> GachaSelectedEvent, GachaRolledEvent;

    engine::Ref<GachaContent> Content;  // null unless the screen is loaded
    engine::Ref<SafeZoneRectScaler> SafeZoneScaler;
    const ContentGachaData* PendingGachaData = nullptr;  // the hatchery of the creatures that hatch now
    std::string LastRolledGachaTable;
    std::vector<int> PendingMonsterMIDs;  // ids that the server gave to the creatures of the last roll
    int RerollCount = 0;
    GachaState CurrentGachaState = GachaState::Main;
    const ContentGachaData* TargetGacha = nullptr;  // the open hatchery; null: none
    std::function<void()> AddReadyCallback;         // called when an ad has loaded, so that the button can offer it
    engine::Ref<AssetStreamer> PromoStreamer, PreviewStreamer;

    // ---- Ads and changes of the screen ----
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
        enum class Step { Begun, Film, Money, Sent } step = Step::Begun;  // what the purchase waits for
    };
    void Press(bool multi);
    bool CanPay(const ContentGachaData::GachaRollData& roll);
    void Hatch(bool free, bool for_film);
    engine::Routine Handle(MGacha::SMsg reply) override;
    void SetOwnWayBack(bool own);

    std::optional<PendingGacha> pendingGacha;
    bool CheckForRetainState = false;
    const ContentGachaData* PreviousGachaTrarget = nullptr;
};

}  // namespace game

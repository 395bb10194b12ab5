#include "services/ads.h"

#include <set>

#include "services/backend.h"
#include "services/local/local_service.h"

namespace services {
namespace {

std::function<Async<bool>()> film;  // shows an ad, the same for every placement

class LocalAds final : public LocalService<Ads> {
public:
    // Doesn't need the records: they may be damaged until the player has decided to begin anew.
    Async<void> Start() override {
        return Later([] {});
    }

    Async<void> Load(std::string placement) override {
        return Later([=, this] { loaded_.insert(placement); });
    }
    bool IsLoaded(const std::string& placement) const override { return loaded_.contains(placement); }

    Async<bool> Show(std::string placement) override {
        co_await NextTurn();
        InjectedFault::Check(*this);
        if (!loaded_.erase(placement)) throw ServiceError("No ad is loaded for " + placement);
        if (InjectedFault::Of(*this).player_cancels) co_return false;
        co_return film ? co_await film() : true;
    }

private:
    std::set<std::string> loaded_;
};

}  // namespace

Ads& Ads::Instance() {
    static LocalAds ads;
    return ads;
}

void backend::SetAdContent(std::function<Async<bool>()> play) {
    film = std::move(play);
}

}  // namespace services

#include "services/ads.h"

#include <set>

#include "services/local/local_service.h"

namespace services {
namespace {

constexpr float kLength = 2;  // seconds of nothing, where a film would be

class LocalAds final : public LocalService<Ads> {
public:
    Async<void> Load(std::string placement) override {
        return Later([=, this] { loaded_.insert(placement); });
    }
    bool IsLoaded(const std::string& placement) const override { return loaded_.contains(placement); }

    Async<bool> Show(std::string placement) override {
        co_await NextTurn();
        Trouble::Check(*this);
        if (!loaded_.erase(placement)) throw ServiceError("No film is loaded for " + placement);
        if (Trouble::Of(*this).player_cancels) co_return false;
        co_await engine::RealSeconds(kLength);
        co_return true;
    }

private:
    std::set<std::string> loaded_;
};

}  // namespace

Ads& Ads::Instance() {
    static LocalAds ads;
    return ads;
}

}  // namespace services

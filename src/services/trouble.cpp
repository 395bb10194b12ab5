/*
 * Lists the living Trouble objects in the order of their creation, and derives the present
 * condition of a service from that list and the state of the network.
 */
#include "services/trouble.h"

#include <algorithm>
#include <vector>

#include "engine/platform/http.h"

namespace services {
namespace {

std::vector<const Trouble*> troubles;

}  // namespace

Trouble::Trouble(const Service& service, Condition condition) : service_(service), condition_(std::move(condition)) {
    troubles.push_back(this);
}

Trouble::~Trouble() {
    std::erase(troubles, this);
}

Condition Trouble::Of(const Service& service) {
    // Searches from the newest backwards. Conditions don't add up: a newer one with only a delay
    // hides an older failure.
    const auto latest = std::find_if(troubles.rbegin(), troubles.rend(),
                                     [&](const Trouble* trouble) { return &trouble->service_ == &service; });
    Condition condition = latest == troubles.rend() ? Condition() : (*latest)->condition_;
    condition.offline |= !engine::NetworkReachable();
    return condition;
}

// Only these two conditions throw; callers must read the others through Of.
void Trouble::Check(const Service& service) {
    const Condition condition = Of(service);
    if (condition.offline) throw ServiceError("The network cannot be reached");
    if (!condition.failure.empty()) throw ServiceError(condition.failure);
}

}  // namespace services

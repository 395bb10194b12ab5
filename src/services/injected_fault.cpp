/*
 * Keeps a list of the faults that exist now, and tells which condition applies to a service. The
 * constructor and destructor maintain the list, Of searches it, and Check turns the result into a
 * ServiceError.
 */
#include "services/injected_fault.h"

#include <algorithm>
#include <vector>

#include "engine/platform/http.h"

namespace services {
namespace {

std::vector<const InjectedFault*> troubles;

}  // namespace

InjectedFault::InjectedFault(const Service& service, Condition condition)
    : service_(service), condition_(std::move(condition)) {
    troubles.push_back(this);
}

InjectedFault::~InjectedFault() {
    std::erase(troubles, this);
}

Condition InjectedFault::Of(const Service& service) {
    // Searches from the back, so of two faults for one service the later hides the earlier
    // completely; their conditions aren't merged.
    const auto latest = std::find_if(troubles.rbegin(), troubles.rend(),
                                     [&](const InjectedFault* trouble) { return &trouble->service_ == &service; });
    Condition condition = latest == troubles.rend() ? Condition() : (*latest)->condition_;
    condition.offline |= !engine::NetworkReachable();
    return condition;
}

void InjectedFault::Check(const Service& service) {
    const Condition condition = Of(service);
    if (condition.offline) throw ServiceError("The network cannot be reached");
    if (!condition.failure.empty()) throw ServiceError(condition.failure);
}

}  // namespace services

#include "core/base/dispatcher.h"

#include <algorithm>

#include "engine/base/log.h"

namespace game {

SYSTEM(Dispatcher)

uint32_t Dispatcher::NextNumber() {
    static uint32_t next = 0;
    return next++;
}

void Dispatcher::ReportUnheard(std::string_view request) {
    engine::LogError("No part of the server takes " + std::string(request));
}

// A handler that waits does so here, because its own object may be inactive; but it ends with that.
void Dispatcher::Run(engine::Routine work, IHandlerBaseMessages* handler, bool is_request) {
    const engine::TaskHandle task = StartFor(dynamic_cast<engine::Component*>(handler), std::move(work));
    if (!task || !is_request) return;
    std::erase_if(requests_, [](const engine::TaskHandle& old) { return !old; });
    requests_.push_back(task);
}

bool Dispatcher::IsServerBusy() const {
    return std::ranges::any_of(requests_, [](const engine::TaskHandle& task) { return bool(task); });
}

}  // namespace game

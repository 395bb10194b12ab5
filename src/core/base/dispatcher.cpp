/*
 * Lists the message definitions, reports sent messages and runs their handlers as tasks.
 * SendInternal() in the header looks up the handler, then calls Report() and, if there is a
 * handler, Run(). Run() keeps the unfinished tasks of requests in requests_, from which
 * IsServerBusy() gets its answer.
 */
#include "core/base/dispatcher.h"

#include <algorithm>

#include "engine/base/log.h"

namespace game {

SYSTEM(Dispatcher)

namespace {

// Created on first use, because initialisers of static data in other files call Enter() before
// main() starts.
std::vector<Dispatcher::Definition>& AllDefinitions() {
    static std::vector<Dispatcher::Definition> definitions;
    return definitions;
}

}  // namespace

uint32_t Dispatcher::Enter(Definition definition) {
    AllDefinitions().push_back(definition);
    return uint32_t(AllDefinitions().size() - 1);
}

const std::vector<Dispatcher::Definition>& Dispatcher::Definitions() {
    return AllDefinitions();
}

void Dispatcher::Report(const SentMessage& message) const {
    MessageSent.Raise(message);
    if (message.is_request && !message.has_handler)
        engine::LogError("No class of the server handles the request " + std::string(message.name));
}

// The dispatcher runs the task, since the handler's object may be inactive. Destroying the handler still ends it.
void Dispatcher::Run(engine::Routine work, IHandlerBaseMessages* handler, bool is_request) {
    const engine::TaskHandle task = StartFor(dynamic_cast<engine::Component*>(handler), std::move(work));
    // A handler that finished without waiting leaves no running task to keep.
    if (!task || !is_request) return;
    std::erase_if(requests_, [](const engine::TaskHandle& old) { return !old; });
    requests_.push_back(task);
}

bool Dispatcher::IsServerBusy() const {
    return std::ranges::any_of(requests_, [](const engine::TaskHandle& task) { return bool(task); });
}

}  // namespace game

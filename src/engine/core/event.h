#pragma once
// Events: raising one calls all handlers that were subscribed when the raise began, in the order of subscription.
//
//   Event<int> leveled_up;
//   leveled_up.Add(this, &Panel::OnLevel);        // ends when this component is destroyed
//   leveled_up.Remove(this, &Panel::OnLevel);     // harmless if not subscribed; if subscribed twice, removes one
//   leveled_up.Raise(7);
//
// A handler removed during a raise is still called this time; one whose owner has been destroyed is not. If a handler
// throws, this is logged and the others still run.

#include <array>
#include <cstring>
#include <functional>
#include <memory>
#include <vector>

#include "engine/core/life.h"

namespace engine {

namespace event {
void LogFailure();  // logs the exception that is being handled; call it only in a catch block
}

// An owner for subscriptions, for example of a class that isn't a component. They end when it is destroyed.
class SubscriptionOwner final : public RefTarget {};

template <class... Args>
class Event {
public:
    using Handler = std::function<void(Args...)>;

    // The subscription ends when `owner` is destroyed, for example a component or a SubscriptionOwner.
    void Add(const RefTarget* owner, Handler handler) { Join({std::move(handler), owner->GetLife(), {}}); }

    template <class Owner, class Class, class Result, class... Params>
    void Add(Owner* owner, Result (Class::*method)(Params...)) {
        Handler call = [owner, method](Args... args) { std::invoke(method, owner, args...); };
        Join({std::move(call), Ref<Owner>(owner).GetLife(), Key(method)});
    }

    template <class Owner, class Class, class Result, class... Params>
    void Remove(Owner* owner, Result (Class::*method)(Params...)) {
        const Life life = Ref<Owner>(owner).GetLife();
        if (!entries_) return;
        for (size_t i = 0; i < entries_->size(); ++i) {
            const Entry& entry = (*entries_)[i];
            if (entry.owner != life || entry.method != Key(method)) continue;
            std::vector<Entry>& entries = Change();
            entries.erase(entries.begin() + long(i));
            return;
        }
    }

    void RemoveAll(const RefTarget* owner) {
        std::erase_if(Change(), [&](const Entry& entry) { return entry.owner == owner->GetLife(); });
    }

    void Clear() { entries_ = nullptr; }
    bool HasSubscribers() const {
        if (entries_)
            for (const Entry& entry : *entries_)
                if (entry.owner.Exists()) return true;
        return false;
    }

    void Raise(Args... args) const {
        const std::shared_ptr<std::vector<Entry>> snapshot = entries_;
        if (!snapshot) return;
        for (const Entry& entry : *snapshot) {
            if (!entry.owner.Exists()) continue;
            try {
                entry.handler(args...);
            } catch (...) {
                event::LogFailure();
            }
        }
    }

private:
    using MethodKey = std::array<char, 2 * sizeof(void*)>;
    struct Entry {
        Handler handler;
        Life owner;
        MethodKey method;
    };

    template <class Method>
    static MethodKey Key(Method method) {
        static_assert(sizeof(method) <= sizeof(MethodKey));
        MethodKey key{};
        std::memcpy(key.data(), &method, sizeof(method));
        return key;
    }

    // Returns the list for modification. During a raise it is copied first, because the raise keeps the old list.
    std::vector<Entry>& Change() {
        if (!entries_)
            entries_ = std::make_shared<std::vector<Entry>>();
        else if (entries_.use_count() > 1)
            entries_ = std::make_shared<std::vector<Entry>>(*entries_);
        return *entries_;
    }

    void Join(Entry entry) {
        std::vector<Entry>& entries = Change();
        if (entries.size() == entries.capacity())
            std::erase_if(entries, [](const Entry& old) { return !old.owner.Exists(); });
        entries.push_back(std::move(entry));
    }

    std::shared_ptr<std::vector<Entry>> entries_;
};

}  // namespace engine

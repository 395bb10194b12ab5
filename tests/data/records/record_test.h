#pragma once
// What tests of records share: a clock that stands still, and an observer that notes which properties have changed.

#include "core/record/data_object.h"
#include "engine/core/engine_test.h"
#include "online/clock/standing_clock.h"

namespace game {

template <class T>
struct Observer final : engine::Component, IDataObserver<T> {
    void HandlePropertyChange(const PropertyChangedEventArgs<T>& e) override {
        heard += std::string(e.Property) + " ";
        if (then) then();
    }
    std::string Heard() { return std::exchange(heard, ""); }  // the names of changed properties since the last call
    std::string heard;
    std::function<void()> then;
};

class RecordTest : public EngineTest {
protected:
    void SetTime(double seconds) { clock_.emplace(seconds); }
    template <class T>
    Observer<T>* MakeObserver() {
        return engine::Object::Create("Observer")->Add<Observer<T>>();
    }
    template <class T>
    Observer<T>* Observe(T& record) {
        auto* observer = MakeObserver<T>();
        record.RegisterObserver(observer);
        return observer;
    }

private:
    std::optional<StandingClock> clock_;
};

}  // namespace game

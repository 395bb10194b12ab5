#pragma once
// The part of the data layer that every record knows. Observers of a type of records are notified of changes to all its
// records, including later ones. Records that were created before the data layer, or as QuietRecords, are never
// observed this way.

#include "core/base/listeners.h"
#include "core/record/data_object.h"

namespace game {

template <class T, class... Handlers>
class BaseDataLayer : public ListenerHandlerSingleton<T, Handlers...> {
public:
    BaseDataLayer() {
        DataTypeWrappers::Current = [] { return T::IsNull() ? nullptr : &T::Instance()->wrappers_; };
    }

    template <class R>
    void RegisterDataTypeObserver(IDataObserver<R>* observer) {
        wrappers_.template Get<R>().RegisterObserver(observer);
    }
    template <class R>
    void DeregisterDataTypeObserver(IDataObserver<R>* observer) {
        wrappers_.template Get<R>().DeregisterObserver(observer);
    }

private:
    DataTypeWrappers wrappers_;
};

}  // namespace game

#pragma once
// Everything that is stored about the player is a record: a class with properties that tell when they change, and one
// description of its stored form.
//
//   class UserKeyData final : public BaseDataObject<UserKeyData> {
//   public:
//       Property<int> keys{this, "keys"};
//       DESCRIBE(UserKeyData, stored(keys, "_keys"))
//   };
//
//   class KeyBar : public ListenerHandlerComponent<IDataObserver<UserKeyData>> {
//       void HandlePropertyChange(const PropertyChangedEventArgs<UserKeyData>& e) override;   // e.Property is "keys"
//   };
//
// That hears all records of the type, as long as it lives, except the server's copies (QuietRecords). Records that are
// just being read are heard, too: e.Data is then not yet the data layer's. One record alone, or only for a while:
//
//   record->RegisterObserver(this);
//   DataLayer::Instance()->RegisterDataTypeObserver<UserKeyData>(this);
//
// Records live in std::shared_ptr, also inside others, and are never copied by accident: Clone() makes a new one.

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/record/property.h"
#include "engine/core/event.h"
#include "engine/data/describe.h"
#include "engine/data/forms.h"

namespace game {

// What can be saved item by item, each item as a row of its own. By default there is nothing to save that way.
class IRootDataObject {
public:
    virtual ~IRootDataObject() = default;
    virtual std::string DBKey() const { return {}; }  // of the row in its list
    virtual engine::Json ToDBDictionary() const;      // the row; null: none
    virtual bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) { return false; }
    virtual bool IsPendingWrite() const { return false; }  // changed since it was last saved
    virtual void SetDirty() {}
    virtual void ClearDirty() {}
};

class DataObject : public IRootDataObject {
public:
    bool Dirty = false;

    engine::Json ToDBDictionary() const override;
    bool IsPendingWrite() const override { return Dirty; }
    void SetDirty() override { Dirty = true; }
    void ClearDirty() override { Dirty = false; }

    // Marks the record and calls the observers. The names of changes are part of the game: observers compare them.
    virtual void NotifyPropertyChanged(std::string_view propertyName) = 0;

protected:
    DataObject() = default;
    DataObject(const DataObject&) = delete;

    // The description that rows are made by; null for a record that is stored whole.
    virtual const engine::ValueType* RowType() const { return nullptr; }

    // An observer can replace the very record that changes, but whoever changes it is not done with it.
    static void KeepUntilFrameEnds(std::shared_ptr<const DataObject> record);
};

template <class T>
struct PropertyChangedEventArgs {
    std::string_view Property;
    T& Data;
};

// Implemented by components. Observing ends with them.
template <class T>
class IDataObserver {
public:
    virtual ~IDataObserver() = default;
    virtual void HandlePropertyChange(const PropertyChangedEventArgs<T>& e) = 0;

    // For the base list of a listener (see core/base/listeners.h).
    static void Register(IDataObserver* observer);
    static void Remove(IDataObserver* observer);
};

// The relay of one type of records: passes every change of each of them on.
class DataTypeWrapperBase : public engine::Mortal {};

template <class T>
class DataTypeWrapper final : public DataTypeWrapperBase {
public:
    engine::Event<const PropertyChangedEventArgs<T>&> PropertyChanged;

    // An observer that registers twice is called twice, and needs two calls to leave.
    void RegisterObserver(IDataObserver<T>* observer) {
        PropertyChanged.Add(observer, &IDataObserver<T>::HandlePropertyChange);
    }
    void DeregisterObserver(IDataObserver<T>* observer) {
        PropertyChanged.Remove(observer, &IDataObserver<T>::HandlePropertyChange);
    }
};

// The relays of a data layer, each made on first use.
class DataTypeWrappers {
public:
    // Those of the data layer that exists now, else null. The data layer replaces this (see base_data_layer.h).
    static inline DataTypeWrappers* (*Current)() = []() -> DataTypeWrappers* { return nullptr; };
    static DataTypeWrappers* Needed();  // makes the data layer when there is none; null once the program quits

    template <class T>
    DataTypeWrapper<T>& Get() {
        if (wrappers_.size() <= kNumber<T>) wrappers_.resize(kNumber<T> + 1);
        std::unique_ptr<DataTypeWrapperBase>& wrapper = wrappers_[kNumber<T>];
        if (!wrapper) wrapper = std::make_unique<DataTypeWrapper<T>>();
        return static_cast<DataTypeWrapper<T>&>(*wrapper);
    }

private:
    static size_t NextNumber();
    template <class T>
    static inline const size_t kNumber = NextNumber();

    std::vector<std::unique_ptr<DataTypeWrapperBase>> wrappers_;  // by the number of the type
};

// Records that are made while this lives are heard only by who observes them, not by who observes their type. So the
// server makes its copies: what it tries out there is no news for a screen.
class QuietRecords {
public:
    QuietRecords() : outer_(std::exchange(are_made_, true)) {}
    ~QuietRecords() { are_made_ = outer_; }
    QuietRecords(const QuietRecords&) = delete;
    static bool AreMade() { return are_made_; }

private:
    static inline bool are_made_ = false;
    const bool outer_;
};

template <class T>
void IDataObserver<T>::Register(IDataObserver* observer) {
    if (DataTypeWrappers* wrappers = DataTypeWrappers::Needed()) wrappers->Get<T>().RegisterObserver(observer);
}
template <class T>
void IDataObserver<T>::Remove(IDataObserver* observer) {
    if (DataTypeWrappers* wrappers = DataTypeWrappers::Current()) wrappers->Get<T>().DeregisterObserver(observer);
}

template <class T>
class BaseDataObject : public DataObject, public std::enable_shared_from_this<T> {
public:
    // Once, however often it is called.
    void RegisterObserver(IDataObserver<T>* observer) {
        DeregisterObserver(observer);
        PropertyChanged.Add(observer, &IDataObserver<T>::HandlePropertyChange);
    }
    void DeregisterObserver(IDataObserver<T>* observer) {
        PropertyChanged.Remove(observer, &IDataObserver<T>::HandlePropertyChange);
    }

    void NotifyPropertyChanged(std::string_view propertyName) override {
        Dirty = true;
        const bool relayed = relay_ && relay_->PropertyChanged.HasSubscribers();
        if (!relayed && !PropertyChanged.HasSubscribers()) return;

        std::shared_ptr<T> self = this->weak_from_this().lock();
        const PropertyChangedEventArgs<T> change{propertyName, static_cast<T&>(*this)};
        if (relayed) relay_->PropertyChanged.Raise(change);
        PropertyChanged.Raise(change);
        if (self.use_count() == 1) KeepUntilFrameEnds(std::move(self));
    }

    // A new record with all that is stored of this one. Nobody observes it yet, and it has no change to save.
    std::shared_ptr<T> Clone() const {
        auto copy = std::make_shared<T>();
        engine::Resolver nothing_to_resolve;
        engine::TypeOf<T>().Copy(copy.get(), static_cast<const T*>(this), nothing_to_resolve);
        copy->ClearDirty();
        return copy;
    }

protected:
    engine::Event<const PropertyChangedEventArgs<T>&> PropertyChanged;

private:
    static DataTypeWrapper<T>* Relay() {
        DataTypeWrappers* wrappers = QuietRecords::AreMade() ? nullptr : DataTypeWrappers::Current();
        return wrappers ? &wrappers->Get<T>() : nullptr;
    }

    engine::Ref<DataTypeWrapper<T>> relay_ = Relay();  // for life
};

template <class T>
concept DataRecord = std::derived_from<T, DataObject>;

template <class T>
using RecordList = std::vector<std::shared_ptr<T>>;

// Marks the records that the server saves as rows of a list.
class IListDataObject {};

// A record that is one of many. Its description covers the row, too: what a row can't lack is `required` there.
template <class T>
class ListDataObject : public BaseDataObject<T>, public IListDataObject {
public:
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override {
        return engine::FromRow(static_cast<T&>(*this), dictionary, key);
    }

protected:
    const engine::ValueType* RowType() const override { return engine::ValueTypeOf<T>(); }
};

// From the stored text. None when any of it can't be read, with a log line that names the record; don't save over it
// then.
template <engine::Described T>
std::shared_ptr<T> RecordFromJson(std::string_view text, std::string_view name = engine::TypeOf<T>().Name()) {
    return engine::forms::MakeFrom<T>(text, engine::Form::Save, name);
}

}  // namespace game

// A null in a file reads as a new record, so that nobody meets one inside a record or a list. Copies don't share.
template <game::DataRecord T>
struct engine::Codec<std::shared_ptr<T>> : engine::PointerCodec<std::shared_ptr<T>> {
    static void Read(std::shared_ptr<T>& record, Reader& in) {
        if (in.IsNull()) {
            record = std::make_shared<T>();
        } else {
            PointerCodec<std::shared_ptr<T>>::Read(record, in);
        }
    }
    static void Copy(std::shared_ptr<T>& to, const std::shared_ptr<T>& from, Resolver& copying) {
        to = from ? from->Clone() : nullptr;
    }
};

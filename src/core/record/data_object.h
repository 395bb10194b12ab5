#pragma once
// Records contain the player's data, and some data about all players. A record is a class with properties that notify
// observers of changes, and with a description of its stored form.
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
// The KeyBar observes all records of the type for as long as it lives, with the exceptions in base_data_layer.h. This
// includes records that are still being read: e.Data isn't part of the data layer then. To observe a single record, or
// only for a while:
//
//   record->RegisterObserver(this);
//   DataLayer::Instance()->RegisterDataTypeObserver<UserKeyData>(this);
//
// Records are held by std::shared_ptr, even inside others, and can't be copied by accident: use Clone().

#include <memory>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

#include "core/record/property.h"
#include "engine/core/event.h"
#include "engine/data/describe.h"
#include "engine/data/formats.h"

namespace game {

// What the server needs to save an object as a row of a list. By default there is no row.
class IRootDataObject {
public:
    virtual ~IRootDataObject() = default;
    virtual std::string DBKey() const { return {}; }  // the key of the row in its list
    virtual engine::Json ToDBDictionary() const;      // the row; null if there is none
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

    // Marks the record as changed and calls its observers. Don't rename properties: observers compare the names.
    virtual void NotifyPropertyChanged(std::string_view propertyName) = 0;

protected:
    DataObject() = default;
    DataObject(const DataObject&) = delete;

    // The type that describes the record's row in a saved list; null if the record isn't a row of a list.
    virtual const engine::ValueType* RowType() const { return nullptr; }

    // Keeps a record alive for the code that is changing it, since an observer of the change may replace the record.
    static void KeepUntilFrameEnds(std::shared_ptr<const DataObject> record);
};

template <class T>
struct PropertyChangedEventArgs {
    std::string_view Property;
    T& Data;
};

// Only an engine::RefTarget, such as a component, can implement this. It stops observing when it is destroyed.
template <class T>
class IDataObserver {
public:
    virtual ~IDataObserver() = default;
    virtual void HandlePropertyChange(const PropertyChangedEventArgs<T>& e) = 0;

    // For listeners, which name this interface among their bases (see core/base/listeners.h).
    static void Register(IDataObserver* observer);
    static void Remove(IDataObserver* observer);
};

// Passes on the changes of all records of one type.
class DataTypeWrapperBase : public engine::RefTarget {};

template <class T>
class DataTypeWrapper final : public DataTypeWrapperBase {
public:
    engine::Event<const PropertyChangedEventArgs<T>&> PropertyChanged;

    // An observer that registers twice is called twice, and must deregister twice.
    void RegisterObserver(IDataObserver<T>* observer) {
        PropertyChanged.Add(observer, &IDataObserver<T>::HandlePropertyChange);
    }
    void DeregisterObserver(IDataObserver<T>* observer) {
        PropertyChanged.Remove(observer, &IDataObserver<T>::HandlePropertyChange);
    }
};

// The DataTypeWrapper for each type of records, created on first use.
class DataTypeWrappers {
public:
    // Returns the data layer's wrappers; null if there is no data layer. Set by the data layer: see base_data_layer.h.
    static inline DataTypeWrappers* (*Current)() = []() -> DataTypeWrappers* { return nullptr; };
    static DataTypeWrappers* GetOrCreate();  // creates the data layer if necessary; null while the program quits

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

    std::vector<std::unique_ptr<DataTypeWrapperBase>> wrappers_;  // indexed by kNumber
};

// Records that are created while an object of this class exists never notify the observers of their type, only their
// own. The server creates its copies this way: screens shouldn't react to what it tries out.
class QuietRecords {
public:
    QuietRecords() : outer_(std::exchange(is_active_, true)) {}
    ~QuietRecords() { is_active_ = outer_; }
    QuietRecords(const QuietRecords&) = delete;
    static bool IsActive() { return is_active_; }

private:
    static inline bool is_active_ = false;
    const bool outer_;
};

template <class T>
void IDataObserver<T>::Register(IDataObserver* observer) {
    if (DataTypeWrappers* wrappers = DataTypeWrappers::GetOrCreate()) wrappers->Get<T>().RegisterObserver(observer);
}
template <class T>
void IDataObserver<T>::Remove(IDataObserver* observer) {
    if (DataTypeWrappers* wrappers = DataTypeWrappers::Current()) wrappers->Get<T>().DeregisterObserver(observer);
}

template <class T>
class BaseDataObject : public DataObject, public std::enable_shared_from_this<T> {
public:
    // Registers an observer only once, however often this is called.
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

    // Returns a new record with all stored values. It has no observers of its own and no unsaved changes.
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
        DataTypeWrappers* wrappers = QuietRecords::IsActive() ? nullptr : DataTypeWrappers::Current();
        return wrappers ? &wrappers->Get<T>() : nullptr;
    }

    engine::Ref<DataTypeWrapper<T>> relay_ = Relay();
};

template <class T>
concept DataRecord = std::derived_from<T, DataObject>;

template <class T>
using RecordList = std::vector<std::shared_ptr<T>>;

// Marks records that the server saves as rows of a list.
class IListDataObject {};

// A record in a list. Its description is also used for the row; fields that a row must have are `required`.
template <class T>
class ListDataObject : public BaseDataObject<T>, public IListDataObject {
public:
    bool FromDBDictionary(const engine::Json& dictionary, std::string_view key) override {
        return engine::FromRow(static_cast<T&>(*this), dictionary, key);
    }

protected:
    const engine::ValueType* RowType() const override { return engine::ValueTypeOf<T>(); }
};

// Reads a record from its stored text. Returns null if the text is empty. If any part can't be read, this also returns
// null, and logs the name of the record. Don't save over the record in that case.
template <engine::Described T>
std::shared_ptr<T> RecordFromJson(std::string_view text, std::string_view name = engine::TypeOf<T>().Name()) {
    return engine::formats::MakeFrom<T>(text, engine::DataFormat::Save, name);
}

}  // namespace game

// A null in a file is read as a new record, so that lists of records contain no nulls. Copies don't share records.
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

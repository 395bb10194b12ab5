#pragma once
// A value in a record that notifies observers of changes. An assignment stores the value, marks the record as changed
// and calls its observers, even if the value is the same. Besides its value, a property holds two pointers.
//
//   Property<int> keys{this, "keys"};
//   Property<std::vector<int>> CompletedCalendars{this, "CompletedCalendars"};
//   Property<bool, int> Completed{this, "Completed"};   // a bool that is stored as 0 or 1
//
//   record.keys += 3;                                   // observers hear "keys"
//   int keys = record.keys;                             // not `auto`: a property can't be copied
//   record.CompletedCalendars->push_back(12);           // changes inside a value don't notify observers,
//   record.CompletedCalendars.Notify();                 // so call this afterwards

#include <limits>
#include <string>
#include <type_traits>
#include <utility>

#include "engine/data/codec.h"

namespace game {

class DataObject;

class PropertyBase {
public:
    void Notify();

protected:
    PropertyBase(DataObject* owner, const char* name) : owner_(owner), name_(name) {}
    PropertyBase(const PropertyBase&) = delete;
    ~PropertyBase() = default;

private:
    DataObject* owner_;
    const char* name_;
};

// `Stored` is the type of the value in files.
template <class T, class Stored = T>
class Property : public PropertyBase {
    static constexpr bool kIsPointer = requires(const T& value) { value.operator->(); };
    template <class U>
    static constexpr bool kAreIntegers = std::is_integral_v<T> && std::is_integral_v<U> && !std::is_same_v<T, bool>;
    static constexpr bool kIsOpen = std::is_class_v<T> && !std::is_same_v<T, std::string> && !kIsPointer;

public:
    Property(DataObject* owner, const char* name, T value = T())
        : PropertyBase(owner, name), value_(std::move(value)) {}

    Property& operator=(T value) {
        value_ = std::move(value);
        Notify();
        return *this;
    }
    Property& operator=(const Property& other) { return *this = other.value_; }
    // Integers are clamped to the range of their type. Otherwise a large amount could overflow and become negative.
    template <class U>
    Property& operator+=(const U& value) {
        if constexpr (kAreIntegers<U>) {
            T sum;
            return *this = __builtin_add_overflow(value_, value, &sum) ? End(value > 0) : sum;
        } else {
            return *this = T(value_ + value);
        }
    }
    template <class U>
    Property& operator-=(const U& value) {
        if constexpr (kAreIntegers<U>) {
            T difference;
            return *this = __builtin_sub_overflow(value_, value, &difference) ? End(value < 0) : difference;
        } else {
            return *this = T(value_ - value);
        }
    }
    template <class V, class S>
    Property& operator+=(const Property<V, S>& other) {
        return *this += *other;
    }
    template <class V, class S>
    Property& operator-=(const Property<V, S>& other) {
        return *this -= *other;
    }
    // Doesn't notify observers or mark the record as changed.
    void SetSilently(T value) { value_ = std::move(value); }

    operator const T&() const { return value_; }
    const T& operator*() const { return value_; }
    const T* operator->() const requires(!kIsPointer) { return &value_; }
    const T& operator->() const requires(kIsPointer) { return value_; }
    // Lists, maps and similar values can be changed in place.
    T& operator*() requires(kIsOpen) { return value_; }
    T* operator->() requires(kIsOpen) { return &value_; }

    friend bool operator==(const Property& property, const T& value) requires(std::is_class_v<T>) {
        return property.value_ == value;
    }

private:
    static constexpr T End(bool upper) { return upper ? std::numeric_limits<T>::max() : std::numeric_limits<T>::min(); }

    friend engine::Codec<Property>;
    T value_;
};

}  // namespace game

template <class T, class Stored>
struct engine::Codec<game::Property<T, Stored>> {
    using Property = game::Property<T, Stored>;
    static void Read(Property& property, Reader& in) {
        if constexpr (std::is_same_v<T, Stored>) {
            Codec<T>::Read(property.value_, in);
        } else {
            auto stored = Stored(property.value_);
            Codec<Stored>::Read(stored, in);
            property.value_ = T(stored);
        }
    }
    static void Write(const Property& property, Writer& out) {
        if constexpr (std::is_same_v<T, Stored>) {
            Codec<T>::Write(property.value_, out);
        } else {
            Codec<Stored>::Write(Stored(property.value_), out);
        }
    }
    static void Copy(Property& to, const Property& from, Resolver& copying) {
        CopyValue(to.value_, from.value_, copying);
    }
};

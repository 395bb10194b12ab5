#pragma once
// Tells whether an object still exists. A Life begins once and ends once; from then on all its copies read as ended,
// and are never mistaken for a later one.

#include <cstdint>
#include <type_traits>

namespace engine {

class Life {
public:
    Life() = default;  // never existed
    static Life Begin();
    void End();
    bool Exists() const { return slot_ != 0 && generations_[slot_] == generation_; }

    // Unique while the program runs. Use it as the key of maps, not the address, which may be reused.
    uint64_t Id() const { return uint64_t(generation_) << 32 | slot_; }
    bool operator==(const Life&) const = default;

private:
    static inline constinit uint32_t* generations_ = nullptr;  // the current generation of each slot
    uint32_t slot_ = 0;
    uint32_t generation_ = 0;
};

// Base of everything that a Ref can point to. `EndLife` makes all Refs read as null before the memory is freed.
class RefTarget {
public:
    RefTarget() : life_(Life::Begin()) {}
    virtual ~RefTarget() { EndLife(); }
    RefTarget(const RefTarget&) = delete;
    RefTarget& operator=(const RefTarget&) = delete;

    Life GetLife() const { return life_; }
    uint64_t Id() const { return life_.Id(); }
    bool Exists() const { return life_.Exists(); }

protected:
    void EndLife() { life_.End(); }

private:
    Life life_;
};

// A reference that reads as null once its object is destroyed. T may also be an interface that a RefTarget implements.
template <class T>
class Ref {
public:
    Ref() = default;
    Ref(std::nullptr_t) {}
    Ref(T* object) : object_(object), life_(LifeOf(object)) {}
    template <class U>
    requires std::is_convertible_v<U*, T*> Ref(const Ref<U>& other) : Ref(static_cast<T*>(other.Get())) {}

    T* Get() const { return life_.Exists() ? object_ : nullptr; }
    Life GetLife() const { return life_; }
    T* operator->() const { return Get(); }
    T& operator*() const { return *Get(); }
    explicit operator bool() const { return life_.Exists(); }
    operator T*() const { return Get(); }
    bool operator==(const Ref& other) const { return Get() == other.Get(); }
    bool operator==(T* other) const { return Get() == other; }
    bool operator==(std::nullptr_t) const { return !life_.Exists(); }

private:
    static Life LifeOf(T* object) {
        if (!object) return {};
        if constexpr (std::is_base_of_v<RefTarget, T>) {
            return object->GetLife();
        } else {
            const auto* target = dynamic_cast<const RefTarget*>(object);
            return target ? target->GetLife() : Life();
        }
    }

    T* object_ = nullptr;
    Life life_;
};

}  // namespace engine

#pragma once
// The game's systems. Each is one component, reached as `Shop::Instance()`. One that stands in a scene goes with it;
// all others are made on first use and live until the game is loaded afresh. The persistent ones outlive even that.
//
//   class Shop final : public MonoSingleton<Shop> { ... DESCRIBE(Shop) };    // shop.h
//   SYSTEM(Shop)                                                             // shop.cpp, in namespace game
//   if (!Shop::IsNull()) Shop::Instance()->Refresh();                        // anywhere
//
// Only shop.cpp compiles how a Shop is made. Without its line the program doesn't link: "undefined symbol:
// game::SystemKindOf(game::MonoSingleton<game::Shop> const*)".

#include <memory>
#include <vector>

#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

// A singleton that a game reload keeps.
class IPersistent {
public:
    virtual ~IPersistent() = default;
};

class MonoSingletonBase;

struct SystemKind {
    std::string_view name;
    bool (*is)(const MonoSingletonBase& singleton);
    std::unique_ptr<engine::Component> (*make)();  // none: it is abstract
};

class MonoSingletonBase : public engine::Component {
public:
    MonoSingletonBase();
    ~MonoSingletonBase() override;

    // Destroys every registered singleton that is not persistent, the newest first, and empties the registry.
    static void ClearAllSingletons();
    static void AddSingleton(MonoSingletonBase* singleton);  // once, however often it is called
    static const std::vector<engine::Ref<MonoSingletonBase>>& ActiveMonoSingletons();

    virtual void ClearInstance() = 0;  // forget and destroy this one

protected:
    // Runs when the component is destroyed. Extend it, and call the base's.
    virtual void OnSingletonDestroy() {}

    void OnDestroy() final;

    static MonoSingletonBase* FindOrCreate(const SystemKind& kind);
    static MonoSingletonBase* FindFirst(const SystemKind& kind);
    static void ReportSeveral(const engine::Object& first);
    void Leave();

private:
    bool has_own_object_ = false;  // made for it
};

template <class T>
class MonoSingleton : public MonoSingletonBase {
public:
    // Null once the program quits. Keep no copy across a wait: a reload makes a new one.
    static T* Instance() {
        if (engine::Loop::IsQuitting()) return nullptr;
        if (!instance_) instance_ = FindOrCreate(Kind());
        return static_cast<T*>(instance_.Get());
    }
    static bool IsNull() { return engine::Loop::IsQuitting() || !instance_; }  // never searches, never creates
    static void ForceInitSingleton() { Instance(); }
    // For whoever leaves it: the one that is there, also when it has to be searched for. Never creates.
    static T* Existing() {
        if (engine::Loop::IsQuitting()) return nullptr;
        return static_cast<T*>(instance_ ? instance_.Get() : FindFirst(Kind()));
    }

    void ClearInstance() override {
        instance_ = nullptr;
        Leave();
    }

protected:
    void OnSingletonDestroy() override {
        MonoSingletonBase::OnSingletonDestroy();
        MonoSingleton::ClearInstance();
    }

private:
    friend const SystemKind& SystemKindOf(const MonoSingleton*);  // SYSTEM defines it
    static const SystemKind& Kind() { return SystemKindOf(static_cast<const MonoSingleton*>(nullptr)); }

    static inline engine::Ref<MonoSingletonBase> instance_;
};

template <class T>
SystemKind MakeSystemKind() {
    SystemKind kind = {engine::TypeOf<T>().FullName(), [](const MonoSingletonBase& singleton) {
                           return dynamic_cast<const T*>(&singleton) != nullptr;
                       }};
    if constexpr (std::is_default_constructible_v<T>)
        kind.make = []() -> std::unique_ptr<engine::Component> { return std::make_unique<T>(); };
    return kind;
}

// Also registers it: scenes can name it.
#define SYSTEM(Type)                                                   \
    const SystemKind& SystemKindOf(const MonoSingleton<Type>*) {       \
        static const SystemKind kind = ::game::MakeSystemKind<Type>(); \
        return kind;                                                   \
    }                                                                  \
    REGISTER(Type)

// A host for the tasks of objects that have no other.
class KernelInstance final : public MonoSingleton<KernelInstance> {
public:
    DESCRIBE(KernelInstance)
    void ClearInstance() override {
        StopAllTasks();
        MonoSingleton::ClearInstance();
    }
};

}  // namespace game

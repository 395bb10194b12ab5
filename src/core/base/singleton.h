#pragma once
// The systems of the game. Each is a component with a single instance, for example `Shop::Instance()`. If it is part of
// a scene, it is destroyed with that scene. All others are created on first use and live until the game is reloaded;
// persistent ones survive that, too.
//
//   class Shop final : public MonoSingleton<Shop> { ... DESCRIBE(Shop) };    // shop.h
//   SYSTEM(Shop)                                                             // shop.cpp, in namespace game
//   if (!Shop::IsNull()) Shop::Instance()->Refresh();                        // anywhere
//
// Only shop.cpp compiles how a Shop is created. Without the SYSTEM line the program doesn't link: "undefined symbol:
// game::SystemKindOf(game::MonoSingleton<game::Shop> const*)".

#include <memory>
#include <vector>

#include "engine/core/loop.h"
#include "engine/core/object.h"
#include "engine/data/describe.h"

namespace game {

// Marks singletons that survive a reload.
class IPersistent {
public:
    virtual ~IPersistent() = default;
};

class MonoSingletonBase;

struct SystemKind {
    std::string_view name;
    bool (*is)(const MonoSingletonBase& singleton);
    std::unique_ptr<engine::Component> (*make)();  // null if the class has no default constructor, or is abstract
};

class MonoSingletonBase : public engine::Component {
public:
    MonoSingletonBase();
    ~MonoSingletonBase() override;

    // Destroys all registered singletons that aren't persistent, the last registered first, and empties the registry.
    static void ClearAllSingletons();
    static void AddSingleton(MonoSingletonBase* singleton);  // does nothing if it is already registered
    static const std::vector<engine::Ref<MonoSingletonBase>>& ActiveMonoSingletons();

    virtual void ClearInstance() = 0;  // forgets and destroys the instance

protected:
    // Called when the component is destroyed. Overrides must call the base class.
    virtual void OnSingletonDestroy() {}

    void OnDestroy() final;

    static MonoSingletonBase* FindOrCreate(const SystemKind& kind);
    static MonoSingletonBase* FindFirst(const SystemKind& kind);
    static void ReportSeveral(const engine::Object& first);
    void Leave();

private:
    bool has_own_object_ = false;  // the object was created for this singleton
};

template <class T>
class MonoSingleton : public MonoSingletonBase {
public:
    // Null while the program quits, or if there is no instance and none can be created, for example because T is
    // abstract. Don't keep the pointer across a wait: a reload may destroy the instance.
    static T* Instance() {
        if (engine::Loop::IsQuitting()) return nullptr;
        if (!instance_) instance_ = FindOrCreate(Kind());
        return static_cast<T*>(instance_.Get());
    }
    static bool IsNull() { return engine::Loop::IsQuitting() || !instance_; }  // never searches, never creates
    static void ForceInitSingleton() { Instance(); }
    // Returns the instance, searching for it if necessary. Never creates one, so use it to unregister.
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

// Defines how the system is created, and registers its type, so that scenes can contain it.
#define SYSTEM(Type)                                                   \
    const SystemKind& SystemKindOf(const MonoSingleton<Type>*) {       \
        static const SystemKind kind = ::game::MakeSystemKind<Type>(); \
        return kind;                                                   \
    }                                                                  \
    REGISTER(Type)

// Runs the tasks of objects that may be inactive themselves.
class KernelInstance final : public MonoSingleton<KernelInstance> {
public:
    DESCRIBE(KernelInstance)
    void ClearInstance() override {
        StopAllTasks();
        MonoSingleton::ClearInstance();
    }
};

}  // namespace game

#pragma once
// Scene singletons: the game's long-lived systems. Each is one component, found in the loaded scenes or made on
// first use, and reached as `Shop::Instance()`. A game reload clears all but the persistent ones.
//
//   class Shop final : public MonoSingleton<Shop> { ... DESCRIBE(Shop) };
//   if (!Shop::IsNull()) Shop::Instance()->Refresh();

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

class MonoSingletonBase : public engine::Component {
public:
    // Destroys every registered singleton that is not persistent, the newest first, and empties the registry.
    static void ClearAllSingletons();
    static void AddSingleton(MonoSingletonBase* singleton);  // once, however often it is called
    static const std::vector<engine::Ref<MonoSingletonBase>>& ActiveMonoSingletons();

    virtual void ClearInstance() = 0;  // forget and destroy this one

protected:
    // Runs when the component is destroyed. Extend it, and call the base's.
    virtual void OnSingletonDestroy() {}

    void OnDestroy() final;

    static void ReportSeveral(const engine::Object& first);
    static void ReportAbstract(std::string_view type);
};

template <class T>
class MonoSingleton : public MonoSingletonBase {
public:
    // Null once the program quits. Keep no copy across a wait: a reload makes a new one.
    static T* Instance() {
        if (engine::Loop::IsQuitting()) return nullptr;
        if (!instance_) instance_ = FindOrCreate();
        return instance_;
    }
    static bool IsNull() { return engine::Loop::IsQuitting() || !instance_; }  // never searches, never creates
    static void ForceInitSingleton() { Instance(); }
    // For whoever leaves it: the one that is there, also when it has to be searched for. Never creates.
    static T* Existing() {
        if (engine::Loop::IsQuitting()) return nullptr;
        return instance_ ? instance_.Get() : engine::Object::FindFirst<T>();
    }

    void ClearInstance() override {
        instance_ = nullptr;
        Destroy();
    }

protected:
    void OnSingletonDestroy() override {
        MonoSingletonBase::OnSingletonDestroy();
        MonoSingleton::ClearInstance();
    }

private:
    static T* FindOrCreate() {
        const std::vector<T*> found = engine::Object::FindAll<T>();
        T* instance = found.empty() ? Create() : found.front();
        if (!instance) return nullptr;
        if (found.size() > 1)
            ReportSeveral(*instance->GetObject());
        else
            instance->GetObject()->SetName("(singleton) " + TypeName());
        AddSingleton(instance);
        return instance;
    }
    static T* Create() {
        engine::Object* object = engine::Object::Create("Singleton");
        if constexpr (std::is_default_constructible_v<T>) return object->template Add<T>();
        ReportAbstract(TypeName());
        return nullptr;
    }
    static std::string TypeName() { return std::string(engine::TypeOf<T>().FullName()); }

    static inline engine::Ref<T> instance_;
};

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

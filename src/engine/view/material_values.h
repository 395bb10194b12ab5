#pragma once
// Named values that change how single objects are drawn while the game runs. Each renderer decides which of them it
// uses. Most renderers multiply their colour by "_TintColor".
//
//   MaterialValues values = renderer->Overrides();
//   values.SetColor("_TintColor", red);
//   renderer->SetOverrides(values);

#include <string>
#include <variant>

#include "engine/base/ordered_map.h"
#include "engine/draw/sprite.h"

namespace engine {

class MaterialValues {
public:
    void SetFloat(const std::string& name, float value) { values_[name] = value; }
    void SetInt(const std::string& name, int value) { values_[name] = value; }
    void SetColor(const std::string& name, Color value) { values_[name] = value; }
    void SetVector(const std::string& name, Vec3 value) { values_[name] = value; }
    void SetTexture(const std::string& name, Sprite value) { values_[name] = std::move(value); }

    // These return `missing` if there is no value of that name and type.
    float GetFloat(const std::string& name, float missing = 0) const { return Get(name, missing); }
    int GetInt(const std::string& name, int missing = 0) const { return Get(name, missing); }
    Color GetColor(const std::string& name, Color missing = {}) const { return Get(name, missing); }
    Vec3 GetVector(const std::string& name, Vec3 missing = {}) const { return Get(name, missing); }
    Sprite GetTexture(const std::string& name) const { return Get(name, Sprite()); }

    bool Has(const std::string& name) const { return values_.Contains(name); }
    bool IsEmpty() const { return values_.Empty(); }
    void Clear() { values_.Clear(); }

    static MaterialValues& Global();  // for everything; no renderer uses these yet
    // For all renderers with a material of that name. They only use "_TintColor" and "_LUT", a lookup table for the
    // colours of their sprites (see draw/picture_look.h).
    static MaterialValues& Shared(const std::string& name);

private:
    template <class T>
    T Get(const std::string& name, T missing) const {
        const auto* value = values_.Find(name);
        const T* held = value ? std::get_if<T>(value) : nullptr;
        return held ? *held : missing;
    }

    OrderedMap<std::string, std::variant<float, int, Color, Vec3, Sprite>> values_;
};

}  // namespace engine

#pragma once
// An icon with a number beside it, set from code.

#include "engine/base/text.h"
#include "engine/scene/reference.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"

namespace game {

template <class T>
class IconValuePair : public engine::Component {
public:
    engine::Ref<engine::Image> Icon;
    engine::Ref<engine::Text> ValueText, Upgrade;

    T Value() const { return value_; }
    void SetValue(T value) {
        value_ = value;
        if (ValueText) ValueText->SetContent(TextOf(value));
    }

protected:
    static std::string TextOf(T value) { return engine::ToText(value); }

    T value_{};  // not written to ValueText before the first SetValue: the scene may have another text there
};

template <>
std::string IconValuePair<float>::TextOf(float value);  // with up to seven significant digits

class IntIconValuePair final : public IconValuePair<int> {
    DESCRIBE(IntIconValuePair, base(engine::Component), fields(Icon, ValueText), optional(Upgrade),
             stored(value_, "DefaultValue"), method(SetValue))
};
class UIntIconValuePair final : public IconValuePair<unsigned> {
    DESCRIBE(UIntIconValuePair, base(engine::Component), fields(Icon, ValueText), optional(Upgrade),
             stored(value_, "DefaultValue"), method(SetValue))
};
class FloatIconValuePair final : public IconValuePair<float> {
    DESCRIBE(FloatIconValuePair, base(engine::Component), fields(Icon, ValueText), optional(Upgrade),
             stored(value_, "DefaultValue"), method(SetValue))
};

}  // namespace game

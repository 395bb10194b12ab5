#pragma once
// Methods that are called by name: from buttons in scene files, events of animation clips and the console. They have no
// parameter, or one truth value, number, text or enumeration.

#include <cstdint>
#include <string>
#include <string_view>
#include <type_traits>
#include <variant>

#include "engine/data/enums.h"

namespace engine {

using Argument = std::variant<std::monostate, bool, int64_t, double, std::string>;

// These convert an argument of any kind; a missing one is false, 0 or "".
bool ArgumentBool(const Argument& argument);
int64_t ArgumentInt(const Argument& argument);
double ArgumentNumber(const Argument& argument);
std::string ArgumentText(const Argument& argument);

struct Method {
    std::string_view name;
    void (*call)(void* object, const Argument& argument);
    uint32_t offset = 0;  // of the class that describes the method, in the object

    // `object` is the address of the whole object (see WholeObject).
    void Call(void* object, const Argument& argument = {}) const {
        call(static_cast<char*>(object) + offset, argument);
    }
};

template <class T>
T ArgumentAs(const Argument& argument) {
    if constexpr (std::is_same_v<T, bool>) {
        return ArgumentBool(argument);
    } else if constexpr (std::is_integral_v<T>) {
        return T(ArgumentInt(argument));
    } else if constexpr (std::is_floating_point_v<T>) {
        return T(ArgumentNumber(argument));
    } else if constexpr (std::is_enum_v<T>) {
        const auto* text = std::get_if<std::string>(&argument);
        return text ? ParseEnum(*text, T{}) : T(ArgumentInt(argument));
    } else {
        static_assert(std::is_same_v<T, std::string>, "a method called by name takes a truth value, number or text");
        return ArgumentText(argument);
    }
}

template <class Self, class Result, class Class>
void CallWith(Self* self, Result (Class::*method)(), const Argument&) {
    (self->*method)();
}
template <class Self, class Result, class Class>
void CallWith(Self* self, Result (Class::*method)() const, const Argument&) {
    (self->*method)();
}
template <class Self, class Result, class Class, class T>
void CallWith(Self* self, Result (Class::*method)(T), const Argument& argument) {
    (self->*method)(ArgumentAs<std::remove_cvref_t<T>>(argument));
}

template <class Self, auto method>
void CallByName(void* object, const Argument& argument) {
    CallWith(static_cast<Self*>(object), method, argument);
}

}  // namespace engine

#pragma once
// What is known of a described type at run time: its names, bases, fields and methods. Also the registry, which finds
// types by the names that files, scenes and the console use.

#include <cstddef>
#include <cstdint>
#include <memory>
#include <string>
#include <string_view>
#include <type_traits>
#include <typeindex>
#include <typeinfo>
#include <unordered_map>
#include <vector>

#include "engine/data/method.h"
#include "engine/data/reader.h"

namespace engine {

class TypeInfo;
struct TypeBuilder;

// How values of one C++ type are read, written and copied. Each type has exactly one ValueType, so the address of the
// ValueType identifies the type.
struct ValueType {
    void (*read)(void* value, Reader& in);
    void (*write)(const void* value, Writer& out);
    void (*copy)(void* to, const void* from, Resolver& copying);
    bool (*is_unset)(const void* value);  // for references and lists of them; null for other types
};
template <class T>
const ValueType* ValueTypeOf();  // in codec.h

// Reads and writes a value through its X() and SetX().
struct Accessor {
    void (*read)(void* object, Reader& in);
    void (*write)(const void* object, Writer& out);
    void (*get)(const void* object, void* value);
    void (*set)(void* object, const void* value);
    void (*copy)(void* to, const void* from, Resolver& copying);
};

struct Field {
    std::string_view key;
    const ValueType* type;
    uint32_t offset = 0;                 // in the object: of the member, or of the class that has the accessor
    const Accessor* accessor = nullptr;  // null: the member itself is read and written
    bool array = false;                  // reading replaces the list, even in formats that merge
    bool required = false;               // a database row without it is refused
    bool optional = false;               // a template may leave out this reference

    void Read(void* object, Reader& in) const;
    void Write(const void* object, Writer& out) const;
    void Copy(void* to, const void* from, Resolver& copying) const;
    bool IsMissing(const void* object) const;  // whether it is a reference that a template should have set
    std::string MissingMessage() const;
};

// Fast access to a field that has been found by name, for example for animation clips.
// `object` is the address of the whole object (see WholeObject).
template <class T>
class FieldHandle {
public:
    FieldHandle() = default;
    explicit FieldHandle(const Field* field) : field_(field && field->type == ValueTypeOf<T>() ? field : nullptr) {}
    explicit operator bool() const { return field_; }

    T Get(const void* object) const {
        const char* place = static_cast<const char*>(object) + field_->offset;
        if (!field_->accessor) return *reinterpret_cast<const T*>(place);
        T value{};
        field_->accessor->get(place, &value);
        return value;
    }
    void Set(void* object, const T& value) const {
        char* place = static_cast<char*>(object) + field_->offset;
        if (!field_->accessor) {
            *reinterpret_cast<T*>(place) = value;
        } else {
            field_->accessor->set(place, &value);
        }
    }

private:
    const Field* field_ = nullptr;
};

class TypeInfo {
public:
    std::string_view Name() const { return name_; }               // "UserKeyData", "MBattleResult+CMsg"
    std::string_view FullName() const { return full_name_; }      // with its namespace, if files use one
    const std::string& FileName() const { return file_name_; }    // the full name and the module, as in "$type"
    const std::vector<Field>& Fields() const { return fields_; }  // including those of the bases, in file order
    const std::vector<Method>& Methods() const { return methods_; }
    const Field* FindField(std::string_view key) const;  // null if there is none
    const Field* MainField() const;                      // the first field that no base has; null if there is none
    const Method* FindMethod(std::string_view name) const;
    std::string NoSuchFieldMessage() const;  // for error messages; lists the fields, if they are few
    template <class T>
    FieldHandle<T> Handle(std::string_view key) const {
        return FieldHandle<T>(FindField(key));
    }

    bool IsA(const TypeInfo& base) const;  // true for the type itself, too
    // Returns the address of the base inside the object; null if the type has no such base.
    void* Cast(void* object, const TypeInfo& base) const;
    bool SharesBaseWith(const TypeInfo& other) const;
    const std::type_info& Id() const { return *id_; }
    // Returns the type and address of the whole object behind a pointer to this type. If the object's own class isn't
    // registered, returns this type and the same pointer.
    struct Live {
        const TypeInfo& type;
        void* object;
    };
    Live ActualObject(const void* object) const;
    bool IsPolymorphic() const { return whole_; }
    bool IsAbstract() const { return !create_; }
    void* Create() const { return create_(); }

    // Reads the members that are in the data; others keep their value. Unknown ones are ignored, or reported if the
    // format is DataFormat::Scene.
    void Read(void* object, Reader& in) const;
    // As Read, but doesn't report references that are missing: for an object whose members are in several places.
    void ReadPart(void* object, Reader& in) const;
    // Calls the after_read methods, for callers that have set fields themselves.
    void CallAfterRead(void* object) const;
    void Write(const void* object, Writer& out) const;
    // Copies all described fields from an object of the same type. `copying` tells codecs where references lead.
    void Copy(void* to, const void* from, Resolver& copying) const;

    // The actual type and address of a polymorphic object.
    struct Whole {
        const std::type_info& id;
        const void* object;
    };
    TypeInfo(const std::type_info& id, void* (*create)(), Whole (*whole)(const void*), void (*describe)(TypeBuilder&));
    TypeInfo(const TypeInfo&) = delete;

private:
    friend struct TypeBuilder;
    struct Base {
        const TypeInfo* type;
        uint32_t offset;
    };
    struct Hook {
        void (*call)(void* object);
        uint32_t offset;
    };

    const std::type_info* id_;
    void* (*create_)();
    Whole (*whole_)(const void* object);  // null if the type isn't polymorphic
    std::string name_, full_name_, file_name_;
    std::vector<Base> bases_;  // direct ones
    std::vector<Field> fields_;
    std::vector<Method> methods_;
    std::vector<Hook> before_write_, after_read_;
    std::vector<uint16_t> by_key_;  // indices of the fields, sorted by key
};

// Collects what DESCRIBE says.
struct TypeBuilder {
    TypeInfo& type;

    void Name(std::string_view text);
    void FullName(std::string_view text);
    void Member(std::string_view key, const ValueType* value, size_t offset, bool array, bool required);
    void Optional(std::string_view key, const ValueType* value, size_t offset);
    void Property(std::string_view key, const ValueType* value, const Accessor* accessor);
    void Method(engine::Method method) { type.methods_.push_back(method); }
    void Base(const TypeInfo& base, size_t offset);
    void BeforeWrite(void (*call)(void*)) { type.before_write_.push_back({call, 0}); }
    void AfterRead(void (*call)(void*)) { type.after_read_.push_back({call, 0}); }
};

template <class Self, class Parent>
size_t BaseOffset() {
    // Any address but null will do: the conversion only adds the offset.
    auto* object = reinterpret_cast<Self*>(size_t(1) << 20);
    return size_t(reinterpret_cast<char*>(static_cast<Parent*>(object)) - reinterpret_cast<char*>(object));
}

template <class Self, class Get, class Set>
void AddProperty(TypeBuilder& builder, std::string_view key, Get, Set) {
    using Value = std::remove_cvref_t<std::invoke_result_t<Get, const Self&>>;
    static constexpr Accessor accessor = {
        [](void* object, Reader& in) {
            Value value = Get()(*static_cast<const Self*>(object));
            ValueTypeOf<Value>()->read(&value, in);
            Set()(*static_cast<Self*>(object), value);
        },
        [](const void* object, Writer& out) {
            const Value value = Get()(*static_cast<const Self*>(object));
            ValueTypeOf<Value>()->write(&value, out);
        },
        [](const void* object, void* value) { *static_cast<Value*>(value) = Get()(*static_cast<const Self*>(object)); },
        [](void* object, const void* value) { Set()(*static_cast<Self*>(object), *static_cast<const Value*>(value)); },
        [](void* to, const void* from, Resolver& copying) {
            const Value original = Get()(*static_cast<const Self*>(from));
            Value value = Get()(*static_cast<const Self*>(to));
            ValueTypeOf<Value>()->copy(&value, &original, copying);
            Set()(*static_cast<Self*>(to), value);
        }};
    builder.Property(key, ValueTypeOf<Value>(), &accessor);
}

// A friend of every described class, because DESCRIBE may stand in its private section.
struct TypeAccess {
    template <class T>
    static constexpr bool IsDescribed() {
        if constexpr (requires { typename T::DescribedType; }) {
            return std::is_same_v<typename T::DescribedType, T>;
        } else {
            return false;
        }
    }
    template <class T>
    static void Describe(TypeBuilder& builder) {
        T::template DescribeTo<T>(builder);
    }
    template <class T>
    static constexpr auto Creator() -> void* (*)() {
        if constexpr (std::is_default_constructible_v<T>) {
            return [] { return static_cast<void*>(new T()); };
        } else {
            return nullptr;
        }
    }
};

// Returns a function that finds the actual type and address of an object; null if T isn't polymorphic.
template <class T>
constexpr auto WholeFinder() -> TypeInfo::Whole (*)(const void*) {
    if constexpr (std::is_polymorphic_v<T>) {
        return [](const void* object) {
            const T& known = *static_cast<const T*>(object);
            return TypeInfo::Whole{typeid(known), dynamic_cast<const void*>(&known)};
        };
    } else {
        return nullptr;
    }
}

template <class T>
concept Described = std::is_class_v<T> && TypeAccess::IsDescribed<T>();

template <Described T>
const TypeInfo& TypeOf() {
    static const TypeInfo type(typeid(T), TypeAccess::Creator<T>(), WholeFinder<T>(), &TypeAccess::Describe<T>);
    return type;
}

// Returns the address of the whole object behind a pointer to one of its bases. Fields and methods need this address.
template <class T>
void* WholeObject(T* object) {
    if constexpr (std::is_polymorphic_v<T>) {
        return dynamic_cast<void*>(object);
    } else {
        return object;
    }
}

// The types that can be found by name. REGISTER adds them before main begins.
class TypeRegistry {
public:
    static TypeRegistry& Instance();

    // Adds a type. Returns an error message if its name is already taken, otherwise an empty text.
    std::string Add(const TypeInfo& type);

    // Finds `base` or a type derived from it. The name is the full one or the short one, which is unique among types
    // with a common base; a module after a comma is ignored.
    const TypeInfo* Find(std::string_view name, const TypeInfo& base) const;
    const TypeInfo* Find(const std::type_info& id) const;
    const std::vector<const TypeInfo*>& All() const { return all_; }

private:
    std::vector<const TypeInfo*> all_;
    std::unordered_multimap<std::string_view, const TypeInfo*> by_name_;
    std::unordered_map<std::string_view, const TypeInfo*> by_full_name_;
    std::unordered_map<std::type_index, const TypeInfo*> by_id_;
};

template <Described Base>
const TypeInfo* FindType(std::string_view name) {
    return TypeRegistry::Instance().Find(name, TypeOf<Base>());
}

// Creates an object of the named type. Returns null unless it is registered, derives from Base and isn't abstract.
template <Described Base>
std::unique_ptr<Base> MakeByName(std::string_view name) {
    static_assert(std::has_virtual_destructor_v<Base>);
    const TypeInfo* type = FindType<Base>(name);
    if (!type || type->IsAbstract()) return nullptr;
    return std::unique_ptr<Base>(static_cast<Base*>(type->Cast(type->Create(), TypeOf<Base>())));
}

template <Described T>
const TypeInfo& TypeOfObject(const T& object) {
    return TypeOf<T>().ActualObject(&object).type;
}

// Adds a type to the registry. Ends the program with a message if that fails.
void RegisterType(const TypeInfo& type);

template <class... Types>
struct Registration {
    Registration() { (RegisterType(TypeOf<Types>()), ...); }
};

}  // namespace engine

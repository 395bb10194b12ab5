#pragma once
// How values of each type are stored in data files. Write a Codec<T> for a type that DESCRIBE can't handle, or that
// files store as something shorter than an object:
//
//   template <>
//   struct engine::Codec<Seconds> {
//       static void Read(Seconds& value, Reader& in) { in.Get(value.count); }
//       static void Write(const Seconds& value, Writer& out) { out.Put(value.count); }    // unless it is only read
//   };
//
// Copying a scene object or a record assigns the values of its fields. Where that is wrong, as for a reference to one
// of the copied objects, the codec also needs a Copy(to, from, copying). With an IsUnset(value), the value counts as a
// reference, which files mustn't leave out.

#include <array>
#include <concepts>
#include <limits>
#include <memory>
#include <optional>
#include <string>
#include <vector>

#include "engine/base/math.h"
#include "engine/base/ordered_map.h"
#include "engine/data/enums.h"
#include "engine/data/type_info.h"

namespace engine {

// These read or write a whole object. `declared` may be just a base of its class, if that class is registered.
void ReadObject(void* object, const TypeInfo& declared, Reader& in);
void WriteObject(const void* object, const TypeInfo& declared, Writer& out);

// Described types: an object with a member for each field.
template <class T>
struct Codec {
    static_assert(Described<T>,
                  "this type has no DESCRIBE, and there is no Codec for it (that of Ref is in scene/reference.h)");
    static void Read(T& value, Reader& in) { ReadObject(&value, TypeOf<T>(), in); }
    static void Write(const T& value, Writer& out) { WriteObject(&value, TypeOf<T>(), out); }
    static void Copy(T& to, const T& from, Resolver& copying) { TypeOf<T>().Copy(&to, &from, copying); }
};

// Copies a value that can't be assigned, by writing and reading it.
void CopyWritten(void* to, const void* from, const ValueType& type);

template <class T>
void CopyValue(T& to, const T& from, Resolver& copying) {
    if constexpr (requires { Codec<T>::Copy(to, from, copying); })
        Codec<T>::Copy(to, from, copying);
    else if constexpr (std::is_copy_assignable_v<T>)
        to = from;
    else
        CopyWritten(&to, &from, *ValueTypeOf<T>());
}

template <class T>
concept Reference = requires(const T& value) {  // or a list of references
    Codec<T>::IsUnset(value);
};

template <class T>
constexpr auto UnsetCheck() -> bool (*)(const void*) {
    if constexpr (Reference<T>) {
        return [](const void* value) { return Codec<T>::IsUnset(*static_cast<const T*>(value)); };
    } else {
        return nullptr;
    }
}

template <class T>
const ValueType* ValueTypeOf() {
    static constexpr ValueType type = {
        [](void* value, Reader& in) { Codec<T>::Read(*static_cast<T*>(value), in); },
        [](const void* value, Writer& out) {
            if constexpr (requires { Codec<T>::Write(*static_cast<const T*>(value), out); }) {
                Codec<T>::Write(*static_cast<const T*>(value), out);
            } else {
                out.Null();  // its Codec has no Write, because files with this type are only read
            }
        },
        [](void* to, const void* from, Resolver& copying) {
            CopyValue(*static_cast<T*>(to), *static_cast<const T*>(from), copying);
        },
        UnsetCheck<T>()};
    return &type;
}

template <>
struct Codec<bool> {
    static void Read(bool& value, Reader& in) { in.Get(value); }
    static void Write(bool value, Writer& out) { out.Put(value); }
};

template <std::integral T>
struct Codec<T> {
    using Wide = std::conditional_t<std::is_signed_v<T>, int64_t, uint64_t>;
    static void Read(T& value, Reader& in) {
        Wide wide = 0;
        if constexpr (std::is_signed_v<T>) {
            if (in.Get(wide, std::numeric_limits<T>::min(), std::numeric_limits<T>::max())) value = T(wide);
        } else {
            if (in.Get(wide, std::numeric_limits<T>::max())) value = T(wide);
        }
    }
    static void Write(T value, Writer& out) { out.Put(Wide(value)); }
};

template <std::floating_point T>
struct Codec<T> {
    static void Read(T& value, Reader& in) { in.Get(value); }
    static void Write(T value, Writer& out) { out.Put(value); }
};

template <>
struct Codec<std::string> {
    static void Read(std::string& value, Reader& in) { in.Get(value); }
    static void Write(const std::string& value, Writer& out) { out.Put(std::string_view(value)); }
};

// Enumerations are written as numbers, in scenes as names. Both can be read everywhere.
void ReadEnum(int64_t& value, const EnumInfo* names, Reader& in);
void WriteEnum(int64_t value, const EnumInfo* names, Writer& out);

template <class T>
requires std::is_enum_v<T> struct Codec<T> {
    static const EnumInfo* Names() {
        if constexpr (DescribedEnum<T>) {
            return &EnumOf<T>();
        } else {
            return nullptr;
        }
    }
    static void Read(T& value, Reader& in) {
        int64_t number = int64_t(value);
        ReadEnum(number, Names(), in);
        if (int64_t(T(number)) != number) return in.Report("this number doesn't fit: " + std::to_string(number));
        value = T(number);
    }
    static void Write(T value, Writer& out) { WriteEnum(int64_t(value), Names(), out); }
};

// An optional without a value is written as null. But in JSON, an optional text is then written as "", and reads back
// as an empty text.
template <class T>
struct Codec<std::optional<T>> {
    static void Read(std::optional<T>& value, Reader& in) {
        if (in.IsNull()) return value.reset();
        if (!value) value.emplace();
        Codec<T>::Read(*value, in);
    }
    static void Write(const std::optional<T>& value, Writer& out) {
        if (value) return Codec<T>::Write(*value, out);
        if (std::is_same_v<T, std::string> && out.GetFormat() == DataFormat::Json) return out.Put("");
        out.Null();
    }
    static void Copy(std::optional<T>& to, const std::optional<T>& from, Resolver& copying) {
        if (!from) return to.reset();
        CopyValue(to.emplace(), *from, copying);
    }
};

// In scenes, a list of one item may be written without brackets, unless the item is a list itself.
template <class T>
struct Codec<std::vector<T>> {
    static void Read(std::vector<T>& list, Reader& in) {
        const bool is_single = in.GetFormat() == DataFormat::Scene && !in.IsNull() && !in.IsList();
        if (!in.IsNull() && !in.IsList() && !is_single) return in.Report("expected a list");
        if (!in.Merges() || in.IsNull()) list.clear();
        if (is_single) return ReadItem(list, in);
        const size_t size = in.Size();
        list.reserve(list.size() + size);
        for (size_t i = 0; i < size; ++i) {
            Reader item = in.At(i);
            ReadItem(list, item);
        }
    }
    static void ReadItem(std::vector<T>& list, Reader& in) {
        if constexpr (std::is_same_v<T, bool>) {
            bool value = false;
            in.Get(value);
            list.push_back(value);
        } else {
            Codec<T>::Read(list.emplace_back(), in);
        }
    }
    static void Write(const std::vector<T>& list, Writer& out) {
        out.StartList(list.size());
        for (const auto& value : list) {
            Writer item = out.Item();
            Codec<T>::Write(value, item);
        }
    }
    static void Copy(std::vector<T>& to, const std::vector<T>& from, Resolver& copying) {
        if constexpr (std::is_arithmetic_v<T>) {
            to = from;
        } else {
            to.clear();
            to.reserve(from.size());
            for (const T& value : from) CopyValue(to.emplace_back(), value, copying);
        }
    }
    static bool IsUnset(const std::vector<T>& list) requires Reference<T> { return list.empty(); }
};

template <class T>
struct Codec<OrderedSet<T>> {
    static void Read(OrderedSet<T>& set, Reader& in) {
        if (!in.IsNull() && !in.IsList()) return in.Report("expected a list");
        if (!in.Merges() || in.IsNull()) set.Clear();
        std::vector<T> items;
        Codec<std::vector<T>>::Read(items, in);
        for (const T& item : items) set.Add(item);
    }
    static void Write(const OrderedSet<T>& set, Writer& out) {
        out.StartList(set.Size());
        for (size_t i = 0; i < set.Size(); ++i) {
            Writer item = out.Item();
            Codec<T>::Write(set.At(i), item);
        }
    }
};

// Surplus items are ignored; elements without an item keep their value.
template <class T, size_t N>
struct Codec<std::array<T, N>> {
    static void Read(std::array<T, N>& list, Reader& in) {
        if (in.IsNull()) return;
        if (!in.IsList()) return in.Report("expected a list");
        for (size_t i = 0; i < N && i < in.Size(); ++i) {
            Reader item = in.At(i);
            Codec<T>::Read(list[i], item);
        }
    }
    static void Write(const std::array<T, N>& list, Writer& out) {
        out.StartList(N);
        for (const T& value : list) {
            Writer item = out.Item();
            Codec<T>::Write(value, item);
        }
    }
    static void Copy(std::array<T, N>& to, const std::array<T, N>& from, Resolver& copying) {
        for (size_t i = 0; i < N; ++i) CopyValue(to[i], from[i], copying);
    }
};

// Keys of maps are texts in every format. Enumerations are written by name and read by name or number.
bool ParseKey(std::string_view text, int64_t& key, const EnumInfo* names);
std::string KeyText(int64_t key, const EnumInfo* names);

template <class K, class V>
struct Codec<OrderedMap<K, V>> {
    static const EnumInfo* Names() {
        if constexpr (std::is_enum_v<K>) {
            return Codec<K>::Names();
        } else {
            return nullptr;
        }
    }
    static void Read(OrderedMap<K, V>& map, Reader& in) {
        if (!in.IsNull() && !in.IsMap()) return in.Report("expected a map");
        if (!in.Merges() || in.IsNull()) map.Clear();
        const size_t size = in.Size();
        for (size_t i = 0; i < size; ++i) {
            const std::string_view text = in.Key(i);
            if (text == "$type") continue;
            Reader item = in.At(i);
            K key{};
            if constexpr (std::is_same_v<K, std::string>) {
                key = text;
            } else {
                int64_t number = 0;
                if (!ParseKey(text, number, Names()) || int64_t(K(number)) != number) {
                    item.Report("this key doesn't fit the map");
                    continue;
                }
                key = K(number);
            }
            V& value = map[key] = V();
            Codec<V>::Read(value, item);
        }
    }
    static void Write(const OrderedMap<K, V>& map, Writer& out) {
        out.StartMap(map.Size());
        for (const auto& [key, value] : map) {
            if constexpr (std::is_same_v<K, std::string>) {
                Writer member = out.Member(key);
                Codec<V>::Write(value, member);
            } else {
                Writer member = out.Member(KeyText(int64_t(key), Names()));
                Codec<V>::Write(value, member);
            }
        }
    }
    static void Copy(OrderedMap<K, V>& to, const OrderedMap<K, V>& from, Resolver& copying) {
        to.Clear();
        for (const auto& [key, value] : from) CopyValue(to[key], value, copying);
    }
};

// Returns what a pointer to a described type should own after reading: its current object with new values; a new one of
// the `declared` class, or of the registered class derived from it that "$type" names; or null.
void* ReadOwned(void* current, const TypeInfo& declared, Reader& in);
// Returns a copy of an object. Its class must be registered, unless it is `declared` itself.
void* CopyOwned(const void* object, const TypeInfo& declared, Resolver& copying);

template <class Pointer>
struct PointerCodec {
    using T = typename Pointer::element_type;
    static void Read(Pointer& pointer, Reader& in) {
        if constexpr (Described<T>) {
            static_assert(!std::is_polymorphic_v<T> || std::has_virtual_destructor_v<T>);
            auto* owned = static_cast<T*>(ReadOwned(pointer.get(), TypeOf<T>(), in));
            if (owned != pointer.get()) pointer = Pointer(owned);
        } else if (in.IsNull()) {
            pointer = nullptr;
        } else {
            if (!pointer) pointer = Pointer(new T());
            Codec<T>::Read(*pointer, in);
        }
    }
    static void Write(const Pointer& pointer, Writer& out) {
        if (!pointer) return out.Null();
        Codec<T>::Write(*pointer, out);
    }
};
template <class T>
struct Codec<std::unique_ptr<T>> : PointerCodec<std::unique_ptr<T>> {
    static void Copy(std::unique_ptr<T>& to, const std::unique_ptr<T>& from, Resolver& copying) {
        if constexpr (Described<T>) {
            to.reset(from ? static_cast<T*>(CopyOwned(from.get(), TypeOf<T>(), copying)) : nullptr);
        } else {
            to.reset(from ? new T() : nullptr);
            if (from) CopyValue(*to, *from, copying);
        }
    }
};
// By default, a copied std::shared_ptr shares its object with the original.
template <class T>
struct Codec<std::shared_ptr<T>> : PointerCodec<std::shared_ptr<T>> {};

// Points and rectangles are lists of numbers: [x, y]. So are colours, which can also be texts (see base/colors.h):
// "#ffcc00", "#ffcc0080", "orange".
template <>
struct Codec<Vec2> {
    static void Read(Vec2& value, Reader& in);
    static void Write(const Vec2& value, Writer& out);
};
template <>
struct Codec<Vec3> {
    static void Read(Vec3& value, Reader& in);
    static void Write(const Vec3& value, Writer& out);
};
template <>
struct Codec<Rect> {
    static void Read(Rect& value, Reader& in);
    static void Write(const Rect& value, Writer& out);
};
template <>
struct Codec<Color> {
    static void Read(Color& value, Reader& in);
    static void Write(const Color& value, Writer& out);
};

// The argument of a method that is called by name: null, a truth value, a number or a text.
template <>
struct Codec<Argument> {
    static void Read(Argument& value, Reader& in);
    static void Write(const Argument& value, Writer& out);
};

}  // namespace engine

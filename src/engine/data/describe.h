#pragma once
// One description per type. Types that are stored, sent, read from files or used in scenes list their fields once:
//
//   class UserKeyData {
//   public:
//       int Count() const { return keys; }
//   private:
//       int keys = 0;
//       std::vector<int> used;
//       DESCRIBE(UserKeyData, stored(keys, "_keys"), fields(used))
//   };
//
//   REGISTER(UserKeyData)              // in the .cpp file, if the type is looked up by name: components, content
//                                      // records, and derived classes that files store in the place of their base
//
//   ToJson(data)                       // {"_keys":0,"used":[]}      these two and similar functions are in formats.h
//   FromJson<UserKeyData>(text)        // a std::unique_ptr; null, and a log line, if the text is bad
//
// A description consists of these items, in the order in which files have them:
//
//   fields(a, b, ...)        members with the same name in files. Templates must set every Ref and list of Refs among
//                            them: the log and `./test app` name those that are missing
//   optional(a, b, ...)      as fields, but templates may leave out these Refs. Also takes those of a base class
//   stored(member, "key")    a member with another name in files
//   array(member, "key")     a list that reading always replaces. To other lists, the merging formats (binary files,
//                            and JSON read into an existing object) append the new items
//   required(member, "key")  a member without which a database row is refused
//   property(X, "key")       a value behind X() and SetX(value). Templates may leave it out, also if it is a Ref
//   base(Parent)             a described base class, with all that it describes; never a virtual one
//   method(M, N, ...)        methods that buttons, clip events and the console call by name: with no argument, or with
//                            one text, number, truth value or enumeration
//   before_write(M)          a method that is called before the object is written or copied
//   after_read(M)            a method that is called after the object was read or filled as a copy, and when an
//                            animation clip has set a member; not if a scene file sets a single one ("Slider.value")
//   full_name("A.B.Type")    the name in binary files, if it has a namespace there
//
// The key can be left out. A class inside another is described by its qualified name,
// DESCRIBE(MBattleResult::CMsg, ...), and files know it as "MBattleResult+CMsg".
//
// Members can be numbers, texts, truth values, enumerations (see enums.h), described types, Vec2, Vec3, Rect, Color,
// and std::vector, std::array, std::optional, std::unique_ptr, std::shared_ptr, OrderedMap and OrderedSet of those. For
// anything else, see codec.h.

#include "engine/data/codec.h"
#include "engine/data/each.h"
#include "engine/data/enums.h"
#include "engine/data/type_info.h"

// DescribeTo is a template, so that it is compiled where it is used, and not in every file that includes the class.
#define DESCRIBE(Type, ...)                                                                                          \
    friend struct ::engine::TypeAccess;                                                                              \
    using DescribedType = Type;                                                                                      \
    template <class Self>                                                                                            \
    static void DescribeTo(::engine::TypeBuilder& builder) {                                                         \
        _Pragma("GCC diagnostic push") _Pragma("GCC diagnostic ignored \"-Winvalid-offsetof\"") builder.Name(#Type); \
        ENGINE_EACH(ENGINE_DESCRIBE_ITEM, __VA_ARGS__)                                                               \
        _Pragma("GCC diagnostic pop")                                                                                \
    }

// Adds types to the registry before main begins. If a name is already taken, the program ends with a message.
#define REGISTER(...) static const ::engine::Registration<__VA_ARGS__> ENGINE_JOIN(registration_, __COUNTER__);

#define ENGINE_JOIN(a, b) ENGINE_JOIN_NOW(a, b)
#define ENGINE_JOIN_NOW(a, b) a##b

// Delays the macro of an item, such as ENGINE_DESCRIBE_fields, until the preprocessor's second pass. In the first pass
// ENGINE_EACH is still being expanded, and no macro expands inside itself: ENGINE_EACH_IN wouldn't work.
#define ENGINE_DESCRIBE_ITEM(item) ENGINE_DESCRIBE_ITEM_NOW ENGINE_NOTHING()(item)
#define ENGINE_DESCRIBE_ITEM_NOW(item) ENGINE_DESCRIBE_##item

#define ENGINE_DESCRIBE_fields(...) ENGINE_EACH_IN(ENGINE_DESCRIBE_FIELD, __VA_ARGS__)
#define ENGINE_DESCRIBE_FIELD(member) ENGINE_DESCRIBE_MEMBER(false, false, member)
#define ENGINE_DESCRIBE_optional(...) ENGINE_EACH_IN(ENGINE_DESCRIBE_OPTIONAL, __VA_ARGS__)
#define ENGINE_DESCRIBE_OPTIONAL(member) \
    builder.Optional(#member, ::engine::ValueTypeOf<decltype(Self::member)>(), __builtin_offsetof(Self, member));
#define ENGINE_DESCRIBE_stored(...) ENGINE_DESCRIBE_MEMBER(false, false, __VA_ARGS__)
#define ENGINE_DESCRIBE_array(...) ENGINE_DESCRIBE_MEMBER(true, false, __VA_ARGS__)
#define ENGINE_DESCRIBE_required(...) ENGINE_DESCRIBE_MEMBER(false, true, __VA_ARGS__)
#define ENGINE_DESCRIBE_MEMBER(array, required, member, ...)                                                  \
    builder.Member(ENGINE_DESCRIBE_KEY(member, __VA_ARGS__), ::engine::ValueTypeOf<decltype(Self::member)>(), \
                   __builtin_offsetof(Self, member), array, required);
#define ENGINE_DESCRIBE_KEY(member, ...) ENGINE_DESCRIBE_KEY_##__VA_OPT__(GIVEN)(member __VA_OPT__(, ) __VA_ARGS__)
#define ENGINE_DESCRIBE_KEY_(member) #member
#define ENGINE_DESCRIBE_KEY_GIVEN(member, key) key

#define ENGINE_DESCRIBE_property(name, ...)                                                                \
    ::engine::AddProperty<Self>(                                                                           \
        builder, ENGINE_DESCRIBE_KEY(name, __VA_ARGS__), [](const Self& object) { return object.name(); }, \
        [](Self& object, const auto& value) { object.Set##name(value); });

// Takes several arguments, because a template can contain commas: base(Singleton<Shop, Listener>).
#define ENGINE_DESCRIBE_base(...) \
    builder.Base(::engine::TypeOf<__VA_ARGS__>(), ::engine::BaseOffset<Self, __VA_ARGS__>());

#define ENGINE_DESCRIBE_method(...) ENGINE_EACH_IN(ENGINE_DESCRIBE_METHOD, __VA_ARGS__)
#define ENGINE_DESCRIBE_METHOD(name) builder.Method({#name, &::engine::CallByName<Self, &Self::name>});

#define ENGINE_DESCRIBE_before_write(name) builder.BeforeWrite([](void* self) { static_cast<Self*>(self)->name(); });
#define ENGINE_DESCRIBE_after_read(name) builder.AfterRead([](void* self) { static_cast<Self*>(self)->name(); });
#define ENGINE_DESCRIBE_full_name(text) builder.FullName(text);

/*
 * Describes classes at run time, and reads, writes and copies objects by these descriptions. The
 * TypeInfo constructor lets a describe function fill in fields, bases, methods and hooks through a
 * TypeBuilder, then sorts the keys for lookup; RegisterType makes the finished type known to the
 * registry, which finds it by id or name. Reading matches members to fields by key, while writing
 * and copying go through the fields in order, and each Field turns its offset into an address.
 * Hooks run before an object is written or copied from, and after it is read or copied to.
 * Contradictory descriptions end the program.
 */
#include "engine/data/type_info.h"

#include <algorithm>
#include <cstdlib>
#include <ranges>
#include <utility>

#include "engine/base/log.h"
#include "engine/base/spelling.h"

namespace engine {
namespace {

// A wrong description is a bug in the code, not in the data, so it must not go unnoticed.
[[noreturn]] void EndProgram(const std::string& message) {
    Log(LogLevel::Error, "Data", message);
    // Leaves at once, without running the destructors of static objects.
    std::_Exit(1);
}

// "Door, Game" gives "Door"; a name without a comma is returned whole. The result is a view into
// the argument.
std::string_view WithoutModule(std::string_view name) {
    return name.substr(0, name.find(','));
}

}  // namespace

// A property has the offset 0 in its own class, and TypeBuilder::Base adds that of the base. So an
// accessor gets the address of the class that describes the property, even within a derived
// object.
void Field::Read(void* object, Reader& in) const {
    char* place = static_cast<char*>(object) + offset;
    accessor ? accessor->read(place, in) : type->read(place, in);
}

void Field::Write(const void* object, Writer& out) const {
    const char* place = static_cast<const char*>(object) + offset;
    accessor ? accessor->write(place, out) : type->write(place, out);
}

void Field::Copy(void* to, const void* from, Resolver& copying) const {
    char* place = static_cast<char*>(to) + offset;
    const char* original = static_cast<const char*>(from) + offset;
    accessor ? accessor->copy(place, original, copying) : type->copy(place, original, copying);
}

// Only types with an is_unset function can be missing. Optional fields and properties never are.
bool Field::IsMissing(const void* object) const {
    return type->is_unset && !optional && !accessor && type->is_unset(static_cast<const char*>(object) + offset);
}
std::string Field::MissingMessage() const {
    return "\"" + std::string(key) + "\" is missing: write the path to its object, or null if it has none";
}

// ---- Building ----

void TypeBuilder::Name(std::string_view text) {
    type.name_ = text;
    // A nested class is written with a plus sign: "Outer::Inner" becomes "Outer+Inner".
    for (size_t scope; (scope = type.name_.find("::")) != std::string::npos;) type.name_.replace(scope, 2, "+");
    // The name serves as the full name, too, until FullName is called. Calling Name after FullName
    // would overwrite that one.
    FullName(type.name_);
}

void TypeBuilder::FullName(std::string_view text) {
    type.full_name_ = WithoutModule(text);
    type.file_name_ = text;
    // No comma was cut off, so the text names no module and gets the default one: "Door" is
    // written to files as "Door, Game", while "Door, Other" stays as it is.
    if (type.full_name_ == text) type.file_name_ += ", Game";
}

void TypeBuilder::Member(std::string_view key, const ValueType* value, size_t offset, bool array, bool required) {
    type.fields_.push_back({key, value, uint32_t(offset), nullptr, array, required});
}

// Marks a field that is there already, or else appends a new one. Base must come first: if it
// added the same key afterwards, the constructor would find the key twice and end the program. The
// base's own description doesn't change, since Base copies the fields.
void TypeBuilder::Optional(std::string_view key, const ValueType* value, size_t offset) {
    auto field = std::ranges::find(type.fields_, key, &Field::key);  // a base may have described it
    if (field == type.fields_.end()) field = type.fields_.insert(field, {key, value, uint32_t(offset)});
    field->optional = true;
}

void TypeBuilder::Property(std::string_view key, const ValueType* value, const Accessor* accessor) {
    type.fields_.push_back({key, value, 0, accessor});
}

// Copies everything the base describes, with offsets moved to count from the derived object: a
// field at 8 in a base at 16 gets 24. The lists of the base already contain those of its own
// bases, so one level is enough, but the base must be completely described by now.
void TypeBuilder::Base(const TypeInfo& base, size_t offset) {
    const auto take = [&](auto& from, auto& to) {
        for (auto part : from) {
            part.offset += uint32_t(offset);
            to.push_back(part);
        }
    };
    type.bases_.push_back({&base, uint32_t(offset)});
    take(base.fields_, type.fields_);
    take(base.methods_, type.methods_);
    take(base.before_write_, type.before_write_);
    take(base.after_read_, type.after_read_);
}

TypeInfo::TypeInfo(const std::type_info& id, void* (*create)(), Whole (*whole)(const void*),
                   void (*describe)(TypeBuilder&))
    : id_(&id), create_(create), whole_(whole) {
    TypeBuilder builder{*this};
    describe(builder);

    // The fields themselves stay in the order of description, in which they are written; only this
    // list of indices is sorted. An index has 16 bits, which limits a type to 65536 fields.
    by_key_.resize(fields_.size());
    for (size_t i = 0; i < fields_.size(); ++i) by_key_[i] = uint16_t(i);
    std::ranges::sort(by_key_, {}, [&](uint16_t i) { return fields_[i].key; });
    // After sorting, equal keys are neighbours. This also catches a field with the same key as an
    // inherited one.
    const auto twin = std::ranges::adjacent_find(by_key_, {}, [&](uint16_t i) { return fields_[i].key; });
    if (twin != by_key_.end())
        EndProgram(name_ + " describes two fields as \"" + std::string(fields_[*twin].key) + "\"");
}

// ---- Looking up ----

const Field* TypeInfo::FindField(std::string_view key) const {
    const auto found = std::ranges::lower_bound(by_key_, key, {}, [&](uint16_t i) { return fields_[i].key; });
    return found != by_key_.end() && fields_[*found].key == key ? &fields_[*found] : nullptr;
}

const Method* TypeInfo::FindMethod(std::string_view name) const {
    // Searches from the end, because a class may describe a method of its base again.
    const auto found =
        std::find_if(methods_.rbegin(), methods_.rend(), [&](auto& method) { return method.name == name; });
    return found == methods_.rend() ? nullptr : &*found;
}

// Searches the bases depth first and adds up the offsets on the way, so the address returned is
// that of the base within the object. Null means that `base` is neither this type nor one of its
// bases.
void* TypeInfo::Cast(void* object, const TypeInfo& base) const {
    if (this == &base) return object;
    for (const Base& direct : bases_)
        if (void* found = direct.type->Cast(static_cast<char*>(object) + direct.offset, base)) return found;
    return nullptr;
}

// Finds the class an object really has, when only a base of it is known. If that class isn't
// registered, or there is no function to ask, the object is treated as one of this type.
TypeInfo::Live TypeInfo::ActualObject(const void* object) const {
    if (!whole_) return {*this, const_cast<void*>(object)};
    const Whole whole = whole_(object);
    if (whole.id == *id_) return {*this, const_cast<void*>(object)};
    const TypeInfo* type = TypeRegistry::Instance().Find(whole.id);
    if (!type) return {*this, const_cast<void*>(object)};
    // The address changes along with the type, because the base needn't be at the start of the
    // whole object.
    return {*type, const_cast<void*>(whole.object)};
}

// A type counts as its own base here.
bool TypeInfo::IsA(const TypeInfo& base) const {
    return this == &base || std::ranges::any_of(bases_, [&](const Base& direct) { return direct.type->IsA(base); });
}

std::string TypeInfo::NoSuchFieldMessage() const {
    constexpr size_t kMaxListedNames = 12;  // more names would hide what is wrong
    std::string text = name_ + " has no such field";
    if (fields_.size() > kMaxListedNames) return text;
    // The first name follows ", only " and the others a plain comma: "Door has no such field, only
    // open, locked".
    const char* before = ", only ";
    for (const Field& field : fields_) text += std::exchange(before, ", ") + std::string(field.key);
    return text;
}

// ---- Reading and writing ----

const Field* TypeInfo::MainField() const {
    // The first field that the class adds itself. Looking at the direct bases is enough, because
    // their fields include the inherited ones. Null if there is no such field.
    for (const Field& field : fields_)
        if (std::ranges::none_of(bases_, [&](const Base& base) { return base.type->FindField(field.key); }))
            return &field;
    return nullptr;
}

void TypeInfo::Read(void* object, Reader& in) const {
    // If a reference is already set, a template has filled the object, and what it lacks was checked there.
    const auto is_set = [&](const Field& field) {
        return field.type->is_unset && !field.accessor &&
               !field.type->is_unset(static_cast<const char*>(object) + field.offset);
    };
    // Must be found out before ReadPart, which sets references itself.
    const bool is_new = in.GetContext().complete && std::ranges::none_of(fields_, is_set);
    ReadPart(object, in);
    if (!is_new || !in.IsMap()) return;
    // Find, not Has: a reference written as null was left empty on purpose and isn't reported.
    for (const Field& field : fields_)
        if (field.IsMissing(object) && !in.Find(field.key)) in.Report(field.MissingMessage());
}

void TypeInfo::ReadPart(void* object, Reader& in) const {
    // Null leaves the object alone, and the hooks don't run either.
    if (in.IsNull()) return;
    if (!in.IsMap()) return in.Report("expected an object of the type " + name_);

    const DataFormat format = in.GetFormat();
    if (format == DataFormat::Row) {
        // Checked before any field is read, so a row that lacks a required entry changes nothing
        // in the object.
        for (const Field& field : fields_)
            if (field.required && !in.Has(field.key)) return in.Report("\"" + std::string(field.key) + "\" is missing");
    }
    const bool merges = format == DataFormat::Merge || format == DataFormat::Bson;
    const size_t size = in.Size();
    size_t next = 0;  // index of the field expected next: files nearly always keep the order
    for (size_t i = 0; i < size; ++i) {
        const std::string_view key = in.Key(i);
        const Field* field = next < fields_.size() && fields_[next].key == key ? &fields_[next] : FindField(key);
        Reader value = in.At(i);
        if (field) {
            // Continues after the field just found, even if the file left some out: with the
            // fields a, b, c and a file with a, c, the search finds c, and the end is expected
            // next. A key that comes again is found by the search, and its later value is read
            // over the earlier one.
            next = size_t(field - fields_.data()) + 1;
            // Reading the null would empty a text, but in a row it means absent.
            if (format == DataFormat::Row && value.IsNull()) continue;
            // Fields marked as arrays are replaced even when the rest merges.
            value.merges_ = merges && !field->array;
            field->Read(object, value);
        } else if (key == "$type") {
            // The module is ignored in the comparison. Other formats skip "$type" without checking
            // it.
            if (format == DataFormat::Bson && WithoutModule(value.Text()) != full_name_)
                value.Report("\"" + std::string(value.Text()) + "\" doesn't fit here, expected " + full_name_);
        } else if (format == DataFormat::Scene) {
            const std::string meant = DidYouMean(key, std::views::transform(fields_, &Field::key));
            value.Report(meant.empty() ? NoSuchFieldMessage() : name_ + " has no such field" + meant);
        }
    }
    // Runs after the last member, even if some of them were reported.
    CallAfterRead(object);
}

void TypeInfo::CallAfterRead(void* object) const {
    for (const Hook& hook : after_read_) hook.call(static_cast<char*>(object) + hook.offset);
}

void TypeInfo::Write(const void* object, Writer& out) const {
    // Each nested value is one level deeper, so an object that leads back to itself gets here
    // instead of recursing until the stack overflows.
    if (out.Depth() > kMaxDepth) return out.Report("an object of the type " + name_ + " contains itself");
    // The hooks update the stored fields from those that the game works with.
    for (const Hook& hook : before_write_) hook.call(static_cast<char*>(const_cast<void*>(object)) + hook.offset);
    out.StartMap(fields_.size(), file_name_);
    for (const Field& field : fields_) {
        Writer member = out.Member(field.key);
        field.Write(object, member);
    }
}

void TypeInfo::Copy(void* to, const void* from, Resolver& copying) const {
    // Brings the stored fields of `from` up to date before they are copied. The hooks may change
    // it despite the const, so it must not be an object defined as const.
    for (const Hook& hook : before_write_) hook.call(static_cast<char*>(const_cast<void*>(from)) + hook.offset);
    for (const Field& field : fields_) field.Copy(to, from, copying);
    // The target gets the same hooks as after reading, since its stored fields were just replaced.
    for (const Hook& hook : after_read_) hook.call(static_cast<char*>(to) + hook.offset);
}

// ---- The registry ----

TypeRegistry& TypeRegistry::Instance() {
    static auto& registry = *new TypeRegistry;  // never freed: static objects may use it until the program ends
    return registry;
}

// Returns the problem, or an empty text if there is none. The registry keeps the address, so the
// type must live as long as the program. After a problem the type is left partly entered, which is
// why RegisterType doesn't go on.
std::string TypeRegistry::Add(const TypeInfo& type) {
    if (!by_id_.emplace(type.Id(), &type).second) return "";  // already added
    if (!by_full_name_.emplace(type.FullName(), &type).second)
        return "two types have the full name \"" + std::string(type.FullName()) + "\"";
    // Short names may repeat as long as the types have no base in common. Otherwise Find, which is
    // given a base, couldn't tell which one is meant.
    const auto [begin, end] = by_name_.equal_range(type.Name());
    for (auto other = begin; other != end; ++other)
        if (type.SharesBaseWith(*other->second))
            return "\"" + std::string(type.Name()) + "\" could mean " + std::string(type.FullName()) + " or " +
                   std::string(other->second->FullName());
    by_name_.emplace(type.Name(), &type);
    all_.push_back(&type);
    return "";
}

// Climbs from this type through its bases and asks at each step whether `other` derives from it,
// or is it.
bool TypeInfo::SharesBaseWith(const TypeInfo& other) const {
    return other.IsA(*this) ||
           std::ranges::any_of(bases_, [&](const Base& base) { return base.type->SharesBaseWith(other); });
}

const TypeInfo* TypeRegistry::Find(std::string_view name, const TypeInfo& base) const {
    name = WithoutModule(name);
    const auto full = by_full_name_.find(name);
    // A full name whose type doesn't derive from `base` isn't the end: the short names are tried
    // next.
    if (full != by_full_name_.end() && full->second->IsA(base)) return full->second;
    const auto [begin, end] = by_name_.equal_range(name);
    // Add refuses types of one name that share a base, so at most one entry can match.
    const auto found = std::find_if(begin, end, [&](const auto& entry) { return entry.second->IsA(base); });
    return found == end ? nullptr : found->second;
}

// Null for a class that was never registered; ActualObject relies on this.
const TypeInfo* TypeRegistry::Find(const std::type_info& id) const {
    const auto found = by_id_.find(id);
    return found == by_id_.end() ? nullptr : found->second;
}

void RegisterType(const TypeInfo& type) {
    const std::string problem = TypeRegistry::Instance().Add(type);
    if (!problem.empty()) EndProgram(problem);
}

}  // namespace engine

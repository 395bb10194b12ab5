/*
 * Reads and writes the values that the templates in the header hand over untyped: enumerations as
 * int64_t, objects as void pointers with their TypeInfo. An object is first resolved to its actual
 * class, whose TypeInfo then reads, writes, creates or copies it. Points, colours and call
 * arguments are converted to and from plain numbers and texts here too. Input of the wrong shape
 * is reported to the Reader, mostly leaving the old value or object in place.
 */
#include "engine/data/codec.h"

#include <nlohmann/json.hpp>
#include <span>

#include "engine/base/colors.h"
#include "engine/base/number.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"

namespace engine {
namespace {

// The span comes in holding the current values, so null or a list of the wrong length leaves them
// as they were. A Rect given three numbers is reported and stays unchanged.
void ReadNumbers(std::span<float> numbers, Reader& in) {
    if (in.IsNull()) return;
    if (!in.IsList() || in.Size() != numbers.size())
        return in.Report("expected a list of " + std::to_string(numbers.size()) + " numbers");
    for (size_t i = 0; i < numbers.size(); ++i) in.At(i).Get(numbers[i]);
}

void WriteNumbers(std::initializer_list<float> numbers, Writer& out) {
    out.StartList(numbers.size());
    for (float number : numbers) out.Item().Put(number);
}

}  // namespace

// ---- Enumerations and keys ----

void ReadEnum(int64_t& value, const EnumInfo* names, Reader& in) {
    if (names && in.IsText()) {
        if (const auto found = names->ValueOf(in.Text())) {
            value = *found;
            return;
        }
        // A text that is itself a number, such as "3", isn't reported as an unknown name but goes
        // on to Get below.
        if (!ParseNumber<int64_t>(in.Text())) {
            std::string meant = DidYouMean(in.Text(), names->Names());
            // Without a similar name to suggest, the message lists the valid ones, unless there
            // are more than 40.
            if (meant.empty() && names->Names().size() <= 40) meant = ", only " + Join(names->Names(), ", ");
            return in.Report("\"" + std::string(in.Text()) + "\" isn't a value of " + std::string(names->Name()) +
                             meant);
        }
    }
    // The full range is accepted because the caller checks whether the number fits the
    // enumeration's own type.
    in.Get(value, std::numeric_limits<int64_t>::min(), std::numeric_limits<int64_t>::max());
}

void WriteEnum(int64_t value, const EnumInfo* names, Writer& out) {
    if (names && out.GetFormat() == DataFormat::Scene) return out.Put(names->Text(value));
    out.Put(value);
}

// A name wins over a number. If the text is neither, the key keeps its value and the result is
// false.
bool ParseKey(std::string_view text, int64_t& key, const EnumInfo* names) {
    std::optional<int64_t> found = names ? names->ValueOf(text) : std::nullopt;
    if (!found) found = ParseNumber<int64_t>(text);
    key = found.value_or(key);
    return found.has_value();
}

std::string KeyText(int64_t key, const EnumInfo* names) {
    return names ? names->Text(key) : std::to_string(key);
}

// ---- Objects ----

void ReadObject(void* object, const TypeInfo& declared, Reader& in) {
    // The actual object may start at another address than its base, so its type must be used with
    // live.object, not with the pointer passed in.
    const TypeInfo::Live live = declared.ActualObject(object);
    live.type.Read(live.object, in);
}

void WriteObject(const void* object, const TypeInfo& declared, Writer& out) {
    const TypeInfo::Live live = declared.ActualObject(object);
    live.type.Write(live.object, out);
}

// The caller compares the result with its pointer and takes ownership if they differ. So null
// drops the current object, and returning `current` after an error keeps it.
void* ReadOwned(void* current, const TypeInfo& declared, Reader& in) {
    if (in.IsNull()) return nullptr;
    // Without a "$type", an existing object keeps its class, even if that is derived from the
    // declared one.
    const TypeInfo* type = current ? &declared.ActualObject(current).type : &declared;
    if (const Json* named = in.Find("$type")) {
        const std::string_view name = Reader(*named, in.GetContext()).Text();
        type = TypeRegistry::Instance().Find(name, declared);
        // The declared class needn't be registered: its full name is enough, and anything from a
        // comma on is ignored, so "Game.Door, Game" matches "Game.Door".
        if (!type && name.substr(0, name.find(',')) == declared.FullName()) type = &declared;
        // Another class needs a polymorphic base, since the owner will delete the object through
        // the declared class.
        if (!type || (type != &declared && !declared.IsPolymorphic())) {
            std::vector<std::string_view> kinds;
            for (const TypeInfo* kind : TypeRegistry::Instance().All())
                if (kind->IsA(declared) && !kind->IsAbstract()) kinds.push_back(kind->Name());
            in.Report("\"" + std::string(name) + "\" isn't a known type of " + std::string(declared.Name()) +
                      DidYouMean(name, kinds));
            return current;
        }
    }
    // An object of the right class is read in place, so pointers to it stay valid.
    if (current && &declared.ActualObject(current).type == type) return ReadObject(current, declared, in), current;
    if (type->IsAbstract()) {
        in.Report(std::string(type->Name()) + " is abstract: \"$type\" must name one of its kinds");
        return current;
    }
    void* object = type->Create();
    type->Read(object, in);
    // The caller casts the result straight to the declared class, so it must point to that base,
    // which may lie elsewhere in the object.
    return type->Cast(object, declared);
}

void* CopyOwned(const void* object, const TypeInfo& declared, Resolver& copying) {
    const TypeInfo::Live live = declared.ActualObject(object);
    // No object has an abstract class itself, so this means that its real class wasn't found, and
    // nothing can be created.
    if (live.type.IsAbstract()) return nullptr;
    void* copy = live.type.Create();
    live.type.Copy(copy, live.object, copying);
    return live.type.Cast(copy, declared);
}

void CopyWritten(void* to, const void* from, const ValueType& type) {
    DataContext context;
    Json json;
    // The writer must have filled `json` before the reader takes the value from it.
    Writer out(json, context);
    type.write(from, out);
    Reader in(json, context);
    type.read(to, in);
}

// ---- Points and colours ----

void Codec<Vec2>::Read(Vec2& value, Reader& in) {
    float numbers[] = {value.x, value.y};
    ReadNumbers(numbers, in);
    value = {numbers[0], numbers[1]};
}
void Codec<Vec2>::Write(const Vec2& value, Writer& out) {
    WriteNumbers({value.x, value.y}, out);
}

void Codec<Vec3>::Read(Vec3& value, Reader& in) {
    float numbers[] = {value.x, value.y, value.z};
    ReadNumbers(numbers, in);
    value = {numbers[0], numbers[1], numbers[2]};
}
void Codec<Vec3>::Write(const Vec3& value, Writer& out) {
    WriteNumbers({value.x, value.y, value.z}, out);
}

void Codec<Rect>::Read(Rect& value, Reader& in) {
    float numbers[] = {value.x, value.y, value.width, value.height};
    ReadNumbers(numbers, in);
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}
void Codec<Rect>::Write(const Rect& value, Writer& out) {
    WriteNumbers({value.x, value.y, value.width, value.height}, out);
}

void Codec<Color>::Read(Color& value, Reader& in) {
    if (in.IsText()) {
        const std::optional<Color> color = ParseColor(in.Text());
        if (!color) return in.Report("expected a colour like \"#ffcc00\"");
        value = *color;
        return;
    }
    // A list needs all four numbers: [1, 0.5, 0] is reported, as the alpha can't be left out.
    float numbers[] = {value.r, value.g, value.b, value.a};
    ReadNumbers(numbers, in);
    value = {numbers[0], numbers[1], numbers[2], numbers[3]};
}
void Codec<Color>::Write(const Color& value, Writer& out) {
    WriteNumbers({value.r, value.g, value.b, value.a}, out);
}

// ---- Arguments ----

void Codec<Argument>::Read(Argument& value, Reader& in) {
    if (in.IsNull()) {
        value = {};
    } else if (in.IsText()) {
        value = std::string(in.Text());
    } else if (in.IsNumber()) {
        double number = 0;
        in.Get(number);
        value = number;
        // A number that survives the way to an integer and back is held as one: 3.0 becomes 3,
        // while 2.5 stays a double.
        if (const auto whole = ToInt<int64_t>(number); double(whole) == number) value = whole;
    } else {
        bool truth = false;
        // Whatever can't be read as a truth value leaves the argument unchanged.
        if (in.Get(truth)) value = truth;
    }
}

void Codec<Argument>::Write(const Argument& value, Writer& out) {
    std::visit(
        [&](const auto& held) {
            // The branch is settled at compile time for each type an argument can hold, so Put is
            // never compiled for std::monostate.
            if constexpr (std::is_same_v<std::decay_t<decltype(held)>, std::monostate>) {
                out.Null();
            } else if constexpr (std::is_same_v<std::decay_t<decltype(held)>, std::string>) {
                out.Put(std::string_view(held));
            } else {
                out.Put(held);
            }
        },
        value);
}

}  // namespace engine

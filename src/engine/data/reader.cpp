/*
 * Reads and writes single JSON values for the codecs. Reading starts at a root Reader; At makes
 * readers for the parts, which share the root's DataContext and point back to their parent, so
 * that Path can tell where a fault is. The Get overloads convert leniently and pass what doesn't
 * fit to Report, which decides whether the whole read is broken. A Writer works from the top down:
 * StartList or StartMap first, then Item or Member for each part.
 */
#include "engine/data/reader.h"

#include <charconv>
#include <cmath>
#include <limits>
#include <nlohmann/json.hpp>

#include "engine/base/log.h"
#include "engine/base/text.h"

namespace engine {
namespace {

bool FormatMerges(DataFormat format) {
    return format == DataFormat::Merge || format == DataFormat::Bson;
}

// The members lie in a vector, in the order of the file, so Key and At can pick them by index. The
// library throws if the value isn't an object.
const Json::object_t& Members(const Json& value) {
    return value.get_ref<const Json::object_t&>();
}

// Sets the value and returns true if the text is a number of this type.
template <class Number>
bool Parse(std::string_view text, Number& value) {
    const std::optional<Number> number = ParseNumber<Number>(text);
    // Without a number, the old value is assigned to itself, so a failed parse changes nothing.
    value = number.value_or(value);
    return number.has_value();
}

std::string DescribeValue(const Json& value) {
    if (value.is_object()) return "an object";
    if (value.is_array()) return "a list";
    // With the default handler, a text that isn't valid UTF-8 would make dump throw.
    std::string text = value.dump(-1, ' ', false, Json::error_handler_t::replace);
    // A long value is cut to 37 bytes plus three dots, 40 in all.
    if (text.size() > 40) text = text.substr(0, 37) + "...";
    return text;
}

void LogFault(const DataContext& context, const std::string& path, std::string_view problem) {
    std::string line = context.source;
    if (!path.empty()) line += (line.empty() ? "" : ": ") + path;
    line += line.empty() ? "" : ": ";
    line += problem;
    // Report sets `broken` before it calls this, so a fault that spoils the whole read is logged
    // as an error, and one that costs a single value as a warning.
    Log(context.broken ? LogLevel::Error : LogLevel::Warning, "Data", line);
}

}  // namespace

// ---- Reader ----

Reader::Reader(const Json& value, DataContext& context)
    : value_(&value), context_(&context), merges_(FormatMerges(context.format)) {}

// Parts don't merge by themselves, whatever the format: TypeInfo::ReadPart turns merging on for
// the fields that should.
Reader::Reader(const Json& value, const Reader& parent, size_t index)
    : value_(&value), context_(parent.context_), parent_(&parent), index_(index), merges_(false) {}

bool Reader::IsNull() const {
    return value_->is_null();
}
bool Reader::IsNumber() const {
    return value_->is_number();
}
bool Reader::IsText() const {
    return value_->is_string();
}
bool Reader::IsMap() const {
    return value_->is_object();
}

bool Reader::IsList() const {
    // The root of a binary file is always an object. If a list was written, its members are named "0", "1" and so on.
    return value_->is_array() || (!parent_ && context_->format == DataFormat::Bson && value_->is_object());
}

// Null and single values count as empty, so a loop over the parts does nothing for them.
size_t Reader::Size() const {
    return value_->is_structured() ? value_->size() : 0;
}
std::string_view Reader::Key(size_t index) const {
    return Members(*value_).begin()[long(index)].first;
}

// The new reader keeps a pointer to this one, which must therefore outlive it.
Reader Reader::At(size_t index) const {
    if (value_->is_array()) return Reader((*value_)[index], *this, index);
    return Reader(Members(*value_).begin()[long(index)].second, *this, index);
}

// Goes through the members one by one and returns the first with this name. A member that is null
// is found, too, unlike with Has.
const Json* Reader::Find(std::string_view key) const {
    if (!value_->is_object()) return nullptr;
    for (const auto& [name, value] : Members(*value_))
        if (name == key) return &value;
    return nullptr;
}

bool Reader::Has(std::string_view key) const {
    const Json* value = Find(key);
    return value && !value->is_null();
}

std::string_view Reader::Text() const {
    const auto* text = value_->get_ptr<const std::string*>();
    return text ? std::string_view(*text) : std::string_view();
}

bool Reader::Get(bool& value) const {
    if (value_->is_boolean()) return value = value_->get<bool>(), true;
    if (value_->is_number()) return value = value_->get<double>() != 0, true;
    if (const auto truth = ParseBool(Text())) return value = *truth, true;
    if (!IsNull()) Report("expected true or false, found " + DescribeValue(*value_));
    return false;
}

bool Reader::Get(int64_t& value, int64_t least, int64_t most) const {
    int64_t number = 0;
    if (value_->is_number_unsigned()) {
        const auto wide = value_->get<uint64_t>();
        // The comparison is unsigned, so a number beyond the range of int64_t is refused before
        // the cast could turn it negative.
        if (wide > uint64_t(most)) return Report("this number is too large: " + DescribeValue(*value_)), false;
        number = int64_t(wide);
    } else if (value_->is_number_integer()) {
        number = value_->get<int64_t>();
    } else if (value_->is_boolean()) {
        number = value_->get<bool>();
    } else if (!Parse(Text(), number)) {
        double real = 0;
        // Fractions end up here, as does text that is no whole number. Get(real) reports what
        // isn't a number at all, so nothing more is logged for it.
        if (IsNull() || !Get(real)) return false;
        // Under the default rounding mode, halves go to the even neighbour: 2.5 gives 2, and 3.5
        // gives 4.
        real = std::nearbyint(real);
        // The limit is just below 2^63, about 9.223e18, so the cast can't overflow. The negated
        // form refuses NaN as well, for which both comparisons are false.
        if (!(real >= -9.2e18 && real <= 9.2e18))
            return Report("this number is too large: " + DescribeValue(*value_)), false;
        number = int64_t(real);
    }
    if (number < least || number > most) return Report("this number doesn't fit: " + DescribeValue(*value_)), false;
    value = number;
    return true;
}

// Unsigned numbers and decimal texts use the full 64 bits. Everything else takes the signed
// overload with a least value of 0, which refuses -1 and rounds fractions.
bool Reader::Get(uint64_t& value, uint64_t most) const {
    uint64_t number = 0;
    if (value_->is_number_unsigned()) {
        number = value_->get<uint64_t>();
    } else if (!Parse(Text(), number)) {
        int64_t narrow = 0;
        if (!Get(narrow, 0, std::numeric_limits<int64_t>::max())) return false;
        number = uint64_t(narrow);
    }
    if (number > most) return Report("this number is too large: " + DescribeValue(*value_)), false;
    value = number;
    return true;
}

bool Reader::Get(double& value) const {
    if (value_->is_number()) return value = value_->get<double>(), true;
    if (value_->is_boolean()) return value = value_->get<bool>(), true;
    if (Parse(Text(), value)) return true;
    if (!IsNull()) Report("expected a number, found " + DescribeValue(*value_));
    return false;
}

bool Reader::Get(float& value) const {
    double wide = 0;
    if (!Get(wide)) return false;
    // An infinite value passes and stays infinite. A finite one such as 1e39 is refused, because
    // converting a double beyond the range of float is undefined.
    if (std::isfinite(wide) && std::abs(wide) > std::numeric_limits<float>::max())
        return Report("this number is too large: " + DescribeValue(*value_)), false;
    value = float(wide);
    return true;
}

bool Reader::Get(std::string& value) const {
    if (const auto* text = value_->get_ptr<const std::string*>()) return value = *text, true;
    if (IsNull()) return value.clear(), true;
    if (value_->is_structured()) return Report("expected a text, found " + DescribeValue(*value_)), false;
    // Numbers and truth values become their JSON spelling: 5 gives "5", and true gives "true".
    value = value_->dump();
    return true;
}

// Builds the place from the root down, for example "doors[2].name" for a member of the third item
// in a list. The root itself has no name, so its path is empty.
std::string Reader::Path() const {
    if (!parent_) return "";
    const std::string path = parent_->Path();
    if (parent_->value_->is_array()) return path + "[" + std::to_string(index_) + "]";
    return (path.empty() ? "" : path + ".") + std::string(parent_->Key(index_));
}

void Reader::Report(std::string_view problem) const {
    if (context_->broken) return;  // the read has already failed; one log line is enough
    ++context_->faults;
    const DataFormat format = context_->format;
    // Must be set before LogFault, which takes the log level from it. In the Json, Merge and Scene
    // formats, a fault below the root leaves the result usable.
    context_->broken =
        !parent_ || format == DataFormat::Bson || format == DataFormat::Save || format == DataFormat::Row;
    LogFault(*context_, Path(), problem);
}

// ---- Writer ----

void Writer::Null() {
    *value_ = nullptr;
}
void Writer::Put(bool value) {
    *value_ = value;
}
void Writer::Put(int64_t value) {
    *value_ = value;
}
void Writer::Put(double value) {
    *value_ = value;
}
void Writer::Put(std::string_view value) {
    *value_ = value;
}

// Rows hold the number as decimal text, which Reader::Get for uint64_t parses back.
void Writer::Put(uint64_t value) {
    if (context_->format == DataFormat::Row) {
        *value_ = std::to_string(value);
    } else {
        *value_ = value;
    }
}

void Writer::Put(float value) {
    // Stores the double that has the same shortest text as the float: 0.1f is written "0.1", not "0.10000000149011612".
    char text[32];
    const auto [end, error] = std::to_chars(text, text + sizeof text, value);
    double wide = value;
    // Infinity and NaN skip the detour through text. The comparison below falls back on plain
    // widening if the parsed double doesn't give the same float again.
    if (std::isfinite(value)) std::from_chars(text, end, wide);
    *value_ = float(wide) == value ? wide : double(value);
}

void Writer::StartList(size_t size) {
    *value_ = Json::array();
    // With the right size, Item adds to the list without moving the earlier items.
    value_->get_ref<Json::array_t&>().reserve(size);
}

Writer Writer::Item() {
    return Writer(value_->get_ref<Json::array_t&>().emplace_back(), *this);
}

void Writer::StartMap(size_t size, std::string_view type_name) {
    *value_ = Json::object();
    auto& members = value_->get_ref<Json::object_t&>();
    // The truth value counts as 1, which makes room for "$type".
    members.reserve(size + context_->type_names);
    if (context_->type_names) Member("$type").Put(type_name);
}

Writer Writer::Member(std::string_view key) {
    // Adds to the vector behind the map, because the map would first compare the key with all others.
    Json::object_t::Container& members = value_->get_ref<Json::object_t&>();
    // A key given twice would stand in the map twice, so callers must give each one once.
    return Writer(members.emplace_back(std::string(key), nullptr).second, *this);
}

// Unlike Reader::Report, this only counts and logs: `broken` stays as it is, and there is no path,
// because a writer doesn't know its parent.
void Writer::Report(std::string_view problem) const {
    ++context_->faults;
    LogFault(*context_, "", problem);
}

}  // namespace engine

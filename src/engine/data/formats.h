#pragma once
// Reading and writing values in the game's data formats. T is a described type, or any other type that has a Codec.
//
// Nothing here throws. For unusable data the functions return null or false and, unless the data is empty or null, log
// one line that names `source`, the file. A single value that doesn't fit its field is logged, too, and the field keeps
// its value; binary files and database rows then count as unusable.

#include <cstdint>
#include <memory>
#include <span>
#include <string>
#include <string_view>
#include <vector>

#include "engine/data/codec.h"

namespace engine {

struct JsonStyle {
    bool indented = false;
    bool omit_nulls = false;
    bool type_names = false;  // "$type" in every object, as in binary files
};

namespace formats {

std::string WriteJson(const void* value, const ValueType& type, JsonStyle style);
std::vector<uint8_t> WriteBson(const void* value, const ValueType& type);
Json WriteRow(const void* value, const ValueType& type);

// Reads text, or binary data for DataFormat::Bson. Returns false if the result can't be used.
bool Read(void* value, const ValueType& type, std::string_view data, DataFormat format, std::string_view source);
bool ReadRow(void* value, const ValueType& type, const Json& row, std::string_view source);
void* Make(const TypeInfo& type, std::string_view data, DataFormat format, std::string_view source, bool& good);

template <class T>
std::unique_ptr<T> MakeFrom(std::string_view data, DataFormat format, std::string_view source) {
    bool good = false;  // whether the result can be used
    std::unique_ptr<T> value;
    if constexpr (Described<T>) {
        value.reset(static_cast<T*>(Make(TypeOf<T>(), data, format, source, good)));
    } else {
        value.reset(new T());
        good = Read(value.get(), *ValueTypeOf<T>(), data, format, source);
    }
    if (!good) value.reset();
    return value;
}

}  // namespace formats

template <class T>
std::string ToJson(const T& value, JsonStyle style = {}) {
    return formats::WriteJson(&value, *ValueTypeOf<T>(), style);
}

// Returns null for empty text, without a log line.
template <class T>
std::unique_ptr<T> FromJson(std::string_view text, std::string_view source = {}) {
    return formats::MakeFrom<T>(text, DataFormat::Json, source);
}

// For the game's own assets, which people write: with comments and names of enumerations. Reports unknown members.
template <class T>
std::unique_ptr<T> FromAsset(std::string_view text, std::string_view source) {
    return formats::MakeFrom<T>(text, DataFormat::Scene, source);
}

// Reads into an object that already has values: appends to lists (but replaces an `array`, see describe.h), adds to
// maps, and sets the other fields that the text has.
template <class T>
bool MergeJson(T& value, std::string_view text, std::string_view source = {}) {
    return formats::Read(&value, *ValueTypeOf<T>(), text, DataFormat::Merge, source);
}

// Binary JSON with type names, as in the content files. Reading merges into what the constructor made. The object
// can be of a class derived from T. After a single error, such as an unknown type name, null is returned.
template <class T>
std::vector<uint8_t> ToBson(const T& value) {
    return formats::WriteBson(&value, *ValueTypeOf<T>());
}
template <class T>
std::unique_ptr<T> FromBson(std::span<const uint8_t> bytes, std::string_view source = {}) {
    return formats::MakeFrom<T>({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, DataFormat::Bson, source);
}

// A row of the database: unsigned numbers are decimal texts, null means absent. FromRow returns false and doesn't
// change the record if a required entry is missing or any can't be read. Include <nlohmann/json.hpp> where you call
// ToRow.
template <class T, class Row = Json>
Row ToRow(const T& value) {
    return formats::WriteRow(&value, *ValueTypeOf<T>());
}
template <class T>
bool FromRow(T& value, const Json& row, std::string_view source = {}) {
    T trial;
    if (!formats::ReadRow(&trial, *ValueTypeOf<T>(), row, source)) return false;
    return formats::ReadRow(&value, *ValueTypeOf<T>(), row, source);
}

// For files that no type describes. Parses like the JSON library, but in linear time for large objects, and with a
// limit on depth. Returns null for bad text, which is logged, and for empty text, which isn't.
std::unique_ptr<Json> ParseJson(std::string_view text, std::string_view source = {});
std::unique_ptr<Json> ParseAsset(std::string_view text, std::string_view source);  // allows comments

}  // namespace engine

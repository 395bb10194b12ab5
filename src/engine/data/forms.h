#pragma once
// Reading and writing values in the game's data forms. T is a described type, or a container of described types.
//
// Nothing here throws. What can't be used gives null or false and one line in the log that names `source`, the file;
// a single value that doesn't fit its field gives a line, too, and the field keeps what the constructor set.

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
    bool type_names = false;  // "$type" in every object, as binary files have it
};

namespace forms {

std::string WriteJson(const void* value, const ValueType& type, JsonStyle style);
std::vector<uint8_t> WriteBson(const void* value, const ValueType& type);
Json WriteRow(const void* value, const ValueType& type);

// The data is text, or binary for Form::Bson. False when nothing usable came of it.
bool Read(void* value, const ValueType& type, std::string_view data, Form form, std::string_view source);
bool ReadRow(void* value, const ValueType& type, const Json& row, std::string_view source);
void* Make(const TypeInfo& type, std::string_view data, Form form, std::string_view source, bool& good);

template <class T>
std::unique_ptr<T> MakeFrom(std::string_view data, Form form, std::string_view source) {
    bool good = false;
    std::unique_ptr<T> value;
    if constexpr (Described<T>) {
        value.reset(static_cast<T*>(Make(TypeOf<T>(), data, form, source, good)));
    } else {
        value.reset(new T());
        good = Read(value.get(), *ValueTypeOf<T>(), data, form, source);
    }
    if (!good) value.reset();
    return value;
}

}  // namespace forms

template <class T>
std::string ToJson(const T& value, JsonStyle style = {}) {
    return forms::WriteJson(&value, *ValueTypeOf<T>(), style);
}

// Empty text gives null without a log line.
template <class T>
std::unique_ptr<T> FromJson(std::string_view text, std::string_view source = {}) {
    return forms::MakeFrom<T>(text, Form::Json, source);
}

// The game's own assets, written by people: comments are allowed, unknown members are reported. Enumerations stand
// there by name.
template <class T>
std::unique_ptr<T> FromAsset(std::string_view text, std::string_view source) {
    return forms::MakeFrom<T>(text, Form::Scene, source);
}

// Into an object that has values already: lists grow, maps take the entries in, everything else is replaced.
template <class T>
bool MergeJson(T& value, std::string_view text, std::string_view source = {}) {
    return forms::Read(&value, *ValueTypeOf<T>(), text, Form::Merge, source);
}

// Binary JSON with type names, in which the content files come. Reading merges into what the constructor made. The
// object can be of a class derived from T; one unknown type name or damaged byte, and nothing is returned.
template <class T>
std::vector<uint8_t> ToBson(const T& value) {
    return forms::WriteBson(&value, *ValueTypeOf<T>());
}
template <class T>
std::unique_ptr<T> FromBson(std::span<const uint8_t> bytes, std::string_view source = {}) {
    return forms::MakeFrom<T>({reinterpret_cast<const char*>(bytes.data()), bytes.size()}, Form::Bson, source);
}

// A row of the database: unsigned ids are decimal texts, null means absent. Reading answers false, and leaves the
// record as it was, when a required entry is missing or any can't be read. Include <nlohmann/json.hpp> where you call
// ToRow.
template <class T, class Row = Json>
Row ToRow(const T& value) {
    return forms::WriteRow(&value, *ValueTypeOf<T>());
}
template <class T>
bool FromRow(T& value, const Json& row, std::string_view source = {}) {
    T trial;
    if (!forms::ReadRow(&trial, *ValueTypeOf<T>(), row, source)) return false;
    return forms::ReadRow(&value, *ValueTypeOf<T>(), row, source);
}

// The library's own parse, but in linear time for large objects, and with a limit on depth. Null and a log line for
// bad text. For files whose shape no type describes.
std::unique_ptr<Json> ParseJson(std::string_view text, std::string_view source = {});
std::unique_ptr<Json> ParseAsset(std::string_view text, std::string_view source);  // with comments

}  // namespace engine

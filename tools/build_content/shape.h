#pragma once
// Checks and writes the rows of a table with the class into which the game will read them.
//
//   Of<game::ContentMonsterData>()     unknown members, unknown types and wrong values are reported with their place
//   AsWritten()                        rows are published as they are, without any check

#include <string>

#include "engine/data/codec.h"
#include "sources.h"

namespace builder {

using Shape = Json (*)(const Json& value, const std::string& place, bool type_names);

// Returns `written` with only "$type" and those members that `source` has. The game reads them into an object with
// default values: members that the source leaves out must keep these, and lists must not get their default items twice.
Json Kept(const Json& written, const Json& source);

// Reports where the type of a value in the source differs from `written`, which is what the game makes of it.
void CheckKinds(const Json& written, const Json& source, const std::string& place);

template <class T>
Json Written(const T& object, engine::DataContext context) {
    Json written;
    engine::Writer out(written, context);
    engine::Codec<T>::Write(object, out);
    return written;
}

template <class T>
Json WriteAs(const Json& value, const std::string& place, bool type_names) {
    T object;
    engine::DataContext reading{.format = engine::DataFormat::Scene, .source = place};
    engine::Reader in(value, reading);
    engine::Codec<T>::Read(object, in);
    CountReports(reading.faults);

    CheckKinds(Written(object, {.format = engine::DataFormat::Scene}), value, place);
    const engine::DataFormat format = type_names ? engine::DataFormat::Bson : engine::DataFormat::Json;
    return Kept(Written(object, {.format = format, .type_names = type_names}), value);
}

template <class T>
constexpr Shape Of() {
    return &WriteAs<T>;
}

inline Json WriteUnchanged(const Json& value, const std::string&, bool) {
    return value;
}
constexpr Shape AsWritten() {
    return &WriteUnchanged;
}

}  // namespace builder

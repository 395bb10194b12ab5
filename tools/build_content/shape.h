#pragma once
// How the rows of a table are checked and written: by the class that the game will read them into.
//
//   Of<game::ContentMonsterData>()     unknown members, wrong values and missing kinds are reported with their place
//   AsWritten()                        for tables whose class isn't there yet: rows go out as they stand

#include <string>

#include "engine/data/codec.h"
#include "sources.h"

namespace builder {

using Shape = Json (*)(const Json& value, const std::string& place, bool type_names);

// What `written` says in the members that `source` has, and nothing else. The game fills an object that its constructor
// made; what the source leaves out must keep the constructor's value, and lists must not get theirs twice. Reports
// numbers that were rounded.
Json Kept(const Json& written, const Json& source, const std::string& place);

template <class T>
Json WriteAs(const Json& value, const std::string& place, bool type_names) {
    T object;
    engine::Exchange reading{.form = engine::Form::Scene, .source = place};
    engine::Reader in(value, reading);
    engine::Codec<T>::Read(object, in);
    CountReports(reading.faults);

    engine::Exchange writing{.form = type_names ? engine::Form::Bson : engine::Form::Json, .type_names = type_names};
    Json written;
    engine::Writer out(written, writing);
    engine::Codec<T>::Write(object, out);
    return Kept(written, value, place);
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

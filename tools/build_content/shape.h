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
// made; what the source leaves out must keep the constructor's value, and lists must not get theirs twice.
Json Kept(const Json& written, const Json& source);

// Reports where the source has another kind of value than what the game makes of it, written as in scenes.
void CheckKinds(const Json& written, const Json& source, const std::string& place);

template <class T>
Json Written(const T& object, engine::Exchange exchange) {
    Json written;
    engine::Writer out(written, exchange);
    engine::Codec<T>::Write(object, out);
    return written;
}

template <class T>
Json WriteAs(const Json& value, const std::string& place, bool type_names) {
    T object;
    engine::Exchange reading{.form = engine::Form::Scene, .source = place};
    engine::Reader in(value, reading);
    engine::Codec<T>::Read(object, in);
    CountReports(reading.faults);

    CheckKinds(Written(object, {.form = engine::Form::Scene}), value, place);
    const engine::Form form = type_names ? engine::Form::Bson : engine::Form::Json;
    return Kept(Written(object, {.form = form, .type_names = type_names}), value);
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

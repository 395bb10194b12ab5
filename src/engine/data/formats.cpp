/*
 * Converts values to and from JSON text, BSON and database rows, with a Json tree in the middle.
 * Reading text or BSON builds the tree with TreeBuilder, then the type's read function takes the
 * values from it, and the DataContext tells afterwards whether the result is usable. Writing goes
 * the other way: the type's write function fills a tree, which is then printed, encoded or
 * returned as it is. Rows are trees already, so they skip the parser.
 */
#include "engine/data/formats.h"

#include <nlohmann/json.hpp>

#include "engine/base/log.h"

namespace engine {
namespace {

void LogBad(std::string_view source, std::string_view problem) {
    Log(LogLevel::Error, "Data", (source.empty() ? "" : std::string(source) + ": ") + std::string(problem));
}

// Builds the tree from the parser's events, beginning with its leaves, so that each list and object is created at its
// final size. The library's own builder compares every key of an object with all keys before it, and copies whole
// branches when an object grows.
class TreeBuilder final : public nlohmann::json_sax<Json> {
public:
    // Valid only after a successful parse, when the finished document is the one value left.
    Json& Root() { return values_.front(); }
    const std::string& Problem() const { return problem_; }

    bool null() override { return Add(nullptr); }
    bool boolean(bool value) override { return Add(value); }
    bool number_integer(int64_t value) override { return Add(value); }
    bool number_unsigned(uint64_t value) override { return Add(value); }
    bool number_float(double value, const std::string&) override { return Add(value); }
    bool string(std::string& value) override { return Add(std::move(value)); }
    bool binary(Json::binary_t& value) override { return Add(Json::binary(std::move(value))); }

    bool start_object(size_t) override { return Open(); }
    bool start_array(size_t) override { return Open(); }
    bool key(std::string& key) override {
        keys_.push_back(std::move(key));
        return true;
    }

    // Inner objects have already removed their keys, so the last keys belong to this object, as
    // many as it has values. In {"a":1,"b":{"c":2}} the inner end finds the values 1, 2 and the
    // keys a, b, c, and takes 2 and c. The outer end then finds the values 1, {"c":2} and the keys
    // a, b.
    bool end_object() override {
        const size_t first = starts_.back(), size = values_.size() - first;
        Json object = Json::object();
        // Appending to the container skips the search for an equal key. A key that is twice in the
        // text therefore gives two members.
        Json::object_t::Container& members = object.get_ref<Json::object_t&>();
        members.reserve(size);
        for (size_t i = 0; i < size; ++i)
            members.emplace_back(std::move(keys_[keys_.size() - size + i]), std::move(values_[first + i]));
        keys_.resize(keys_.size() - size);
        return Close(std::move(object));
    }

    bool end_array() override {
        Json array = Json::array();
        const auto first = values_.begin() + long(starts_.back());
        array.get_ref<Json::array_t&>().assign(std::make_move_iterator(first), std::make_move_iterator(values_.end()));
        return Close(std::move(array));
    }

    bool parse_error(size_t, const std::string&, const Json::exception& error) override {
        // Leave out the id: "[json.exception.parse_error.101] parse error at line 1, column 9: ..."
        problem_ = error.what();
        const size_t id = problem_.find("] ");
        if (id != std::string::npos) problem_.erase(0, id + 2);
        // What was "last read" may begin with a long comment. Its end is enough to find the place.
        constexpr std::string_view kRead = "last read: '";
        constexpr size_t kMaxShownCharacters = 80;
        const size_t read = problem_.find(kRead), begin = read + kRead.size();
        // Keeps the last 80 characters of the message: if 200 follow the opening quote, the first
        // 120 become "...". Without a match begin is meaningless, so read is tested first.
        if (read != std::string::npos && problem_.size() > begin + kMaxShownCharacters)
            problem_.replace(begin, problem_.size() - begin - kMaxShownCharacters, "...");
        return false;
    }

private:
    template <class T>
    bool Add(T&& value) {
        values_.emplace_back(std::forward<T>(value));
        return true;
    }
    bool Open() {
        starts_.push_back(values_.size());
        if (starts_.size() <= kMaxDepth) return true;
        // Returning false stops the parser without a call to parse_error, so the problem must be
        // set here.
        problem_ = "nested too deeply";
        return false;
    }
    // Replaces the items of the innermost open list or object with the finished value, which
    // thereby becomes an item of its parent. The items must be moved out before, because the
    // resize destroys what is left of them.
    bool Close(Json value) {
        values_.resize(starts_.back());
        starts_.pop_back();
        values_.push_back(std::move(value));
        return true;
    }

    std::vector<Json> values_;  // finished values of all objects and lists that are still open
    std::vector<std::string> keys_;
    std::vector<size_t> starts_;
    std::string problem_;
};

// Removes null members of objects at all depths, but keeps nulls in lists, where removal would
// shift the other items. {"a":null,"b":[null,{"c":null}]} becomes {"b":[null,{}]}.
void DropNulls(Json& value) {
    if (value.is_object()) {
        Json kept = Json::object();
        Json::object_t::Container& members = kept.get_ref<Json::object_t&>();
        for (auto& [key, member] : value.get_ref<Json::object_t&>()) {
            if (member.is_null()) continue;
            DropNulls(member);
            members.emplace_back(key, std::move(member));
        }
        value = std::move(kept);
    } else if (value.is_array()) {
        for (Json& item : value) DropNulls(item);
    }
}

// Returns null for bad data, which is logged, and for empty data, which is logged only for assets.
std::unique_ptr<Json> Parse(std::string_view data, DataFormat format, std::string_view source) {
    if (data.empty()) {
        if (format == DataFormat::Scene) LogBad(source, "this file is missing or empty");
        return nullptr;
    }
    const bool binary = format == DataFormat::Bson;
    TreeBuilder builder;
    const Json::input_format_t syntax = binary ? Json::input_format_t::bson : Json::input_format_t::json;
    // A binary document may be followed by the padding of its encryption. Only assets may have comments.
    if (Json::sax_parse(data, &builder, syntax, !binary, format == DataFormat::Scene))
        return std::make_unique<Json>(std::move(builder.Root()));
    // The problem comes from parse_error or from the depth limit in Open.
    LogBad(source, builder.Problem());
    return nullptr;
}

}  // namespace

std::unique_ptr<Json> ParseJson(std::string_view text, std::string_view source) {
    return Parse(text, DataFormat::Json, source);
}

std::unique_ptr<Json> ParseAsset(std::string_view text, std::string_view source) {
    return Parse(text, DataFormat::Scene, source);
}

std::string formats::WriteJson(const void* value, const ValueType& type, JsonStyle style) {
    DataContext context{.type_names = style.type_names};
    Json json;
    Writer out(json, context);
    type.write(value, out);
    if (style.omit_nulls) DropNulls(json);
    // An indentation of -1 puts everything on one line. Invalid UTF-8 is replaced, because the
    // library's default is to throw.
    return json.dump(style.indented ? 4 : -1, ' ', false, Json::error_handler_t::replace);
}

// If parsing fails, the value is untouched. If reading fails later, what was already read into it
// stays.
bool formats::Read(void* value, const ValueType& type, std::string_view data, DataFormat format,
                   std::string_view source) {
    const std::unique_ptr<Json> json = Parse(data, format, source);
    if (!json) return false;
    DataContext context{.format = format, .source = std::string(source)};
    Reader in(*json, context);
    type.read(value, in);
    return !context.broken;
}

// The caller owns the returned object, even if good is false. When parsing fails, good isn't set,
// so the caller must initialize it, as MakeFrom does.
void* formats::Make(const TypeInfo& type, std::string_view data, DataFormat format, std::string_view source,
                    bool& good) {
    const std::unique_ptr<Json> json = Parse(data, format, source);
    if (!json) return nullptr;
    DataContext context{.format = format, .source = std::string(source)};
    Reader in(*json, context);
    void* object = ReadOwned(nullptr, type, in);
    good = !context.broken;
    return object;
}

std::vector<uint8_t> formats::WriteBson(const void* value, const ValueType& type) {
    DataContext context{.format = DataFormat::Bson, .type_names = true};
    Json json;
    Writer out(json, context);
    type.write(value, out);
    if (json.is_array()) {  // a BSON document is always an object
        Json object = Json::object();
        Json::object_t::Container& members = object.get_ref<Json::object_t&>();
        members.reserve(json.size());
        // The positions become the keys: ["x","y"] is written as {"0":"x","1":"y"}.
        for (Json& item : json) members.emplace_back(std::to_string(members.size()), std::move(item));
        json = std::move(object);
    }
    // The library throws, for example, if the root is a single number or text, or if a key
    // contains a zero byte. The caller then gets an empty vector.
    try {
        return Json::to_bson(json);
    } catch (const Json::exception& error) {
        LogBad("", std::string("can't be written as BSON: ") + error.what());
        return {};
    }
}

Json formats::WriteRow(const void* value, const ValueType& type) {
    DataContext context{.format = DataFormat::Row};
    Json json;
    Writer out(json, context);
    type.write(value, out);
    return json;
}

// A null row is refused without a log line. A failed read can leave the value partly changed,
// which is why FromRow reads into a trial object first.
bool formats::ReadRow(void* value, const ValueType& type, const Json& row, std::string_view source) {
    if (row.is_null()) return false;
    DataContext context{.format = DataFormat::Row, .source = std::string(source)};
    Reader in(row, context);
    type.read(value, in);
    return !context.broken;
}

}  // namespace engine

#pragma once
// Reader and Writer: one value in some data file, whatever its form. A type that DESCRIBE can't cover reads and
// writes itself through them, in a Codec (see codec.h). They hide the JSON library, which is slow to compile.

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace engine {

using Json = nlohmann::ordered_json;  // include <nlohmann/json.hpp> to look inside, in a .cpp file only

enum class Form : uint8_t {
    Json,   // text by member name, into a new object
    Merge,  // the same into an object that has values: lists grow, maps take entries in, all else is replaced
    Bson,   // binary, with type names; merges as well, and one fault spoils the whole
    Save,   // as Json, but one fault spoils the whole: who saved over it would lose what could not be read
    Row,    // the database: unsigned ids are texts, and a row that lacks a required entry is not read
    Scene,  // written by people: enumerations by name, unknown fields are reported
};

// What codecs may ask of whoever reads, writes or copies. Scenes find the targets of references with it.
class Resolver {
public:
    virtual ~Resolver() = default;
};

// One run of reading or writing.
struct Exchange {
    Form form = Form::Json;
    std::string source = {};  // the file, for messages
    Resolver* resolver = nullptr;
    bool type_names = false;  // write "$type" into every object and map
    int faults = 0;           // what was reported
    bool broken = false;      // nothing usable came of it
};

// Deeper data is refused: no real file comes near, and the stack must hold it.
inline constexpr int kMaxDepth = 100;

class Reader {
public:
    Reader(const Json& value, Exchange& exchange);
    Reader(const Reader&) = delete;  // a reader points to the one it came from

    bool IsNull() const;
    bool IsNumber() const;
    bool IsText() const;
    bool IsList() const;
    bool IsMap() const;

    // Set the value and answer true, or report the fault and leave it. Numbers, texts and truth values stand in for
    // each other where that loses nothing.
    bool Get(bool& value) const;
    bool Get(int64_t& value, int64_t least, int64_t most) const;
    bool Get(uint64_t& value, uint64_t most) const;
    bool Get(double& value) const;
    bool Get(float& value) const;
    bool Get(std::string& value) const;
    std::string_view Text() const;  // as it stands in the data; empty when it isn't a text

    // The items of a list, the members of a map.
    size_t Size() const;
    std::string_view Key(size_t index) const;
    Reader At(size_t index) const;
    const Json* Find(std::string_view key) const;
    bool Has(std::string_view key) const;  // and it isn't null

    // One log line that names the file and the place in it.
    void Report(std::string_view problem) const;
    std::string Path() const;

    // Whether a list or map keeps what it holds and takes the new items in.
    bool Merges() const { return merges_; }
    Form GetForm() const { return exchange_->form; }
    Exchange& GetExchange() const { return *exchange_; }
    template <class R>
    R* ResolverAs() const {
        return dynamic_cast<R*>(exchange_->resolver);
    }

private:
    friend class TypeInfo;
    Reader(const Json& value, const Reader& parent, size_t index);

    const Json* value_;
    Exchange* exchange_;
    const Reader* parent_ = nullptr;
    size_t index_ = 0;
    bool merges_;
};

class Writer {
public:
    Writer(Json& value, Exchange& exchange) : value_(&value), exchange_(&exchange) {}
    Writer(const Writer&) = delete;

    void Null();
    void Put(bool value);
    void Put(int64_t value);
    void Put(uint64_t value);
    void Put(double value);
    void Put(float value);  // the shortest text that reads back as the same float
    void Put(std::string_view value);
    void Put(const char* value) { Put(std::string_view(value)); }

    // Finish an item before asking for the next one.
    void StartList(size_t size);
    Writer Item();
    void StartMap(size_t size, std::string_view type_name = "Map");
    Writer Member(std::string_view key);

    void Report(std::string_view problem) const;
    int Depth() const { return depth_; }
    Form GetForm() const { return exchange_->form; }
    Exchange& GetExchange() const { return *exchange_; }
    template <class R>
    R* ResolverAs() const {
        return dynamic_cast<R*>(exchange_->resolver);
    }

private:
    Writer(Json& value, const Writer& parent)
        : value_(&value), exchange_(parent.exchange_), depth_(parent.depth_ + 1) {}

    Json* value_;
    Exchange* exchange_;
    int depth_ = 0;
};

}  // namespace engine

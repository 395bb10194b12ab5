#pragma once
// A Reader or Writer stands for one value in a data file, whatever the format of the file. Types that DESCRIBE can't
// handle use them in a Codec (see codec.h). Both classes hide the JSON library, which is slow to compile.

#include <cstdint>
#include <nlohmann/json_fwd.hpp>
#include <string>
#include <string_view>

namespace engine {

using Json = nlohmann::ordered_json;  // include <nlohmann/json.hpp> to look inside, if possible in a .cpp file

enum class DataFormat : uint8_t {
    Json,   // text, into a new object
    Merge,  // text, into an existing object: see MergeJson in formats.h
    Bson,   // binary, with type names; merges, too. A single error makes all of it fail
    Save,   // as Json, but a single error makes all of it fail: saving again would lose what wasn't read
    Row,    // a database row: unsigned numbers are texts. A single error makes all of it fail
    Scene,  // written by people: enumerations by name, unknown fields are reported
};

// Base class for an object that the caller of a read, write or copy can pass to the codecs. In scenes, it finds the
// targets of references.
class Resolver {
public:
    virtual ~Resolver() = default;
};

// The state of one read or write.
struct DataContext {
    DataFormat format = DataFormat::Json;
    std::string source = {};  // the file, for messages
    Resolver* resolver = nullptr;
    bool type_names = false;  // write "$type" into every object and map
    bool complete = false;    // report references that are left out and aren't optional
    int faults = 0;           // number of errors reported
    bool broken = false;      // the result can't be used
};

// Deeper data is refused, because it could overflow the stack. No real file comes near this.
inline constexpr int kMaxDepth = 100;

class Reader {
public:
    Reader(const Json& value, DataContext& context);
    Reader(const Reader&) = delete;  // readers of items point to their parent

    bool IsNull() const;
    bool IsNumber() const;
    bool IsText() const;
    bool IsList() const;
    bool IsMap() const;

    // These set the value and return true; or they report an error, don't change the value and return false. Numbers,
    // texts and truth values are converted, and fractions are rounded for integers. Null empties a text; for the other
    // types it counts as absent: the value doesn't change, and the result is false, without an error.
    bool Get(bool& value) const;
    bool Get(int64_t& value, int64_t least, int64_t most) const;
    bool Get(uint64_t& value, uint64_t most) const;
    bool Get(double& value) const;
    bool Get(float& value) const;
    bool Get(std::string& value) const;
    std::string_view Text() const;  // unconverted; empty if it isn't a text

    // For the items of a list or the members of a map.
    size_t Size() const;
    std::string_view Key(size_t index) const;
    Reader At(size_t index) const;
    const Json* Find(std::string_view key) const;
    bool Has(std::string_view key) const;  // also false if it is null

    // Logs a problem, with the file and the place in it. If this is the root value, or the format is one where a single
    // error makes all of it fail, the result counts as unusable, and no more problems are logged.
    void Report(std::string_view problem) const;
    std::string Path() const;

    // Whether reading a list or map keeps its present items and adds the new ones.
    bool Merges() const { return merges_; }
    DataFormat GetFormat() const { return context_->format; }
    DataContext& GetContext() const { return *context_; }
    template <class R>
    R* ResolverAs() const {
        return dynamic_cast<R*>(context_->resolver);
    }

private:
    friend class TypeInfo;
    Reader(const Json& value, const Reader& parent, size_t index);

    const Json* value_;
    DataContext* context_;
    const Reader* parent_ = nullptr;
    size_t index_ = 0;
    bool merges_;
};

class Writer {
public:
    Writer(Json& value, DataContext& context) : value_(&value), context_(&context) {}
    Writer(const Writer&) = delete;

    void Null();
    void Put(bool value);
    void Put(int64_t value);
    void Put(uint64_t value);
    void Put(double value);
    void Put(float value);  // the shortest text that reads back as the same float
    void Put(std::string_view value);
    void Put(const char* value) { Put(std::string_view(value)); }

    // Finish an item or member before asking for the next one, which may move it in memory.
    void StartList(size_t size);
    Writer Item();
    void StartMap(size_t size, std::string_view type_name = "Map");
    Writer Member(std::string_view key);

    void Report(std::string_view problem) const;
    int Depth() const { return depth_; }
    DataFormat GetFormat() const { return context_->format; }
    DataContext& GetContext() const { return *context_; }
    template <class R>
    R* ResolverAs() const {
        return dynamic_cast<R*>(context_->resolver);
    }

private:
    Writer(Json& value, const Writer& parent) : value_(&value), context_(parent.context_), depth_(parent.depth_ + 1) {}

    Json* value_;
    DataContext* context_;
    int depth_ = 0;
};

}  // namespace engine

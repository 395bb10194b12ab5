#pragma once
// The words after a command of the console. If one is invalid, or missing without a default value, the functions throw
// an exception, whose text is shown to the developer.

#include <string>
#include <vector>

#include "engine/base/text.h"
#include "engine/core/expected_failure.h"
#include "engine/data/enums.h"

namespace game {

class ConsoleWords {
public:
    explicit ConsoleWords(std::vector<std::string> words) : words_(std::move(words)) {}

    size_t Count() const { return words_.size(); }
    const std::string& Text(size_t place) const {
        if (place >= words_.size()) throw engine::ExpectedFailure("A word is missing.");
        return words_[place];
    }
    std::string Text(size_t place, std::string otherwise) const { return Has(place) ? words_[place] : otherwise; }

    int Number(size_t place) const {
        const std::optional<int> number = engine::ParseNumber<int>(Text(place));
        if (!number) throw engine::ExpectedFailure("'" + words_[place] + "' isn't a whole number.");
        return *number;
    }
    int Number(size_t place, int otherwise) const { return Has(place) ? Number(place) : otherwise; }
    // Returns the ID of a record in the catalogue. Many of these IDs are too large for an int.
    unsigned PID(size_t place) const {
        const std::optional<unsigned> pid = engine::ParseNumber<unsigned>(Text(place));
        if (!pid) throw engine::ExpectedFailure("'" + words_[place] + "' isn't a PID.");
        return *pid;
    }

    bool Is(size_t place, std::string_view word) const {
        return Has(place) && engine::ToLower(words_[place]) == engine::ToLower(word);
    }

    // Returns the member of an enumeration with this name, in upper or lower case.
    template <class E>
    E One(size_t place) const {
        const std::string word = engine::ToLower(Text(place));
        std::string all;
        for (const E value : engine::EnumValues<E>()) {
            if (engine::ToLower(engine::EnumName(value)) == word) return value;
            all += " " + std::string(engine::EnumName(value));
        }
        throw engine::ExpectedFailure("'" + words_[place] + "' isn't one of:" + all);
    }

private:
    bool Has(size_t place) const { return place < words_.size(); }

    std::vector<std::string> words_;
};

}  // namespace game

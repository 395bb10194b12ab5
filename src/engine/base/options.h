#pragma once
// Reads the options on a command line: while (words.Next()) if (words.Is("--rounds N")) rounds = words.Number();

#include "engine/base/date.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"

namespace engine {

class OptionReader {
public:
    explicit OptionReader(const std::vector<std::string>& words) : words_(words) {}

    // Goes to the next option. Returns false at the end, and when something is wrong: then Fault() says what.
    bool Next() {
        if (!is_known_) fault_ = "Unknown option '" + word_ + "'" + DidYouMean(word_, names_);
        if (!fault_.empty() || next_ == words_.size()) return false;
        word_ = words_[next_++];
        usage_.clear();
        is_known_ = false;
        return true;
    }
    const std::string& Fault() const { return fault_; }

    bool Is(const std::string& usage) {
        names_.push_back(usage.substr(0, usage.find(' ')));
        if (word_ != names_.back()) return false;
        usage_ = usage + ": ";
        return is_known_ = true;
    }
    // Returns whether this is a value without an option. Ask this last.
    bool IsValue() {
        if (is_known_ || word_.empty() || word_.starts_with('-')) return false;
        --next_;
        return is_known_ = true;
    }

    // These return the next value, or anything if it is missing or wrong.
    std::string Text() {
        // Otherwise "--data --headless" would create a folder called "--headless".
        if (next_ < words_.size() && !words_[next_].empty() && !words_[next_].starts_with("--")) return words_[next_++];
        fault_ = usage_ + "the value is missing";
        return "";
    }
    int Number(int least = 1) {
        const int number = ParseNumber<int>(Text()).value_or(least - 1);
        if (number < least) Refuse("isn't a whole number of at least " + ToText(least));
        return number;
    }
    double Positive() {
        const double number = ParseNumber<double>(Text()).value_or(0);
        if (number <= 0) Refuse("isn't a number above 0");
        return number;
    }
    DateTime Date() {
        const auto date = ParseDate(Text(), Zone::Utc);
        if (!date) Refuse("isn't a date; expected for example 2027-01-04T23:59");
        return date.value_or(DateTime());
    }
    // Says what is wrong with the value that was returned last, e.g. "isn't a number".
    void Refuse(const std::string& reason) {
        if (fault_.empty()) fault_ = usage_ + "'" + words_[next_ - 1] + "' " + reason;
    }

private:
    std::vector<std::string> words_, names_;
    size_t next_ = 0;  // index of the next word
    std::string word_, usage_, fault_;
    bool is_known_ = true;
};

}  // namespace engine

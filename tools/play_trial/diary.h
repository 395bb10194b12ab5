#pragma once
// What somebody who lives with the game meets in it, what he earns, spends and waits for. It is kept in a file, and
// outlives him being killed.
//
//   Diary diary(folder);
//   diary.Look();                         // each frame: it hears and sees what there is
//   diary.Count("away on a weekday");     // whatever else is worth a word
//   diary.EndEvening(day, is_sunday);     // on Sundays he writes how he fares; what he has reached, each evening

#include <map>
#include <string>
#include <vector>

#include "engine/core/event.h"

namespace game {
class Stats;
class Dispatcher;
class TutorialSystem;
}  // namespace game

namespace trial {

std::map<std::string, int> CountPossessions();  // by the names that players know

class Diary {
public:
    explicit Diary(std::string folder);

    void Look();
    void ReadTexts();  // of the screen: nobody should read the id of one
    void Count(const std::string& what, long by = 1) { counts_[what].total += by; }
    void Note(const std::string& what, long value) { counts_[what].total = value; }
    long Total(const std::string& what) const;
    bool Has(const std::string& what) const { return counts_.contains(what); }
    void EndEvening(int day, bool ends_week);
    void Save() const;

    struct Counted {
        long total = 0, before_this_week = 0;
    };
    using Counts = std::map<std::string, Counted>;
    static Counts Read(const std::string& folder);
    static std::string Page(const std::string& folder);  // his weeks

private:
    long ThisWeek(const std::string& what) const;
    std::string ThisWeekOf(const std::string& prefix) const;
    void Listen();
    void ReadPurse();
    void ReadPost();
    void LookForWishes();
    void LookForGoals(int day, bool ends_week);
    void WriteWeek(int day);
    void ListWhatThereIs();

    std::string folder_;
    Counts counts_;
    std::map<std::string, int> purse_;  // when it was last read
    const void* heard_[3] = {};
    double read_at_ = 0;
    engine::Guard ears_;
};

}  // namespace trial

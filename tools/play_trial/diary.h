#pragma once
// Records what a player meets in the game, and what they earn, spend and wait for. It is stored in a file when an
// evening begins or ends, and before the trial kills the game. The player's next process continues it.
//
//   Diary diary(folder);
//   diary.Look();                         // call it in each frame
//   diary.Count("away on a weekday");     // anything else that is worth counting
//   diary.EndEvening(day, ends_week);     // notes completed goals; at the end of a week also a summary

#include <map>
#include <string>
#include <vector>

#include "engine/core/event.h"

namespace trial {

std::map<std::string, int> CountPossessions();  // by the names that players know

class Diary {
public:
    explicit Diary(std::string folder);

    void Look();
    void ReadTexts();  // notes texts on the screen that contain an ID, or a placeholder without a value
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
    static std::string Page(const std::string& folder);  // the summaries of all weeks

private:
    long ThisWeek(const std::string& what) const;
    std::string ThisWeekOf(const std::string& prefix) const;
    void Listen();
    void ReadPurse();
    void ReadPost();
    void NoteLacks();
    void LookForGoals(int day, bool ends_week);
    void WriteWeek(int day);
    void ListWhatThereIs();

    std::string folder_;
    Counts counts_;
    std::map<std::string, int> purse_;  // possessions when they were last read
    const void* heard_[3] = {};
    double read_at_ = 0;
    engine::SubscriptionOwner subscriptions_;
};

}  // namespace trial

#pragma once
// The kinds of rules for members of records. Each function makes one for the table in rules.cpp.

#include <functional>

#include "engine/data/enums.h"
#include "rules.h"

namespace builder {

// One value of a member; of a list, each by itself.
struct Member {
    const Json& value;
    const Json& record;  // that has the member
    const std::string& file;
    const std::string& place;
    const Names& names;

    std::string Text() const;  // also of a number
    void Refuse(const std::string& problem) const { Report(file, place, problem); }
};
using Rule = std::function<void(const Member& member)>;

Rule Anything();

// From the least to the most, both included. Also of numbers in a text: "50|100" or "1,2,3".
Rule Number(double least, double most);

// "2027-01-04T00:00:00Z", and later than what another member says when it is named.
Rule Date(std::string later_than = "");

// A member of an enumeration, or several: "AmbRndDrops|AmbRndRocks".
Rule Choice(std::vector<std::string_view> words);
template <class E>
Rule MemberOf() {
    return Choice(engine::EnumOf<E>().Names());
}
Rule KindOfReward();  // "SoftCurrency" and its kin
Rule KindOfGoods();   // the same, beside the number of the item where there are several of the kind

// Of the older loot tables: what an entry is, and which item that is.
Rule KindOfEntry();
Rule ItemOfEntry();

// What is in other files. Several names have bars between them.
Rule TextId();
Rule LootTable();
Rule BlockTable();
Rule Block();  // or the template of something else that falls
Rule FixedBlocks();
Rule FriendlingTable();
Rule RowOf(std::string_view file);
Rule MainBattle();                     // by its number
Rule Picture(std::string atlas = "");  // in which it is looked for when it doesn't say so
Rule Template();                       // of the game, or of a bundle
Rule Scene();
Rule Bundle();       // or several, with commas between them
Rule Color();        // "0xFFE08A"
Rule Body();         // who is painted: "dame_larkspur"
Rule Speaker();      // by his InterfaceID
Rule BodyInWords();  // "fur #c88a4a, ears round"
Rule Screen();       // "Map"

Rule Touchable();          // what a lesson leaves free: "ChooseTeam|Drag"
Rule Moment();             // of a lesson: for moments that are about a screen, which one
Rule Rivals();             // "Common,Fire,5", a line for each: rarity, element and level
Rule Wishes();             // of a notice: "Element,Fire,2|Level,5,2"
Rule Details();            // of what is counted: "Element|Fire|Tier|Hard"
Rule Rewards();            // "SoftCurrency,100|Egg,1,601096407"
Rule MonthsRewards();      // the same, where {0} is the month's creature or its stone
Rule ContainerOfReward();  // whichever of the two its RewardType says

}  // namespace builder

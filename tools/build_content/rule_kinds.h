#pragma once
// The kinds of rules for members of records. Each function returns a rule for the table in rules.cpp. The comments say
// what such a rule accepts.

#include <functional>

#include "engine/data/enums.h"
#include "rules.h"

namespace builder {

// One value of a member. The values of a list are checked one by one.
struct Member {
    const Json& value;
    const Json& record;  // the record that has the member
    const std::string& file;
    const std::string& place;
    const Names& names;

    std::string Text() const;  // also works for numbers
    void Refuse(const std::string& problem) const { Report(file, place, problem); }
};
using Rule = std::function<void(const Member& member)>;

Rule Anything();

// A number in this range, including both ends. Also checks several numbers in a text: "50|100" or "1,2,3".
Rule Number(double least, double most);

// A date such as "2027-01-04T00:00:00Z". If another member is named, the date must be later than that one.
Rule Date(std::string later_than = "");

// A member of an enumeration, or several: "AmbRndDrops|AmbRndRocks".
Rule Choice(std::vector<std::string_view> words);
template <class E>
Rule MemberOf() {
    return Choice(engine::EnumOf<E>().Names());
}
Rule KindOfReward();  // "SoftCurrency" and the like
Rule KindOfGoods();   // a kind of reward; if there are several items of this kind, ObjectID must say which one

// For the older loot tables: what an entry is, and which item it stands for.
Rule KindOfEntry();
Rule ItemOfEntry();

// Names from other files. Where several names are possible, bars separate them, except for bundles.
Rule TextId();
Rule LootTable();
Rule BlockTable();
Rule Block();  // or the template of another object that falls
Rule FixedBlocks();
Rule FriendlingTable();
Rule RowOf(std::string_view file);
Rule MainBattle();                     // by its number
Rule Picture(std::string atlas = "");  // in this atlas; without one, the name must be "atlas/picture"
Rule Template();                       // of the game, or of a bundle
Rule Scene();
Rule Bundle();       // or several, with commas between them
Rule Color();        // "0xFFE08A"
Rule Body();         // a creature or person that is painted: "dame_larkspur"
Rule Speaker();      // by InterfaceID
Rule BodyInWords();  // "fur #c88a4a, ears round"
Rule Screen();       // "Map"

Rule Touchable();          // what a lesson lets the player touch: "ChooseTeam|Drag"
Rule Moment();             // what a lesson waits for; only names of screens and columns are checked
Rule Rivals();             // rarity, element and level, one rival per line: "Common,Fire,5"
Rule Criteria();           // what a notice asks for: "Element,Fire,2|Level,5,2"
Rule Details();            // pairs that limit what is counted: "Element|Fire|Tier|Hard"
Rule Rewards();            // "SoftCurrency,100|Egg,1,601096407"
Rule MonthsRewards();      // like Rewards(), but {0} stands for the month's creature or its stone
Rule ContainerOfReward();  // a loot table or rewards, as RewardType in the same record says

}  // namespace builder

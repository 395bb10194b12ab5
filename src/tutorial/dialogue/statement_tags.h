#pragma once
// The tags that a line of dialogue can have, in the order in which they are looked for: the first one that a piece of
// text contains says which action it is.

#include <memory>
#include <span>
#include <string_view>
#include <vector>

namespace game {

class StatementActionBase;
class StatementBase;

struct StatementTag {
    std::string_view text;    // "<wait="
    std::string_view action;  // "WaitAction"
};

std::span<const StatementTag> GameTags();  // what only this game has ...
std::span<const StatementTag> BaseTags();  // ... and what any conversation needs

// The tags of a text, and what is between them: that can be empty. Together they are the text again.
std::vector<std::string_view> CutAtTags(std::string_view text);

const StatementTag* FindTag(std::span<const StatementTag> tags, std::string_view piece);  // null: none of them
// Null, and an error in the log, when there is no such action.
std::unique_ptr<StatementActionBase> MakeAction(const StatementTag& tag, StatementBase* statement,
                                                std::string_view piece);

}  // namespace game

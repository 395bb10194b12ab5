#pragma once
// The tags in the text of a statement that become actions. Their order matters: a piece of text becomes the action of
// the first tag that it contains.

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

std::span<const StatementTag> GameTags();  // specific to this game; checked first
std::span<const StatementTag> BaseTags();  // useful in any dialogue

// Cuts a text into its tags and the parts between them, which can be empty. Joined, the pieces are the text again.
std::vector<std::string_view> CutAtTags(std::string_view text);

const StatementTag* FindTag(std::span<const StatementTag> tags, std::string_view piece);  // null: none
// Returns null, and logs a warning, if there is no such action.
std::unique_ptr<StatementActionBase> MakeAction(const StatementTag& tag, StatementBase* statement,
                                                std::string_view piece);

}  // namespace game

#pragma once
// What happens beside the words of a conversation: the camera goes elsewhere, somebody leaves, a battle begins. A line
// says it in a tag, as "<change_path=2>", and runs its actions one after the other.

#include <string_view>

#include "engine/core/task.h"

namespace game {

class StatementBase;

class StatementActionBase {
public:
    explicit StatementActionBase(StatementBase* statement) : OwningStatement(statement) {}
    virtual ~StatementActionBase() = default;

    virtual engine::Routine PerformAction() = 0;

    StatementBase* const OwningStatement;
    bool Skip = false;
};

namespace ActionUtilities {

// What stands between the first "=" and the next ">"; the other one where that is nothing.
constexpr std::string_view ActionStringToString(std::string_view action, std::string_view otherwise) {
    const size_t start = action.find('=') + 1, end = start ? action.find('>', start) : 0;
    const std::string_view text = action.substr(start, end == action.npos ? 0 : end - start);
    return text.empty() ? otherwise : text;
}

}  // namespace ActionUtilities
}  // namespace game

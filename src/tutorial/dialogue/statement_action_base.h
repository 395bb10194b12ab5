#pragma once
// One step of a statement: it types text, moves the camera, highlights a button, or starts a battle. Most actions are
// written as a tag in the text of the statement, such as "<change_path=2>".
//
//   class HideObjectAction final : public StatementActionBase {
//       HideObjectAction(StatementBase* statement, std::string_view tag);    // or without the tag
//       engine::Routine PerformAction() override;                            // the dialogue continues when this ends
//   };
//   STATEMENT_ACTIONS(HideObjectAction)                                      // in its .cpp
//
// The table in statement_tags.cpp says which tag creates which action.

#include <concepts>
#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/task.h"
#include "engine/data/each.h"
#include "engine/data/enums.h"

namespace game {

class StatementBase;

class StatementActionBase {
public:
    explicit StatementActionBase(StatementBase* statement) : OwningStatement(statement) {}
    virtual ~StatementActionBase() = default;

    // Runs on the DialogueSystem. If the player skips the whole dialogue, this is stopped.
    virtual engine::Routine PerformAction() = 0;

    StatementBase* const OwningStatement;
    bool Skip = false;  // don't make the player wait, for example because they have skipped ahead
};

// Functions that read the parameter of a tag: the text between the first "=" and the next ">".
namespace ActionUtilities {

constexpr std::string_view ActionStringToString(std::string_view tag, std::string_view otherwise) {
    const size_t start = tag.find('=') + 1, end = start ? tag.find('>', start) : 0;
    const std::string_view text = tag.substr(start, end == tag.npos ? 0 : end - start);
    return text.empty() ? otherwise : text;
}
float ActionStringToFloat(std::string_view tag, float otherwise);  // "0.5f" is 0.5
int ActionStringToInt(std::string_view tag, int otherwise);
uint32_t ActionStringToUInt(std::string_view tag, uint32_t otherwise);
uint64_t ActionStringToULong(std::string_view tag, uint64_t otherwise);
bool ActionStringToBool(std::string_view tag);
std::vector<std::string> ActionStringToList(std::string_view tag);  // "a|b||c" has three parts: empty ones are left out

template <class E>
E ActionStringToEnum(std::string_view tag, E otherwise) {
    return engine::ParseEnum(ActionStringToString(tag, ""), otherwise);
}

}  // namespace ActionUtilities

// ---- Creating actions by name ----

using StatementActionMaker = std::unique_ptr<StatementActionBase> (*)(StatementBase* statement, std::string_view tag);

struct StatementActionKind {
    StatementActionKind(std::string_view name, StatementActionMaker make);
};

template <class T>
std::unique_ptr<StatementActionBase> MakeStatementAction(StatementBase* statement, std::string_view tag) {
    if constexpr (std::constructible_from<T, StatementBase*, std::string_view>)
        return std::make_unique<T>(statement, tag);
    else
        return std::make_unique<T>(statement);
}

#define STATEMENT_ACTION_KIND(Type) {#Type, &::game::MakeStatementAction<Type>},
#define STATEMENT_ACTIONS(...)                                             \
    [[maybe_unused]] static const ::game::StatementActionKind ENGINE_JOIN( \
        kStatementActionKinds, __COUNTER__)[] = {ENGINE_EACH(STATEMENT_ACTION_KIND, __VA_ARGS__)};

}  // namespace game

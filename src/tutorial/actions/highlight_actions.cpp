/*
 * Finds objects on the screen by name, lights them up or puts them out, and sets which ones the
 * player may touch. The constructors take a tag apart with Parts, and the objects are looked up
 * only when the action runs, since they may appear later. Lights mostly go on through
 * Spotlight::Highlight and off through EndHighlight. Creatures are found by names such as
 * "Monster17", where the number is an individual's MUID in some actions and a PID in others.
 */
#include "tutorial/actions/highlight_actions.h"

#include <algorithm>

#include "board/core/drop_column_container.h"
#include "combat/system/combat_system_base.h"
#include "content/util/extension_methods.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_data.h"
#include "data/records/user_currency_data.h"
#include "engine/base/text.h"
#include "engine/ui/button.h"
#include "navigation/state_manager.h"
#include "teams/team_panels.h"
#include "tutorial/actions/patience.h"
#include "tutorial/dialogue/spotlight.h"
#include "tutorial/tutorial_system.h"
#include "ui/controls/small_controls.h"

namespace game {

STATEMENT_ACTIONS(HighlightAction, HighlightActionViaMonsterTID, HighlightActionViaTokenAmount,
                  EnableButtonIfTokenAmount, HighlightColumnAction, HighlightFirstMonsterAction,
                  HighlightRightofMonsterAction, PermitAllMonsterInputAction)

namespace {

using engine::Object;
using engine::Ref;

// The parts of a tag's parameter, by position.
class Parts {
public:
    // A tag may leave out its last parts: Text gives an empty string for them instead of reading
    // past the end.
    explicit Parts(std::string_view tag) : parts_(ActionUtilities::ActionStringToList(tag)) {}

    std::string Text(size_t place) const { return place < parts_.size() ? parts_[place] : ""; }
    // Callers pass the member's present value as the alternative, so a missing or unreadable part
    // keeps the default.
    bool Flag(size_t place, bool otherwise) const { return engine::ParseBool(Text(place)).value_or(otherwise); }
    std::vector<int> Numbers(size_t place) const { return ExtensionMethods::SplitToInts(Text(place), ','); }
    // For the part "12,30", index 0 gives 12, index 1 gives 30 and index 2 gives 0.
    int Number(size_t place, size_t index) const {
        const std::vector<int> numbers = Numbers(place);
        return index < numbers.size() ? numbers[index] : 0;
    }

private:
    std::vector<std::string> parts_;
};

// Returns null if the object doesn't appear in time, or if the player has seen all results of the battle. Otherwise
// waits one more frame, so that the object's content is filled in.
engine::Task<Ref<Object>> WaitForObject(std::string name) {
    Ref<Object> found;
    // While the player plays on in a battle, there is no time limit: they may have to finish something else first. Once
    // they have seen all results, the object won't appear any more.
    const auto is_over = [] { return !CombatSystemBase::IsNull() && CombatSystemBase::Instance()->IsResultSeen; };
    co_await engine::Until([&] { return Object::Find(name) || is_over() || !TutorialSystem::IsPlayingOn(); });
    if (is_over()) co_return found;
    // If the first wait ended because the object is there, this is true at once and only stores
    // it. If it ended because the player isn't playing on, the search continues here with a limit.
    co_await UntilOrWarn([&] { return (found = Object::Find(name)).Get() != nullptr; }, "the object " + name);
    co_await engine::NextFrame();
    co_return found;
}

// Without waiting, the result is whatever exists at this moment, which may be null.
engine::Task<Ref<Object>> FindOrWait(std::string name, bool waits) {
    if (waits) co_return co_await WaitForObject(name);
    co_return Ref<Object>(Object::Find(name));
}

// Includes objects that another screen hides by now: otherwise they would still be highlighted when that closes.
void EndHighlight(std::string_view name) {
    // Climbs from each light through its parents, starting with the light's own object. So lights
    // at any depth below the name go out, and if several objects share the name, all of theirs do.
    for (const HighlightComponent* light : Object::FindAll<HighlightComponent>(true))
        for (const Object* object = light->GetObject(); object; object = object->Parent())
            if (object->Name() == name) light->GetObject()->SetActive(false);
}

const PIDCounts& Tokens() {
    return DataLayer::Instance()->UserCurrencyData->MonsterTokens;
}

// Null on other screens, so that the actions for the team do nothing there.
TeamPanel* ShownTeam() {
    return StateManager::IsState<State::MonsterCollection>() ? Object::FindFirst<TeamPanel>() : nullptr;
}

// The light alone wouldn't let the player touch the place, so the name of its button is permitted
// as well. A place without a button is only lit.
void OfferPlace(const TeamMemberPanel& place) {
    if (place.Button) TutorialSystem::Instance()->InjectPermittedObjects(place.Button->Name());
    Spotlight::Highlight(place.GetObject(), true);
}

}  // namespace

HighlightAction::HighlightAction(StatementBase* statement, std::string_view tag) : StatementActionBase(statement) {
    const Parts parts(tag);
    ObjectName = parts.Text(0);
    Highlight = parts.Flag(1, Highlight);
    WaitIfNotFound = parts.Flag(2, WaitIfNotFound);
    AllowWaitForUnhighlight = parts.Flag(3, AllowWaitForUnhighlight);
}

engine::Routine HighlightAction::PerformAction() {
    // Waits only if WaitIfNotFound is set and the light is to go on, or AllowWaitForUnhighlight is
    // set too. When turning off, the object found isn't used, because EndHighlight searches for
    // the lights itself.
    const Ref<Object> object =
        co_await FindOrWait(ObjectName, (Highlight || AllowWaitForUnhighlight) && WaitIfNotFound);
    if (!Highlight) co_return EndHighlight(ObjectName);
    if (object) Spotlight::Highlight(object.Get(), true);
}

HighlightActionViaMonsterTID::HighlightActionViaMonsterTID(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement) {
    const Parts parts(tag);
    TIDs = parts.Numbers(0);
    Highlight = parts.Flag(1, Highlight);
}

engine::Routine HighlightActionViaMonsterTID::PerformAction() {
    const TeamData& teams = DataLayer::Instance()->UserGameData->UserTeamData;
    std::vector<int> wanted;
    for (const int species : TIDs) {
        const auto monster = MonsterCollection::Instance()->GetFirstMonsterWithTID(unsigned(species));
        // A negative index means that the creature isn't in the current team. Only such creatures
        // are lit, but turning off includes members of the team, as the player may have added the
        // lit creature since.
        const bool is_waiting = monster && teams.MonsterIndexInTeam(monster->MUID, teams.CurrentTeamIndex) < 0;
        if (monster && (is_waiting || !Highlight)) wanted.push_back(monster->MUID);
    }
    const auto name_of = [](int id) { return "Monster" + engine::ToText(id); };
    if (!Highlight)
        for (const int id : wanted) EndHighlight(name_of(id));
    // Without a candidate, waiting could only run into the warning.
    if (!Highlight || wanted.empty()) co_return;
    Ref<Object> found;
    // Takes the first creature that is on the screen, in the order of the tag, and keeps it on
    // later calls. One that isn't shown doesn't block those after it.
    const auto find = [&] {
        for (const int id : wanted)
            if (!found) found = Object::Find(name_of(id));
        return bool(found);
    };
    co_await UntilOrWarn(find, "the creature to highlight");
    co_await engine::NextFrame();
    // Checked again, because the object may have gone during the extra frame.
    if (found) Spotlight::Highlight(found.Get(), true);
}

HighlightActionViaTokenAmount::HighlightActionViaTokenAmount(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement) {
    const Parts parts(tag);
    PID = parts.Number(0, 0);
    Amount = parts.Number(0, 1);
    Highlight = parts.Flag(1, Highlight);
}

engine::Routine HighlightActionViaTokenAmount::PerformAction() {
    // The amount is a condition for turning the light off as well as on.
    if (!HasCount(Tokens(), unsigned(PID), Amount)) co_return;
    const std::string name = "Monster" + engine::ToText(PID);
    if (!Highlight) co_return EndHighlight(name);
    if (const Ref<Object> object = co_await WaitForObject(name)) Spotlight::Highlight(object.Get(), true);
}

EnableButtonIfTokenAmount::EnableButtonIfTokenAmount(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement) {
    const Parts parts(tag);
    PID = parts.Number(0, 0);
    Amount = parts.Number(0, 1);
    ToSet = parts.Flag(1, ToSet);
}

engine::Routine EnableButtonIfTokenAmount::PerformAction() {
    // Too few tokens reverse ToSet. With Amount 10 and ToSet true, 12 tokens enable the buttons
    // and 7 disable them; with ToSet false, 12 disable them and 7 enable them. The tokens are
    // counted before the wait, so a change during it has no effect.
    const bool has_too_few = GetCount(Tokens(), unsigned(PID)) < Amount;
    // Only enabling waits for the object. Disabling does nothing if it isn't there yet.
    const Ref<Object> object = co_await FindOrWait("Monster" + engine::ToText(PID), ToSet);
    if (!object) co_return;
    // This includes a button on the object itself, as in the register of all species.
    for (engine::Button* button : object->GetAllInChildren<engine::Button>(true))
        button->SetInteractable(has_too_few != ToSet);
}

HighlightColumnAction::HighlightColumnAction(StatementBase* statement, std::string_view tag)
    : StatementActionBase(statement) {
    const Parts parts(tag);
    ColumnName = parts.Text(0);
    Show = parts.Flag(1, Show);
}

engine::Routine HighlightColumnAction::PerformAction() {
    const Object* object = Object::Find(ColumnName);
    const auto* column = object ? object->Get<DropColumnContainer>() : nullptr;
    // Doesn't wait: if the column isn't on the board now, the action has no effect.
    if (!column || !column->TutorialHighlight) co_return;
    column->TutorialHighlight->SetActive(Show);
    co_await engine::NextFrame();
}

engine::Routine HighlightFirstMonsterAction::PerformAction() {
    const TeamPanel* team = ShownTeam();
    // The list may be empty and a place may be null, and then nothing is lit or permitted.
    if (team && !team->TeamMemberPanels.empty() && team->TeamMemberPanels[0]) OfferPlace(*team->TeamMemberPanels[0]);
    co_return;
}

engine::Routine HighlightRightofMonsterAction::PerformAction() {
    const TeamPanel* team = ShownTeam();
    // Relies on the order of ElementType: values before Light or after Inert match no creature.
    const bool is_real = Element >= ElementType::Light && Element <= ElementType::Inert;
    if (!team || !is_real) co_return;
    const auto& places = team->TeamMemberPanels;
    const auto found = std::ranges::find_if(places, [this](const Ref<TeamMemberPanel>& place) {
        return place && place->MemberMonsterData && place->MemberMonsterData->Element == Element;
    });
    if (found == places.end()) co_return;
    // The last place is followed by the first: of 5 places, index 4 leads to (4 + 1) % 5 = 0. The
    // list can't be empty here, since a creature was found in it.
    const Ref<TeamMemberPanel>& next = places[size_t(found - places.begin() + 1) % places.size()];
    if (next) OfferPlace(*next);
}

engine::Routine PermitAllMonsterInputAction::PerformAction() {
    std::string names;
    // Builds one list for a single call. The ids 3 and 8 give "Monster3Button|Monster8Button|",
    // with a separator after the last name too.
    for (const auto& [id, monster] : DataLayer::Instance()->PlayerMonsterInitData)
        names += "Monster" + engine::ToText(id) + "Button|";
    TutorialSystem::Instance()->InjectPermittedObjects(names);
    co_return;
}

}  // namespace game

/*
 * Turns the tags in dialogue text into actions. CutAtTags splits a text into plain parts and tags,
 * FindTag picks the table entry that a piece contains, and MakeAction uses the entry's action name
 * to look up a maker. Makers enter their names in one shared map through StatementActionKind, so a
 * kind must be constructed before its tag is met. The ActionUtilities functions at the end read
 * the value inside a tag and fall back on a default when it can't be read.
 */
#include "tutorial/dialogue/statement_tags.h"

#include <algorithm>
#include <map>

#include "content/util/extension_methods.h"
#include "engine/base/log.h"
#include "engine/base/text.h"
#include "tutorial/dialogue/statement_action_base.h"

namespace game {

namespace {

// An entry that ends in "=" leaves room for a value, while one that ends in ">" has to match the
// whole tag. The second string is a key into Makers(), so its spelling must equal the name that
// the action registers; a mismatch shows only when the tag is met.
constexpr StatementTag kGameTags[] = {
    {"<emotion=", "ChangeEmotionAction"},
    {"<cinematic_next>", "CinematicNextAction"},
    {"<column=", "HighlightColumnAction"},
    {"<battle=", "StartBattleAction"},
    {"<shopsection=", "ShopSectionAction"},
    {"<mf=", "MonsterFilterAction"},
    {"<ms=", "MonsterSortAction"},
    {"<mon_fillspecial=", "MonsterSpecialAction"},
    {"<mon_damage=", "MonsterDamageAction"},
    {"<protag_special>", "ProtagonistSpecialAction"},
    {"<pam>", "PermitAllMonsterInputAction"},
    {"<queuegenderselect>", "QueueGenderSelectAction"},
    {"<queuemonsterselect>", "QueueMonsterSelectAction"},
    {"<queuefactionselect>", "QueueFactionSelectAction"},
    {"<clear_team>", "ClearTeamAction"},
    {"<join=", "JoinTeamAction"},
    {"<leave_battle=", "LeaveBattleAction"},
    {"<wait4nodes>", "WaitForNodePassAction"},
    {"<waitstate=", "WaitForStateAction"},
    {"<wait4teammonsterload>", "WaitForTeamMonsterLoadAction"},
    {"<show_additional_content>", "ShowAdditionalContentAction"},
    {"<hidetabs>", "HideTabsAction"},
    {"<track=", "TrackingAction"},
    {"<tag=", "MonsterTagAction"},
    {"<levelup_preset=", "LevelUpPresetAction"},
    {"<hub_cam=", "HubCameraAction"},
    {"<nav=", "SetNavBarActiveForPostDialogueAction"},
    {"<hide_object=", "HideObjectAction"},
    {"<g=", "GenderedTextAction"},
    {"<show_element_guide>", "ShowElementGuideAction"},
    {"<hl_right_of_team_monster=", "HighlightRightofMonsterAction"},
    {"<hl_first_team_monster>", "HighlightFirstMonsterAction"},
    {"<unlock_pending_node=", "UnlockPendingNodeAction"},
    {"<set_unlock_pending_node=", "SetUnlockPendingNodeAction"},
    {"<reset_gacha_time=", "ResetGachaTimeAction"},
    {"<show_navbarview=", "ShowNavBarViewAction"},
    {"<give_gachaticket=", "EnsureGachaTicketAvailableAction"},
    {"<queue_hatch_exit_state=", "QueueHatchExitStateAction"},
    {"<show_notification_popup>", "ShowNotificationPopupAction"},
};

// Some tags share an action, such as <sound_start= and <sound_stop=. The maker is handed the piece
// of text but not the entry, so only the text tells such tags apart.
constexpr StatementTag kBaseTags[] = {
    {"<create>", "CreateStatementBoxAction"},
    {"<speed=", "SpeedTextAction"},
    {"<wait=", "WaitAction"},
    {"<shake>", "ShakeAction"},
    {"<input>", "WaitForInputAction"},
    {"<ps=", "TutorialPhaseStartAction"},
    {"<pc=", "TutorialPhaseCompleteAction"},
    {"<pw=", "TutorialPhaseWaitAction"},
    {"<psw=", "TutorialPhaseStartAndWaitAction"},
    {"<tut_complete>", "TutorialCompleteAction"},
    {"<tut_end>", "TutorialCompleteAction"},
    {"<flag_complete>", "TutorialFlagCompleteAction"},
    {"<flag_complete_other=", "TutorialFlagCompleteOtherAction"},
    {"<show>", "ShowStatementBoxAction"},
    {"<hide>", "HideStatementBoxAction"},
    {"<state=", "ChangeStateAction"},
    {"<hl=", "HighlightAction"},
    {"<hlvtid=", "HighlightActionViaMonsterTID"},
    {"<hlvta=", "HighlightActionViaTokenAmount"},
    {"<ebita=", "EnableButtonIfTokenAmount"},
    {"<ssp=", "SetScrollPositionAction"},
    {"<sound=", "SoundAction"},
    {"<sound_start=", "SoundLoopAction"},
    {"<sound_stop=", "SoundLoopAction"},
    {"<trans_in>", "TransitionAction"},
    {"<trans_out>", "TransitionAction"},
    {"<change_path=", "ChangePathAction"},
    {"<map_reset_node>", "ResetMapNodeAction"},
    {"<allow_input>", "AllowInputAction"},
    {"<goto_battleselect=", "GoToBattleSelectAction"},
    {"<goto_node=", "GoToNodeAction"},
    {"<queue_tut=", "QueueTutorialAction"},
    {"<new_page>", "NewPageAction"},
};

// A tag is "<", at least one character and the next ">", all in one line.
size_t FindTagEnd(std::string_view text, size_t start) {
    // Searching from start + 2 keeps "<>" from being a tag. On the last line line_end is npos, the
    // largest size_t, so the comparison lets any ">" through. For "<a>" at 0, end is 2 and the
    // result is 3, one past the tag.
    const size_t line_end = text.find('\n', start), end = text.find('>', start + 2);
    return end == text.npos || end > line_end ? text.npos : end + 1;
}

// The map is built on the first call, so a kind constructed during static initialisation in
// another file finds it ready, whatever the order of the files.
std::map<std::string_view, StatementActionMaker>& Makers() {
    static std::map<std::string_view, StatementActionMaker> makers;
    return makers;
}

}  // namespace

// The map keeps a view of the name, not a copy, so the name must outlive the map, as a literal
// does. Registering a name again replaces its maker.
StatementActionKind::StatementActionKind(std::string_view name, StatementActionMaker make) {
    Makers()[name] = make;
}

// Plain parts and tags alternate, beginning and ending with a plain part: "Hi<wait=2>you" gives
// "Hi", "<wait=2>", "you", and an empty text gives one empty piece. The pieces are views, valid
// only as long as the text they were cut from.
std::vector<std::string_view> CutAtTags(std::string_view text) {
    std::vector<std::string_view> pieces;
    size_t begin = 0;
    for (size_t start = text.find('<'); start != text.npos; start = text.find('<', start)) {
        const size_t end = FindTagEnd(text, start);
        if (end == text.npos) {
            // This "<" opens no tag, so the search goes on behind it. As begin stays put, the
            // character remains in the plain part.
            ++start;
            continue;
        }
        pieces.push_back(text.substr(begin, start - begin));
        pieces.push_back(text.substr(start, end - start));
        begin = start = end;
    }
    pieces.push_back(text.substr(begin));
    return pieces;
}

std::span<const StatementTag> GameTags() {
    return kGameTags;
}

std::span<const StatementTag> BaseTags() {
    return kBaseTags;
}

// The tag may stand anywhere in the piece, not just at its start. The pointer leads into the given
// table, so it's good for as long as the table is.
const StatementTag* FindTag(std::span<const StatementTag> tags, std::string_view piece) {
    const auto found =
        std::ranges::find_if(tags, [&](const StatementTag& tag) { return engine::Contains(piece, tag.text); });
    return found == tags.end() ? nullptr : &*found;
}

// An unknown action name costs a warning and not the dialogue, but callers must be ready for null.
std::unique_ptr<StatementActionBase> MakeAction(const StatementTag& tag, StatementBase* statement,
                                                std::string_view piece) {
    const auto maker = Makers().find(tag.action);
    if (maker != Makers().end()) return maker->second(statement, piece);
    engine::LogWarning("Dialogue: there is no " + std::string(tag.action) + " to run for " + std::string(piece));
    return nullptr;
}

// ---- Reading a tag ----

namespace {
// T is deduced from the fallback alone, so the type of otherwise also decides how the text is
// parsed.
template <class T>
T Number(std::string_view text, T otherwise) {
    return engine::ParseNumber<T>(text).value_or(otherwise);
}
}  // namespace

// Cuts the value at its first "f", so "0.5f" is read as 0.5. Without an "f", find gives npos and
// substr keeps everything.
float ActionUtilities::ActionStringToFloat(std::string_view tag, float otherwise) {
    const std::string_view text = ActionStringToString(tag, "");
    return Number(text.substr(0, text.find('f')), otherwise);
}

int ActionUtilities::ActionStringToInt(std::string_view tag, int otherwise) {
    return Number(ActionStringToString(tag, ""), otherwise);
}

uint32_t ActionUtilities::ActionStringToUInt(std::string_view tag, uint32_t otherwise) {
    return Number(ActionStringToString(tag, ""), otherwise);
}

uint64_t ActionUtilities::ActionStringToULong(std::string_view tag, uint64_t otherwise) {
    return Number(ActionStringToString(tag, ""), otherwise);
}

// There's no fallback to choose here: a value that can't be read counts as false.
bool ActionUtilities::ActionStringToBool(std::string_view tag) {
    return engine::ParseBool(engine::Trim(ActionStringToString(tag, ""))).value_or(false);
}

std::vector<std::string> ActionUtilities::ActionStringToList(std::string_view tag) {
    return ExtensionMethods::SplitToStrings(ActionStringToString(tag, ""));
}

}  // namespace game

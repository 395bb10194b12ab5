/*
 * Turns the files of the folder "talks" into dialogue records, and hands the words of each line to
 * the shared Texts on the way. Talks() makes one Play for a file, whose constructor gathers what
 * names are checked against: faces, phases of lessons, and the conversations that have to end a
 * lesson. Read() then handles a conversation and calls ReadLine() for its lines in order. Wrong
 * names are reported and the work goes on, so one run can show several faults.
 */
#include "talks.h"

#include <algorithm>
#include <map>
#include <set>

#include "bundles.h"
#include "content/types/state_type.h"
#include "engine/base/contains.h"
#include "engine/base/spelling.h"
#include "engine/base/text.h"
#include "engine/data/formats.h"
#include "tutorial/dialogue/dialogue.h"
#include "tutorial/dialogue/statement_action_base.h"
#include "tutorial/dialogue/statement_tags.h"

namespace builder {
namespace {

// Statements of these speakers get Orientation 0, all others 1, unless the line has an Orientation
// of its own.
const std::set<std::string> kOnTheLeft = {"protagonist", "starter_monster"};
// Accepted as speakers even if no row of characters.json has such an InterfaceID. See CheckFace()
// for what this means for their faces.
const std::set<std::string> kByRole = {"protagonist", "starter_monster", "faction_leader", "opp_faction_leader"};

using Words = std::set<std::string>;

// Collects the texts in all members of this name, at any depth.
void Collect(const Json& value, const char* member, Words& words) {
    // The search goes on below an object that has the member, so nested ones are found as well.
    // Values that aren't texts are skipped.
    if (value.is_object() && value.contains(member) && value[member].is_string()) words.insert(value[member]);
    if (value.is_structured())
        for (const Json& part : value) Collect(part, member, words);
}

// Returns the emotions that each speaker can show, by name.
std::map<std::string, Words> FacesOf(const Table& characters, const engine::Folder& game) {
    std::map<std::string, Words> faces;
    for (const Row& row : characters.rows) {
        const std::string file = "templates/" + row.value.value("PrefabResourcePath", "") + ".json";
        // A character without a template still gets an entry below, with no emotions: CheckFace()
        // then knows the speaker, but reports whatever face it is given. Rows with the same
        // InterfaceID share one set.
        const auto look = game.Exists(file) ? engine::ParseAsset(game.Read(file).bytes, file) : nullptr;
        Words& own = faces[row.value.value("InterfaceID", "")];
        if (look) Collect(*look, "EmotionName", own);
    }
    return faces;
}

// Looks among the game's own tags first, then among the basic ones. Returns null if neither list
// has the tag.
const game::StatementTag* TagIn(std::string_view piece) {
    const game::StatementTag* tag = game::FindTag(game::GameTags(), piece);
    return tag ? tag : game::FindTag(game::BaseTags(), piece);
}

// Returns the members that a conversation, or a line of it, can have: those that only this program knows, and those of
// the game's type.
std::vector<std::string_view> MembersOf(std::vector<std::string_view> own, const engine::TypeInfo& type) {
    for (const engine::Field& field : type.Fields()) own.push_back(field.key);
    return own;
}

// Checks and converts the conversations of one file. It keeps references to the texts, the folder
// and the objects, so these must outlive it.
class Play {
public:
    Play(Sources& sources, Texts& texts, const engine::Folder& game, const std::unordered_set<std::string>& objects,
         std::string file)
        : texts_(texts),
          game_(game),
          objects_(objects),
          file_(std::move(file)),
          faces_(FacesOf(sources.Rows("characters.json"), game)) {
        const Json tutorials = sources.Whole("story/tutorials.json");
        // Whole() returns null if there is no such file. No phases are known then, and no
        // conversation has to end a lesson.
        if (tutorials.is_object())
            for (const Json& tutorial : tutorials.value("Tutorials", Json::array())) {
                Collect(tutorial.value("Phases", Json::array()), "ID", phases_);
                // Such a lesson doesn't end together with its conversation, so CheckEnd() looks
                // for a tag that ends it.
                if (!tutorial.value("CompleteOnDialogueEnd", false))
                    ends_tutorial_.insert(tutorial.value("DialogueID", ""));
            }
        // "talks/chapter_3.json" gives the topic "chapter_3" and the group "Chapter3", so its
        // words join those of texts/chapter_3.json. "talks/camp.json" gives "talks_camp", which
        // keeps them apart from texts/camp.json, and stays in the group "Persistent". The 5 is the
        // length of ".json", the 8 that of "chapter_".
        const std::string name = file_.substr(file_.rfind('/') + 1);
        topic_ = name.substr(0, name.size() - 5);
        if (topic_.starts_with("chapter_"))
            group_ = "Chapter" + topic_.substr(8);
        else
            topic_ = "talks_" + topic_;
    }

    // Takes its own copy of the conversation, since "Lines" is removed from it at the end.
    Json Read(const std::string& id, Json talk) {
        static const auto kMembers = MembersOf({"Lines"}, engine::TypeOf<game::DialogueData>());
        for (const auto& [member, value] : talk.items()) CheckMember(id, member, kMembers);
        Json dialogue = {{"ID", id}, {"LoadGroup", group_}, {"Statements", Json::array()}};
        int number = 0;
        // Lines are counted from 1, and the number becomes part of the text's id. A line inserted
        // in the middle therefore changes the ids of all lines after it.
        for (const Json& line : talk.value("Lines", Json::array()))
            dialogue["Statements"].push_back(ReadLine(id, ++number, line));
        CheckEnd(id, talk);
        const std::string pictures = talk.value("Cinematic", "");
        if (!pictures.empty() && !game_.Exists("templates/dialogue/cinematics/" + pictures + ".json"))
            Report(file_, id + ".Cinematic", "there is no template \"dialogue/cinematics/" + pictures + "\"");
        // Without this, update() would copy the source lines into the record. The other members
        // come last, so they win over the values set above: a written LoadGroup replaces the group
        // of the file.
        talk.erase("Lines");
        dialogue.update(talk);
        return dialogue;
    }

private:
    Json ReadLine(const std::string& talk, int number, const Json& line) {
        const std::string id = "talk_" + talk + "_" + std::to_string(number),
                          place = talk + "." + std::to_string(number);
        const std::string who = line.value("Who", ""), first = line.value("First", ""),
                          then = line.value("Then", "<input>");
        CheckFace(place, who, line.value("Face", ""));
        // First and Then may only hold tags: a piece of plain text between them is reported as an
        // unknown tag. The default "<input>" is checked like a written one.
        const std::string tags = first + then;
        for (const std::string_view tag : game::CutAtTags(tags))
            if (!tag.empty()) CheckTag(place, tag);
        static const auto kMembers = MembersOf({"Who", "Face", "First", "Then"}, engine::TypeOf<game::StatementData>());
        for (const auto& [member, value] : line.items())
            if (!Texts::IsLanguage(member)) CheckMember(place, member, kMembers);
        // Members named by a language code are the words. The rest are settings of the statement.
        Json words = Json::object(), others = Json::object();
        for (const auto& [key, value] : line.items()) (Texts::IsLanguage(key) ? words : others)[key] = value;
        texts_.Add(file_, topic_, id, words, first, then);

        // A missing face becomes "calm" only here. CheckFace() was given an empty text instead, so
        // this default isn't compared with the speaker's faces. PreventSkipping depends on "Then"
        // being written at all, even if it says "<input>".
        Json statement = {{"CharacterName", who},
                          {"StringID", id},
                          {"StartingEmotion", line.value("Face", "calm")},
                          {"PreventSkipping", line.contains("Then")},  // "Then" says when the conversation continues
                          {"Orientation", kOnTheLeft.contains(who) ? 0 : 1}};
        // These four are already worked into the statement. What remains replaces the values
        // above, such as Orientation.
        for (const char* known : {"Who", "Face", "First", "Then"}) others.erase(known);
        statement.update(others);
        return statement;
    }

    void CheckMember(const std::string& place, const std::string& member,
                     const std::vector<std::string_view>& known) const {
        if (!engine::Contains(known, member))
            Report(file_, place + "." + member, "a talk has no such member" + engine::DidYouMean(member, known));
    }

    // Checks that the conversation ends its lesson. Otherwise taps would be refused until the game gives the lesson up.
    void CheckEnd(const std::string& id, const Json& talk) const {
        // Only First and Then count here, not tags among the words.
        const auto ends = [](const Json& line) {
            return engine::Contains(line.value("First", "") + line.value("Then", ""), "<tut_");
        };
        // A conversation without lines is reported, too, since none_of() is true for an empty
        // list.
        if (ends_tutorial_.contains(id) && std::ranges::none_of(talk.value("Lines", Json::array()), ends))
            Report(
                file_, id,
                "its lesson never ends: write <tut_complete> here, or CompleteOnDialogueEnd in story/tutorials.json");
    }

    // A speaker from characters.json needs the face itself. For a role that isn't a row there, it
    // can't be told here who will speak, so a face passes if at least one character has it. No
    // face at all is accepted in both cases.
    void CheckFace(const std::string& place, const std::string& who, const std::string& face) const {
        const auto speaker = faces_.find(who);
        if (speaker == faces_.end() && !kByRole.contains(who))
            Report(file_, place, "there is no speaker \"" + who + "\"");
        else if (speaker == faces_.end() && !face.empty() &&
                 std::ranges::none_of(faces_, [&](const auto& each) { return each.second.contains(face); }))
            Report(file_, place + ".Face", "no speaker has the face \"" + face + "\"");
        else if (speaker != faces_.end() && !face.empty() && !speaker->second.contains(face))
            Report(file_, place + ".Face",
                   who + " has no face \"" + face + "\", only " + engine::Join(speaker->second, ", "));
    }

    // Checks a tag, and the name in it. The game would skip a phase of a lesson that doesn't exist.
    void CheckTag(const std::string& place, std::string_view text) const {
        const game::StatementTag* tag = TagIn(text);
        if (!tag) return Report(file_, place, "there is no tag " + std::string(text));
        // The name lies between the tag's own text and the first "|" or ">". If the tag's text is
        // "<wait=", then "<wait=2>" gives "2": 7 - 6 = 1 character from position 6. If the tag's
        // text already includes the ">", the difference wraps round to a huge count, which
        // substr() cuts down to an empty name.
        const std::string_view named = text.substr(tag->text.size(), text.find_first_of("|>") - tag->text.size());
        if (tag->action.starts_with("TutorialPhase") && !phases_.contains(std::string(named)))
            Report(file_, place,
                   "no lesson has the phase \"" + std::string(named) + "\"" + engine::DidYouMean(named, phases_));
        if (tag->action == "HighlightAction" && !IsObject(objects_, std::string(named)))
            Report(file_, place,
                   "there is no object \"" + std::string(named) + "\"" + engine::DidYouMean(named, objects_));
        if ((tag->action == "ChangeStateAction" || tag->action == "WaitForStateAction") &&
            !game::State::Type::Find(named))
            Report(file_, place, "there is no screen \"" + std::string(named) + "\"");
    }

    Texts& texts_;
    const engine::Folder& game_;
    const std::unordered_set<std::string>& objects_;
    std::string file_, topic_, group_ = "Persistent";
    const std::map<std::string, Words> faces_;
    Words phases_;
    Words ends_tutorial_;  // conversations that need a tag to end their lesson
};

}  // namespace

// Names of conversations must be unique across all files, since the records end up in one list. A
// second one is reported, but still converted, so that its own faults show up as well.
Json Talks(Sources& sources, Texts& texts, const engine::Folder& game, const std::unordered_set<std::string>& objects) {
    Json dialogues = Json::array();
    std::set<std::string> ids;
    for (const std::string& file : sources.Files("talks")) {
        Play play(sources, texts, game, objects, file);
        const Json talks = sources.Whole(file);
        for (const auto& [id, talk] : talks.items()) {
            if (!ids.insert(id).second) Report(file, id, "there is another talk with this name");
            // The record is added only after Read() has returned, so a conversation that fails
            // halfway leaves none. The words of its earlier lines are in `texts` by then.
            Try(file, id, [&] { dialogues.push_back(play.Read(id, talk)); });
        }
    }
    return {{"Dialogues", dialogues}};
}

}  // namespace builder

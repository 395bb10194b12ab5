#include "talks.h"

#include <algorithm>
#include <memory>
#include <set>

#include "engine/base/text.h"
#include "tutorial/dialogue/dialogue.h"
#include "tutorial/dialogue/statement_action_base.h"
#include "tutorial/dialogue/statement_tags.h"

namespace builder {
namespace {

const std::set<std::string> kCompany = {"protagonist", "starter_monster"};
const std::set<std::string> kByRole = {"protagonist", "starter_monster", "faction_leader", "opp_faction_leader"};

const game::StatementTag* TagIn(std::string_view piece) {
    const game::StatementTag* tag = game::FindTag(game::GameTags(), piece);
    return tag ? tag : game::FindTag(game::BaseTags(), piece);
}

class Play {
public:
    Play(Sources& sources, Texts& texts, std::string file) : texts_(texts), file_(std::move(file)) {
        for (const Row& row : sources.Rows("characters.json").rows)
            speakers_.insert(row.value.value("InterfaceID", ""));
        const std::string name = file_.substr(file_.rfind('/') + 1);
        topic_ = name.substr(0, name.size() - 5);
        if (topic_.starts_with("chapter_"))
            group_ = "Chapter" + topic_.substr(8);
        else
            topic_ = "talks_" + topic_;
    }

    Json Read(const std::string& id, Json talk) {
        Json dialogue = {{"ID", id}, {"LoadGroup", group_}, {"Statements", Json::array()}};
        int number = 0;
        for (const Json& line : talk.value("Lines", Json::array()))
            dialogue["Statements"].push_back(ReadLine(id, ++number, line));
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
        if (!speakers_.contains(who) && !kByRole.contains(who))
            Report(file_, place, "nobody is called \"" + who + "\"");
        const std::string tags = first + then;
        for (const std::string_view tag : game::CutAtTags(tags))
            if (!tag.empty() && !TagIn(tag)) Report(file_, place, "there is no tag " + std::string(tag));
        Json words = Json::object(), others = Json::object();
        for (const auto& [key, value] : line.items()) (Texts::IsLanguage(key) ? words : others)[key] = value;
        texts_.Add(file_, topic_, id, words, first, then);

        Json statement = {{"CharacterName", who},
                          {"StringID", id},
                          {"StartingEmotion", line.value("Face", "calm")},
                          {"PreventSkipping", line.contains("Then")},  // what it does has its own pace
                          {"Orientation", kCompany.contains(who) ? 0 : 1}};
        for (const char* known : {"Who", "Face", "First", "Then"}) others.erase(known);
        statement.update(others);
        return statement;
    }

    Texts& texts_;
    std::string file_, topic_, group_ = "Persistent";
    std::set<std::string> speakers_;
};

}  // namespace

Json Talks(Sources& sources, Texts& texts) {
    Json dialogues = Json::array();
    std::set<std::string> ids;
    for (const std::string& file : sources.Files("talks")) {
        Play play(sources, texts, file);
        const Json talks = sources.Whole(file);
        for (const auto& [id, talk] : talks.items()) {
            if (!ids.insert(id).second) Report(file, id, "there is another talk with this name");
            Try(file, id, [&] { dialogues.push_back(play.Read(id, talk)); });
        }
    }
    return {{"Dialogues", dialogues}};
}

}  // namespace builder

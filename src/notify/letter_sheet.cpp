/*
 * Turns a message into what the player reads, and finds the presents that belong to it.
 * ReadLetter() starts from the message's own texts and replaces them if the content has a letter
 * under the same id, but the date comes from the message in both cases. PresentsOf() ties pending
 * rewards to a message by their ids alone, and TakenFrom() builds on it to tell when nothing is
 * left to take. Results are snapshots, so callers ask again after a change.
 */
#include "notify/letter_sheet.h"

#include "content/catalogue/content_layer.h"
#include "content/catalogue/letters.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "content/types/object_type.h"
#include "data/layer/data_layer.h"
#include "data/records/pending_rewards_data.h"
#include "data/records/user_data.h"
#include "data/records/user_message.h"
#include "data/rules/lookup.h"
#include "data/rules/reward_strings.h"
#include "engine/base/date.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "rewards/hud/reward_picture.h"

namespace game {

REGISTER(LetterSheet)

namespace {

// Returns the date in the format of the player's language, for example "03 Feb 27".
std::string DateOf(const UserMessage& message) {
    // Higher time stamps are milliseconds since 1970, the others seconds since year 1.
    constexpr std::int64_t kLastInSeconds = 1262277040000;
    const std::int64_t time = message.TimeStamp;
    // The limit itself still counts as seconds. 1800000000000 is above it and gives 1800000000
    // seconds after 1970, in January 2027; 63000000000 is below it and gives a day in May 1997.
    const engine::DateTime date = time > kLastInSeconds
                                      ? engine::kUnixEpoch + engine::TimeSpan::FromSeconds(double(time) / 1000)
                                      : engine::DateTime::FromSeconds(double(time));
    const std::vector<std::string> months = engine::Split(LocaliseOr("LOC_POST_MONTHS"), ' ');
    // The index below needs all twelve names, so a translation with more or fewer words gets the
    // built-in format.
    if (months.size() != 12) return engine::FormatDate(date, "dd MMM y");
    return Localise("LOC_POST_DATE", engine::FormatDate(date, "dd"), months[size_t(date.Month() - 1)],
                    engine::FormatDate(date, "y"));
}

// Letters without a sender come from a creature: one that the player has sent away, or else their first creature.
void SignByMonster(Letter& letter, const std::string& messageID) {
    const auto user = UtilityMethods::User();
    const unsigned first = user ? unsigned(int(user->starter_pid)) : 0;
    // If no species has this pid, the letter keeps the signature and the picture that ReadLetter()
    // gave it before.
    const unsigned pid = ContentLetterData::WriterOf(messageID).value_or(first);
    const auto* species = ContentLayer::GetDataObject<ContentMonsterData>(pid);
    if (!species) return;
    letter.sender = species->InterfaceName;
    letter.face = PictureOfReward({.RewardType = ZXObjectType::Monster, .Quantity = 1, .ObjectId = pid});
}

}  // namespace

Letter ReadLetter(const UserMessage& message) {
    Letter letter = {.subject = LocaliseOr(message.Subject, message.Subject),
                     .words = LocaliseOr(message.Message, message.Message),
                     .date = DateOf(message),
                     .face = engine::FindSprite("painted:thing,lantern")};
    letter.sender = Localise("LOC_POST_US");
    const ContentLetterData* original = ContentLetterData::Find(*message.ID);
    if (!original) return letter;
    letter.subject = original->InterfaceName;
    letter.words = original->Words;
    if (original->Face.empty()) {
        SignByMonster(letter, message.ID);
    } else {
        letter.sender = original->Sender;
        letter.face = engine::FindSprite("painted:speaker," + original->Face);
    }
    return letter;
}

std::vector<std::shared_ptr<PendingRewardsData>> PresentsOf(const UserMessage& message) {
    std::vector<std::shared_ptr<PendingRewardsData>> presents;
    if (DataLayer::IsNull()) return presents;
    // The underscore keeps ids apart that begin alike: for message "12", the reward "12_0" matches
    // and "123_0" doesn't.
    const std::string beginning = *message.ID + "_";
    // Rewards that are about to be removed count as taken, although they are still in the
    // collection.
    for (const auto& [id, reward] : DataLayer::Instance()->PendingRewards)
        if (id.starts_with(beginning) && !reward->IsToBeRemoved()) presents.push_back(reward);
    return presents;
}

std::vector<std::shared_ptr<PendingRewardsData>> TakenFrom(const UserMessage& message) {
    const ContentLetterData* original = ContentLetterData::Find(*message.ID);
    if (!original || original->Present.Reward.empty() || !PresentsOf(message).empty()) return {};
    // Built from the content, because the rewards that the player took may no longer be among the
    // pending ones.
    return UtilityMethods::GetPendingRewards(original->Present.GetRewards(RewardSourceType::System), "");
}

void LetterSheet::Show(const Letter& letter) {
    if (Sender) Sender->SetContent(letter.sender);
    if (Subject) Subject->SetContent(letter.subject);
    if (Words) Words->SetContent(letter.words);
    if (Date) Date->SetContent(letter.date);
    if (Face) Face->SetSprite(letter.face);
}

}  // namespace game

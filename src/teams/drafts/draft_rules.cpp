/*
 * Judges teams against the criteria of a task, decides which notices a player may answer, words
 * the criteria and rolls the rewards. VerifyTeam hands the criteria to VerifyParam, which counts
 * matching creatures through Counts or compares the team's mean rating; the progress functions use
 * the same helpers, so they follow the same numbers as the verdict. Placeholders must be resolved
 * before a criterion is read. NoteAnswer writes the two lists that IsOnOffer later reads. Rewards
 * are rolled from a seed derived from the notice.
 */
#include "teams/drafts/draft_rules.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/catalogue/drafts.h"
#include "content/catalogue/items.h"
#include "content/catalogue/monsters.h"
#include "content/localisation/localise.h"
#include "data/layer/data_layer.h"
#include "data/monsters/monster_factory.h"
#include "data/records/player_tb_draft_data.h"
#include "data/records/user_data.h"
#include "data/rules/descriptions.h"
#include "data/rules/loot_rewards.h"
#include "engine/base/contains.h"
#include "engine/base/random.h"
#include "engine/base/text.h"
#include "engine/scene/atlas.h"
#include "loot/reward_rollables.h"
#include "loot/rollable_managers.h"
#include "online/clock/timer_manager.h"
#include "teams/team_building_system_select.h"

namespace game {
namespace {

using Utils = TeamBuildingSystemUtils;
using Criterion = Utils::Criterion;
using Team = Utils::Team;

bool IsForWholeTeam(const Criterion& criterion) {
    using enum StatParamKind;
    return criterion.Kind == MinTeamRating || criterion.Kind == MaxTeamRating;
}
// For these kinds, Value is a minimum for a creature to count, so a ParamThreshold of 0 asks for
// nothing instead of excluding.
bool IsThreshold(const Criterion& criterion) {
    using enum StatParamKind;
    return criterion.Kind == Rating || criterion.Kind == Level;
}
// Guards VerifyParam: Counts returns false for a kind it doesn't handle, so with ParamThreshold 0
// the count of 0 would pass as a met exclusion. A new kind needs an entry here and a case in
// Counts, or a branch in VerifyParam if it is about the whole team.
bool IsKnown(const Criterion& criterion) {
    using enum StatParamKind;
    constexpr StatParamKind kKinds[] = {Element, PID,    Class, Category,      Grade,
                                        Rarity,  Rating, Level, MinTeamRating, MaxTeamRating};
    return engine::Contains(kKinds, criterion.Kind);
}

int CountIn(const Team& team, const Criterion& criterion) {
    return int(std::ranges::count_if(
        team, [&](const auto& monster) { return monster && Utils::Counts(criterion, *monster); }));
}

// Always the mean of three places, also for tasks that ask for fewer creatures.
float AverageRating(const Team& team) {
    // Empty places add nothing but still divide: a single creature rated 300 gives 300 / 3 = 100.
    int sum = 0;
    for (const auto& monster : team)
        if (monster) sum += MonsterFactory::CalculateMonsterRating(*monster);
    return float(sum) / kTeamSize;
}

// The key is built from the enumerator's own name in capitals, so renaming an enumerator changes
// the text it looks up.
template <class E>
std::string NameOf(const char* prefix, const Criterion& criterion) {
    return Localise(prefix + engine::ToUpper(engine::EnumName(E(criterion.Value))));
}

}  // namespace

void Utils::ResolvePlaceholders(const ContentTBChallengeData& challenge, const PlayerTBDraftData* draft) {
    // Must come first: a species filled in for an earlier seed no longer looks like a placeholder
    // and would otherwise stay.
    challenge.ResetParams();
    for (Criterion& criterion : challenge._Parameters) {
        // Maps the top of the unsigned 32-bit range to rarities: 4294967295 becomes -1 as an int
        // and gives 0, 4294967294 becomes -2 and gives 1. An ordinary PID such as 500 gives -501,
        // which is below Common, and is left alone.
        const int rarity = -1 - int(std::uint32_t(criterion.Value));
        if (criterion.Kind != StatParamKind::PID || rarity < int(ContentRarity::Common) ||
            rarity > int(ContentRarity::Mythical))
            continue;
        criterion.Value =
            TeamBuildingSystemSelect::GetMonsterPIDForRarity(ContentRarity(rarity), draft ? *draft->DailySeed : 0);
    }
}

// ---- Which notices a player sees ----

namespace {

// Whether the player has finished this notice and can't answer it again, at least not today or this week.
bool IsFinishedForNow(const UserData& user, const ContentTBDraftData& draft) {
    if (draft.Persistent || !engine::Contains(*user.CompletedDrafts, draft.PID)) return false;
    if (draft.DraftType == DraftType::Normal) return true;
    const std::vector<DraftCompleteData>& times = *user.DraftCompleteTimes;
    const auto finished = std::ranges::find(times, draft.PID, &DraftCompleteData::PID);
    const bool daily = draft.DraftType == DraftType::Daily;
    // Without a recorded time the notice isn't finished, even though its PID is in
    // CompletedDrafts. A time from before the start of the day or week has lapsed.
    return finished != times.end() &&
           finished->Time >= (daily ? TimerManager::StartOfDay() : TimerManager::StartOfWeek());
}

}  // namespace

bool Utils::IsOnOffer(const ContentTBDraftData& content, const UserData& user) {
    const bool is_open =
        FeatureController::IsFeatureUnlocked(content.FeatureRequired, DataLayer::Instance()->UserGameData.get());
    if (!is_open || !content.Available() || IsFinishedForNow(user, content)) return false;
    if (content.DraftType == DraftType::Daily && content.Day != TimerManager::UtcNow().DayOfWeek()) return false;
    // One answer at some time is enough: an entry in CompletedDrafts counts here even if a daily
    // notice was answered on an earlier day. An empty list passes.
    return std::ranges::all_of(content.Prerequisites,
                               [&](unsigned pid) { return engine::Contains(*user.CompletedDrafts, pid); });
}

// ---- Criteria ----

bool Utils::VerifyTeam(const ContentTBChallengeData& challenge, const Team& team) {
    // The criteria alone can't reject an unfilled team, because an empty one meets each exclusion
    // and a maximum rating above 0.
    return int(team.size()) == challenge.MonstersRequired && !engine::Contains(team, nullptr) &&
           std::ranges::all_of(challenge._Parameters, [&](const Criterion& each) { return VerifyParam(each, team); });
}

bool Utils::Counts(const Criterion& criterion, const MonsterInitData& monster) {
    using enum StatParamKind;
    const ContentMonsterData* kind = monster.Content();
    if (!kind) return false;
    switch (criterion.Kind) {
        case Element:
            return kind->Element == ElementType(criterion.Value);
        case PID:
            return kind->PID == unsigned(criterion.Value);
        case Class:
            return kind->Class == MonsterClass(criterion.Value);
        case Category:
            return kind->Category == MonsterCategory(criterion.Value);
        case Grade:
            return monster.grd == int(criterion.Value);
        case Rarity:
            // Value counts rarities from 1 while the enum starts at 0, so the lowest rarity is
            // asked for as 1. The placeholders in ResolvePlaceholders use the enum's own numbers
            // instead.
            return int(kind->Rarity) + 1 == criterion.Value;
        case Rating:
            return MonsterFactory::CalculateMonsterRating(monster) >= criterion.Value;
        case Level:
            return monster.lvl >= criterion.Value;
        default:
            return false;
    }
}

bool Utils::VerifyParam(const Criterion& criterion, const Team& team) {
    using enum StatParamKind;
    if (!IsKnown(criterion)) return false;
    if (criterion.Kind == MinTeamRating) return AverageRating(team) >= float(criterion.Value);
    // Strictly below, so a mean equal to Value satisfies MinTeamRating but not MaxTeamRating.
    if (criterion.Kind == MaxTeamRating) return AverageRating(team) < float(criterion.Value);
    const int count = CountIn(team, criterion);
    // With ParamThreshold 0, an Element criterion forbids that element and a single match fails
    // it, while a Level criterion is met by any count. With 2, both need at least two matches, and
    // a third does no harm.
    const bool excludes = criterion.ParamThreshold == 0 && !IsThreshold(criterion);
    return excludes ? count == 0 : count >= criterion.ParamThreshold;
}

void Utils::NoteAnswer(UserData& user, const DraftCompleteData& answer) {
    if (!engine::Contains(*user.CompletedDrafts, answer.PID)) {
        std::vector<unsigned> completed = *user.CompletedDrafts;
        completed.push_back(answer.PID);
        user.CompletedDrafts = std::move(completed);
    }
    std::vector<DraftCompleteData> times = *user.DraftCompleteTimes;
    // Keeps one time for each PID. IsFinishedForNow takes the first entry it finds, so an older
    // one left in front would make a daily notice answered today look open again.
    std::erase_if(times, [&](const DraftCompleteData& before) { return before.PID == answer.PID; });
    times.push_back(answer);
    user.DraftCompleteTimes = std::move(times);
}

float Utils::GetProgessAmount(const Criterion& criterion, const Team& team) {
    // These are either met or not, so the result jumps from 0 to 1. The branch also keeps a
    // ParamThreshold of 0 out of the division below, where one match of two gives 0.5 and three of
    // two are cut to 1.
    if (IsForWholeTeam(criterion) || criterion.ParamThreshold <= 0) return VerifyParam(criterion, team) ? 1 : 0;
    return std::min(float(CountIn(team, criterion)) / float(criterion.ParamThreshold), 1.0f);
}

std::string Utils::GetProgessString(const Criterion& criterion, const Team& team) {
    // The mean is cut to a whole number, so 99.67 against a minimum of 100 reads 99/100 and
    // doesn't look met too early.
    if (IsForWholeTeam(criterion))
        return StringUtil::BuildStringFormat("{0}/{1}", int(AverageRating(team)), criterion.Value);
    return StringUtil::BuildStringFormat("{0}/{1}", CountIn(team, criterion), criterion.ParamThreshold);
}

// ---- Texts and icons ----

std::string Utils::GetTitleString(const Criterion& criterion) {
    using enum StatParamKind;
    switch (criterion.Kind) {
        case Element:
            return NameOf<ElementType>("FILTER_", criterion);
        case PID: {
            const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(criterion.Value));
            return kind ? kind->InterfaceName : "";
        }
        case Class:
            return NameOf<MonsterClass>("CLASS_", criterion);
        case Category:
            return NameOf<MonsterCategory>("FILTER_CAT_", criterion);
        case Grade:
            return Localise("LOC_GRADE_LETTER", UtilityMethods::GetMonsterGradeLoc(MonsterGrade(criterion.Value)),
                            Localise("LOC_SORT_GRADE"));
        case Rarity:
            return Localise("FILTER_RARITY_" + std::to_string(criterion.Value));
        case Rating:
            return Localise("LOC_UI_MONSTER_RATING");
        case Level:
            return Localise("LOC_SORT_LEVEL");
        case MinTeamRating:
            return Localise("LOC_MIN_TEAM_RATING");
        case MaxTeamRating:
            return Localise("LOC_MAX_TEAM_RATING");
        default:
            return "";
    }
}

std::string Utils::GetCriteriaHint(const Criterion& criterion) {
    if (!IsKnown(criterion)) return "";
    const std::string key = "LOC_CRITERIA_HINT_" + engine::ToUpper(engine::EnumName(criterion.Kind));
    const int count = criterion.ParamThreshold;
    if (IsForWholeTeam(criterion)) return Localise(key, criterion.Value);
    // The suffix picks the sentence: for an Element criterion, 0 adds _NONE, 1 adds nothing and 2
    // adds _PLURAL. Thresholds never use _NONE, since 0 excludes nothing there, and they pass
    // Value as a number instead of a title.
    if (IsThreshold(criterion)) return Localise(key + (count >= 2 ? "_PLURAL" : ""), count, criterion.Value);
    const std::string title = GetTitleString(criterion);
    return count <= 0 ? Localise(key + "_NONE", title) : Localise(key + (count >= 2 ? "_PLURAL" : ""), count, title);
}

engine::Sprite Utils::GetIcon(const Criterion& criterion) {
    using enum StatParamKind;
    MonsterFactory& factory = *MonsterFactory::Instance();
    switch (criterion.Kind) {
        case Element:
            return factory.GetMonsterElementIcon(ElementType(criterion.Value));
        case PID: {
            const auto* kind = ContentLayer::GetDataObject<ContentMonsterData>(unsigned(criterion.Value));
            return kind ? engine::FindSprite(kind->InterfaceImageName) : engine::Sprite();
        }
        case Class:
            return factory.GetMonsterClassIcon(MonsterClass(criterion.Value));
        case Grade:
            return factory.GetGradeIcon(MonsterGrade(criterion.Value));
        case Category:
            return factory.GetMonsterCategoryIcon(MonsterCategory(criterion.Value), false);
        default:
            return {};
    }
}

// ---- Rewards ----

namespace {

// Returns the stored seed of a daily notice. Other notices have a seed that stays the same until they expire.
int SeedOf(const PlayerTBDraftData& draft) {
    constexpr double kDay = 86400;
    if (draft.DailySeed != 0) return draft.DailySeed;
    // Dividing by a day drops the time of day: PID 7 with Expiry 864000 gives 7 ^ 10 = 13, and so
    // does an Expiry an hour later. A change to this formula changes rewards that players have
    // already been shown.
    return int(*draft.PID ^ (draft.HasExpiry ? unsigned(draft.Expiry / kDay) : 0u));
}

SetData Roll(const RewardContainer& reward, unsigned pid, RewardSourceType source, const PlayerTBDraftData& draft) {
    const RollableManager* tables = TeamBuildingRollableManager::Instance();
    // Mixing in the pid gives the tasks of a notice different starting points: with seed 13, tasks
    // 7 and 8 start from 10 and 5. The generator is made anew on each call, so showing a reward
    // and granting it start from the same number.
    engine::Random chance(SeedOf(draft) ^ int(pid));
    const auto seed = std::make_shared<SeededRarityData>();
    seed->Seed = SeedOf(draft);
    RollArguments roll{.rewardSource = source, .rewardSourceData = std::to_string(pid), .rng = &chance};
    roll.valueData.push_back(seed);
    return {.ChestTemplate = reward.GetChestName(tables), .Rewards = reward.GetRewards(roll, tables)};
}

}  // namespace

SetData Utils::GetChallengeReward(const ContentTBChallengeData& challenge, const PlayerTBDraftData& draft) {
    return Roll(challenge.Reward, challenge.PID, RewardSourceType::TeamBuildingChallenge, draft);
}

SetData Utils::GetDraftReward(const ContentTBDraftData& content, const PlayerTBDraftData& draft) {
    return Roll(content.Reward, content.PID, RewardSourceType::TeamBuilding, draft);
}

}  // namespace game

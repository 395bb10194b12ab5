/*
 * Fills one row of the achievements list from a content row and the player's record of it. Show
 * takes its decisions from CurrentState, which picks the card, the bar's colour and whether the
 * button, the gifts or the tick is visible. The tier comes from walking back along the
 * prerequisites, but the number of dots comes from counting rows that share a TrackingID, so the
 * content has to keep both in agreement. The class stores nothing, so Show can fill the same row
 * again with another achievement.
 */
#include "meta/quests/achievement_panel.h"

#include <algorithm>

#include "content/catalogue/content_layer.h"
#include "content/localisation/localise.h"
#include "content/util/time_text.h"
#include "data/layer/data_layer.h"
#include "data/records/player_achievement_data.h"
#include "engine/scene/atlas.h"
#include "engine/ui/image.h"
#include "engine/ui/slider.h"
#include "engine/ui/text.h"
#include "rewards/hud/presents.h"

using engine::Text;

namespace game {

REGISTER(AchievementPanel)

namespace {

constexpr int kMostSteps = 6;  // dots in the template

// Returns the name of the sprite for the stat that is counted, such as "errands/DefeatMonster_Fire".
std::string PictureOf(const ContentAchievementData& achievement) {
    // Parameters such as "Element|Fire" add "_Fire", because what follows the first bar is kept.
    // Without a bar, the name ends with Stat.
    const size_t value = achievement.Parameters.find('|');
    return "errands/" + achievement.Stat +
           (value == std::string::npos ? "" : "_" + achievement.Parameters.substr(value + 1));
}

// The steps of an achievement are separate rows of the content, with the same TrackingID.
int CountSteps(const ContentAchievementData& achievement) {
    return int(std::ranges::count_if(ContentLayer::GetTableContents<ContentAchievementData>(), [&](const auto& other) {
        return other.second->TrackingID == achievement.TrackingID;
    }));
}

}  // namespace

int AchievementPanel::CalculateAchievementTier(const ContentAchievementData& achievement) {
    constexpr int kMaxTiers = 99;  // ends the loop if the prerequisites form a circle
    int tier = 1;
    // Follows the first prerequisite and ignores further ones. For C after B after A, the walk
    // from C goes to B (tier 2), then to A (tier 3), and stops because A has no prerequisite.
    for (const auto* before = &achievement; tier < kMaxTiers && !before->_Prerequisites.empty(); ++tier) {
        const Stats::ParamBase& first = before->_Prerequisites.front();
        before = first.Kind == StatParamKind::PID
                     ? ContentLayer::GetDataObject<ContentAchievementData>(unsigned(first.Value))
                     : nullptr;
        // Leaves before ++tier, so a prerequisite that isn't a PID or can't be found doesn't count
        // as a step.
        if (!before) break;
    }
    return tier;
}

std::string AchievementPanel::NameOf(const ContentAchievementData& achievement) {
    static constexpr const char* kNumerals[] = {"I", "II", "III", "IV", "V", "VI", "VII", "VIII", "IX", "X"};
    const int tier = CalculateAchievementTier(achievement);
    const std::string step = tier <= int(std::size(kNumerals)) ? kNumerals[tier - 1] : std::to_string(tier);
    return StringUtil::BuildStringFormat(achievement.InterfaceName, step);
}

void AchievementPanel::Show(const ContentAchievementData& achievement) {
    engine::Object& self = *GetObject();
    const AchievementState state = achievement.CurrentState();
    const bool waits = state == AchievementState::CompleteReward,
               is_over = state == AchievementState::CompleteCollected;
    self.Get<engine::Image>()->SetSprite(engine::FindSprite(is_over ? "ui/done_card"
                                                            : waits ? "ui/chosen_card"
                                                                    : "ui/card"));
    self.Part<engine::Image>("Medal/Sign").SetSprite(engine::FindSprite(PictureOf(achievement)));
    self.Part<Text>("Name").SetContent(NameOf(achievement));
    self.Part<Text>("What").SetContent(achievement.InterfaceDescription);

    const auto own = DataLayer::Instance()->PlayerAchievements.Find(achievement.PID);
    // The minimum of 1 keeps the division below valid. A completed step shows a full bar whatever
    // its record says, and a step without a record starts at 0.
    const int goal = std::max(achievement.Threshold, 1),
              progress = is_over || waits ? goal : std::min<int>(own ? *own->Progress : 0, goal);
    self.Part<engine::Slider>("Way").SetValue(float(progress) / float(goal));
    self.Part<engine::Image>("Way/Track/Fill").SetSprite(engine::FindSprite(waits ? "ui/bar_green" : "ui/bar_gold"));
    self.Part<Text>("Way/Label")
        .SetContent(Localise("LOC_PROGRESS_BAR", UtilityMethods::LocaliseNumberSeperators(progress),
                             UtilityMethods::LocaliseNumberSeperators(goal)));
    self.Child("Way")->SetActive(!is_over);

    // The step in hand counts once it is collected: the third step gives 2 while in progress and 3
    // afterwards.
    const int reached = CalculateAchievementTier(achievement) - (is_over ? 0 : 1);
    self.Child("Steps")->SetActive(!waits);
    // Visits the six dots even for a short chain, so that a reused row hides the surplus ones.
    // Steps after the sixth get no dot.
    for (int step = 1, steps = CountSteps(achievement); step <= kMostSteps; ++step) {
        auto& dot = self.Part<engine::Image>("Steps/" + std::to_string(step));
        dot.GetObject()->SetActive(step <= steps);
        dot.SetSprite(engine::FindSprite(step <= reached ? "ui/dot_lit" : "ui/dot"));
    }

    self.Child("Fetch")->SetActive(waits);
    self.Child("Gifts")->SetActive(!waits && !is_over);
    self.Child("Tick")->SetActive(is_over);
    self.Part<Presents>(waits ? "Fetch/Gifts" : "Gifts").Show(achievement._Rewards());
}

}  // namespace game

/*
 * Shows the monthly contest of two houses and lets the player give creatures away for points and
 * tokens. The screen reads the standings from DataLayer and keeps only the filtered list and the
 * view settings, while the selection belongs to ConversionSystem. Opening the screen, changing the
 * tab or order, and closing the shop all end in UpdateProjection(), which shows what the selection
 * would bring. The confirmation keeps the creatures and the season it was opened with, and hands
 * both the creatures and the choice about runes back to ConversionSystem. The pop-up for the end
 * of a month keeps its rewards until they are collected.
 */
#include "meta/factions/conversion_content.h"

#include <algorithm>

#include "content/catalogue/factions.h"
#include "content/localisation/localise_count.h"
#include "content/types/object_type.h"
#include "content/util/time_text.h"
#include "core/optional_parts.h"
#include "data/layer/data_layer.h"
#include "data/monsters/incubators_and_runes.h"
#include "data/records/faction_data.h"
#include "data/records/user_currency_data.h"
#include "data/rules/loot_rewards.h"
#include "engine/anim/motion.h"
#include "engine/scene/atlas.h"
#include "engine/ui/image.h"
#include "engine/ui/text.h"
#include "frame/nav_bar_view.h"
#include "meta/factions/faction_shop.h"
#include "monsters/collection/monster_collection_view.h"
#include "monsters/upgrade/moving_out.h"
#include "navigation/state_manager.h"
#include "online/clock/timer_manager.h"
#include "rewards/chests/chest_system.h"
#include "rewards/hud/presents.h"
#include "rewards/hud/reward_picture.h"
#include "shop/missing_money.h"
#include "ui/monster_tile.h"
#include "ui/popups/information_pop_up.h"
#include "ui/popups/tool_tip_manager.h"
#include "ui/zx_audio_manager.h"

using engine::Object;
using engine::Text;

namespace game {

REGISTER(ConversionContent, FactionDonationConfirm, FactionSeasonRewards)

namespace {

// Index 0 is the house of the day and index 1 that of the night. The code below relies on this
// order for the rope, the hosts and the player's own side.
constexpr unsigned kFactions[] = {ContentFactionData::FactionAPID, ContentFactionData::FactionBPID};
constexpr const char* kHosts[] = {"dame_larkspur", "lord_wintermoth"};  // in the order of kFactions

// The value 0 stands for a player without a house, so Refresh() marks neither side as the player's
// own.
unsigned OwnFaction() {
    return DataLayer::Instance()->UserGameData->faction;
}

std::string Grouped(int number) {
    return UtilityMethods::LocaliseNumberSeperators(number);
}

// For the first host in a leading house, this asks for "painted:speaker,dame_larkspur,Glad".
engine::Sprite FaceOf(const std::string& host, bool leads) {
    return engine::FindSprite("painted:speaker," + host + (leads ? ",Glad" : ",Fierce"));
}

// Returns the question that the houses argue about in this month.
std::string QuestionOf(engine::DateTime month) {
    // The key depends only on the number of the month, so March uses house_question_3 in every
    // year.
    return Localise("house_question_" + std::to_string(month.Month()));
}

}  // namespace

void ConversionContent::OnStart() {
    // The player may have spent tokens in the shop.
    shop->GetObject()->Get<engine::Popup>()->Closed.Add(this, &ConversionContent::UpdateProjection);
    // The dropdown is optional; without it, order_ keeps its value 0. ShowCandidates() reads 1 as
    // the level and anything higher as the rating, so the entries must stay in this sequence.
    if (order)
        order->SetOptions({{Localise("LOC_SORT_RARITY"), {}},
                           {Localise("LOC_SORT_LEVEL_UP"), {}},
                           {Localise("LOC_SORT_RATING"), {}}});
    // The index of a tapped row is also the index in candidates_, because ShowCandidates() fills
    // both together.
    friends->WhenTapped("Tile", [this](int index) {
        MonsterData& monster = *candidates_[size_t(index)];
        Object* tile = friends->RowAt(index);
        ConversionSystem::Instance()->ToggleMonster(monster, tile ? tile->GetInChildren<MonsterTile>() : nullptr);
    });
}

// Hides the parts of the collection's screen that would be in the way.
void ConversionContent::Open() {
    GetObject()->SetActive(true);
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) {
        SetShown(collection->Top, false);
        SetShown(collection->ScrollView, false);
        SetShown(collection->FilterBarAnchor, false);
    }
    if (!NavBarView::IsNull()) NavBarView::Instance()->ShowBackBar(false);
    Refresh();
    ShowCandidates();
    // The sprites stay in faces_ after Close(), so the screen doesn't paint them again when it is
    // opened later.
    if (faces_.empty()) Start(PaintAllMoods());
}

void ConversionContent::Refresh() {
    // This is also false for a player without a house, which is why the night side needs its own
    // check for 0.
    const bool is_day = OwnFaction() == kFactions[0];
    GetObject()->Child("Quarrel/YoursDay")->SetActive(is_day);
    GetObject()->Child("Quarrel/YoursNight")->SetActive(!is_day && OwnFaction() != 0);
    // The rewards for winning are below the player's own house, those for losing below the other one.
    GetObject()->Child("Ends/Won")->SetSiblingIndex(is_day || OwnFaction() == 0 ? 0 : 1);
    GetObject()->Part<Text>("Quarrel/Question/Label").SetContent(QuestionOf(TimerManager::UtcNow()));
    UpdateFaction();
    UpdateSeasonTimer();
    UpdateSeasonReward();
}

void ConversionContent::Close() {
    SetShown(seasonEnd, false);
    SetShown(shop, false);
    if (const auto& collection = MonsterCollectionSystem::Instance()->ContentComponent) SetShown(collection->Top, true);
    GetObject()->SetActive(false);
}

// ---- The contest of the month ----

void ConversionContent::UpdateFaction() {
    const std::string month = ContentFactionData::GetCurrentSeasonID();
    const FactionData& standings = *DataLayer::Instance()->FactionData;
    const int day = standings.GetPoints(kFactions[0], month), night = standings.GetPoints(kFactions[1], month);
    // Without any points the rope is balanced, which also avoids dividing by zero. Otherwise this
    // is the part of the day: 300 points against 100 give 0.75, and the knot then stops at 0.7.
    const float share = day + night == 0 ? 0.5f : float(day) / float(day + night);
    Object& quarrel = *GetObject()->Child("Quarrel");
    // Leaves room for the points of both houses, even if one is far ahead.
    const float knot = std::clamp(share, 0.3f, 0.7f);
    // Changes only the horizontal anchors and keeps the vertical ones of the template. Both halves
    // meet at the knot, whose own two anchors are equal.
    const auto place = [&quarrel](const char* part, float from, float to) {
        auto& rect = quarrel.Part<engine::RectTransform>(part);
        rect.SetAnchors({from, rect.AnchorMin().y}, {to, rect.AnchorMax().y});
    };
    place("Rope/Day", 0, knot);
    place("Rope/Night", knot, 1);
    place("Rope/Knot", knot, knot);
    const int own = DataLayer::Instance()->UserGameData->GetReputationContributedToSeason(month);
    // The player's own share is added only to the points of their house, and only once they have
    // contributed something this month.
    const auto say = [own](int points, bool is_own) {
        return is_own && own > 0 ? Localise("LOC_HOUSES_YOURS", Grouped(points), Grouped(own)) : Grouped(points);
    };
    quarrel.Part<Text>("Rope/DayPoints").SetContent(say(day, OwnFaction() == kFactions[0]));
    quarrel.Part<Text>("Rope/NightPoints").SetContent(say(night, OwnFaction() == kFactions[1]));
    const auto mood = [&quarrel](const char* part, const char* host, bool leads) {
        quarrel.Part<engine::Image>(part).SetSprite(FaceOf(host, leads));
    };
    // Both comparisons include equality, so both hosts look glad in a draw, and also at the start
    // of a month when nobody has points.
    mood("Window/Dame", kHosts[0], day >= night);
    mood("Window/Lord", kHosts[1], night >= day);
}

// Paints both hosts in advance, glad and fierce. Otherwise a host whose mood changes would be invisible until the new
// face is ready. This waits for the change of screens, so that it doesn't delay the opening of this one.
engine::Routine ConversionContent::PaintAllMoods() {
    co_await engine::Until([] { return !StateManager::IsChangingState(); });
    // Prepares the four faces that UpdateFaction() can choose. The calm face in
    // FactionSeasonRewards is not among them.
    for (const char* host : kHosts)
        for (const bool leads : {true, false}) faces_.push_back(FaceOf(host, leads));
}

// Sets the text once and starts no timer, so the label changes only when this is called again.
void ConversionContent::UpdateSeasonTimer() {
    GetObject()
        ->Part<Text>("Top/Timer/Label")
        .SetContent(UtilityMethods::TimeLeft(ContentFactionData::GetSeasonTimeRemaining()));
}

void ConversionContent::UpdateSeasonReward() {
    for (const bool won : {true, false}) {
        const auto table = ContentFactionData::SeasonReward(ContentFactionData::GetCurrentSeasonID(), won);
        const RolledRewards rolled =
            UtilityMethods::GetRewardsFromTable(table.get(), {.rewardSource = RewardSourceType::FactionSeason});
        // If the roll yields nothing, the gifts that were shown before stay in place.
        if (!rolled.Rewards.empty())
            GetObject()->Part<Presents>(won ? "Ends/Won/Gifts" : "Ends/Lost/Gifts").Show(rolled.Rewards);
    }
}

// ---- Creatures that can move in ----

void ConversionContent::ChooseElement(int tab) {
    // The tab must be from 0 to 5, because ShowCandidates() uses it as an index into kElements.
    element_ = tab;
    // While the screen is inactive, only the choice is stored; Open() builds the list with it
    // later.
    if (GetObject()->ActiveInHierarchy()) ShowCandidates();
}

void ConversionContent::ChooseOrder(int chosen) {
    order_ = chosen;
    if (GetObject()->ActiveInHierarchy()) ShowCandidates();
}

void ConversionContent::ShowCandidates() {
    using enum ElementType;
    constexpr ElementType kElements[] = {All, Fire, Water, Earth, Light, Dark};  // in tab order
    candidates_ = ConversionSystem::GetCandidates();
    std::erase_if(candidates_, [&](const auto& monster) {
        const ElementType wanted = kElements[size_t(element_)];
        return wanted != All && monster->Element != wanted;
    });
    if (order_ > 0)  // otherwise the order of GetCandidates() stays
        std::ranges::stable_sort(candidates_, {}, [this](const auto& monster) {
            // Locked creatures come last, since false sorts before true. Levels rise, while the
            // minus sign makes ratings fall. With order 1, unlocked creatures of levels 3 and 1
            // and a locked one of level 2 appear as 1, 3, 2. The stable sort leaves equal ones in
            // the order of GetCandidates().
            return std::pair(bool(monster->InitData->IsLocked), order_ == 1 ? *monster->Level : -*monster->Rating);
        });
    GetObject()->Child("Moving/Nobody")->SetActive(candidates_.empty());
    // Rows look up their creature by index in candidates_, so the list must be shown again
    // whenever candidates_ changes.
    friends->Show(int(candidates_.size()), [this](Object& row, int index) {
        const MonsterData& monster = *candidates_[size_t(index)];
        auto& tile = row.Part<MonsterTile>("Tile");
        tile.Show(monster);
        tile.SetChosen(monster.SelectedForConversion);
        row.Child("Locked")->SetActive(monster.InitData->IsLocked);
    });
    UpdateProjection();
}

void ConversionContent::UpdateProjection() {
    friends->Refresh();
    // The selection comes from ConversionSystem and not from candidates_, so the chosen element
    // tab isn't applied to it here.
    const ConversionSystem::Monsters chosen = ConversionSystem::GetSelected();
    const auto [points, tokens] = ConversionSystem::Project(chosen);
    Object& moving = *GetObject()->Child("Moving");
    moving.Part<Text>("Shelf/Tokens/Label")
        .SetContent(Grouped(DataLayer::Instance()->UserCurrencyData->GetCurrency(ZXObjectType::FactionToken, 0)));
    // Donate() also requires points, so the button is only visible when pressing it leads to the
    // question.
    const bool can_donate = points > 0;
    moving.Child("Sum/Points")->SetActive(can_donate);
    moving.Child("Sum/Tokens")->SetActive(can_donate);
    moving.Child("Go")->SetActive(can_donate);
    // Without the button, there is room for a longer list.
    const float low = can_donate ? 290 : 144;
    auto& list = moving.Part<engine::RectTransform>("Friends");
    list.SetOffsetMin({list.OffsetMin().x, low});
    // Keeps the sum at a fixed distance below the list: its position is 172 with the button and 26
    // without it.
    moving.Part<engine::RectTransform>("Sum").SetAnchoredPosition({0, low - 118});
    // A player only gets a reward at the end of the month after letting a creature move in.
    const int own =
        DataLayer::Instance()->UserGameData->GetReputationContributedToSeason(ContentFactionData::GetCurrentSeasonID());
    moving.Part<Text>("Sum/Words")
        .SetContent(can_donate ? LocaliseCount("LOC_HOUSES_BRING", int(chosen.size()))
                               : Localise(own > 0 ? "LOC_FACTION_NONE_SELECTED_BODY" : "LOC_HOUSES_TAKE_PART"));
    moving.Part<Text>("Sum/Points/Amount").SetContent("+" + Grouped(points));
    moving.Part<Text>("Sum/Tokens/Amount").SetContent("+" + Grouped(tokens));
    moving.Part<Text>("Go/Label").SetContent(LocaliseCount("LOC_HOUSES_LET_IN", int(chosen.size())));
}

void ConversionContent::Donate() {
    ZXAudioManager::PlayOneShot(SoundEvent::BtnSelect);
    const ConversionSystem::Monsters chosen = ConversionSystem::GetSelected();
    // Nothing is given away yet, as this only asks. UpdateProjection() hides the button when there
    // are no points, but a press without points still gets an answer.
    if (ConversionSystem::Project(chosen).Reputation > 0) return ConversionSystem::AskToDonate(chosen);
    InformationPopUp::ShowInfoPopUp("LOC_FACTION_NONE_SELECTED_HEADER", "LOC_FACTION_NONE_SELECTED_BODY",
                                    InformationType::Negative);
}

// Removes the creatures that have left from the list.
void ConversionContent::ShowMovedIn() {
    engine::Motion::Punch(GetObject()->Child("Quarrel/Rope/Knot"), 0.3f, 0.5f);
    ShowCandidates();
}

void ConversionContent::OpenFactionShop() {
    shop->Show();
    ZXAudioManager::PlayOneShot(SoundEvent::ShopEnter);
}

void ConversionContent::ShowReputationToolTip() {
    ToolTipManager::Instance()->Show("TOOLTIP_FACTION_BATTLE",
                                     GetObject()->Child("Quarrel/Rope")->Get<engine::RectTransform>());
}

void ConversionContent::ShowSeasonEnd(ConversionSystem::PendingSeasonRewards season) {
    // A confirmation that is still open was for last month's question.
    if (const auto* asked = Object::FindFirst<FactionDonationConfirm>()) asked->Get<engine::Popup>()->Close();
    seasonEnd->Setup(std::move(season));
}

// ---- Confirmation ----

void FactionDonationConfirm::Show(ConversionSystem::Monsters monsters) {
    // The creatures and the season are kept until a button is pressed. The season lets
    // GiveUpForNextMonth() notice that a new month has begun in the meantime.
    monsters_ = std::move(monsters);
    season_ = ContentFactionData::GetCurrentSeasonID();
    std::vector<std::shared_ptr<MonsterInitData>> records;
    for (const auto& monster : monsters_) records.push_back(monster->InitData);
    const UtilityMethods::WornRunes worn = UtilityMethods::GetWornRunes(records);

    Object& panel = *GetObject()->Child("Panel");
    ShowMonsters(panel);
    const auto [points, tokens] = ConversionSystem::Project(monsters_);
    panel.Part<Presents>("Content/Brings")
        .Show({{.RewardType = ZXObjectType::FactionRep, .Quantity = points},
               {.RewardType = ZXObjectType::FactionToken, .Quantity = tokens}});
    std::vector<RewardData> runes;
    for (const ContentRuneData* rune : worn.runes)
        runes.push_back({.RewardType = ZXObjectType::Rune, .Quantity = 1, .ObjectId = rune->PID});
    constexpr size_t kMaxShownRunes = 6;
    // Subtracts only above the limit, because an unsigned difference would wrap around. With eight
    // runes, more is 2 and six are shown; with five, more is 0 and all are shown.
    const size_t more = runes.size() > kMaxShownRunes ? runes.size() - kMaxShownRunes : 0;
    runes.resize(runes.size() - more);
    const bool has_runes = !runes.empty();
    for (const char* part : {"Content/RunesNote", "Content/Runes", "Content/Keep", "Content/Lose"})
        panel.Child(part)->SetActive(has_runes);
    // Without runes a single button is enough. With runes, the player has to choose between paying
    // to keep them and losing them.
    panel.Child("Buttons/Confirm")->SetActive(!has_runes);
    if (has_runes) {
        panel.Part<Presents>("Content/Runes").Show(std::move(runes));
        // The list of pictures has been shortened and moved away by now, so the full number has to
        // come from worn.runes.
        const int count = int(worn.runes.size());
        panel.Part<Text>("Content/RunesNote")
            .SetContent(more > 0 ? Localise("LOC_HOUSES_MORE_RUNES", int(more))
                                 : LocaliseForm("LOC_HOUSES_RUNES", count));
        panel.Part<Text>("Content/Keep/Price/Words").SetContent(LocaliseForm("LOC_HOUSES_KEEP_RUNES", count));
        panel.Part<Text>("Content/Lose/Label").SetContent(LocaliseForm("LOC_HOUSES_LOSE_RUNES", count));
        const RewardData price{.RewardType = worn.costType, .Quantity = worn.cost};
        panel.Part<engine::Image>("Content/Keep/Price/Sign").SetSprite(PictureOfReward(price));
        panel.Part<Text>("Content/Keep/Price/Cost").SetContent(Grouped(worn.cost));
    }
    GetObject()->Get<engine::Popup>()->Open();
}

// Shows the rarest creatures first, because one of them may have been selected by mistake.
void FactionDonationConfirm::ShowMonsters(Object& panel) {
    panel.Part<Text>("Title").SetContent(LocaliseForm("LOC_CONFIRM_DONATE_TITLE", int(monsters_.size())));
    // Sorts a copy, so that monsters_ keeps the order in which it will be donated.
    ConversionSystem::Monsters sorted = monsters_;
    // Rarity counts first and level only decides between equals: rarity 3 at level 1 comes before
    // rarity 2 at level 9.
    std::ranges::stable_sort(sorted, std::greater(), [](const auto& monster) {
        return std::pair(int(*monster->Rarity), int(*monster->Level));
    });
    constexpr size_t kMaxShownMonsters = 4;
    // The template has four numbered places, from 1 to 4, and those without a creature are hidden.
    for (size_t i = 0; i < kMaxShownMonsters; ++i) {
        Object& tile = *panel.Child("Content/Who/" + std::to_string(i + 1));
        tile.SetActive(i < sorted.size());
        if (i < sorted.size()) tile.Part<MonsterTile>("Tile").Show(*sorted[i]);
    }
    // Six creatures give a label for 2 more. With four or fewer the number below would be zero or
    // negative, but then the label is hidden.
    panel.Child("Content/More")->SetActive(sorted.size() > kMaxShownMonsters);
    panel.Part<Text>("Content/More")
        .SetContent(Localise("LOC_HOUSES_MORE_FRIENDS", int(sorted.size() - kMaxShownMonsters)));
    NameGreatestLoss(&panel.Part<Text>("Content/Rare"), monsters_, "LOC_FAREWELL_RARE");
}

bool FactionDonationConfirm::GiveUpForNextMonth() {
    // Both ways to donate check this first, so that creatures chosen for one month's question
    // don't count for the next.
    if (season_ == ContentFactionData::GetCurrentSeasonID()) return false;
    GetObject()->Get<engine::Popup>()->Close();
    InformationPopUp::ShowInfoPopUp("LOC_HOUSES", "LOC_HOUSES_NEXT_QUESTION", InformationType::Neutral, false);
    return true;
}

void FactionDonationConfirm::DoDonate(DonationOption option) {
    if (GiveUpForNextMonth()) return;
    GetObject()->Get<engine::Popup>()->Close();
    // Emptying monsters_ means that a second call has no creatures left to hand over.
    ConversionSystem::Instance()->Donate(std::exchange(monsters_, {}), option);
}

void FactionDonationConfirm::DonateKeepRunes() {
    if (GiveUpForNextMonth()) return;
    std::vector<std::shared_ptr<MonsterInitData>> records;
    for (const auto& monster : monsters_) records.push_back(monster->InitData);
    // The price is worked out again instead of being kept from Show(), because this method can run
    // a second time after the player has obtained the missing currency.
    const UtilityMethods::WornRunes worn = UtilityMethods::GetWornRunes(records);
    // If something is missing, the donation waits: the callback starts this method from the
    // beginning, including the check of the month. Otherwise the donation goes ahead at once.
    if (!OfferMissingCurrency({worn.costType, worn.cost}, this, [this] { DonateKeepRunes(); }))
        DoDonate(DonationOption::KeepRunes);
}

// ---- The end of a month ----

// The percentage is rounded down, so it can be 50 for the house that has won.
static const char* VerdictOf(bool won, int own, int others, int percentage) {
    if (!won) return "LOC_HOUSES_LOST";
    if (own == others) return "LOC_HOUSES_EVEN";
    // With 1003 points against 997, the share of 50.15 per cent becomes 50, which counts as a
    // narrow win. From 51 on it is a clear one.
    return percentage > 50 ? "LOC_HOUSES_WON" : "LOC_HOUSES_WON_BY_LITTLE";
}

void FactionSeasonRewards::Setup(ConversionSystem::PendingSeasonRewards data) {
    Data = std::move(data);
    const FactionData& standings = *DataLayer::Instance()->FactionData;
    const bool is_day = OwnFaction() == kFactions[0];
    const int own = standings.GetPoints(kFactions[is_day ? 0 : 1], Data.SeasonID),
              others = standings.GetPoints(kFactions[is_day ? 1 : 0], Data.SeasonID);
    // Adding as float avoids an integer overflow. A month without points shows 50 per cent, and
    // 300 points against 100 show 75.
    const float all = float(own) + float(others);
    const int percentage = all == 0 ? 50 : int(float(own) / all * 100);
    Object& panel = *GetObject()->Child("Panel");
    // Uses the month in which that season started, because the current month may already have
    // another question.
    panel.Part<Text>("Title").SetContent(QuestionOf(ContentFactionData::GetSeasonStartTime(Data.SeasonID)));
    // The host of the player's own house speaks here, and looks calm after a defeat instead of
    // fierce as on the main screen.
    panel.Part<engine::Image>("Content/Leader/Picture")
        .SetSprite(engine::FindSprite(std::string("painted:speaker,") + kHosts[is_day ? 0 : 1] +
                                      (Data.Won ? ",Glad" : ",Calm")));
    panel.Part<Text>("Content/Score").SetContent(Localise("LOC_SEASON_FINAL_SCORE", percentage));
    panel.Part<Text>("Message").SetContent(Localise(VerdictOf(Data.Won, own, others, percentage)));
    GetObject()->Get<engine::Popup>()->Open();
}

void FactionSeasonRewards::Collect() {
    // The rewards must be taken out before the pop-up closes, because OnDisable() clears Data.
    ConversionSystem::PendingSeasonRewards season = std::exchange(Data, {});
    GetObject()->Get<engine::Popup>()->Close();
    // A season without rewards just closes the pop-up and opens no chest.
    if (!season.Rewards.empty()) ChestSystem::Instance()->ShowRewards(season.Chest, season.Rewards);
}

}  // namespace game

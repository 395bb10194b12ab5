/*
 * Runs both ends of the automatic upgrade. In the proposal, a plan becomes Rows, the player
 * switches them or picks another grade or rarity, and Refresh redraws the list and buttons from
 * Rows; OnClickConfirm hands the rows that are on to UpgradeSystem. The result works through
 * ReplacedMUIDs by currentPage: ShowPage lays out the cards in their former grade and starts
 * RaiseInTurn, which raises them one after another. OnClickContinue moves on only after that
 * routine has brought in Onwards.
 */
#include "monsters/upgrade/auto_upgrade_popup.h"

#include <algorithm>
#include <cmath>

#include "content/localisation/localise.h"
#include "content/tables/monster_upgrade_data_table.h"
#include "core/optional_parts.h"
#include "data/monsters/monster_collection.h"
#include "data/monsters/monster_factory.h"
#include "data/rules/descriptions.h"
#include "engine/anim/motion.h"
#include "engine/anim/particles.h"
#include "engine/scene/template.h"
#include "engine/ui/deliberate.h"
#include "engine/ui/letters.h"
#include "engine/ui/popup.h"
#include "monsters/upgrade/upgrade_confirmation.h"
#include "monsters/upgrade/upgrade_result.h"
#include "monsters/upgrade/upgrade_system.h"
#include "ui/monster_tile.h"
#include "ui/zx_audio_manager.h"

namespace game {

REGISTER(AutoUpgradePopUp)
REGISTER(AutoUpgradeResult)

using engine::Object;
namespace Motion = engine::Motion;

namespace {

std::shared_ptr<MonsterData> Find(int muid) {
    return MonsterCollection::Instance()->GetMonsterData(muid);
}

// A null monster hides the tile. Refresh relies on this for empty helper places and for creatures
// that can't be found.
void ShowTile(Object& tile, const MonsterData* monster) {
    tile.SetActive(monster);
    if (!monster) return;
    tile.Get<MonsterTile>()->Show(*monster);
    tile.Get<MonsterTile>()->SetNew(false);
}

}  // namespace

// ---- The proposal ----

void AutoUpgradePopUp::OnStart() {
    if (RowList) RowList->WhenTapped("", [this](int index) { ToggleRow(index); });
}

// The pop-up must be opened first: a tab can't be chosen while it is hidden.
void AutoUpgradePopUp::Show(const AutoUpgradePlan& plan) {
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
    // Must be set before the tab is chosen and the plan is shown: OnChangeGrade ignores a tab
    // whose grade is already selected, and ShowPlan takes the rarities and the description from
    // this field.
    SelectedMonsterGrade = plan.TargetGrade;
    const auto tab = std::ranges::find(Grades, plan.TargetGrade);
    if (GradeTabs && tab != Grades.end()) GradeTabs->ChooseQuietly(int(tab - Grades.begin()));
    ShowPlan(plan);
}

void AutoUpgradePopUp::ShowPlan(const AutoUpgradePlan& plan) {
    CreateRarityDropDown(plan.TargetRarity);
    SetAutoUpgradeMonsters(plan);
}

// Replaces all rows, so whatever the player has switched off is forgotten when the grade or rarity
// changes.
void AutoUpgradePopUp::SetAutoUpgradeMonsters(const AutoUpgradePlan& plan) {
    Rows.clear();
    for (const auto& [id, materials] : plan.Materials) {
        // One locked creature, be it the one to upgrade or a helper, locks the whole row, which
        // then starts switched off.
        const bool is_locked = UtilityMethods::IsAnyMonsterLocked(id, materials);
        Rows.push_back({id, materials, !is_locked, is_locked});
    }
    // Stable, so both groups keep the order of the plan: of the rows free, locked, free, the third
    // moves up to second place and the locked one goes last.
    std::ranges::stable_partition(Rows, [](const Row& row) { return !row.IsLocked; });
    SetWords(Description,
             SelectedMonsterGrade == MonsterGrade::Unset
                 ? ""
                 : Localise("LOC_AUTO_UPGRADE_TITLE_SUB", UtilityMethods::GetMonsterGradeLoc(SelectedMonsterGrade)));
    if (GetObject()->ActiveInHierarchy()) Refresh();
}

// ---- Grades and rarities ----

void AutoUpgradePopUp::CreateRarityDropDown(ContentRarity chosen) {
    RaritiesInGrade = MonsterUpgradeDataTable::Instance()->GetAutoUpgradeRarities(SelectedMonsterGrade);
    const auto found = std::ranges::find(RaritiesInGrade, chosen);
    // Falls back to 0 if the rarity isn't offered in this grade, and also if the list is empty.
    // GenerateList therefore checks for an empty list before it uses the index.
    currentRarityIndex = found == RaritiesInGrade.end() ? 0 : int(found - RaritiesInGrade.begin());
    // The list and the index are set by now, as OnSelectedRarity and GenerateList need them even
    // without a drop-down.
    if (!RarityDropDown) return;
    std::vector<engine::Dropdown::Option> options;
    // Keeps the order of RaritiesInGrade, because OnSelectedRarity uses the option's number as an
    // index into it. The text keys count from 1, so the rarity with value 0 gets FILTER_RARITY_1.
    for (const ContentRarity rarity : RaritiesInGrade)
        options.push_back({Localise("FILTER_RARITY_" + std::to_string(int(rarity) + 1)), {}});
    RarityDropDown->SetOptions(options);
    RarityDropDown->SetQuietly(currentRarityIndex);
}

// Shows another grade, and selects the most common rarity that has a creature to upgrade, if there is one.
void AutoUpgradePopUp::OnChangeGrade(int tab) {
    if (tab < 0 || size_t(tab) >= Grades.size() || Grades[size_t(tab)] == SelectedMonsterGrade) return;
    SelectedMonsterGrade = Grades[size_t(tab)];
    ZXAudioManager::PlayOneShot(SoundEvent::IconUp);
    std::vector<ContentRarity> rarities =
        MonsterUpgradeDataTable::Instance()->GetAutoUpgradeRarities(SelectedMonsterGrade);
    // Sorts a copy from low to high, since the first match wins below. RaritiesInGrade keeps the
    // order of the table.
    std::ranges::sort(rarities);
    AutoUpgradePlan shown{.TargetRarity = ContentRarity::Common};
    for (const ContentRarity rarity : rarities) {
        AutoUpgradePlan plan = UtilityMethods::GetAutoUpgradeMonsters(SelectedMonsterGrade, rarity);
        // Suppose the lowest rarity has no rows, the next only locked ones and the third a free
        // one: the third is shown. Without the third it would be the second, and if no rarity had
        // rows, the empty plan from above.
        if (UtilityMethods::CanAnyMonsterRise(plan)) return ShowPlan(plan);
        if (shown.Materials.Empty() && !plan.Materials.Empty()) shown = std::move(plan);  // fallback: only locked rows
    }
    ShowPlan(shown);
}

void AutoUpgradePopUp::OnSelectedRarity(int selection) {
    // Choosing the current rarity again must not rebuild the list, which would reset the player's
    // switches.
    if (selection < 0 || size_t(selection) >= RaritiesInGrade.size() || selection == currentRarityIndex) return;
    currentRarityIndex = selection;
    GenerateList();
}

void AutoUpgradePopUp::GenerateList() {
    if (RaritiesInGrade.empty()) return SetAutoUpgradeMonsters({});
    SetAutoUpgradeMonsters(
        UtilityMethods::GetAutoUpgradeMonsters(SelectedMonsterGrade, RaritiesInGrade[size_t(currentRarityIndex)]));
}

// ---- The rows ----

int AutoUpgradePopUp::Selected() const {
    return int(std::ranges::count_if(Rows, [](const Row& row) { return row.IsToggleOn; }));
}

void AutoUpgradePopUp::Refresh() {
    if (RowList)
        RowList->Show(int(Rows.size()), [this](Object& line, int index) {
            const Row& row = Rows[size_t(index)];
            const auto monster = Find(row.MonsterToUpgrade);
            ShowTile(*line.Child("Who"), monster.get());
            // The upgraded creature exists only until the end of this statement. That is long
            // enough for ShowTile, but the pointer must not be kept.
            ShowTile(*line.Child("Then"), monster ? UpgradeChanges::AfterUpgrade(*monster).get() : nullptr);
            const auto& helpers = line.Child("Helpers")->Children();
            // Goes through the places in the line, not the helpers: places left over are hidden,
            // and helpers beyond the last place aren't shown.
            for (size_t i = 0; i < helpers.size(); ++i)
                ShowTile(*helpers[i], i < row.Materials.size() ? Find(row.Materials[i]).get() : nullptr);
            line.Child("Tick")->SetActive(row.IsToggleOn);
            line.Child("Locked")->SetActive(row.IsLocked);
            Motion::SetFade(&line, row.IsToggleOn ? 1 : 0.5f);
        });
    const int chosen = Selected();
    SetShown(NoResult, Rows.empty());
    if (ToggleAllButton) {
        const auto free = std::ranges::count_if(Rows, [](const Row& row) { return !row.IsLocked; });
        ToggleAllButton->SetInteractable(free > 0);
        // On only if every free row is on: 3 of 3 sets it, 2 of 3 clears it. Without the test for
        // free > 0, a list of locked rows would count as complete, as 0 equals 0.
        ToggleAllButton->SetQuietly(free > 0 && chosen == free);
    }
    if (!ConfirmButton) return;
    ConfirmButton->SetInteractable(chosen > 0);
    ConfirmButton->GetObject()->Part<engine::Text>("Label").SetContent(
        chosen < 2 ? Localise("LOC_AUTO_UPGRADE_CONFIM_SINGLE") : Localise("LOC_AUTO_UPGRADE_CONFIM", chosen));
}

void AutoUpgradePopUp::ToggleRow(int index) {
    // Ignores a double tap, which would otherwise switch the row and straight back again.
    if (index < 0 || size_t(index) >= Rows.size() || engine::Input::IsDoubleTap()) return;
    Row& row = Rows[size_t(index)];
    if (row.IsLocked) {
        ZXAudioManager::PlayOneShot(SoundEvent::TapInvalid);
        return;
    }
    row.IsToggleOn = !row.IsToggleOn;
    ZXAudioManager::PlayOneShot(row.IsToggleOn ? SoundEvent::IconUp : SoundEvent::IconDown);
    Refresh();
}

void AutoUpgradePopUp::OnToggleAllRows(bool isOn) {
    for (Row& row : Rows) row.IsToggleOn = isOn && !row.IsLocked;
    Refresh();
}

void AutoUpgradePopUp::OnClickCancel() {
    Get<engine::Popup>()->Close();
}

void AutoUpgradePopUp::OnClickConfirm() {
    // Collects copies of the helpers before the pop-up closes, so the upgrade doesn't depend on
    // Rows. If nothing is chosen, the pop-up stays open.
    engine::OrderedMap<int, std::vector<int>> chosen;
    for (const Row& row : Rows)
        if (row.IsToggleOn) chosen[row.MonsterToUpgrade] = row.Materials;
    if (chosen.Empty()) return;
    OnClickCancel();
    UpgradeSystem::Instance()->DoAutoUpgrade(std::move(chosen));
}

// ---- The result ----

void AutoUpgradeResult::ShowResult(std::vector<int> replacedMUIDs, int helpers) {
    ReplacedMUIDs = std::move(replacedMUIDs);
    // ShowPage uses the result of Find without a check, so ids without a creature have to go
    // first. This also keeps them out of the page count.
    std::erase_if(ReplacedMUIDs, [](int id) { return !Find(id); });
    SetWords(Words, Localise(helpers == 1 ? "LOC_UPGRADE_WRITES" : "LOC_UPGRADE_WRITE"));
    currentPage = 1;
    GetObject()->SetActive(true);
    Get<engine::Popup>()->Open();
    ShowPage();
}

void AutoUpgradeResult::ShowPage() {
    if (!UpgradedMonsters || !Card) return;
    // With 20 creatures and 16 per page there are (20 + 15) / 16 = 2 pages. The second starts at
    // index 16 and shows 4 creatures, 2 across, at a scale of 3.8 / 2 = 1.9. A full page is 4
    // across at 0.95, and a single creature stops at 2.0. If there are none, across is still 1,
    // which avoids a division by zero.
    const int count = int(ReplacedMUIDs.size()), first = (currentPage - 1) * perScreenItems;
    const int pages = (count + perScreenItems - 1) / perScreenItems, shown = std::min(perScreenItems, count - first);
    const int across = std::max(int(std::ceil(std::sqrt(float(shown)))), 1);
    const float scale = std::min(3.8f / float(across), 2.0f);  // fits the page into the width of four tiles
    UpgradedMonsters->SetConstraintCount(across);
    UpgradedMonsters->SetCellSize(engine::RectTransform::Of(Card.Get())->Size() * scale);
    // RaiseInTurn matches cards to ReplacedMUIDs by position, so no card of the previous page may
    // remain.
    UpgradedMonsters->GetObject()->DestroyChildren();
    for (int i = 0; i < shown; ++i) {
        // The creature already has its new grade. A copy of its record is set back by one, say
        // from 4 to 3, so that the card starts with the old look while the creature itself stays
        // as it is.
        const auto before = Find(ReplacedMUIDs[size_t(first + i)])->InitData->Copy();
        before->grd = *before->grd - 1;
        engine::Object* card = engine::Copy(Card.Get(), UpgradedMonsters->GetObject());
        card->Child("Tile")->SetLocalScale({scale, scale, 1});
        ShowTile(*card->Child("Tile"), MonsterFactory::Instance()->GenerateMonsterData(before).get());
    }
    SetWords(PageNumber, pages > 1 ? std::to_string(currentPage) + " / " + std::to_string(pages) : "");
    SetShown(Title, false);
    SetShown(Words, false);
    // While this is hidden, OnClickContinue does nothing, so the page can't change under the
    // running animation.
    SetShown(Onwards, false);
    for (const auto& light : {Rays, Flash}) Glow(light, 0, 0);
    ZXAudioManager::PlayOneShot(SoundEvent::MonsterUpgradeSkip);
    Get<engine::TapToHurry>()->Run(this, RaiseInTurn());
}

engine::Async<void> AutoUpgradeResult::Raise(engine::Ref<Object> card, int monster) {
    const engine::Ref<Object> orb = card->Child("Orb");
    orb->SetLocalPosition({0, -500, 0});
    orb->SetActive(true);
    co_await Motion::MoveInArc(orb, {0, 0}, 160, {0.38f, engine::Ease::In});
    // The card may have been destroyed during the flight, and everything below reaches into it.
    if (!orb) co_return;
    orb->SetActive(false);
    ShowTile(*card->Child("Tile"), Find(monster).get());
    Motion::Punch(card->Child("Tile/Grade"), 0.6f);
    Motion::Hop(card->Child("Tile"), 36, 0.4f);
    card->Part<engine::Particles>("Sparks").Play();
}

engine::Routine AutoUpgradeResult::RaiseInTurn() {
    co_await Motion::ArriveInTurn(UpgradedMonsters, Motion::kPop);
    const size_t first = size_t((currentPage - 1) * perScreenItems);
    for (size_t i = 0; i < UpgradedMonsters->GetObject()->Children().size(); ++i) {
        // Not awaited, so the flights overlap: each takes 0.38 seconds, but the next starts after
        // 0.1.
        Raise(UpgradedMonsters->GetObject()->Children()[i], ReplacedMUIDs[first + i]);
        co_await engine::Seconds(0.1f);
    }
    // Together with the last 0.1 from the loop this makes 0.4 seconds, just more than the flight
    // of 0.38. A longer flight in Raise needs a longer wait here.
    co_await engine::Seconds(0.3f);  // until the last light has arrived
    Glow(Flash, 0.8f, 0.05f);
    Glow(Flash, 0, {0.5f, engine::Ease::In, 0.05f});
    Glow(Rays, 0.4f, 0.5f);
    SetShown(Title, true);
    engine::Letters::Arrive(Title);
    ZXAudioManager::PlayOneShot(SoundEvent::RewardPop);
    co_await engine::Seconds(0.45f);
    Motion::Arrive(Words);
    co_await engine::Seconds(0.25f);
    Motion::Arrive(Onwards);
}

// Does nothing during the animation: a player who taps on must still see how it ends.
void AutoUpgradeResult::OnClickContinue() {
    if (!Onwards->ActiveSelf()) return;
    // With 16 per page, 16 creatures close the screen after page 1, while 17 lead to a second
    // page.
    if (currentPage * perScreenItems >= int(ReplacedMUIDs.size())) return CloseScreen();
    ++currentPage;
    ShowPage();
}

void AutoUpgradeResult::CloseScreen() {
    Get<engine::Popup>()->Close();
    UpgradeSystem::Instance()->ClearFilterIfCurrentIsEmpty();
}

}  // namespace game

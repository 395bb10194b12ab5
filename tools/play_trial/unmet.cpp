/*
 * Explains why something is missing from the diaries, using a fixed table that is searched from
 * top to bottom. Each entry pairs a name pattern with an explanation and a limit in days, and the
 * first entry whose limit lies beyond the length of the run and whose pattern fits supplies the
 * answer. The order of the table therefore matters: entries for one thing have to stand before the
 * broad ones that would also fit it. Nothing is changed or remembered between calls.
 */
#include "unmet.h"

#include <limits>
#include <string_view>

namespace trial {
namespace {

// One excuse for something not being met. All entries are compile-time constants, and their views
// point to string literals, which last as long as the program. A view of a temporary string would
// not be allowed to take their place.
struct Reason {
    // Usually a kind, a space and a name, as in "screen Crafting". Only one star has an effect:
    // either at the start with a space behind it, or as the very last character.
    std::string_view what;  // an entry in the players' diaries (see diary.h); a star stands for any beginning or end
    // Handed to the caller word for word, so it has to make sense without the entry around it.
    std::string_view why;
    // The reason only holds for runs of fewer days than this: in all others, a player should meet `what`.
    int until_day = std::numeric_limits<int>::max();
};
// The last four entries fit whole kinds and must stay at the end. In a run of 40 days, "earned
// Market Ticket" gets the explanation about calendars; with "earned *" further up, it would only
// get "may be rare". An entry without a number holds for a run of practically any length. The
// number belongs to the thing, not to the explanation: boosters excuse their screen for fewer than
// 30 days, but their purchase for fewer than 45. A pattern that is too broad hides things that
// should have been met.
constexpr Reason kReasons[] = {
    // ---- For developers ----
    {"request MCheat*", "the developers' console sends it"},
    {"reply MCheat*", "the developers' console asks for it"},
    {"* MPvPFindRegion", "the developers' console sends it"},
    {"* MDevPendingRewardsWrite", "the developers send a gift to all players"},
    {"* MDevPendingRewardUpdate", "the developers send a gift to all players"},
    {"* MDevUserMessageWrite", "the developers send a letter to all players"},
    {"* MDevUserMessageUpdate", "the developers send a letter to all players"},

    // ---- Messages that nothing sends ----
    {"* MSubmitTeamCheat", "nothing sends it"},
    {"* MUserDeactivateBoosterCheat", "nothing sends it"},
    {"* MFactionAddReputation", "nothing sends it"},
    {"* MFactionChooseFaction", "nothing sends it: the house is chosen with everything else on the first evening"},
    {"* MConfirmGacha", "nothing sends it"},
    {"* MPvPTrohpyRewardAdd", "nothing sends it: trophies come with the result of a fight"},
    {"* MUserMigrateUserId", "nothing sends it"},
    {"* MUserReconnection", "nothing sends it"},
    {"* MUvoSessionExpired", "nothing sends it: the game itself notices when the session has expired"},
    {"* MKeyRefreshReset", "no client requests it: the server sends it unasked, when a key of a full set is spent"},

    // ---- When something goes wrong ----
    {"* MDBAccessError", "the server refuses a request, but the screens offer nothing that it would refuse"},
    {"* MIAPMetaRemove", "the device's store cancels or refuses a purchase"},

    // ---- What the present content doesn't use ----
    {"deed Invalid", "stands for an unknown name in the content"},
    {"deed Level", "no code counts it; only content could name it"},
    {"deed EnlistMonster", "no code counts it; only content could name it"},
    {"deed SellEgg", "no code counts it; only content could name it"},
    {"* MResetCalendar", "no calendar restarts after a missed day"},
    {"* MResetGachaTime", "no lesson lets the player hatch a creature before it is time"},
    {"* MPVPGetTutorialPlayerRequest", "no lesson leads into a fight in the arena"},
    {"* MShopRollablePurchase", "nothing for sale is rolled from a loot table when it is bought"},
    {"* MPAUSeen", "there are no offers that appear after something that the player did"},
    {"* MPAUSetUnsetSeenTime", "there are no offers that appear after something that the player did"},

    // ---- What these players don't do ----
    {"* MUserPlaysToday", "nobody leaves the game open overnight"},
    {"* MAddDailySeasonRewardOnEndTime", "nobody has the arena open at midnight"},
    {"* MUserFeedback", "nobody can type a message"},
    {"* MUserPushNotificationStashReward", "all allow reminders when they are first asked, not later in the settings"},
    {"* MConvertCurrency", "nobody buys missing coins with gems"},
    {"* MReviveAttempt", "reviving a defeated team costs gems, which are mostly needed for something else"},
    {"* MSummonMonsterFromWildToken", "players call creatures only with the creatures' own tokens"},
    {"* MEndChallengeEvent", "nobody sends a guest away at the last chance"},
    {"* MConfirmedSeasonalEventEnd", "players rarely keep a guest, and nobody watches one leave"},
    {"lesson in_town", "for players who close the game right after battle 5; all others get \"to_town\" instead"},
    {"lesson market", "for players who first tap the market in the town; all others get \"at_market\" instead"},
    {"spent Starting Pistol", "rare, and players mostly use items of which they have plenty"},
    {"spent Sunday Roast", "rare, and players mostly use items of which they have plenty"},
    {"spent Picnic Basket", "rare, and players mostly use items of which they have plenty"},
    {"spent Spring Cleaning", "rare, and players mostly use items of which they have plenty"},

    // ---- What takes some time ----
    {"screen ChallengeEvent", "the first guest with tasks comes on January 22", 45},
    {"* MChallengeEventVerify", "the first guest with tasks comes on January 22", 45},
    {"* MClaimChallengeEventChallenge", "the first guest with tasks comes on January 22", 45},
    {"* MSumonChallengeEvent", "takes all tasks of a guest, or gems on the guest's last day", 60},
    {"* MSumonSeasonalEvent", "takes 40 invitations, which only quests give", 45},
    {"spent invitations", "takes 40 invitations, which only quests give", 45},
    {"* MEndSeasonalEvent", "the first guest leaves on January 22", 45},
    {"* MUserWelcomeBack", "greets players who were away for a week", 60},
    {"deed PurchaseDailySubscription", "the players take the boxes in the market before the newspaper", 60},
    {"* MFinishDailySubscription", "the newspaper comes for thirty days", 60},
    {"screen Conversion", "only players with many creatures give some away", 60},
    {"deed ConvertMonster", "only players with many creatures give some away", 60},
    {"deed FactionDonate", "only players with many creatures give some away", 60},
    {"* MConvertMonsters", "only players with many creatures give some away", 60},
    {"* MFactionAddedUpdate", "only players with many creatures give some away", 60},
    {"* MFactionCheckSeasonRewards", "only players with many creatures give some away", 45},
    {"* house tokens", "only players with many creatures give some away", 60},
    {"* MCollectDailySeasonReward", "the arena's first season begins on January 4", 30},
    {"* MPvPSeasonFinish", "the arena's first season ends on January 18", 30},
    {"* MPvPResetLeague", "players rarely ask for a lower league", 60},
    {"* MUserBattleTier", "the hard road opens after the story", 45},
    {"screen BoosterCollection", "boosters come after battle 36", 30},
    {"* MUserActivateBooster", "boosters come after battle 36", 45},
    {"* MUserBoosterPurchase", "boosters come after battle 36", 45},
    {"* MUserDeactivateBooster", "boosters come after battle 36", 45},
    {"* MKeyRefill2xBooster", "boosters come after battle 36", 45},
    {"* MIncubationHatchery2xBooster", "boosters come after battle 36", 45},
    {"screen TeamBuilding*", "the notice board comes after battle 27", 30},
    {"* MSubmitTeam", "the notice board comes after battle 27", 30},
    {"deed CompleteTB*", "the notice board comes after battle 27", 30},
    {"screen Crafting", "the smithy comes after battle 30", 30},
    {"* MCraftRune", "takes three runes of the same kind and strength", 45},
    {"deed CraftRune", "takes three runes of the same kind and strength", 30},
    {"deed EquipRune", "takes a creature with a free rune slot", 30},
    {"* Market Ticket", "given by the calendars that follow a player's first one", 60},
    {"* Impatient Egg", "given at level 20, and for other late achievements", 60},
    {"* Egg That Looks Back", "comes with a letter after the story", 60},
    {"* MInstantHatching", "players rarely hatch an egg at once", 30},
    {"* MSellEggs", "players rarely sell an egg", 30},
    {"* MPvPGlobalLeaderboard", "players rarely look at the leaderboards", 30},
    {"* MPvPRegionLeaderboard", "players rarely look at the leaderboards", 30},
    {"* MPvPSeasonalLeaderboard", "players rarely look at the leaderboards", 30},
    {"* MReportProfaneName", "players rarely report a name", 30},
    {"deed PurchaseDailyItem", "players rarely buy the goods of the day that aren't free", 30},
    {"* MDailyPurchase", "players rarely buy the goods of the day that aren't free", 30},
    {"earned *", "may be rare", 45},
    {"spent *", "may be rare, or kept as a reserve", 45},
    {"lesson *", "may come late in the story", 30},
    {"feature *", "may open late in the story", 45},
};

// Compares letters exactly, including their case, so an entry fits only if it spells a name as the
// diaries do. The star at the start is looked for first; a second one at the end of such a pattern
// would count as an ordinary character.
bool Fits(std::string_view name, std::string_view what) {
    // Drops the star but keeps the space, so that a whole name has to follow. "* MSubmitTeam"
    // becomes " MSubmitTeam", which fits both "request MSubmitTeam" and "reply MSubmitTeam", but
    // not "request MSubmitTeamCheat". Without the space, longer names with the same ending would
    // fit too.
    if (name.starts_with("* ")) return what.ends_with(name.substr(1));
    // The star may also stand for nothing: "screen TeamBuilding*" fits "screen TeamBuilding" as
    // well as "screen TeamBuildingSelect". The subtraction can't wrap around, since a pattern that
    // gets here has at least the star.
    if (name.ends_with('*')) return what.starts_with(name.substr(0, name.size() - 1));
    return what == name;
}

}  // namespace

// `days` is the length of the run, not the day on which something was expected. The result is a
// copy that the caller owns.
std::string WhyUnmet(const std::string& what, int days) {
    // The limit itself is excluded: "screen Crafting" is excused in a run of 29 days, but no
    // longer in one of 30. An entry that has run out doesn't end the search, so a later, broader
    // one with a higher limit could still apply.
    for (const Reason& reason : kReasons)
        if (days < reason.until_day && Fits(reason.what, what)) return std::string(reason.why);
    // Reached if no pattern fits, or if each one that does has run out, as for "earned Market
    // Ticket" from 60 days on.
    return "";
}

}  // namespace trial

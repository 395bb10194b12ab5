#include "unmet.h"

#include <limits>
#include <string_view>

namespace trial {
namespace {

struct Reason {
    std::string_view what;  // a star stands for any beginning or end
    std::string_view why;
    int until_day = std::numeric_limits<int>::max();  // from this day on, at least one player should have met it
};
constexpr Reason kReasons[] = {
    // ---- For developers ----
    {"request MCheat*", "the developers' console"},
    {"reply MCheat*", "the developers' console"},
    {"* MSubmitTeamCheat", "the developers' console"},
    {"* MUserDeactivateBoosterCheat", "the developers' console"},
    {"* MPvPFindRegion", "the developers' console"},
    {"* MFactionAddReputation", "the developers' console"},
    {"* MDevPendingRewardsWrite", "a present from the developers to everybody"},
    {"* MDevPendingRewardUpdate", "a present from the developers to everybody"},
    {"* MDevUserMessageWrite", "a letter from the developers to everybody"},
    {"* MDevUserMessageUpdate", "a letter from the developers to everybody"},

    // ---- When something goes wrong ----
    {"* MDBAccessError", "a refusal: the screens ask for nothing that would be refused"},
    {"* MUserReconnection", "a session that was lost on the server's side"},
    {"* MUvoSessionExpired", "a session that was lost on the server's side"},
    {"* MUserMigrateUserId", "an account of an older game"},
    {"* MIAPMetaRemove", "the store refuses to sell"},
    {"* MEndChallengeEvent", "somebody sends a guest away who waits at the door"},
    {"* MConfirmedSeasonalEventEnd", "a guest who leaves while the player looks on"},
    {"* MAddDailySeasonRewardOnEndTime", "midnight in the arena: they all play in the evening"},
    {"* MReviveAttempt", "another try costs gems, which they mostly keep for something else"},
    {"* MKeyRefreshReset", "the server corrects a clock that was set back"},

    // ---- Used by nothing that ships ----
    {"deed Invalid", "a word in the content that is none"},
    {"deed Level", "nobody counts it; the content can name it"},
    {"deed EnlistMonster", "nobody counts it; the content can name it"},
    {"deed SellEgg", "nobody counts it; the content can name it"},
    {"* MConfirmGacha", "creatures that hatch in the market: none are sold there"},
    {"* MFactionChooseFaction", "the house is chosen with everything else on the first evening"},
    {"* MResetCalendar", "a sheet that begins anew after a missed evening"},
    {"* MResetGachaTime", "a lesson that gives a hatch away"},
    {"* MPVPGetTutorialPlayerRequest", "a lesson that leads into a fight in the arena"},
    {"* MShopRollablePurchase", "a surprise for sale"},
    {"* MSummonMonsterFromWildToken", "tokens that suit any creature"},
    {"* MPAUSeen", "an offer for what the player has done: nothing nags here"},
    {"* MPAUSetUnsetSeenTime", "an offer for what the player has done: nothing nags here"},
    {"* MPvPTrohpyRewardAdd", "trophies come with the result of a fight"},

    // ---- What these players can't do ----
    {"* MUserPlaysToday", "a game that is left open overnight: they all close it"},
    {"* MUserFeedback", "nobody of them can write"},
    {"* MUserPushNotificationStashReward", "who said yes to the Aunt has had his present"},
    {"* MConvertCurrency", "gems for missing coins: they rather wait"},
    {"lesson in_town", "who ends the game right after battle 5: all others hear of the town on the map"},
    {"spent Starting Pistol", "of what is that rare they never have plenty"},
    {"spent Sunday Roast", "of what is that rare they never have plenty"},
    {"spent Picnic Basket", "of what is that rare they never have plenty"},
    {"spent Spring Cleaning", "of what is that rare they never have plenty"},

    // ---- What takes its time ----
    {"screen ChallengeEvent", "guests who come for tasks: from January 22 on", 45},
    {"* MUserWelcomeBack", "who was away for a week", 60},
    {"deed PurchaseDailySubscription", "the paper, once all boxes before it are signed for", 60},
    {"screen Conversion", "only who has a crowd at home gives somebody away", 60},
    {"deed ConvertMonster", "only who has a crowd at home gives somebody away", 60},
    {"deed FactionDonate", "only who has a crowd at home gives somebody away", 60},
    {"* MChallengeEventVerify", "guests who come for tasks: from January 22 on", 45},
    {"* MClaimChallengeEventChallenge", "guests who come for tasks: from January 22 on", 45},
    {"* MSumonChallengeEvent", "whose tasks are done, or who waits at the door", 60},
    {"* MSumonSeasonalEvent", "40 invitations, one for each errand", 45},
    {"* MEndSeasonalEvent", "the first guest leaves on January 22", 45},
    {"spent invitations", "40 invitations, one for each errand", 45},
    {"* MCollectDailySeasonReward", "the arena's first season: from January 4 on", 30},
    {"* MPvPSeasonFinish", "the arena's first season ends on January 18", 30},
    {"* MPvPResetLeague", "who asks in the arena for the way down", 60},
    {"* MFactionCheckSeasonRewards", "the houses' first season ends with the month", 45},
    {"* MFactionAddedUpdate", "only who has a crowd at home gives somebody away", 60},
    {"* MConvertMonsters", "only who has a crowd at home gives somebody away", 60},
    {"* house tokens", "only who has a crowd at home gives somebody away", 60},
    {"* MFinishDailySubscription", "the paper comes for thirty days", 60},
    {"* MUserBattleTier", "the hard road: after the story", 45},
    {"* MUserActivateBooster", "boosters: from battle 36 on", 45},
    {"* MUserBoosterPurchase", "boosters: from battle 36 on", 45},
    {"* MUserDeactivateBooster", "boosters: from battle 36 on", 45},
    {"* MKeyRefill2xBooster", "boosters: from battle 36 on", 45},
    {"* MIncubationHatchery2xBooster", "boosters: from battle 36 on", 45},
    {"* Market Ticket", "the sheets of later months", 60},
    {"* Impatient Egg", "the twentieth level, and other things far up", 60},
    {"* Egg That Looks Back", "a letter after the story", 60},
    {"* MCraftRune", "three of the same strength", 45},
    {"* MInstantHatching", "now and then somebody can't wait for an egg", 30},
    {"* MSellEggs", "now and then somebody sells one", 30},
    {"* MPvPGlobalLeaderboard", "now and then somebody looks at the boards", 30},
    {"* MPvPRegionLeaderboard", "now and then somebody looks at the boards", 30},
    {"* MPvPSeasonalLeaderboard", "now and then somebody looks at the boards", 30},
    {"* MReportProfaneName", "now and then somebody minds a name", 30},
    {"earned *", "what is rare", 45},
    {"spent *", "what is rare, or a reserve", 45},
    {"lesson *", "what is explained far down the road", 30},
    {"feature *", "what opens far down the road", 45},
    {"screen Crafting", "from battle 30 on", 30},
    {"screen BoosterCollection", "from battle 36 on", 30},
    {"screen TeamBuilding*", "from battle 27 on", 30},
    {"* MSubmitTeam", "from battle 27 on", 30},
    {"deed CompleteTB*", "from battle 27 on", 30},
    {"deed CraftRune", "three of the same strength", 30},
    {"deed EquipRune", "a creature with a place for one", 30},
};

bool Fits(std::string_view name, std::string_view what) {
    if (name.starts_with("* ")) return what.ends_with(name.substr(1));
    if (name.ends_with('*')) return what.starts_with(name.substr(0, name.size() - 1));
    return what == name;
}

}  // namespace

std::string WhyUnmet(const std::string& what, int days) {
    for (const Reason& reason : kReasons)
        if (days < reason.until_day && Fits(reason.what, what)) return std::string(reason.why);
    return "";
}

}  // namespace trial

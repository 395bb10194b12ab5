#pragma once
// Records of the content tables.

#include "content/content_layer.h"
#include "data/vocabulary.h"

namespace game {

class ContentMonsterData : public ContentDataObject {
    DESCRIBE(ContentMonsterData, base(ContentDataObject))
};
class ContentTBDraftData : public ContentDataObject {
    DESCRIBE(ContentTBDraftData, base(ContentDataObject))
};
class ContentFactionData : public ContentDataObject {
    DESCRIBE(ContentFactionData, base(ContentDataObject))
};

class ContentAchievementData : public ContentDataObject {
public:
    int Threshold = 0;  // the progress that completes it
    DESCRIBE(ContentAchievementData, base(ContentDataObject), fields(Threshold))
};

// ---- What a player carries, and the gachas that give it ----

enum class GachaType { Daily, Premium, Faction, Weekly, Elemental };
DESCRIBE_ENUM(GachaType, Daily, Premium, Faction, Weekly, Elemental)

class ContentGachaData : public ContentDataObject {
public:
    GachaType Type = GachaType::Daily;
    DESCRIBE(ContentGachaData, base(ContentDataObject), fields(Type))
};

class ContentBoosterData : public ContentDataObject {
public:
    BoosterType Type = BoosterType::None;
    double TimeInSeconds = 0;
    DESCRIBE(ContentBoosterData, base(ContentDataObject), fields(Type, TimeInSeconds))
};

enum class RuneType {
    Invalid,
    Health,
    Power,
    Class,
    RuneSpecialCharge,
    RuneHealingSpawn,
    RuneSpecialEffect,
    RuneElementSpawn,
    All
};
DESCRIBE_ENUM(RuneType, Invalid, Health, Power, Class, RuneSpecialCharge, RuneHealingSpawn, RuneSpecialEffect,
              RuneElementSpawn, All)

class ContentRuneData : public ContentDataObject {
public:
    RuneType _Type = RuneType::Invalid;
    ContentRarity Rarity = ContentRarity::Common;

    static unsigned GetRunePID(RuneType type, ContentRarity rarity) {  // 0 when there is none
        for (const auto& [pid, rune] : ContentLayer::GetTableContents<ContentRuneData>())
            if (rune->_Type == type && rune->Rarity == rarity) return pid;
        return 0;
    }

    DESCRIBE(ContentRuneData, base(ContentDataObject))
};

}  // namespace game

#pragma once
// The lines of the credits.

#include "content/tables/table_file.h"
#include "core/base/singleton.h"

namespace game {

struct CreditsDataObject {
    std::string DisplayText;  // in English
    std::string GERMAN, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR;
    int FontSize = 0, LineSpacing = 0;
    bool Bold = false, Italic = false, Underlined = false;
    std::string Group;
    int GroupColumns = 0;

    DESCRIBE(CreditsDataObject, fields(Bold, DisplayText, FontSize, Group, GroupColumns, Italic, LineSpacing,
                                       Underlined, GERMAN, SPANISH, FRENCH, ITALIAN, PORTUGUESE_BR))
};

struct CreditsList {
    std::vector<CreditsDataObject> CreditsData;
    DESCRIBE(CreditsList, fields(CreditsData))
};

class CreditsTable final : public MonoSingleton<CreditsTable> {
public:
    bool IsLoaded = false;
    std::vector<CreditsDataObject> Credits;

    engine::TaskHandle Initialise() { return Start(Load()); }

    DESCRIBE(CreditsTable)

private:
    engine::Routine Load();
};

}  // namespace game

#pragma once
// Words that a player's name may not contain, and names that are fine although they do. See profanity_table.h.

#include "content/catalogue/content_data_object.h"

namespace game {

class ContentProfanityData : public ContentDataObject {
public:
    std::string Word;
    DESCRIBE(ContentProfanityData, base(ContentDataObject), fields(Word))
};

class ContentAdditionalProfanityData : public ContentProfanityData {
    DESCRIBE(ContentAdditionalProfanityData, base(ContentProfanityData))
};

class ContentWhitelistProfanityData : public ContentDataObject {
public:
    std::string Word;
    DESCRIBE(ContentWhitelistProfanityData, base(ContentDataObject), fields(Word))
};

}  // namespace game

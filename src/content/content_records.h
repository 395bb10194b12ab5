#pragma once
// Records of the catalogue that have no file of their own yet.

#include "content/content_layer.h"

namespace game {

class ContentAchievementData : public ContentDataObject {
public:
    int Threshold = 0;  // the progress that completes it
    DESCRIBE(ContentAchievementData, base(ContentDataObject), fields(Threshold))
};

}  // namespace game

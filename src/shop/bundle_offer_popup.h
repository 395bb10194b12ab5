#pragma once
// One bundle over the whole screen: for what the player did, or one last time before it is gone.

#include "engine/base/not_built.h"
#include "engine/core/object.h"

namespace game {

class ContentBundleData;
class ContentPAUConversionData;
class ContentPersonalizedBundleData;

class BundleOfferPopup final : public engine::Component {
public:
    void Show(unsigned bundlePID, const ContentPAUConversionData* conversionData) { NOT_BUILT("offers of bundles"); }
    void Show(const ContentBundleData& bundle, bool isLastChance) { NOT_BUILT("offers of bundles"); }
    void Show(const ContentPersonalizedBundleData& bundle, bool isLastChance) { NOT_BUILT("offers of bundles"); }
};

}  // namespace game

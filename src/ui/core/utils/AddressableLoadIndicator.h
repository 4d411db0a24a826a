#pragma once

#include "base/Task.h"
#include "engine/core/Component.h"
#include "engine/math/Math.h"

namespace ui {

class UIDocument;

/// Loads an asset in place of an empty node, and shows a loading indicator there in the meantime.
/// Must be on a child of the empty node, together with a `UIDocument` with a `HeroLoader`. A loaded
/// template replaces the empty node; a sprite is added to it. If the asset can't be loaded, the
/// node stays empty.
class AddressableLoadIndicator final : public engine::Component {
public:
    std::string AddressableKey;
    bool assetIsSprite = false;
    int LoadIndicatorSizeInPixels = 0;
    engine::Vector2 OptionalOffsetInPixels;
    OBJECT_FIELDS(AddressableLoadIndicator, Component, AddressableKey, assetIsSprite,
                  LoadIndicatorSizeInPixels, OptionalOffsetInPixels)

    void OnStart() override;

private:
    /// Logs any problem.
    bool CheckSetupIsCorrect() const;
    void AdjustAndPositionLoadingIndicator(const UIDocument& document) const;
};

}  // namespace ui

#pragma once

#include "base/Task.h"
#include "engine/core/Component.h"
#include "engine/math/Math.h"

namespace ui {

class UIDocument;

/// Stands below an empty node of a scene, beside a `UIDocument` with a `HeroLoader`. It loads a
/// template, shows the loader over the empty node meanwhile, and then puts what it has loaded into
/// the node's place; a sprite is shown by that node itself. When it can't be loaded, the node stays
/// empty.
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
    /// What is wrong is logged.
    bool CheckSetupIsCorrect() const;
    void AdjustAndPositionLoadingIndicator(const UIDocument& document) const;
};

}  // namespace ui

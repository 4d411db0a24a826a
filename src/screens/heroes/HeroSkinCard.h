#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

enum class HeroSkinSize : int32_t { Small, Large };
ENUM_NAMES(HeroSkinSize, Small, Large)

/// A hero in one of the available skins.
class HeroSkinCardData : public ItemVisualElementData {
public:
    /// Returns the key of the frame's picture.
    std::string FrameAddressable() const;

    UI_PROP(HeroSkinSize, Size)
    UI_PROP(std::string, Name)
    UI_PROP(std::string, Portrait)
};

/// Its document contains the `AsyncImage`s "hero-skin-card-image" and
/// "hero-skin-card-frame__rarity-background".
class HeroSkinCard : public VisualElementWithEditorConfigSwitch<HeroSkinCardData> {
protected:
    void Bind() override;
};

}  // namespace ui

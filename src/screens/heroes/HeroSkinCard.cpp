/*
 * Shows a hero skin as a portrait inside a frame whose picture depends on the card's size. The
 * data object derives the frame's key, and Bind passes it on.
 */
#include "screens/heroes/HeroSkinCard.h"

#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

std::string HeroSkinCardData::FrameAddressable() const {
    return Size() == HeroSkinSize::Large ? "hero_card_skin_large_common"
                                         : "hero_card_skin_small_common";
}

void HeroSkinCard::Bind() {
    auto& portrait = MustQ<AsyncImage>(*this, "hero-skin-card-image");
    auto& frame = MustQ<AsyncImage>(*this, "hero-skin-card-frame__rarity-background");
    RegisterPropertyChangeCallback("Portrait", [&portrait](const HeroSkinCardData& data) {
        portrait.SetImageKey(data.Portrait());
    });
    // The frame's key depends on Size alone, so it is refreshed here together with the class.
    // Large removes the small class and loads "hero_card_skin_large_common".
    RegisterPropertyChangeCallback("Size", [this, &frame](const HeroSkinCardData& data) {
        EnableClass("hero-skin-card--small", data.Size() == HeroSkinSize::Small);
        frame.SetImageKey(data.FrameAddressable());
    });
}

}  // namespace ui

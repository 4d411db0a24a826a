/*
 * Styles the frame of a hero's image through classes for size, rarity and condition, and through a
 * tint for darkness. The darkness is kept in a field so that UpdateElement can apply it again to
 * the image parts.
 */
#include "ui/widgets/heroes/HeroCardFrame.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

namespace {
const std::map<CardSize, std::string> SizeClasses = {{CardSize::XSmall, "hero-frame--size-xsmall"},
                                                     {CardSize::Small, "hero-frame--size-small"},
                                                     {CardSize::Large, "hero-frame--size-large"}};
}

void HeroCardFrame::SetSize(CardSize size) { SwapInClassList(*this, size, SizeClasses); }

void HeroCardFrame::SetRarity(Rarity rarity) { SetRarityClass(*this, "hero-frame--", rarity); }

void HeroCardFrame::SetDarkness(float darkness) {
    _darkness = std::clamp(darkness, 0.f, 1.f);
    // The tint is the opposite of the darkness: 0.85 leaves 0.15 of each colour, and 0 leaves the
    // images unchanged. Alpha stays 1, so the images turn darker rather than see-through.
    const float light = 1 - _darkness;
    for (const char* const part :
         {"hero-frame__location", "hero-frame__hero-portrait", "hero-frame__rarity-frame"}) {
        if (Element* const image = Q(part)) {
            image->InlineStyle().SetBackgroundTint(toolkit::Color{light, light, light, 1});
        }
    }
}

void HeroCardFrame::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("size", &HeroCardFrame::SetSize);
    attributes.Add("rarity", &HeroCardFrame::SetRarity);
    attributes.Add("is-dead", &HeroCardFrame::SetIsDead);
    attributes.Add("darkness", &HeroCardFrame::SetDarkness);
    attributes.Add("is-unavailable", &HeroCardFrame::SetIsUnavailable);
}

}  // namespace ui

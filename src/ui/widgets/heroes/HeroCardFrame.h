#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class CardSize : int32_t { XSmall, Small, Large };
ENUM_NAMES(CardSize, XSmall, Small, Large)

/// A hero's image in the frame of its rarity. Its parts are the background "hero-frame__location",
/// the `TrovImage` "hero-frame__hero-portrait" and, on top of both, the rim
/// "hero-frame__rarity-frame".
class HeroCardFrame : public TrovVisualElement {
public:
    void SetSize(CardSize size);
    void SetRarity(Rarity rarity);
    void SetIsDead(bool dead) { EnableClass("hero-frame--dead", dead); }
    /// Darkens the frame, from 0 to 1.
    void SetDarkness(float darkness);
    void SetIsUnavailable(bool unavailable) { EnableClass("hero-frame--unavailable", unavailable); }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override { SetDarkness(_darkness); }

private:
    float _darkness = 0;
};

}  // namespace ui

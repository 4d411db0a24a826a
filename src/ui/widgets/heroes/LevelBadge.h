#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class BadgeSize : int32_t { Large, Small, XSmall };
ENUM_NAMES(BadgeSize, Large, Small, XSmall)

/// A level on a background in the color of a rarity. Its label is "level-badge__label".
class LevelBadge : public TrovVisualElement {
public:
    void SetSize(BadgeSize size);
    void SetRarity(Rarity rarity);
    void SetLevel(const std::string& level);
    void SetIsUnavailable(bool unavailable);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    BadgeSize _size = BadgeSize::Small;
    Rarity _rarity = Rarity::T1;
    std::string _level = "1";
};

}  // namespace ui

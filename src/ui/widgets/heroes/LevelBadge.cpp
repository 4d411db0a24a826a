/*
 * Shows a level badge by turning its size, rarity and level into style classes and a label. The
 * setters for these three remember their value as well as applying it, so UpdateElement can apply
 * them again, with the defaults standing in for what was never set.
 */
#include "ui/widgets/heroes/LevelBadge.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/RarityLook.h"

namespace ui {

namespace {
// A new BadgeSize needs an entry here to get its style class.
const std::map<BadgeSize, std::string> SizeClasses = {{BadgeSize::Large, "level-badge--large"},
                                                      {BadgeSize::Small, "level-badge--small"},
                                                      {BadgeSize::XSmall, "level-badge--xsmall"}};
}

void LevelBadge::SetSize(BadgeSize size) {
    _size = size;
    SwapInClassList(*this, size, SizeClasses);
}

void LevelBadge::SetRarity(Rarity rarity) {
    _rarity = rarity;
    SetRarityClass(*this, "level-badge--", rarity);
}

void LevelBadge::SetLevel(const std::string& level) {
    _level = level;
    WriteText(*this, "level-badge__label", level);
}

void LevelBadge::SetIsUnavailable(bool unavailable) {
    // This state lives only in the class list and isn't among the values that UpdateElement
    // applies.
    EnableClass("level-badge--unavailable", unavailable);
}

void LevelBadge::UpdateElement() {
    SetSize(_size);
    SetRarity(_rarity);
    SetLevel(_level);
}

void LevelBadge::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    // Attributes use the same setters as code does, so a size given in a layout is remembered too.
    attributes.Add("size", &LevelBadge::SetSize);
    attributes.Add("rarity", &LevelBadge::SetRarity);
    attributes.Add("level", &LevelBadge::SetLevel);
    attributes.Add("is-unavailable", &LevelBadge::SetIsUnavailable);
}

}  // namespace ui

/*
 * Shows a gear's rarity, level, icon and notification badge. Setting a gear stores it and runs
 * `UpdateElement`, which reads the gear's present state and writes it to the parts. Rarity goes to
 * two places: a class on the element itself, and the pips, which are an element of their own with
 * their own attribute.
 */
#include "ui/widgets/items/GearElement.h"

#include "heroes/gears/GearWithState.h"
#include "toolkit/controls/Label.h"
#include "trov/assets/gears/common/gears.pb.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovImage.h"

namespace ui {

namespace {

const std::map<GearElementStyle, std::string> StyleClasses = {
    {GearElementStyle::Style1, "inventory-item--style1"},
    {GearElementStyle::Style2, "inventory-item--style2"}};

}  // namespace

void GearRarityElement::SetGearRarity(Rarity rarity) {
    // A rarity without a look gets the class of T1, so the pips still have a class to be drawn by.
    SetRarityClass(*this, "gear-pips--", LookOf(rarity) ? rarity : Rarity::T1,
                   &RarityLook::KeyEnding);
}

void GearRarityElement::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("gear-rarity", &GearRarityElement::SetGearRarity);
}

void GearElement::SetItemStyle(GearElementStyle style) {
    SwapInClassList(*this, style, StyleClasses);
}

void GearElement::SetRarity(Rarity rarity) {
    // Kept as the fallback for a gear that specifies no rarity. If the gear does specify one, that
    // replaces this one at the next `UpdateElement`.
    _rarity = rarity;
    ShowRarity(rarity);
}

void GearElement::ShowRarity(Rarity rarity) {
    // A rarity above T5 leaves the element's class as it was; the pips are still told.
    if (rarity <= Rarity::T5) SetRarityClass(*this, "inventory-item--", rarity);
    if (auto* const pips = Q<GearRarityElement>()) pips->SetGearRarity(rarity);
}

void GearElement::SetDataForInventory(std::shared_ptr<const heroes::GearWithState> gear,
                                      bool hasNotification) {
    _gear = std::move(gear);
    // The flag is false by default, so setting a gear without it also hides a badge left from the
    // gear before.
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(hasNotification);
    UpdateElement();
}

void GearElement::UpdateElement() {
    if (!_gear) return ShowRarity(_rarity);
    // Taken once, so that rarity, level and icon all come from the same state.
    const auto now = _gear->Now();
    ShowRarity(RarityOf(now->Template->presentables()).value_or(_rarity));
    const int level = now->LevelXP.Level;
    WriteText(*this, "level-label-number", std::to_string(level));
    if (auto* const icon = Q<TrovImage>("gear-icon")) icon->SetImageOrNone(now->Presentable.Icon);
    const int maxLevel = now->LevelProfile->max_level();  // 0 if unknown
    // With a maximum of 10, level 9 doesn't count as maxed and level 10 does. Without the check
    // for 0, an unknown maximum would mark any gear as maxed.
    SetIsMax(maxLevel > 0 && level >= maxLevel);
}

bool GearElement::HasNotification() {
    const auto* const badge = Q<NotificationBadge>();
    return badge && badge->IsShowing();
}

void GearElement::ClearNotification() {
    if (auto* const badge = Q<NotificationBadge>()) badge->SetVisible(false);
}

void GearElement::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("item-style", &GearElement::SetItemStyle);
    attributes.Add("rarity", &GearElement::SetRarity);
    attributes.Add("is-max", &GearElement::SetIsMax);
    attributes.Add("has-checkbox", &GearElement::SetHasCheckbox);
    attributes.Add("checked", &GearElement::SetChecked);
}

}  // namespace ui

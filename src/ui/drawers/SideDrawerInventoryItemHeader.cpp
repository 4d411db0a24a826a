/*
 * Shows a single item at the top of a drawer. Most setters do two things: they switch a "header--"
 * class on this element, which lets the style sheet adapt the layout, and they fill a child found
 * by name. The same setters serve code and layout documents, through `DeclareAttributes`.
 */
#include "ui/drawers/SideDrawerInventoryItemHeader.h"

#include "ui/core/strings/InventoryStrings.h"
#include "ui/core/strings/StringUtils.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/heroes/Badges.h"
#include "ui/widgets/items/GearElement.h"

namespace ui {

void SideDrawerInventoryItemHeader::ApplicationBind() {
    WriteText(*this, "mission-warning", InventoryStrings::CurrentlyInMission);
}

// The two classes exclude each other, so a later call fully replaces the earlier size.
void SideDrawerInventoryItemHeader::SetSize(HeaderSize size) {
    EnableClass("header--small", size == HeaderSize::SMALL);
    EnableClass("header--large", size == HeaderSize::LARGE);
}

void SideDrawerInventoryItemHeader::SetTitle(const std::string& title) {
    WriteText(*this, "title", title);
}

void SideDrawerInventoryItemHeader::SetSubtitle(const std::string& subtitle) {
    // An empty subtitle leaves the label's old text in place and relies on the class to mark it as
    // absent.
    EnableClass("header--no-subtitle", subtitle.empty());
    if (!subtitle.empty()) WriteText(*this, "subtitle", subtitle);
}

void SideDrawerInventoryItemHeader::SetIcon(const toolkit::ElementPtr& icon) {
    // Set before the container is looked up, so the class is right even in a layout without one.
    EnableClass("header--no-icon", !icon);
    Element* const container = Q("icon-container");
    if (!container) return;
    container->Clear();
    if (icon) container->Add(icon);
}

void SideDrawerInventoryItemHeader::SetRarity(Rarity rarity) {
    EnableClass("header--has-rarity", rarity != Rarity::Unspecified);
    // `Unspecified` is passed on too, so that the pips don't keep an earlier rarity.
    if (auto* const pips = TryQFromInstance<GearRarityElement>(*this, "header__rarity-pips"))
        pips->SetGearRarity(rarity);
}

void SideDrawerInventoryItemHeader::SetMoveCost(int cost) {
    auto* const badge = TryQFromInstance<CostBadge>(*this, "header__cost-badge");
    // Without a badge the class and the label are left alone as well.
    if (!badge) return;
    AddClass("header--has-cost");
    badge->SetCost(cost);
    // Reads the cost back from the badge instead of using the argument, so that label and badge
    // show the same number.
    WriteText(*this, "move-cost", StringUtils::Format(InventoryStrings::EnergyCost, badge->Cost()));
}

// The icon has no attribute because it is an element, which code must supply through `SetIcon`.
void SideDrawerInventoryItemHeader::DeclareAttributes(toolkit::Attributes& attributes) const {
    TrovVisualElement::DeclareAttributes(attributes);
    attributes.Add("size", &SideDrawerInventoryItemHeader::SetSize);
    attributes.Add("title", &SideDrawerInventoryItemHeader::SetTitle);
    attributes.Add("subtitle", &SideDrawerInventoryItemHeader::SetSubtitle);
    attributes.Add("rarity", &SideDrawerInventoryItemHeader::SetRarity);
    attributes.Add("is-max", &SideDrawerInventoryItemHeader::SetIsMax);
    attributes.Add("move-cost", &SideDrawerInventoryItemHeader::SetMoveCost);
}

}  // namespace ui

#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class HeaderSize : int32_t { SMALL, LARGE };
ENUM_NAMES(HeaderSize, SMALL, LARGE)

/// What the drawer of one thing begins with: its card in "icon-container", the labels "title" and
/// "subtitle", a `GearRarityElement`, and for special moves a `CostBadge` with the label
/// "move-cost".
class SideDrawerInventoryItemHeader : public TrovVisualElement {
public:
    void SetSize(HeaderSize size);
    void SetTitle(const std::string& title);
    void SetSubtitle(const std::string& subtitle);
    /// In the place of the last one; null for none.
    void SetIcon(const toolkit::ElementPtr& icon);
    void SetRarity(Rarity rarity);
    void SetIsMax(bool isMax) { EnableClass("header--max-level", isMax); }
    /// Energy, from 1 to 3.
    void SetMoveCost(int cost);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ApplicationBind() override;
};

}  // namespace ui

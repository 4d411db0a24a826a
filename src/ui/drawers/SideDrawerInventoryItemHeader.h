#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class HeaderSize : int32_t { SMALL, LARGE };
ENUM_NAMES(HeaderSize, SMALL, LARGE)

/// The header of a drawer about a single item: its card in "icon-container", the labels "title" and
/// "subtitle", a `GearRarityElement`, and for special moves a `CostBadge` with the label
/// "move-cost".
class SideDrawerInventoryItemHeader : public TrovVisualElement {
public:
    void SetSize(HeaderSize size);
    void SetTitle(const std::string& title);
    void SetSubtitle(const std::string& subtitle);
    /// Replaces the previous icon. Null removes it.
    void SetIcon(const toolkit::ElementPtr& icon);
    void SetRarity(Rarity rarity);
    void SetIsMax(bool isMax) { EnableClass("header--max-level", isMax); }
    /// The energy that the move costs, from 1 to 3.
    void SetMoveCost(int cost);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void ApplicationBind() override;
};

}  // namespace ui

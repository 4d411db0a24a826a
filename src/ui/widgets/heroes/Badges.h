#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class SpecialMoveSize : int32_t { Mini, Small, Medium, Large };
ENUM_NAMES(SpecialMoveSize, Mini, Small, Medium, Large)

/// Shows the cost of a special move as one to three lit pips: "pip-1" to "pip-3".
class CostBadge : public TrovVisualElement {
public:
    void SetCostSize(SpecialMoveSize size);
    int Cost() const { return _cost; }
    void SetCost(int cost);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override { SetCost(_cost); }

private:
    int _cost = 1;
};

enum class EquipBadgeStyle : int32_t { Selected, Equipped };
ENUM_NAMES(EquipBadgeStyle, Selected, Equipped)

/// Marks a selected item with a check mark in "icon-check", or an equipped item with the picture of
/// the hero that wears it, in its `TrovImage`.
class EquipBadge : public TrovVisualElement {
public:
    void SetType(EquipBadgeStyle type);
    void SetRarity(Rarity rarity) { SetRarityClass(*this, "rarity-", rarity); }
    void SetHeroIcon(const std::string& key);

    bool IsShowing() const { return _isShowing; }
    void Show(bool skipAnim = false) { SetShowing(true, skipAnim); }
    void Hide(bool skipAnim = false) { SetShowing(false, skipAnim); }

    /// Returns the class for a socket tag, such as "might" for "m", or an empty text if there is
    /// none.
    static std::string MapSocketTagToClassConstant(const std::string& tag);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    void SetShowing(bool show, bool skipAnim);

    EquipBadgeStyle _type = EquipBadgeStyle::Selected;
    std::string _heroIcon;
    bool _isShowing = false;
    Animation _animShowHide{*this};
};

/// A short text in a label on top of an image.
class VariableBadge : public VisualElementWithSubscriptions {
public:
    void SetValue(const std::string& value);
    void SetIsUnavailable(bool unavailable);
};

}  // namespace ui

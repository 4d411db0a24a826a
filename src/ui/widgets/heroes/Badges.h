#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/RarityLook.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

enum class SpecialMoveSize : int32_t { Mini, Small, Medium, Large };
ENUM_NAMES(SpecialMoveSize, Mini, Small, Medium, Large)

/// What a special move costs, as one to three lit pips: "pip-1" to "pip-3".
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

/// Marks what is chosen, by a tick in "icon-check", or what a hero wears, by that hero's picture in
/// its `TrovImage`.
class EquipBadge : public TrovVisualElement {
public:
    void SetType(EquipBadgeStyle type);
    void SetRarity(Rarity rarity) { SetRarityClass(*this, "rarity-", rarity); }
    void SetHeroIcon(const std::string& key);

    bool IsShowing() const { return _isShowing; }
    void Show(bool skipAnim = false) { SetShowing(true, skipAnim); }
    void Hide(bool skipAnim = false) { SetShowing(false, skipAnim); }

    /// The class of what fits into a socket with that tag: "might" for "m". Empty for others.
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

/// A short value in a label, on a picture.
class VariableBadge : public VisualElementWithSubscriptions {
public:
    void SetValue(const std::string& value);
    void SetIsUnavailable(bool unavailable);
};

}  // namespace ui

#pragma once

#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace heroes {
class GearWithState;
}

namespace ui {

/// Shows the rarity of a gear as pips. The style sheet draws them for the classes "gear-pips--t1"
/// to "--t5".
class GearRarityElement : public TrovVisualElement {
public:
    GearRarityElement() { SetGearRarity(Rarity::Unspecified); }

    void SetGearRarity(Rarity rarity);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;
};

enum class GearElementStyle : int32_t { Style1, Style2 };
ENUM_NAMES(GearElementStyle, Style1, Style2)

/// A gear in a list or grid: the `TrovImage` "gear-icon", the label "level-label-number", a
/// `GearRarityElement` and a `NotificationBadge`.
class GearElement : public TrovVisualElement {
public:
    void SetItemStyle(GearElementStyle style);
    void SetRarity(Rarity rarity);
    void SetIsMax(bool isMax) { EnableClass("is-max", isMax); }
    void SetHasCheckbox(bool has) { EnableClass("inventory-item--has-checkbox", has); }
    void SetChecked(bool checked) { EnableClass("inventory-item--checked", checked); }
    void SetDisabled(bool disabled) { EnableClass("item--disabled", disabled); }

    /// Returns null until a gear has been set.
    const std::shared_ptr<const heroes::GearWithState>& Gear() const { return _gear; }
    void SetDataForInventory(std::shared_ptr<const heroes::GearWithState> gear,
                             bool hasNotification = false);
    bool HasNotification();
    void ClearNotification();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    void ShowRarity(Rarity rarity);

    Rarity _rarity = Rarity::Unspecified;  // used if the config specifies none
    std::shared_ptr<const heroes::GearWithState> _gear;
};

/// A gear that can be pressed.
class GearButton : public AnimatedButtonBase {};

}  // namespace ui

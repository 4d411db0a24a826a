#pragma once

#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace heroes {
class GearWithState;
}

namespace ui {

struct GearRowData {
    std::string IconAddress, Title, Subtitle;
    std::optional<Rarity> GearRarity;
    std::string EquipId;  ///< the hero that wears the gear; empty for none
};

/// A gear in a list to choose from. Its parts are the `TrovImage` "gear-row__icon", the labels
/// "title" and "subtitle", an `EquipBadge`, a `GearRarityElement`, "gear-row__info-icon" for gears
/// with a tooltip, and "gear-row__background-gradient" and "gear-row__halftone" for the selected
/// gear.
class GearRow : public AnimatedButtonBase {
public:
    std::string GearID;  ///< empty if the row was filled without a gear

    /// Replaces all previous data. Without a callback, the row can't be pressed.
    void SetData(const heroes::GearWithState& gear, PressHandler::Callback selected,
                 bool isSelectedByAnotherHero, bool isSelected, bool isChecked);
    void SetData(GearRowData data, PressHandler::Callback selected);

    void SetSelected(bool selected);
    void SetChecked(bool checked);
    void SetIsSelectedByAnotherHero(bool selected);
    bool IsDisabled() const { return _isDisabled; }
    void SetDisabled(bool disabled);
    /// Sets the tooltip, which uses the document "RuneTooltip". Null removes it.
    void SetTooltip(std::shared_ptr<const TrovTooltipData> data);

    /// For sorting: returns a negative number if `a` comes first. Disabled rows come last.
    static int CompareByDisabledState(const GearRow& a, const GearRow& b) {
        return a._isDisabled - b._isDisabled;
    }

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnAttach() override;
    void UpdateElement() override;
    void AnimateDown() override;
    void AnimateLeave() override;
    void AnimateUp() override;

private:
    void Highlight();
    void UpdateEquipBadge();
    void AttachTooltip();

    GearRowData _data;
    bool _isSelected = false, _isDisabled = false, _isChecked = false;
    bool _isSelectedByAnotherHero = false;
    std::shared_ptr<const TrovTooltipData> _tooltipData;
    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _tooltip;
    Animation _animSelected{*this};
};

/// The header of a gear's details: the `TrovImage` "details-gear-header__icon", the labels
/// "details-gear-header__title" and "details-gear-header__subtitle", a `GearRarityElement`, and
/// `HalftoneParticles` that celebrate a new level.
class HeroDetailsGearHeader : public TrovVisualElement {
public:
    void SetData(const heroes::GearWithState& gear, bool showSubtitle = true,
                 bool showLevelUpAnimation = false);
    void SetShowSubtitle(bool show) { EnableClass("details-gear-header--show-subtitle", show); }
    void SetIconAddress(const std::string& key);
    void LevelUp();

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

private:
    std::string _gearId;
    int _level = 0;
    Animation _animLevelUp{*this};
};

}  // namespace ui

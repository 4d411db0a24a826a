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
    std::string EquipId;  ///< of the hero that wears it; empty for none
};

/// A gear to be chosen from a list. Its parts are the `TrovImage` "gear-row__icon", the labels
/// "title" and "subtitle", an `EquipBadge`, a `GearRarityElement`, "gear-row__info-icon" for what
/// has a tooltip, and "gear-row__background-gradient" and "gear-row__halftone" for what is
/// selected.
class GearRow : public AnimatedButtonBase {
public:
    std::string GearID;  ///< empty without one

    /// In the place of all that was there. Without a callback it can't be pressed.
    void SetData(const heroes::GearWithState& gear, PressHandler::Callback selected,
                 bool isSelectedByAnotherHero, bool isSelected, bool isChecked);
    void SetData(GearRowData data, PressHandler::Callback selected);

    void SetSelected(bool selected);
    void SetChecked(bool checked);
    void SetIsSelectedByAnotherHero(bool selected);
    bool IsDisabled() const { return _isDisabled; }
    void SetDisabled(bool disabled);
    /// In the document "RuneTooltip"; none takes it away.
    void SetTooltip(std::shared_ptr<const TrovTooltipData> data);

    /// For sorting: below 0 where the first row comes first. Those that can be chosen do.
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

/// What stands over a gear's details: the `TrovImage` "details-gear-header__icon", the labels
/// "details-gear-header__title" and "details-gear-header__subtitle", a `GearRarityElement` and
/// `HalftoneParticles` for a new level.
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

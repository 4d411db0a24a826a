#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/base/Rarity.h"
#include "ui/widgets/buttons/AnimatedButtonBase.h"

namespace heroes {
class GearWithState;
}

namespace ui {

/// One of a hero's sockets, and the gear in it. A socket takes gears of one class: "might",
/// "resilience", "agility" or "tactics". Its parts are "gear-slot__background-holder", the
/// `TrovImage`s "gear-slot__icon" for the gear and "gear-slot__class-icon", the label "title", a
/// `GearRarityElement` and `HalftoneParticles`. Elements with the class "gear-slot__glow" or
/// "gear-slot__highlight" pulse while the socket is selected.
class GearSocketSlot : public AnimatedButtonBase {
public:
    /// The socket is empty if `gear` is null. `clicked` may be empty.
    void SetData(std::shared_ptr<const heroes::GearWithState> gear,
                 PressHandler::Callback clicked = {});
    void SetIsEquipped(bool equipped) { EnableClass("gear-slot--equipped", equipped); }
    void SetIsSelected(bool selected);
    void SetShowTitle(bool show) { EnableClass("gear-slot--show-title", show); }
    void SetIsLocked(bool locked) { EnableClass("gear-slot--locked", locked); }
    /// Ignores unknown classes.
    void SetStatClass(const std::string& statClass);
    void SetGearRarity(Rarity rarity);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;
    void AnimateDown() override;
    void AnimateLeave() override;
    void AnimateUp() override;

private:
    void Celebrate();
    void Pulse();
    void AddIconTweens(std::optional<float> from, float to, float seconds, engine::Ease ease);

    std::string _statClass;
    Rarity _rarity = Rarity::Unspecified;
    std::string _gearIcon;  // icon of the gear in the socket; empty for none
    bool _isSelected = false;
    Animation _animSocket{*this}, _animHighlight{*this};
};

}  // namespace ui

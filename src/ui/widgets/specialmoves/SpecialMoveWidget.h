#pragma once

#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace heroes {
class GearWithState;
}

namespace ui {

enum class SpecialMoveStyle : int32_t { Style1, Style2 };
ENUM_NAMES(SpecialMoveStyle, Style1, Style2)

/// Writes a special move into an element's parts, as far as its document has them: the `TrovImage`
/// "special-move__icon", `CostBadge`s, the labels "special-move__level-label" and
/// "special-move__name", and a `SpecialMoveBind` for the hero who wears it.
namespace SpecialMoveParts {

using GearPtr = std::shared_ptr<const heroes::GearWithState>;

void SetButtonSize(toolkit::Element& widget, SpecialMoveSize size);
void SetButtonStyle(toolkit::Element& widget, SpecialMoveStyle style);
void SetIcon(toolkit::Element& widget, const std::string& key);
void SetCost(toolkit::Element& widget, int cost);
void SetLevel(toolkit::Element& widget, int level);
void SetBind(toolkit::Element& widget, const std::string& heroIcon, Rarity rarity);
void Show(toolkit::Element& widget, const heroes::SpecialMoveBuffs* move);
/// Now and whenever the gear changes.
base::Subscription Follow(toolkit::Element& widget, const GearPtr& gear, bool showBind);

}  // namespace SpecialMoveParts

/// The base of widgets that show a special move: that of a hero, one that the player has as a gear,
/// or a picture with numbers. They show what they were given last.
template <class Base>
class SpecialMoveWidget : public Base {
public:
    /// Without one it is as large as a medium one.
    void SetButtonSize(SpecialMoveSize size) { SpecialMoveParts::SetButtonSize(*this, size); }
    void SetButtonStyle(SpecialMoveStyle style) { SpecialMoveParts::SetButtonStyle(*this, style); }

    /// Follows the gear. With `showBind` it shows who wears it, or whose it is while it is worn. At
    /// its last level it has the class "special-move--max-level".
    void SetData(const SpecialMoveParts::GearPtr& gear, bool showBind = false) {
        _following = SpecialMoveParts::Follow(*this, gear, showBind);
    }
    /// Null is no move.
    void SetData(const SpecialMovePtr& move) {
        _following.End();
        SpecialMoveParts::Show(*this, move.get());
    }
    void SetAbilityIconFromClass(const std::string& key) {
        _following.End();
        SpecialMoveParts::SetIcon(*this, key);
    }
    void SetCost(int cost) { SpecialMoveParts::SetCost(*this, cost); }
    void SetLevel(int level) { SpecialMoveParts::SetLevel(*this, level); }
    /// The hero who wears the move; none for an empty key.
    void SetBind(const std::string& heroIcon, Rarity rarity = Rarity::Unspecified) {
        SpecialMoveParts::SetBind(*this, heroIcon, rarity);
    }

    void DeclareAttributes(toolkit::Attributes& attributes) const override {
        Base::DeclareAttributes(attributes);
        attributes.Add("button-size", &SpecialMoveWidget::SetButtonSize);
        attributes.Add("button-style", &SpecialMoveWidget::SetButtonStyle);
    }

private:
    base::Subscription _following;
};

/// Marks a special move with the hero who wears it.
class SpecialMoveBind : public EquipBadge {
public:
    SpecialMoveBind() { SetType(EquipBadgeStyle::Equipped); }
};

/// A special move's picture with its price in energy.
class SpecialMoveElement : public SpecialMoveWidget<TrovVisualElement> {
public:
    /// That of a gear, which is 1 where the profile says none.
    static int GetSpecialMoveCostFromLevelProfile(const std::string& levelProfileId);
};

/// A special move's picture with its level.
class SpecialMoveWithLevelElement : public SpecialMoveWidget<TrovVisualElement> {};

/// The same with its name, for the one that is chosen among many.
class SpecialMoveDetailsPanel : public SpecialMoveWidget<TrovVisualElement> {};

}  // namespace ui

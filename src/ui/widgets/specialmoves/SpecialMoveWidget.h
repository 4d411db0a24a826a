#pragma once

#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace heroes {
class GearWithState;
}

namespace ui {

enum class SpecialMoveStyle : int32_t { Style1, Style2 };
ENUM_NAMES(SpecialMoveStyle, Style1, Style2)

/// These functions show a special move in the parts of an element, as far as its document has them:
/// the `TrovImage` "special-move__icon", `CostBadge`s, the labels "special-move__level-label" and
/// "special-move__name", and a `SpecialMoveBind` for the hero that wears it.
namespace SpecialMoveParts {

using GearPtr = std::shared_ptr<const heroes::GearWithState>;

void SetButtonSize(toolkit::Element& widget, SpecialMoveSize size);
void SetButtonStyle(toolkit::Element& widget, SpecialMoveStyle style);
void SetIcon(toolkit::Element& widget, const std::string& key);
void SetCost(toolkit::Element& widget, int cost);
void SetLevel(toolkit::Element& widget, int level);
void SetBind(toolkit::Element& widget, const std::string& heroIcon, Rarity rarity);
void Show(toolkit::Element& widget, const heroes::SpecialMoveBuffs* move);
/// Shows the gear, now and whenever it changes.
base::Subscription Follow(toolkit::Element& widget, const GearPtr& gear, bool showBind);

}  // namespace SpecialMoveParts

/// Base class of widgets that show a special move: that of a hero, one that the player owns as a
/// gear, or only an image with numbers. New data replaces the previous move.
template <class Base>
class SpecialMoveWidget : public Base {
public:
    /// The default is the medium size.
    void SetButtonSize(SpecialMoveSize size) { SpecialMoveParts::SetButtonSize(*this, size); }
    void SetButtonStyle(SpecialMoveStyle style) { SpecialMoveParts::SetButtonStyle(*this, style); }

    /// Shows the gear and follows its changes. While somebody wears the gear, `showBind` also shows
    /// the hero that it is bound to, or else the wearer. At the highest level, the widget has the
    /// class "special-move--max-level".
    void SetData(const SpecialMoveParts::GearPtr& gear, bool showBind = false) {
        _following = SpecialMoveParts::Follow(*this, gear, showBind);
    }
    /// Null shows an empty widget.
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
    /// Shows the hero that wears the move. An empty key hides it.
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

/// A special move's image with its cost in energy.
class SpecialMoveElement : public SpecialMoveWidget<TrovVisualElement> {
public:
    /// Returns the energy cost of a gear, which is 1 if the level profile specifies none.
    static int GetSpecialMoveCostFromLevelProfile(const std::string& levelProfileId);
};

/// A special move's image with its level.
class SpecialMoveWithLevelElement : public SpecialMoveWidget<TrovVisualElement> {};

/// Also shows the name. Used for the selected one of several moves.
class SpecialMoveDetailsPanel : public SpecialMoveWidget<TrovVisualElement> {};

}  // namespace ui

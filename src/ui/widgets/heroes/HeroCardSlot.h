#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/widgets/buttons/ButtonOfParts.h"
#include "ui/widgets/heroes/HeroCard.h"
#include "ui/widgets/inputs/SelectableList.h"

namespace ui {

/// Where a hero of a team will stand: a head in "slot-head" and dots in "slot-halftones", with the
/// button "button" over them.
class HeroCardEmptySlot : public ButtonOfParts {
public:
    HeroCardEmptySlot();

    PressHandler::Callback& ButtonPressedEvent = Press.OnClick;
    void Highlight() { SetHighlighted(true); }
    void UnHighlight() { SetHighlighted(false); }

private:
    void SetHighlighted(bool highlighted);
    Animation _animHighlight{*this};
};

/// An empty place for anything, which can show a picture in the `TrovImage` "slotImage".
class GenericEmptySlot : public VisualElementWithSubscriptions {
public:
    /// Empty for the empty place.
    void SetSlotImage(const std::string& key);
    void ClearSlotImage() { SetSlotImage(""); }
    void Highlight() { AddClass("highlighted"); }
    void UnHighlight() { RemoveClass("highlighted"); }
    void ShowPlusIcon(bool show);
};

/// A place in a team that is being put together: a `HeroCard`, or a `HeroCardEmptySlot` and
/// "empty-slot-image" while there is none. Over them lie "swap-icon" and the `MinusButton`.
class HeroCardSlot : public VisualElementWithSubscriptions {
public:
    int SlotIndex = -1;  ///< what the callbacks get
    /// A tap on the empty place.
    std::function<void(int slot)> OnEmptySlotSelected;
    /// A tap on the hero, which is to leave.
    std::function<void(int slot)> OnMinusButtonSelected;
    /// The hero's details are asked for.
    std::function<void(int slot)> OnDetailsSelected;

    bool IsEmpty() const { return _isEmpty; }
    std::string HeroId() { return Card() ? Card()->Id() : ""; }
    void SetState(HeroCardState state);
    void SetCanDelete(bool canDelete);

    void SetHeroCardData(heroes::ICharacterPtr hero,
                         std::optional<base::Observable<float>> health = {});
    void ClearSlot();

    // While a card is dragged over it.
    void Highlight();
    void UnHighlight();
    /// Shows that the hero can be swapped; an empty slot shows nothing.
    void ShowSwap();
    void HideSwap();

protected:
    void Bind() override;

private:
    HeroCard* Card() { return Q<HeroCard>(); }
    void ShowFace();

    bool _isEmpty = true, _isHighlighted = false;
    std::string _currentHero;  // its template
    Animation _animHighlight{*this}, _animSetData{*this}, _animSwapIcon{*this};
};

/// Cards one after the other, of which one is the active one.
class HeroCardScrollHolder : public toolkit::Element {
public:
    toolkit::ElementPtr ActiveCard;  ///< none while there is none
    int CardIndex = 0;

    /// Adds a card, which becomes the active one.
    void AddCard(toolkit::ElementPtr card);
    /// Whether none of them is shown.
    bool IsEmpty() const;
    void DeactivateChildren();
};

/// A hero's costume, one of which is selected and one worn: the `TrovImage`
/// "costume-card__portrait", "costume-card__selected-container" and
/// "costume-card__halftone-container" for the selected one, and the `ToggleContainer`
/// "costume-card__equipped-toggle".
class CostumeCardButton : public SelectableButton {
public:
    void SetData(const std::string& imageKey);
    void SetIsEquipped(bool equipped);
    bool IsEquipped();

protected:
    void AnimateSetup() override;
    void AnimateSelect() override { SetSelectedLook(true); }
    void AnimateUnselect() override { SetSelectedLook(false); }

private:
    void SetSelectedLook(bool selected);

    Animation _animSelect{*this};
};

}  // namespace ui

#pragma once

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"
#include "ui/foundation/tooltips/TooltipDecorator.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"
#include "ui/widgets/texts/TrovBasicTooltip.h"

namespace ui {

/// The card of one of a hero's special moves, alone or in a list.
class SpecialMoveCard : public VisualElementWithEditorConfigSwitch<SpecialMoveCardData> {
protected:
    void Bind() override;
    void OnDetach() override { _tooltip.reset(); }
    bool OnDataSourceChanged(SpecialMoveCardData* data) override;

private:
    void PopLocked(SpecialMoveCardData& data);

    std::unique_ptr<TooltipDecorator<TrovBasicTooltip>> _tooltip;
    toolkit::ItemPtr _endFlash, _hideTooltip;
};

/// A slot for a special move, shown by a `SpecialMoveButton`. While it is empty, it invites the
/// player to add a move.
class SpecialMoveSlot : public VisualElementWithEditorConfigSwitch<SpecialMoveSlotData> {
protected:
    void Bind() override;
};

/// A grid of cards to choose from, in the `ItemGridView` "special-move-grid__grid".
class SpecialMoveGrid : public VisualElementWithEditorConfigSwitch<SpecialMoveGridData> {
protected:
    void Bind() override;
    void OnAttach() override;
    void OnDetach() override;
};

/// A special move among rewards or costs.
class SpecialMoveItem : public VisualElementWithEditorConfigSwitch<SpecialMoveItemData> {
protected:
    void Bind() override;
};

}  // namespace ui

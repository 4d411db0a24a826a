#pragma once

#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/specialmoves/SpecialMoveData.h"

namespace ui {

struct SpecialMoveDetailsModalData : ScreenData {
    explicit SpecialMoveDetailsModalData(SpecialMovePtr move = {}) : SpecialMove(std::move(move)) {}
    const SpecialMovePtr SpecialMove;
};

/// Describes a special move in full, in a `SpecialMoveElement` and a `SpecialMoveDetails`.
class SpecialMoveDetailsModal : public DialogWithCloseTemplate<SpecialMoveDetailsModalData> {
protected:
    bool OnDataSourceChanged(SpecialMoveDetailsModalData* data) override;
};

struct SpecialMoveTokenDetailsModalData : ScreenData {
    explicit SpecialMoveTokenDetailsModalData(std::string token = {})
        : SpecialMoveToken(std::move(token)) {}
    const std::string SpecialMoveToken;  ///< the item's ID
};

/// Shows the special move that a token is for and, in a `HeroCardGrid`, the heroes who can have it.
class SpecialMoveTokenDetailsModal
    : public DialogWithCloseTemplate<SpecialMoveTokenDetailsModalData> {
protected:
    bool OnDataSourceChanged(SpecialMoveTokenDetailsModalData* data) override;
};

}  // namespace ui

#pragma once

#include "heroes/gears/GearWithState.h"
#include "heroes/roster/ICharacter.h"
#include "ui/modals/SwapModal.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

struct RebindModalData : ModalBaseScreenData {
    heroes::ICharacterPtr SwapFromCharacter, SwapToCharacter;
    heroes::GearPtr SpecialMove;
    std::function<void()> OnSwapConfirmClicked;
};

/// Asks whether another hero is to have a special move, which reads otherwise for each of them. No
/// screen asks that yet.
class RebindModal : public SwapModal {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<RebindModalData>(); }

protected:
    void OnInit() override;
    base::Task<> OnInitAsync() override;
};

/// What a special move does for a hero: his picture in "binding-stats__legend-icon", his name in
/// "binding-stats__legend-name", and the words for it.
class BindingStats : public TrovVisualElement {
public:
    void SetData(const heroes::ICharacter& hero, const heroes::GearWithState& move);
};

}  // namespace ui

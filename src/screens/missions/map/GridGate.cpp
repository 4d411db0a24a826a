#include "screens/missions/map/GridGate.h"

#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

GridGateData::GridGateData(missions::GatePtr gate) : Gate(std::move(gate)) {
    if (!Gate) return;
    _changes = Gate->IsOpenedAsObservable().Subscribe([this](bool isOpen) { SetIsOpen(isOpen); });
}

void GridGate::Bind() {
    RegisterPropertyChangeCallback("IsOpen", [this](GridGateData& data) {
        const bool opens = data.IsOpen() && _wasClosed;
        _wasClosed = !data.IsOpen();
        const auto show = [this, isOpen = data.IsOpen()] {
            EnableClass("grid-gate--open", isOpen);
            EnableClass("grid-gate--closed", !isOpen);
        };
        _opens.End();
        if (!opens) return show();
        const auto sequence = _opens.Begin();
        sequence->Append(MarbolenTween::ShakeRotation(*this));
        sequence->AppendCallback(show);
    });
}

}  // namespace ui

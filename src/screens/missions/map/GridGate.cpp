/*
 * Shows the gates of a map: the data follows the gate's observable, the element swaps its open and
 * closed classes, and a second element lists restrictions as labels.
 */
#include "screens/missions/map/GridGate.h"

#include "toolkit/controls/Label.h"
#include "ui/foundation/elements/VisualElementExtensions.h"

namespace ui {

GridGateData::GridGateData(missions::GatePtr gate) : Gate(std::move(gate)) {
    if (!Gate) return;
    _changes = Gate->IsOpenedAsObservable().Subscribe([this](bool isOpen) { SetIsOpen(isOpen); });
}

void GridGate::Bind() {
    RegisterPropertyChangeCallback("IsOpen", [this](GridGateData& data) {
        // Must be computed before _wasClosed is updated. As that starts out false, a gate that is
        // open from the beginning appears so without shaking.
        const bool opens = data.IsOpen() && _wasClosed;
        _wasClosed = !data.IsOpen();
        // Captures the value instead of the data, because the sequence calls this only after the
        // shake.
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

void CharacterTagGridGate::Bind() {
    auto& lines = MustQ(*this, "character-tag-grid-gate__restrictions");
    RegisterPropertyChangeCallback("Restrictions", [&lines](CharacterTagGridGateData& data) {
        lines.Clear();
        for (const std::string& restriction : data.Restrictions()) {
            const auto line = std::make_shared<toolkit::Label>(restriction);
            line->AddClass("character-tag-grid-gate__restriction");
            lines.Add(line);
        }
    });
}

}  // namespace ui

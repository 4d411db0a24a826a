#pragma once

#include "screens/summon/GachaData.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// A banner in the list of summons: "bg-asset" with the hero of "hero-asset" before it, the label
/// "foreground-title", a `TimerLabelRibbon` while its time is limited, and "button" over all. The
/// one on show has the class "active", all others "deactive".
class GachaPreviewItem : public ButtonOfParts {
public:
    GachaPreviewItem();

    void SetVisualData(const GachaSummonInfo& summon);
    void SetState(bool activated);
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }
};

}  // namespace ui

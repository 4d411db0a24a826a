#pragma once

#include "screens/summon/GachaData.h"
#include "ui/widgets/buttons/ButtonOfParts.h"

namespace ui {

/// A banner in the list of summons: "bg-asset" behind the hero in "hero-asset", the label
/// "foreground-title", a `TimerLabelRibbon` if the summon is limited in time, and "button" on top.
/// The selected banner has the class "active", all others "deactive".
class GachaPreviewItem : public ButtonOfParts {
public:
    GachaPreviewItem();

    void SetVisualData(const GachaSummonInfo& summon);
    void SetState(bool activated);
    void SetCallback(PressHandler::Callback callback) { ButtonCallback = std::move(callback); }
};

}  // namespace ui

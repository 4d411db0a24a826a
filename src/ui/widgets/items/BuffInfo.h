#pragma once

#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/items/BuffItemData.h"

namespace ui {

/// All about one buff: the labels "BuffName" and "SourceText", the `TrovImage` "Icon", a
/// `RichTextElement` inside "BuffDescription"; how long it lasts, "TimeLeft" in "TimeContainer";
/// whom it is activated for, in "ActivatedForIconContainer" in "ActivatedForHolder".
class BuffInfo : public VisualElementWithSubscriptions {
public:
    /// The last two tell whom it is activated for: heroes by their icons, others by their names.
    void SetBuffData(const BuffItemData& data,
                     const std::vector<std::string>& activatedForIcons = {},
                     const std::vector<std::string>& activatedForTags = {});

protected:
    void OnAttach() override { ShowDuration(); }
    void Dispose() override;

private:
    void ShowActivatedFor(const std::vector<std::string>& icons,
                          const std::vector<std::string>& tags);
    void ShowDuration();

    std::shared_ptr<const zek::services::buffs::common::BuffDuration> _duration;
    std::unique_ptr<CountdownLabelController> _countdown;
};

}  // namespace ui

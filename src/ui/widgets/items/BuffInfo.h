#pragma once

#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/items/BuffItemData.h"

namespace ui {

/// Describes one buff: the labels "BuffName" and "SourceText", the `TrovImage` "Icon", and a
/// `RichTextElement` inside "BuffDescription". "TimeLeft" in "TimeContainer" shows how long it
/// lasts, and "ActivatedForIconContainer" in "ActivatedForHolder" shows whom it is activated for.
class BuffInfo : public VisualElementWithSubscriptions {
public:
    /// `activatedForIcons` and `activatedForTags` say whom the buff is activated for: heroes by
    /// their icons, and others by their names.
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

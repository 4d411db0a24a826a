#pragma once

#include <optional>

#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace ui {

/// How the style sheet distinguishes active bonuses from inactive ones.
enum class ActivityStatusStyle : int32_t { NONE, COLOR, OPACITY };
ENUM_NAMES(ActivityStatusStyle, NONE, COLOR, OPACITY)

struct RuneSetBonusRowData {
    std::string IconAddress, Title, Subtitle;
    std::optional<int> ProgressCurrent, ProgressTotal;  ///< shown if both are set
    bool BonusIsActive = false;
    ActivityStatusStyle StatusStyle = ActivityStatusStyle::NONE;
    std::string Description;  ///< a rich text
};

/// Shows what a tier of a rune set adds. Its parts are an image, the labels "title", "subtitle",
/// "progress-current", "progress-total" and "active-tag", and the rich text "description".
class RuneSetBonusRow : public VisualElementWithSubscriptions {
public:
    /// A count that isn't set keeps its previous value.
    void SetData(RuneSetBonusRowData data);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnAttach() override { UpdateElement(); }

private:
    void UpdateElement();

    RuneSetBonusRowData _data;
    bool _withProgress = false, _withDescription = false;
};

}  // namespace ui

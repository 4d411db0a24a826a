#pragma once

#include <string_view>
#include <vector>

#include "ui/foundation/elements/VisualElementWithSubscriptionsOf.h"

namespace ui {

class LoadingTipData : public VisualElementDataWithComputedProperties {
public:
    explicit LoadingTipData(std::string title = {}, std::string description = {});
    void UpdateComputedProperties() override;

    UI_PROP(std::string, Title)
    UI_PROP(std::string, Description)
    UI_PROP(bool, HasData, false)
};
using LoadingTips = std::vector<std::shared_ptr<LoadingTipData>>;

namespace LoadingTipList {
/// Parses JSON of the form {"Tips": [{"Title": "…", "Description": "…"}]}, whose texts may be
/// localization IDs. Returns no tips for a blank text, and throws `FormatError` for invalid JSON.
LoadingTips Parse(std::string_view text);
}  // namespace LoadingTipList

class LoadingTipViewData : public VisualElementData {
    UI_PROP(ui::LoadingTips, LoadingTips)
};

/// Shows one tip. Its document binds the texts.
class LoadingTip : public VisualElementWithSubscriptionsOf<LoadingTipData> {};

/// Shows a new tip every few seconds in the `LoadingTip` that it contains, if the player has the
/// entitlement for tips. No tip is repeated until all have been shown, counted across all views.
class LoadingTipView : public VisualElementWithSubscriptionsOf<LoadingTipViewData> {
public:
    void SwapLoadingTip();

protected:
    void Bind() override;

private:
    static inline std::vector<int> _unreadTips;  // indices of the tips not shown in this cycle
    static inline size_t _lastTipsCount = 0;     // number of tips in this cycle
};

}  // namespace ui

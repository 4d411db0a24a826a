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
/// {"Tips": [{"Title": "…", "Description": "…"}]}, texts or their ids. None for a blank text;
/// throws `FormatError` for one that isn't JSON.
LoadingTips Parse(std::string_view text);
}  // namespace LoadingTipList

class LoadingTipViewData : public VisualElementData {
    UI_PROP(ui::LoadingTips, LoadingTips)
};

/// Shows one tip. Its document binds the texts.
class LoadingTip : public VisualElementWithSubscriptionsOf<LoadingTipData> {};

/// Shows another tip every few seconds in the `LoadingTip` that it holds, if the player may have
/// them; none comes twice before all have come. All views share that order.
class LoadingTipView : public VisualElementWithSubscriptionsOf<LoadingTipViewData> {
public:
    void SwapLoadingTip();

protected:
    void Bind() override;

private:
    bool _isAllowed = false;
    static inline std::vector<int> _unreadTips;  // their places
    static inline size_t _lastTipsCount = 0;     // for which the cycle was begun
};

}  // namespace ui

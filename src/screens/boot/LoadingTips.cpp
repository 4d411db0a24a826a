/*
 * Parses the loading tips and shows them in random order. Parse turns JSON into a list of tip
 * data, which reaches the LoadingTipView through its data source. The view swaps its tip when
 * bound, when the list changes and on a timer. All views draw from one shared set of unread
 * indices, which is refilled when it runs empty.
 */
#include "screens/boot/LoadingTips.h"

#include <numeric>

#include "base/Json.h"
#include "engine/math/Math.h"
#include "pursuits/entitlements/EntitlementsManager.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/Text.h"

namespace ui {

LoadingTipData::LoadingTipData(std::string title, std::string description) {
    SetTitle(std::move(title));
    SetDescription(std::move(description));
}

void LoadingTipData::UpdateComputedProperties() {
    SetHasData(!Title().empty() || !Description().empty());
}

LoadingTips LoadingTipList::Parse(std::string_view text) {
    LoadingTips tips;
    // A blank text isn't valid JSON, so it has to be handled before the parser sees it.
    if (text.find_first_not_of(" \t\r\n") == text.npos) return tips;
    const base::Json json = base::ParseJson(text);
    if (!json.is_object() || !json.contains("Tips")) return tips;
    for (const base::Json& tip : json["Tips"]) {
        if (!tip.is_object()) continue;
        const auto read = [&](const char* name) -> std::string {
            return Text{tip.value(name, std::string())};
        };
        tips.push_back(std::make_shared<LoadingTipData>(read("Title"), read("Description")));
    }
    return tips;
}

void LoadingTipView::Bind() {
    constexpr double interval = 5000;
    SwapLoadingTip();
    Schedule([this](auto) { SwapLoadingTip(); })->StartingIn(interval)->Every(interval);
    RegisterPropertyChangeCallback("LoadingTips", [this] { SwapLoadingTip(); });
}

void LoadingTipView::SwapLoadingTip() {
    auto* const view = Q<LoadingTip>();
    const LoadingTipViewData* const data = DataSourceOfType();
    if (!view || !data || data->LoadingTips().empty()) return;
    // Look again each time, because the player may be logging in.
    const auto* const flags = GameUIManager::ManagerOfType<pursuits::EntitlementsManager>();
    if (!flags || !flags->IsEntitlementActive("feature_loading_tips")) return;
    const LoadingTips& tips = data->LoadingTips();
    // The unread indices belong to a list of a certain length. If 10 tips are replaced by 4, a
    // leftover index 9 would make tips.at throw, so a new cycle starts.
    if (tips.size() != _lastTipsCount) _unreadTips.clear();
    _lastTipsCount = tips.size();
    // The last tip of a cycle may be drawn first in the next cycle. Then draw another one.
    for (int attempt = 0; attempt < 3; ++attempt) {
        if (_unreadTips.empty()) {
            _unreadTips.resize(tips.size());
            std::iota(_unreadTips.begin(), _unreadTips.end(), 0);
        }
        const int drawn = engine::Random::Range(0, static_cast<int>(_unreadTips.size()));
        const auto& tip = tips.at(_unreadTips[drawn]);
        _unreadTips.erase(_unreadTips.begin() + drawn);
        // The skipped tip is already erased, so the next attempt draws from the others or, if none
        // is left, from a refilled set. With a single tip that is already shown, all three
        // attempts draw it and the view keeps it.
        if (tip == view->OwnDataSource()) continue;
        return view->SetDataSource(tip);
    }
}

}  // namespace ui

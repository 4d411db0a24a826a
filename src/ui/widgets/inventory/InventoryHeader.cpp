/*
 * Runs the bar above an inventory list. Quick filter tabs come from a fixed set in the document:
 * they are handed out in order, counted by `_tabs`, and hidden rather than removed. Filter chips
 * are created on demand and kept by id in `_chips`, which also decides whether their row is
 * visible. A press on a chip calls the owner first and then removes the chip.
 */
#include "ui/widgets/inventory/InventoryHeader.h"

#include "engine/device/Log.h"
#include "toolkit/controls/Button.h"
#include "toolkit/controls/Label.h"
#include "ui/core/strings/InventoryStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/services/AudioEvents.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/inputs/FilterButtons.h"

namespace ui {

namespace {

using engine::Ease;

constexpr const char *Icon = "filter-icon", *Highlight = "tab-highlight";

// The icon shrinks to 0.85 and then springs back to 1. The last value of the second tween, 0.15,
// matches the duration of the first, so that one follows the other.
constexpr PressTween Pulse[] = {{Icon, PressTween::Scale, {}, 0.85f, 0.15f},
                                {Icon, PressTween::Scale, {}, 1, 0.35f, Ease::OutBack, 0.15f}};
constexpr PressLook Look{.Up = Pulse, .ClickSound = "event:/Sfx/_UI/Home/UI_Generic_PageChange"};

}  // namespace

QuickFilterTab::QuickFilterTab() : _press(*this, Look) {}

void QuickFilterTab::Bind() { _press.SetTarget(this); }

void QuickFilterTab::SetIcon(const std::string& key) {
    if (auto* const icon = Q<TrovImage>(Icon)) icon->SetImageIfThere(key);
}

void QuickFilterTab::SetActive(bool active) {
    EnableClass("quick-filter--active", active);
    Element* const highlight = Q(Highlight);
    // The class is set even if there is no highlight; only the animation needs that part.
    if (!highlight) return;
    _animHighlight.Begin()->Insert(
        0, active ? MarbolenTween::ScaleX(*highlight, 1, 0.25f, Ease::OutBack)
                  : MarbolenTween::ScaleX(*highlight, 0, 0.15f, Ease::InCirc));
}

void FilterChip::Init(const std::string& text, std::function<void()> deselected) {
    if (auto* const label = Q<toolkit::Label>()) label->SetText(text);
    auto* const button = Q<toolkit::Button>();
    if (!button) return;
    _click = button->OnClicked(WithClickSound([this, deselected = std::move(deselected)] {
        // Keeps the chip alive until the end: `deselected` can make the header drop its reference,
        // and the chip is still used afterwards.
        const auto hold = shared_from_this();
        if (deselected) deselected();
        RemoveFromHierarchy();
    }));
}

InventoryHeader::InventoryHeader() : PendingSort(SortingStrings::NameText) {}

QuickFilterTab* InventoryHeader::AddQuickFilterTab(const std::string& icon,
                                                   std::function<void()> chosen) {
    const auto tabs = All<QuickFilterTab>();
    // `_tabs` is also the index of the next free tab. With four tabs in the document, the fifth
    // call fails here.
    if (_tabs >= std::ssize(tabs)) {
        engine::Log::Error(tabs.empty() ? "quick filters not found;" : "not enough tabs");
        return nullptr;
    }
    QuickFilterTab& tab = *tabs[_tabs++];
    SetVisible(&tab, true);
    tab.SetIcon(icon);
    tab.SelectCallback = [this, &tab, chosen = std::move(chosen)] {
        // Keeps the header alive in case `chosen` removes it.
        const auto hold = shared_from_this();
        DeselectAllQuickFilters();
        if (const auto callback = chosen) callback();
        // Set after the callback, so this tab ends up selected even if the callback deselects all
        // tabs.
        tab.SetActive(true);
    };
    return &tab;
}

void InventoryHeader::ClearQuickFilters() {
    _animFilters.End(true);
    for (auto* const tab : All<QuickFilterTab>()) SetVisible(tab, false);
    // Starts handing out tabs from the first one again. A reused tab gets its new icon and
    // callback in `AddQuickFilterTab`.
    _tabs = 0;
}

void InventoryHeader::SelectTabWithoutNotify(int index) {
    const auto tabs = All<QuickFilterTab>();
    // Visits hidden tabs too, and doesn't call any `SelectCallback`.
    for (int i = 0; i < std::ssize(tabs); ++i) tabs[i]->SetActive(i == index);
}

void InventoryHeader::SetResultsCountText(const std::string& text) {
    MustQ<toolkit::Label>(*this, "resultsCountLabel").SetText(text);
}

void InventoryHeader::SetSortCallback(std::function<void()> callback) {
    if (auto* const buttons = Q<FilterButtons>()) buttons->SetSortCallback(std::move(callback));
}

void InventoryHeader::SetFilterCallback(std::function<void()> callback) {
    if (auto* const buttons = Q<FilterButtons>()) buttons->SetFilterCallback(std::move(callback));
}

void InventoryHeader::UpdateSort(bool ascending) {
    if (auto* const buttons = Q<FilterButtons>()) buttons->UpdateSort(ascending, PendingSort);
}

void InventoryHeader::SetFilterButtonsState(bool active) { SetVisible(Q<FilterButtons>(), active); }

void InventoryHeader::AddFilterChip(const std::string& id, const std::string& text,
                                    std::function<void()> deselected) {
    // The first chip with an id wins; the text and callback of a duplicate are dropped.
    if (HasFilterChip(id)) return engine::Log::Warning("already contains chip. returning.");
    Element& instance = AddInstance(MustQ(*this, "filterScrollView"), "FilterChip");
    MustQ<FilterChip>(instance).Init(text, [this, id, deselected = std::move(deselected)] {
        // The callback may have removed this chip, or all of them.
        if (deselected) deselected();
        if (HasFilterChip(id)) RemoveFilterChip(id);
    });
    // Stores the instance that was added to the scroll view, so that removal by id takes out all
    // of it and not just the `FilterChip` found in it.
    _chips[id] = instance.shared_from_this();
    UpdateChipRow();
}

void InventoryHeader::RemoveFilterChip(const std::string& id) {
    // Takes the entry out of the map before detaching the chip, so `HasFilterChip` is already
    // false. The extracted node keeps the element alive until this method returns.
    const auto chip = _chips.extract(id);
    if (!chip) return engine::Log::Error("No chip with id " + id + " found.");
    chip.mapped()->RemoveFromHierarchy();
    UpdateChipRow();
}

void InventoryHeader::ClearAllFilterChips() {
    for (const auto& [id, chip] : _chips) chip->RemoveFromHierarchy();
    _chips.clear();
    UpdateChipRow();
}

// Hides the row when there are no chips. Each method that changes `_chips` has to call this
// afterwards.
void InventoryHeader::UpdateChipRow() {
    if (Element* const row = Q("inventory-header__details-row")) {
        row->EnableClass("hidden", _chips.empty());
    }
}

void InventoryHeader::Show() {
    const auto sequence = _animFilters.Begin();
    float at = 0;
    for (auto* const tab : All<QuickFilterTab>()) {
        if (Element* const icon = tab->Q(Icon)) {
            // Lowers every icon at once, so that those still waiting for their turn don't show in
            // their final place. The third tab, for example, starts at 0.1 s and arrives at 0.3 s.
            icon->InlineStyle().SetTop(32);
            sequence->Insert(at, MarbolenTween::Top(*icon, 0, 0.2f));
        }
        at += 0.05f;
    }
}

}  // namespace ui

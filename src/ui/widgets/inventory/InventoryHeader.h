#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A quick filter above a list, shown as an icon: "filter-icon", with "tab-highlight" behind it
/// while the filter is selected.
class QuickFilterTab : public VisualElementWithSubscriptions {
public:
    QuickFilterTab();

    void SetIcon(const std::string& key);
    void SetActive(bool active);

    PressHandler::Callback& SelectCallback = _press.OnClick;

protected:
    void Bind() override;

private:
    PressHandler _press;
    Animation _animHighlight{*this};
};

/// Shows the name of an active filter. A press removes the filter.
class FilterChip : public VisualElementWithSubscriptions {
public:
    void Init(const std::string& text, std::function<void()> deselected);

private:
    base::Subscription _click;
};

/// The header of an inventory list: quick filters, up to the number of `QuickFilterTab`s in the
/// document, the number of results, the sort and filter buttons, and a chip for each active filter.
class InventoryHeader : public TrovVisualElement {
public:
    /// The name of the sort order, which the next `UpdateSort` shows.
    std::string PendingSort;

    InventoryHeader();

    /// Returns the next free tab. If there is none left, logs an error and returns null.
    QuickFilterTab* AddQuickFilterTab(const std::string& icon, std::function<void()> chosen);
    void ClearQuickFilters();
    void DeselectAllQuickFilters() { SelectTabWithoutNotify(-1); }
    /// An invalid index deselects all tabs.
    void SelectTabWithoutNotify(int index);

    void SetResultsCountText(const std::string& text);
    void SetSortCallback(std::function<void()> callback);
    void SetFilterCallback(std::function<void()> callback);
    void UpdateSort(bool ascending);
    /// Shows or hides the sort and filter buttons.
    void SetFilterButtonsState(bool active);

    bool HasFilterChip(const std::string& id) const { return _chips.contains(id); }
    /// When a press removes the chip, `deselected` is called first.
    void AddFilterChip(const std::string& id, const std::string& text,
                       std::function<void()> deselected);
    void RemoveFilterChip(const std::string& id);
    void ClearAllFilterChips();

    /// Animates the icons of the tabs, which rise one after the other.
    void Show();

private:
    void UpdateChipRow();

    int _tabs = 0;  // number of tabs in use
    std::map<std::string, std::shared_ptr<Element>> _chips;
    Animation _animFilters{*this};
};

}  // namespace ui

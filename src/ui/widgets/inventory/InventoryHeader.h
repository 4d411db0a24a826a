#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// One of the filters over a list, as a picture: "filter-icon", and "tab-highlight" behind it while
/// it is chosen.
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

/// A filter that holds, by its name. A press takes it away.
class FilterChip : public VisualElementWithSubscriptions {
public:
    void Init(const std::string& text, std::function<void()> deselected);

private:
    base::Subscription _click;
};

/// What stands over a list of things that the player has: quick filters, as many as the document
/// has `QuickFilterTab`s, the number of results, the buttons for order and filters, and a chip for
/// each filter that holds.
class InventoryHeader : public TrovVisualElement {
public:
    /// What the list is ordered by, as the next `UpdateSort` shows it.
    std::string PendingSort;

    InventoryHeader();

    /// The next free tab. None, and an error in the log, where there is no other.
    QuickFilterTab* AddQuickFilterTab(const std::string& icon, std::function<void()> chosen);
    void ClearQuickFilters();
    void DeselectAllQuickFilters() { SelectTabWithoutNotify(-1); }
    /// No tab for an index that none has.
    void SelectTabWithoutNotify(int index);

    void SetResultsCountText(const std::string& text);
    void SetSortCallback(std::function<void()> callback);
    void SetFilterCallback(std::function<void()> callback);
    void UpdateSort(bool ascending);
    /// Whether there are buttons for order and filters.
    void SetFilterButtonsState(bool active);

    bool HasFilterChip(const std::string& id) const { return _chips.contains(id); }
    /// `deselected` is called before the chip goes by a press.
    void AddFilterChip(const std::string& id, const std::string& text,
                       std::function<void()> deselected);
    void RemoveFilterChip(const std::string& id);
    void ClearAllFilterChips();

    /// The tabs' pictures rise one after the other.
    void Show();

private:
    void UpdateChipRow();

    int _tabs = 0;  // those in use
    std::map<std::string, std::shared_ptr<Element>> _chips;
    Animation _animFilters{*this};
};

}  // namespace ui

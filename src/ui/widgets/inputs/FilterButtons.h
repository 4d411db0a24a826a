#pragma once

#include "ui/widgets/base/PressHandler.h"
#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// The buttons above a list that open its filters and its sort options. Its parts are
/// "filter-button" with "filter-icon" and the label "filter-label", and the same for "sort".
class FilterButtons final : public TrovVisualElement {
public:
    FilterButtons();

    void SetFilterText(const std::string& text);
    void SetSortCallback(PressHandler::Callback callback) { _sort.OnClick = std::move(callback); }
    void SetFilterCallback(PressHandler::Callback callback) {
        _filter.OnClick = std::move(callback);
    }
    /// Shows how the list is sorted.
    void UpdateSort(bool ascending, const std::string& sortLabel);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Bind() override;
    void UpdateElement() override;

private:
    std::string _filterText, _sortLabel;
    bool _ascending = true;
    PressHandler _filter, _sort;
};

}  // namespace ui

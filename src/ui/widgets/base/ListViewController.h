#pragma once

#include <functional>
#include <string>
#include <vector>

#include "toolkit/core/Element.h"

namespace ui {

/// Fills an element with an instance of a layout document for each item of a list.
class AnyListViewController {
public:
    AnyListViewController(toolkit::Element& parent, std::string layoutAddress)
        : _parent(parent), _layoutAddress(std::move(layoutAddress)) {}

    void ClearItems() { _parent.Clear(); }

protected:
    /// Returns null if there is no such document.
    toolkit::ElementPtr AddInstance();

private:
    toolkit::Element& _parent;
    const std::string _layoutAddress;
};

/// Calls `bind` with the first `TElement` of each instance.
template <class TElement, class TData>
class ListViewController : public AnyListViewController {
public:
    using BindAction = std::function<void(TElement&, const TData&)>;

    ListViewController(toolkit::Element& parent, std::string layoutAddress, BindAction bind)
        : AnyListViewController(parent, std::move(layoutAddress)), _bind(std::move(bind)) {}

    /// Replaces all children of the element.
    void SetItems(const std::vector<TData>& items) {
        ClearItems();
        for (const TData& item : items) {
            const toolkit::ElementPtr instance = AddInstance();
            TElement* const element = instance ? instance->Q<TElement>() : nullptr;
            if (element) _bind(*element, item);
        }
    }

private:
    const BindAction _bind;
};

}  // namespace ui

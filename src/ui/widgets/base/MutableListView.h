#pragma once

#include <algorithm>
#include <map>

#include "ui/widgets/base/ListViewController.h"

namespace ui {

/// Fills an element with an instance of a layout document for each item of a list. When the list
/// changes, items that stay keep their instances. Items are identified by their keys.
template <class TKey, class TData, class TElement>
class MutableListView : public AnyListViewController {
public:
    using KeyGetter = std::function<TKey(const TData&)>;
    /// Called once for each new element, with its instance.
    using InitializeAction = std::function<void(toolkit::Element&, TElement&, const TData&)>;
    /// Called for each item at every update.
    using BindAction = std::function<void(TElement&, const TData&)>;

    MutableListView(toolkit::Element& parent, std::string layoutAddress, KeyGetter getKey,
                    InitializeAction initialize, BindAction bind)
        : AnyListViewController(parent, std::move(layoutAddress)),
          _getKey(std::move(getKey)),
          _initialize(std::move(initialize)),
          _bind(std::move(bind)) {}

    /// Updates items that already exist in place, and adds new ones at the end.
    void UnionWith(const std::vector<TData>& items) {
        for (const TData& item : items) {
            Entry& entry = _elements[_getKey(item)];
            if (!entry.Element) {
                entry.Instance = AddInstance();
                entry.Element = entry.Instance ? entry.Instance->template Q<TElement>() : nullptr;
                if (!entry.Element) continue;
                if (_initialize) _initialize(*entry.Instance, *entry.Element, item);
            }
            _bind(*entry.Element, item);
        }
    }

    /// Like `UnionWith`, but also removes all items that aren't in `items`.
    void ReplaceWith(const std::vector<TData>& items) {
        const auto isGone = [&](const auto& known) {
            return std::ranges::none_of(
                items, [&](const TData& item) { return _getKey(item) == known.first; });
        };
        if (std::ranges::all_of(_elements, isGone)) {
            ClearItems();
        } else {
            std::erase_if(_elements, [&](const auto& known) {
                if (!isGone(known)) return false;
                if (known.second.Instance) known.second.Instance->RemoveFromHierarchy();
                return true;
            });
        }
        UnionWith(items);
    }

    void ClearItems() {
        _elements.clear();
        AnyListViewController::ClearItems();
    }

private:
    struct Entry {
        toolkit::ElementPtr Instance;
        TElement* Element = nullptr;
    };

    const KeyGetter _getKey;
    const InitializeAction _initialize;
    const BindAction _bind;
    std::map<TKey, Entry> _elements;
};

}  // namespace ui

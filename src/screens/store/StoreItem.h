#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// An item and its quantity: the `TrovImage` "store-item__icon" and the labels
/// "store-item__quantity" and "store-item__quantity-outline".
class StoreItem : public TrovVisualElement {
public:
    /// The labels stay empty if there is no `quantity`.
    void SetData(const std::string& icon, std::optional<int32_t> quantity);
};

}  // namespace ui

#pragma once

#include "ui/widgets/base/TrovVisualElement.h"

namespace ui {

/// A thing and how much of it: the `TrovImage` "store-item__icon" and the labels
/// "store-item__quantity" and "store-item__quantity-outline".
class StoreItem : public TrovVisualElement {
public:
    /// Without a quantity the labels stay empty.
    void SetData(const std::string& icon, std::optional<int32_t> quantity);
};

}  // namespace ui

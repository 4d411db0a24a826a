#pragma once

#include "ui/widgets/base/TrovVisualElement.h"
#include "ui/widgets/items/CostData.h"

namespace ui {

/// Shows a price in its parts "cost__amount-label" and "cost__currency-icon", an `AsyncImage`.
class Cost : public TrovVisualElement {
public:
    virtual void SetData(const std::optional<CostData>& data);
    /// An empty text leaves the label unchanged.
    void SetAmount(const std::string& amount);
    /// Takes an image key.
    void SetIconAddress(const std::string& key);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void UpdateElement() override;

private:
    std::string _amount, _iconAddress;
};

}  // namespace ui

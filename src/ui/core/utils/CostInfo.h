#pragma once

#include "engine/assets/AssetHandle.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"

namespace engine {
class ImageAsset;
}

namespace ui {

/// Shows an amount of a currency. Its parts are the labels "title" and "amount" and the image
/// "currency-icon".
class CostInfo : public VisualElementWithSubscriptions {
public:
    /// An empty title is hidden.
    void SetTitle(const std::string& title);
    void SetAmount(int amount);
    /// Sets the icon by its asset key.
    void SetIconAddress(const std::string& address);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Awake() override;
    void OnDetach() override { _icon.Release(); }

private:
    std::string _title = "sell value";
    int _amount = 125;
    std::string _iconAddress;
    engine::DisposableOperationHandleWrapper<engine::ImageAsset> _icon;
};

}  // namespace ui

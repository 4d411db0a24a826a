#pragma once

#include "screens/store/StoreListItem.h"
#include "ui/core/utils/CountdownLabelController.h"
#include "ui/foundation/elements/VisualElementWithSubscriptions.h"
#include "ui/widgets/base/PressHandler.h"

namespace ui {

/// A group of offers with a heading. The document contains the label "heading", "timer-container"
/// with the labels "timer-prefix" and "timer-label", the button "info-button", and
/// "column-container" for the cards.
class OfferCardGroup : public VisualElementWithSubscriptions {
public:
    using OfferSelected = std::function<void(const economy::OfferInstancePtr&)>;

    void SetData(const OfferCardGroupData& data, const OfferSelected& offerSelected);

protected:
    void OnAttach() override { Count(); }
    void Dispose() override;

private:
    void Count();
    void ShowPossibleOffers();

    OfferCardGroupData _data;
    PressHandler _info{*this};
    std::optional<CountdownLabelController> _countdown;
};

}  // namespace ui

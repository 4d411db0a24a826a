#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "ui/modals/ModalBase.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

struct ModalNotEnoughResourcesScreenData : ModalBaseScreenData {
    using WhereToAcquirePresentable =
        zek::assets::presentables::common::presentables::WhereToAcquirePresentable;

    economy::BrokerageEntryPtr CostBrokerageEntry;  ///< the missing resource and its missing amount
    int32_t OwnedAmount = 0;
    /// The price of the missing amount, and whether the player can pay it. Null if the resource
    /// isn't for sale.
    economy::BrokerageEntryPtr ConfirmCosts;
    std::optional<economy::SimpleBrokerageTakeBalance> ConfirmBalance;
    std::function<void()> OnBuyMore;
    /// Called when the player leaves without buying the missing amount, in whichever way.
    std::function<void()> OnCancel;
    /// Where the resource can be found: texts and links.
    std::vector<WhereToAcquirePresentable> WhereToAcquire;
};

/// Shows what is missing for a purchase, and either sells it or leads to where it can be found. In
/// addition to the parts of `ModalBase`, the document contains a `StoreItem` in "nsf__store-item",
/// "nsf__where-to-acquire" with the list "nsf__where-to-acquire-list", and labels.
class ModalNotEnoughResources : public ModalBase {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<ModalNotEnoughResourcesScreenData>();
    }

    /// Hides the warning if `text` is empty.
    void SetWarningText(const std::string& text);

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void OnInit() override;
    base::Task<> OnInitAsync() override;

private:
    using NsfData = ModalNotEnoughResourcesScreenData;

    std::shared_ptr<NsfData> Shortage() const { return std::dynamic_pointer_cast<NsfData>(Data()); }
    void ShowCost(const NsfData& data, const economy::StandardPresentationEntry* missing,
                  const economy::StandardPresentationEntry* price);
    void AddButton(const NsfData& data, const economy::StandardPresentationEntry* price);
    void ShowSources(const NsfData& data);
    void BuyMore();
    void GoToStore(const std::string& tabId);
    void Follow(const std::string& link);
};

}  // namespace ui

#pragma once

#include "economy/brokerage/BrokerageManager.h"
#include "ui/modals/ModalBase.h"
#include "zek/assets/presentables/common/presentables/standard.pb.h"

namespace ui {

struct ModalNotEnoughResourcesScreenData : ModalBaseScreenData {
    using WhereToAcquirePresentable =
        zek::assets::presentables::common::presentables::WhereToAcquirePresentable;

    economy::BrokerageEntryPtr CostBrokerageEntry;  ///< the thing, and how much of it is missing
    int32_t OwnedAmount = 0;
    /// What the missing amount costs, and whether the player can pay that. Null where it isn't
    /// sold.
    economy::BrokerageEntryPtr ConfirmCosts;
    std::optional<economy::SimpleBrokerageTakeBalance> ConfirmBalance;
    std::function<void()> OnBuyMore;
    /// However the player leaves without buying it.
    std::function<void()> OnCancel;
    /// Texts and links.
    std::vector<WhereToAcquirePresentable> WhereToAcquire;
};

/// Tells what is missing for a purchase and sells it, or leads to where it can be had. Besides
/// those of its base its parts are a `StoreItem` in "nsf__store-item", "nsf__where-to-acquire" with
/// the sources in "nsf__where-to-acquire-list", and labels.
class ModalNotEnoughResources : public ModalBase {
public:
    ScreenDataPtr MakeData() const override {
        return std::make_shared<ModalNotEnoughResourcesScreenData>();
    }

    /// Without one it isn't shown.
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

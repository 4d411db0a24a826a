#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/modals/ModalBase.h"

namespace ui {

enum class InventoryOverflowType : int32_t {
    NoSpaceInbox,         ///< the rewards can't be claimed until there is room
    OverflowWithWarning,  ///< the rewards went to the inbox, where they may expire
};

struct InventoryFullModalData : ModalBaseScreenData {
    InventoryFullModalData() : InventoryFullModalData(InventoryOverflowType::NoSpaceInbox) {}
    explicit InventoryFullModalData(InventoryOverflowType type,
                                    economy::PresentationEntries overflow = {});

    InventoryOverflowType ModalType;
    economy::PresentationEntries OverflowRewards;
    std::function<void()> OnModalClosed;
    /// Called instead of `OnModalClosed` if a button has led the player to another screen.
    std::function<void()> OnModalRedirect;
};

/// Tells the player that rewards don't fit into the inventory, and offers to make room. The rewards
/// are in "reward__item-list"; the label "modal-warning" says that they may expire.
class InventoryFullModal : public ModalBase {
public:
    ScreenDataPtr MakeData() const override { return std::make_shared<InventoryFullModalData>(); }

protected:
    void OnInit() override;
    void OnCloseAnimationComplete() override;

private:
    void Redirect(const std::string& link);

    bool _isRedirected = false;
};

}  // namespace ui

#pragma once

#include "economy/brokerage/BrokeragePresentation.h"
#include "ui/modals/ModalBase.h"

namespace ui {

enum class InventoryOverflowType : int32_t {
    NoSpaceInbox,         ///< the player can't claim it before there is room
    OverflowWithWarning,  ///< it has gone to the inbox, where it may expire
};

struct InventoryFullModalData : ModalBaseScreenData {
    InventoryFullModalData() : InventoryFullModalData(InventoryOverflowType::NoSpaceInbox) {}
    explicit InventoryFullModalData(InventoryOverflowType type,
                                    economy::PresentationEntries overflow = {});

    InventoryOverflowType ModalType;
    economy::PresentationEntries OverflowRewards;
    std::function<void()> OnModalClosed;
    /// Instead, when it has led the player elsewhere.
    std::function<void()> OnModalRedirect;
};

/// Tells that rewards have no room, and leads to where there is some. The rewards are in
/// "reward__item-list", and "modal-warning" tells that they may expire.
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

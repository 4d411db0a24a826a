#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

class TrialsModeDescriptionDialogData : public ScreenData {};

/// Explains in three pictures how trials are played. All texts are in the document.
class TrialsModeDescriptionDialog final
    : public DialogWithCloseTemplate<TrialsModeDescriptionDialogData> {
protected:
    void Bind() override;

private:
    Animation _pictures{*this};
};

class TrialsRecoveryModalData : public ScreenData {
public:
    explicit TrialsRecoveryModalData(std::string trialId = {}, std::string text = {},
                                     BrokerageItemCardDataPtr price = {});

    const std::string TrialID;
    const BrokerageItemCardDataPtr RequirementBrokerageCard;  ///< null if the recovery is free

    UI_PROP(std::string, ContentText)
};

/// Asks whether the player wants to pay to recover what a run has lost in a fight. The document
/// contains a `ButtonFlexRow` in "trials-recovery-modal__button-row" and a `ResourceItem` in
/// "trials-recovery-modal__resource-item".
class TrialsRecoveryModal final : public DialogWithCloseTemplate<TrialsRecoveryModalData> {
protected:
    void Bind() override;

private:
    Animation _flame{*this};
};

}  // namespace ui

#pragma once

#include "ui/foundation/tween/Animation.h"
#include "ui/modals/DialogWithCloseTemplate.h"
#include "ui/widgets/brokerage/BrokerageItemCardData.h"

namespace ui {

class TrialsModeDescriptionDialogData : public ScreenData {};

/// How trials are played, in three pictures. All of it is in the document.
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
    const BrokerageItemCardDataPtr RequirementBrokerageCard;  ///< none for a recovery that is free

    UI_PROP(std::string, ContentText)
};

/// Asks whether to pay for what a lost fight has taken of a trial's run. Its parts are the
/// `ButtonFlexRow` of "trials-recovery-modal__button-row" and the `ResourceItem` of
/// "trials-recovery-modal__resource-item".
class TrialsRecoveryModal final : public DialogWithCloseTemplate<TrialsRecoveryModalData> {
protected:
    void Bind() override;

private:
    Animation _flame{*this};
};

}  // namespace ui

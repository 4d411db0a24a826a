/*
 * Sets up two dialogs in Bind, after the base class has bound its template. The first lets its
 * pictures pop up in turn; the second offers a recovery at a price and, when confirmed, only sends
 * a TrialsRecoverMessage and closes, without waiting for the outcome. A null price is valid and
 * means that there is no resource to show.
 */
#include "screens/trials/TrialsDialogs.h"

#include "ui/core/messages/TrialMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/CommonStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/foundation/elements/WhileAlive.h"
#include "ui/widgets/brokerage/StandardResourceCostButton.h"
#include "ui/widgets/buttons/StandardButtonRow.h"
#include "ui/widgets/items/ResourceBar.h"

namespace ui {

void TrialsModeDescriptionDialog::Bind() {
    DialogWithCloseTemplate::Bind();
    const auto pictures = _pictures.Begin();
    pictures->FillsBackwards = true;
    // The pictures start at 0.15, 0.23 and 0.31 seconds, each lasting 0.25, so neighbours overlap.
    float at = 0.15f;
    for (Element* const step : All({}, "how__step")) {
        pictures->Insert(at, MarbolenTween::ScaleFromTo(*step, 0.25f, 0, 1, engine::Ease::OutBack));
        at += 0.08f;
    }
}

TrialsRecoveryModalData::TrialsRecoveryModalData(std::string trialId, std::string text,
                                                 BrokerageItemCardDataPtr price)
    : TrialID(std::move(trialId)), RequirementBrokerageCard(std::move(price)) {
    SetContentText(std::move(text));
}

void TrialsRecoveryModal::Bind() {
    DialogWithCloseTemplate::Bind();
    const auto& price = Data()->RequirementBrokerageCard;
    const auto confirm = std::make_shared<StandardResourceCostButtonData>();
    confirm->SetLabelText(CommonStrings::ConfirmText);
    confirm->SetSize(StandardButtonSize::Medium);
    confirm->SetResourceDisplayStyle(BrokerageResourceDisplayStyle::XofY);
    confirm->SetRequirementCardData(price);
    // The id goes into the message before Close, so sending doesn't depend on the modal any
    // longer.
    confirm->OnClick = [this] {
        TrialsRecoverMessage message;
        message.TrialId = Data()->TrialID;
        GameUIManager::SendUIMessage(std::move(message));
        Close();
        return LeadingAway(*this);
    };
    const auto row = std::make_shared<ButtonFlexRowData>();
    row->SetTemplateKey("StandardResourceCostButton");
    row->SetButtons({confirm});
    MustQFromInstance<ButtonFlexRow>(*this, "trials-recovery-modal__button-row").SetDataSource(row);

    auto& owned = MustQFromInstance<ResourceItem>(*this, "trials-recovery-modal__resource-item");
    // A free recovery hides the player's balance, but keeps the confirm button, whose requirement
    // is then null.
    SetVisible(&owned, price != nullptr);
    if (price) owned.SetDataFromPlayer(price->Source);

    const auto flicker = _flame.Begin();
    flicker->Loops = -1;
    flicker->LoopType = engine::LoopType::BackAndForth;
    flicker->Insert(0, MarbolenTween::ScaleFromTo(MustQ(*this, {}, "recovery__picture"), 0.5f,
                                                  0.97f, 1.03f, engine::Ease::InOutSine));
}

}  // namespace ui

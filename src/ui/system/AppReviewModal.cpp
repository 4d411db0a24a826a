/*
 * Asks the player a yes or no question and hands the response to the callback in the modal's data.
 * Bind gives both buttons their look and routes them to Answer, which closes the dialog before it
 * reports the response.
 */
#include "ui/system/AppReviewModal.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using Response = AppReviewModalData::Response;

AppReviewModalData::AppReviewModalData(std::string imageKey) {
    // A click beside the dialog doesn't dismiss it.
    ClickBlockerToDismiss = false;
    SetImageKey(std::move(imageKey));
}

void AppReviewModal::Bind() {
    const auto setup = [this](const char* instance, const char* label, StandardButtonStyle style,
                              Response response) {
        const auto data = MustQFromInstance<StandardButton>(*this, instance).GetOrCreateData();
        data->SetLabelText(label);
        data->SetStyle(style);
        data->OnClick = [this, response](auto&) { Answer(response); };
    };
    setup("app-review-modal__approve-review-button", "ID_COMMON_BUTTONS_BASE_YES",
          StandardButtonStyle::Primary, Response::Accept);
    setup("app-review-modal__decline-review-button", "ID_COMMON_BUTTONS_BASE_NO",
          StandardButtonStyle::Tertiary, Response::Decline);
    DialogWithCloseTemplate::Bind();
}

void AppReviewModal::Answer(Response response) {
    // Keeps the modal alive until the end of this method, even if closing releases it.
    const auto hold = shared_from_this();
    // Taking the callback out of the data ensures that it runs at most once, even if a second
    // click arrives.
    const auto answer = std::exchange(Data()->OnUserResponse, nullptr);
    DialogWithCloseTemplate::OnDialogClose();
    if (answer) answer(response);
}

}  // namespace ui

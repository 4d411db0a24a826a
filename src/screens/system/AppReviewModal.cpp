/*
 * Routes the yes button, the no button and the dialog's own closing into one function, which
 * closes the modal and reports the response at most once.
 */
#include "screens/system/AppReviewModal.h"

#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButton.h"

namespace ui {

using Response = AppReviewModalData::Response;

AppReviewModalData::AppReviewModalData(std::string imageKey) {
    ClickBlockerToDismiss = false;
    SetImageKey(std::move(imageKey));
}

void AppReviewModal::Bind() {
    MustQFromInstance<StandardButton>(*this, "app-review-modal__approve-review-button")
        .SetUp(StandardButtonStyle::Primary, "ID_COMMON_BUTTONS_BASE_YES",
               [this] { Answer(Response::Accept); });
    MustQFromInstance<StandardButton>(*this, "app-review-modal__decline-review-button")
        .SetUp(StandardButtonStyle::Tertiary, "ID_COMMON_BUTTONS_BASE_NO",
               [this] { Answer(Response::Decline); });
    DialogWithCloseTemplate::Bind();
}

void AppReviewModal::Answer(Response response) {
    // Keeps the modal alive until the callback has returned, even if closing drops the other
    // references.
    const auto hold = shared_from_this();
    // Emptying the callback before closing makes a second answer find null and report nothing.
    const auto answer = std::exchange(Data()->OnUserResponse, nullptr);
    // Calls the base class directly, because this class's override would call Answer again with
    // Decline.
    DialogWithCloseTemplate::OnDialogClose();
    if (answer) answer(response);
}

}  // namespace ui

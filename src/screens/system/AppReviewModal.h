#pragma once

#include "ui/core/messages/PlatformMessages.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

class AppReviewModalData : public ScreenData {
public:
    using Response = AppReviewTriggeredMessage::UserResponseType;

    explicit AppReviewModalData(std::string imageKey = {});

    /// Called once, unless the modal is closed by other code.
    std::function<void(Response)> OnUserResponse;

    void UpdateComputedProperties() override { SetShowImage(!ImageKey().empty()); }

    UI_PROP(std::string, ImageKey)
    UI_PROP(bool, ShowImage)
};

/// Asks whether the player wants to review the game in the phone's app store. Closing the modal
/// declines.
class AppReviewModal final : public DialogWithCloseTemplate<AppReviewModalData> {
protected:
    void Bind() override;
    void OnDialogClose() override { Answer(AppReviewModalData::Response::Decline); }

private:
    void Answer(AppReviewModalData::Response response);
};

}  // namespace ui

#pragma once

#include "ui/core/messages/PlatformMessages.h"
#include "ui/modals/DialogWithCloseTemplate.h"

namespace ui {

class AppReviewModalData : public ScreenData {
public:
    using Response = AppReviewTriggeredMessage::UserResponseType;

    explicit AppReviewModalData(std::string imageKey = {});

    std::function<void(Response)> OnUserResponse;  ///< once, unless it is closed by others

    void UpdateComputedProperties() override { SetShowImage(!ImageKey().empty()); }

    UI_PROP(std::string, ImageKey)
    UI_PROP(bool, ShowImage)
};

/// Asks whether the player would review the game in the phone's store. To close it is a no.
class AppReviewModal final : public DialogWithCloseTemplate<AppReviewModalData> {
protected:
    void Bind() override;
    void OnDialogClose() override { Answer(AppReviewModalData::Response::Decline); }

private:
    void Answer(AppReviewModalData::Response response);
};

}  // namespace ui

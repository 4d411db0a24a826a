/*
 * Names the mission in progress and offers two answers, to start the new one or go to the running
 * one, each of which closes the modal and then runs its callback.
 */
#include "screens/missions/select/MissionInProgressModal.h"

#include "ui/core/strings/MissionStrings.h"
#include "ui/foundation/elements/VisualElementExtensions.h"
#include "ui/widgets/buttons/StandardButtonRow.h"

namespace ui {

void MissionInProgressModal::OnInit() {
    ModalBase::OnInit();
    const auto data = std::dynamic_pointer_cast<MissionInProgressData>(Data());
    // With data of another type the modal gets neither texts nor answers.
    if (!data) return;
    WriteText(*this, "mission-progress-modal__volume-title", data->VolumeTitle);
    WriteText(*this, "mission-progress-modal__book-title", data->BookTitle);
    WriteText(*this, "mission-progress-modal__mission-title", data->MissionTitle);
    const auto answer = [this](const std::function<void()>& action) {
        return [this, action] {
            // Closes first, so the action can open other screens without this modal on top. Both
            // callbacks must be set.
            Close();
            action();
        };
    };
    Buttons->AddButton(StandardButtonStyle::Secondary, MissionStrings::StartNew,
                       answer(data->StartCallback));
    Buttons->AddButton(StandardButtonStyle::Primary, MissionStrings::GoToMission,
                       answer(data->ResumeCallback));
}

}  // namespace ui

#pragma once

#include "ui/modals/ModalBase.h"

namespace ui {

struct MissionInProgressData : ModalBaseScreenData {
    // Names the mission that is in progress.
    std::string VolumeTitle, BookTitle, MissionTitle;
    std::function<void()> StartCallback;   ///< starts the new mission
    std::function<void()> ResumeCallback;  ///< continues the running one
};

/// Shown when the player wants to start a mission while another one of the same kind is running.
/// Asks which of them to play.
class MissionInProgressModal final : public ModalBase {
protected:
    void OnInit() override;
};

}  // namespace ui

#pragma once

#include "ui/modals/ModalBase.h"

namespace ui {

struct MissionInProgressData : ModalBaseScreenData {
    // Where the player is, and in which mission.
    std::string VolumeTitle, BookTitle, MissionTitle;
    std::function<void()> StartCallback;   ///< begins the new mission
    std::function<void()> ResumeCallback;  ///< goes on with the running one
};

/// Asks whoever wants to begin a mission while another one of its kind is running which it shall
/// be.
class MissionInProgressModal final : public ModalBase {
protected:
    void OnInit() override;
};

}  // namespace ui

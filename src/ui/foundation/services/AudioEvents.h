#pragma once

#include <string_view>

namespace ui {

/// Plays a sound that is named by its event path. What there is no sound for stays silent.
void PlayAudioEvent(std::string_view path);

/// As long as there is one, `PlayAudioEvent` begins no sound: for what happens unseen. Main thread.
class Silence {
public:
    Silence();
    ~Silence();
    Silence(const Silence&) = delete;
    Silence& operator=(const Silence&) = delete;
};

/// Those that many widgets share.
namespace AudioEvents {
inline constexpr const char *Click = "event:/Sfx/_UI/Home/UI_Generic_Click",
                            *ToggleOn = "event:/Sfx/_UI/Home/UI_Generic_ToggleOn",
                            *ToggleOff = "event:/Sfx/_UI/Home/UI_Generic_ToggleOff",
                            *Select = "event:/Sfx/_UI/Mission Map/UI_MissionMap_Select",
                            *NonActive = "event:/Sfx/_UI/Mission Map/UI_MissionMap_NonActive",
                            *TeamSelect = "event:/Sfx/_UI/Mission Map/UI_MissionMap_TeamSelect",
                            *ModalOpen = "event:/Sfx/_UI/Mission Map/UI_MissionMap_QuitWindow_Open",
                            *ModalClose =
                                "event:/Sfx/_UI/Mission Map/UI_MissionMap_QuitWindow_Close",
                            *TabSelect = "event:/Sfx/_UI/Mission Map/UI_MissionMap_Tab_Select";
}

}  // namespace ui

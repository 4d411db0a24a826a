#pragma once

#include <functional>
#include <string_view>

namespace ui {

/// Plays the sound event with the given path. Does nothing if there is no such sound.
void PlayAudioEvent(std::string_view path);

/// While an instance exists, `PlayAudioEvent` doesn't start any sounds. For changes that the player
/// doesn't see. Main thread.
class Silence {
public:
    Silence();
    ~Silence();
    Silence(const Silence&) = delete;
    Silence& operator=(const Silence&) = delete;
};

/// The sounds that many widgets share.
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
                            *TabSelect = "event:/Sfx/_UI/Mission Map/UI_MissionMap_Tab_Select",
                            *DrawerOpen = "event:/Sfx/_UI/Mission Map/UI_MissionMap_Tab_Open",
                            *DrawerClose = "event:/Sfx/_UI/Mission Map/UI_MissionMap_Tab_Close";
}

/// Returns a function that plays the sound of a click and calls `clicked`. For the toolkit's
/// buttons, which have no sound of their own.
std::function<void()> WithClickSound(std::function<void()> clicked);

}  // namespace ui

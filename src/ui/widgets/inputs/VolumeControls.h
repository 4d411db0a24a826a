#pragma once

#include <string_view>

#include "base/Subscription.h"

namespace ui {

class Checkbox;
class VolumeSlider;

/// Connects two volume sliders and a mute check box to the game's preferences. They are also
/// updated when the game is muted or unmuted elsewhere. The widgets must outlive this object.
class VolumeControls {
public:
    VolumeControls(VolumeSlider& music, VolumeSlider& sfx, Checkbox& mute);
    ~VolumeControls();
    VolumeControls(const VolumeControls&) = delete;

private:
    void Follow(VolumeSlider& slider, std::string_view key);
    void ShowMuted(bool muted);

    VolumeSlider &_music, &_sfx;
    Checkbox& _mute;
    bool _isMuted;
    base::Subscription _changes;
};

}  // namespace ui

#pragma once

#include <string_view>

#include "base/Subscription.h"

namespace ui {

class Checkbox;
class VolumeSlider;

/// Two sliders and a box by which the player sets what there is to hear. They show what the
/// preferences say, which the game changes for them, and follow whoever else mutes the game. The
/// widgets outlive it.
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

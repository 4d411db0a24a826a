/*
 * Turns slider and check box input into UI messages, and shows the stored volumes and the mute
 * state in the widgets. Each slider change sends a volume message, and the release sends a setting
 * message with the final value. `_isMuted` gates both: while it is set, the sliders send nothing.
 */
#include "ui/widgets/inputs/VolumeControls.h"

#include "ui/core/messages/SettingsMessages.h"
#include "ui/core/store/GameUIManager.h"
#include "ui/core/strings/SettingsStrings.h"
#include "ui/core/utils/SettingsPrefStoreKeys.h"
#include "ui/widgets/inputs/Choices.h"
#include "ui/widgets/inputs/VolumeSlider.h"

namespace ui {

using namespace SettingsPrefStoreKeys;
using SettingsType = TrovSettingMessage::SettingsType;

VolumeControls::VolumeControls(VolumeSlider& music, VolumeSlider& sfx, Checkbox& mute)
    : _music(music), _sfx(sfx), _mute(mute), _isMuted(IsMuted()) {
    Follow(_music, VOLUME_MUSIC_FLOAT);
    Follow(_sfx, VOLUME_SFX_FLOAT);
    _mute.SetData(_isMuted, SettingsStrings::MuteLabelText, {}, [this] {
        const bool mute = !_isMuted;
        GameUIManager::SendUIMessage(TrovVolumeMessage(mute));
        ShowMuted(mute);
    });
    ShowMuted(_isMuted);
    _changes = GameUIManager::OnUIMessage<TrovSettingMessage>().Subscribe(
        [this](const TrovSettingMessage& message) {
            if (message.Type == SettingsType::SoundWasMuted) ShowMuted(true);
            if (message.Type == SettingsType::SoundWasUnmuted) ShowMuted(false);
        });
}

VolumeControls::~VolumeControls() {
    // The callbacks capture `this`, and the widgets live longer than this object, so they have to
    // be cleared here.
    for (VolumeSlider* const slider : {&_music, &_sfx}) {
        slider->SetOnValueChangedCallback({});
        slider->OnReleased = {};
    }
    _mute.SelectedCallback = {};
}

// The callbacks keep `key` as a view, so its characters must outlive them. Each message gets its
// own string.
void VolumeControls::Follow(VolumeSlider& slider, std::string_view key) {
    slider.SetOnValueChangedCallback([this, key](float value) {
        if (!_isMuted) GameUIManager::SendUIMessage(TrovVolumeMessage(std::string(key), value));
    });
    slider.OnReleased = [this, key, &slider] {
        if (_isMuted) return;
        GameUIManager::SendUIMessage(TrovSettingMessage(SettingsType::PrefStoreValue,
                                                        std::string(key), slider.SliderValue()));
    };
}

void VolumeControls::ShowMuted(bool muted) {
    // `exchange` returns the former state, so the check box is only set on a real change. A
    // message that repeats the current state therefore leaves it alone, but still refreshes both
    // sliders.
    if (std::exchange(_isMuted, muted) != muted) _mute.SetValue(muted, true);
    const auto state = muted ? SliderStateOption::Muted : SliderStateOption::ShowSliderValue;
    _music.SetData(GetVolume(VOLUME_MUSIC_FLOAT), state);
    _sfx.SetData(GetVolume(VOLUME_SFX_FLOAT), state);
}

}  // namespace ui

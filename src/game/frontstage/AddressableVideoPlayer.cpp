/*
 * Loads one clip at a time and hands it to the video player of the node when it arrives. `_clip`
 * holds the loaded asset while the player uses it, and `Update` releases both once playback has
 * ended.
 */
#include "game/frontstage/AddressableVideoPlayer.h"

#include "engine/assets/AddressableManager.h"
#include "engine/audio/AudioGlobal.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"

namespace game {

void AddressableVideoPlayer::OnCreate() {
    _videoPlayer = SceneNode().GetComponent<engine::VideoPlayer>();
    if (!VideoClipRefs.empty()) PlayVideo(0);
}

void AddressableVideoPlayer::PlayVideo(int index) {
    if (!_videoPlayer || index < 0 || static_cast<size_t>(index) >= VideoClipRefs.size()) {
        return engine::Log::Error(Name() + " has no player or no video " + std::to_string(index));
    }
    // The player lets go of the old clip before the assignment to `_clip` replaces the handle that
    // keeps it loaded.
    _videoPlayer->Stop();
    _videoPlayer->Clip = nullptr;
    _clip = engine::AddressableManager::Instance().LoadManagedAssetAsync<engine::VideoClip>(
        VideoClipRefs[static_cast<size_t>(index)], [this](engine::VideoClip* clip) {
            if (!clip || !_videoPlayer) return;  // loading errors have already been logged
            _videoPlayer->Clip = clip;
            _videoPlayer->Play();
        });
}

void AddressableVideoPlayer::Update() {
    if (!_videoPlayer) return;
    if (const auto* const sounds = engine::AudioGlobal::Instance()) {
        _videoPlayer->Volume = sounds->SFXVolume();
    }
    // The player has no clip while one is loading, so this return also keeps `_clip` from being
    // cleared during the load.
    if (!_videoPlayer->Clip || _videoPlayer->IsPlaying()) return;
    _videoPlayer->Clip = nullptr;
    _clip = {};
}

}  // namespace game

#pragma once

#include <deque>
#include <memory>

#include "base/Task.h"
#include "engine/core/Component.h"
#include "engine/graphics/Texture.h"
#include "engine/sound/AudioMixer.h"
#include "engine/video/VideoDecoder.h"

namespace engine {

/// Plays a film once. The renderer on its node, if there is one, shows the pictures as "_BaseMap";
/// before and after the film, it shows its material's texture. The film starts when the renderer is
/// first visible. It then follows the game's time and skips pictures that are late. Worker threads
/// decode a few pictures in advance. Nothing is kept in memory after the film has ended.
class VideoPlayer final : public Component {
public:
    Ref<VideoClip> Clip;  ///< replacing or destroying the clip ends the film
    float Volume = 1;
    OBJECT_FIELDS(VideoPlayer, Component, Clip, Volume)

    /// Plays the clip from the beginning.
    void Play();
    void Stop();
    bool IsPlaying() const { return _decoder != nullptr; }

    /// Null before the first picture and once the film has ended.
    const Texture* Picture() const { return _picture.get(); }

    void Update() override;
    void OnDisable() override {
        if (_picture) Stop();  // otherwise the film is still waiting to become visible
    }

private:
    using PicturePtr = std::unique_ptr<VideoDecoder::Picture>;

    void Unpack();
    void Begin();
    void FollowSound();

    std::shared_ptr<VideoDecoder> _decoder;
    base::Task<PicturePtr> _unpacking;  // one picture at a time
    std::deque<PicturePtr> _ahead;
    std::unique_ptr<Texture> _picture;
    std::shared_ptr<AudioMixer::Voice> _voice;
    float _seconds = 0;
};

}  // namespace engine

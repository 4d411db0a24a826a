#pragma once

#include <deque>
#include <memory>

#include "base/Task.h"
#include "engine/core/Component.h"
#include "engine/graphics/Texture.h"
#include "engine/sound/AudioMixer.h"
#include "engine/video/VideoDecoder.h"

namespace engine {

/// Plays a film once. The renderer on its node, if there is one, shows the pictures as "_BaseMap":
/// before and after them it shows what its material has. The film begins when that is first seen,
/// and then keeps to the game's time: pictures that are late are left out. Workers unpack a few of
/// them ahead; nothing is kept once the film has ended.
class VideoPlayer final : public Component {
public:
    Ref<VideoClip> Clip;  ///< a film whose clip goes, or is exchanged, ends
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
        if (_picture) Stop();  // otherwise it still waits to be seen
    }

private:
    using PicturePtr = std::unique_ptr<VideoDecoder::Picture>;

    void Unpack();
    void Begin();
    void FollowSound();

    std::shared_ptr<VideoDecoder> _decoder;
    base::Task<PicturePtr> _unpacking;  // one at a time
    std::deque<PicturePtr> _ahead;
    std::unique_ptr<Texture> _picture;
    std::shared_ptr<AudioMixer::Voice> _voice;
    float _seconds = 0;
};

}  // namespace engine

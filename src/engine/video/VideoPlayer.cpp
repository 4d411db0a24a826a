/*
 * Turns a film into a texture and a voice in the mixer, one game frame at a time. Update has a
 * worker decode pictures one by one into a queue, waits until one is ready and the screen is
 * visible, and then moves a clock along that picks the picture to show. Stop returns everything to
 * the idle state and also handles errors and the film's end.
 */
#include "engine/video/VideoPlayer.h"

#include <algorithm>

#include "base/WorkerPool.h"
#include "engine/core/World.h"
#include "engine/device/Log.h"
#include "engine/graphics/Renderer.h"

namespace engine {
namespace {

constexpr size_t MostAhead = 4;

const PropertyId BaseMap = ToPropertyId("_BaseMap");

}  // namespace

void VideoPlayer::Play() {
    Stop();
    if (Clip) _decoder = std::make_shared<VideoDecoder>(Clip->Data());
}

void VideoPlayer::Stop() {
    if (auto* const screen = SceneNode().GetComponent<Renderer>(); screen && _picture) {
        // The renderer's properties must let go of the texture before `_picture` is destroyed
        // below.
        PropertySet shown = screen->PropertyBlock();
        shown.Remove(BaseMap);
        screen->SetPropertyBlock(shown);
    }
    if (_voice) AudioMixer::Current().Remove(_voice);
    _voice = nullptr;
    _picture = nullptr;
    _ahead.clear();
    _unpacking = {};  // a worker that is still decoding keeps the decoder alive
    _decoder = nullptr;
}

void VideoPlayer::Update() {
    if (!_decoder) return;
    // The decoder holds its film's data, so the data of a new clip can't have the same address.
    if (!Clip || Clip->Data().get() != &_decoder->Film()) return Stop();
    try {
        Unpack();
    } catch (...) {
        Log::Exception(std::current_exception(), "The film " + Clip->Name());
        return Stop();
    }
    if (!_picture) {
        if (_ahead.empty() && !_unpacking) return Stop();  // the film has no pictures
        const auto* const screen = SceneNode().GetComponent<Renderer>();
        if (_ahead.empty() || (screen && !screen->IsVisible())) return;
        Begin();
    } else {
        _seconds += Time().delta;
        if (_voice) FollowSound();
    }
    if (_seconds >= _decoder->Film().Seconds) return Stop();
    PicturePtr due;
    // With pictures at 0.1, 0.2 and 0.3 and the clock at 0.25, the first is dropped and the second
    // is shown.
    while (!_ahead.empty() && _ahead.front()->At <= _seconds) {
        due = std::move(_ahead.front());
        _ahead.pop_front();
    }
    if (due) {
        _picture->SetPixels(0, 0, _picture->Width(), _picture->Height(), std::move(due->Pixels));
    }
}

void VideoPlayer::Unpack() {
    if (_unpacking && _unpacking.IsDone()) {
        if (PicturePtr next = std::exchange(_unpacking, {}).Get()) {
            _ahead.push_back(std::move(next));
        }
    }
    // `_unpacking` is tested before the decoder, whose position a running worker may be changing.
    if (_unpacking || _ahead.size() == MostAhead || _decoder->IsAtEnd()) return;
    _unpacking =
        base::RunOnWorker([decoder = _decoder, now = _seconds] { return decoder->Next(now); });
}

void VideoPlayer::Begin() {
    const VideoData& film = _decoder->Film();
    _seconds = _ahead.front()->At;
    _picture = std::make_unique<Texture>(TextureSettings{
        .Width = film.Width, .Height = film.Height, .Format = TextureFormat::SRGBA8});
    if (auto* const screen = SceneNode().GetComponent<Renderer>()) {
        PropertySet shown = screen->PropertyBlock();
        shown.SetTexture(BaseMap, _picture.get());
        screen->SetPropertyBlock(shown);
    }
    if (!film.Sound) return;
    _voice = std::make_shared<AudioMixer::Voice>();
    _voice->Sound = film.Sound;
    _voice->Source = &SceneNode();
    _voice->Volume = Volume;
    _voice->Position = _seconds * static_cast<float>(film.Sound->Rate);
    AudioMixer::Current().Add(_voice);
}

void VideoPlayer::FollowSound() {
    const auto lock = AudioMixer::Current().Lock();
    _voice->Volume = Volume;
    _voice->Pitch = Time().timeScale;
    // The sound has continued while the game was held up.
    const double heard = _voice->Position / _voice->Sound->Rate;
    // The sound can't turn the clock back: at 1.25 with the sound at 1.30 it jumps to 1.30, but
    // with the sound at 1.20 it stays.
    _seconds = std::max(_seconds, static_cast<float>(heard));
}

}  // namespace engine

/*
 * Decodes an Ogg Vorbis file in memory to interleaved samples of 16 bits. `DecodeSound` lets the
 * library fetch bytes through `Read`, collects the decoded floats, and leaves the rounding to the
 * constructor of `SoundData`. If the decoder reports an error midway, the samples so far are
 * discarded.
 */
#include "engine/sound/AudioClip.h"

#include <vorbis/vorbisfile.h>

#include <algorithm>
#include <cstring>

#include "base/Exception.h"

namespace engine {
namespace {

struct Reader {
    std::string_view Bytes;
    size_t At = 0;
};

size_t Read(void* into, size_t size, size_t count, void* source) {
    auto& reader = *static_cast<Reader*>(source);
    // Stops at the end of the bytes. From there on the length is 0, which the library takes as the
    // end of the file.
    const size_t length = std::min(size * count, reader.Bytes.size() - reader.At);
    std::memcpy(into, reader.Bytes.data() + reader.At, length);
    reader.At += length;
    return size ? length / size : 0;
}

}  // namespace

SoundData::SoundData(int rate, int channels, const std::vector<float>& samples)
    : Rate(rate), Channels(channels), Samples(samples.size()) {
    for (size_t i = 0; i < samples.size(); ++i) {
        // A sample of 1 would become 32768, one more than 16 bits can hold, so it is clamped to
        // 32767. Rounding goes to the nearest number: -1.6 is shifted to 32766.9, cut to 32766 and
        // shifted back to -2.
        const float sample = std::clamp(samples[i] * 32768, -32768.f, 32767.f);
        // The cast only rounds down if the number is positive, so shift the number before the cast.
        Samples[i] = static_cast<std::int16_t>(static_cast<int>(sample + 32768.5f) - 32768);
    }
}

SoundData DecodeSound(std::string_view bytes) {
    Reader reader{bytes};
    OggVorbis_File file;
    // Without a function for seeking, the library reads the bytes once from start to end. It keeps
    // the address of `reader`, which must outlive `file`.
    if (ov_open_callbacks(&reader, &file, nullptr, 0, {Read, nullptr, nullptr, nullptr}) != 0) {
        throw base::FormatError("Not an Ogg Vorbis sound");
    }
    // Frees the decoder on each way out, including exceptions. A failed open leaves nothing to
    // free, so this comes after the check.
    const std::unique_ptr<OggVorbis_File, int (*)(OggVorbis_File*)> closing(&file, &ov_clear);
    const vorbis_info& info = *ov_info(&file, -1);
    if (info.channels < 1 || info.channels > 2) {
        throw base::FormatError("A sound must have one or two channels, not " +
                                std::to_string(info.channels));
    }
    if (info.rate < 1000 || info.rate > 192'000) {
        throw base::FormatError("Unsupported sample rate " + std::to_string(info.rate));
    }
    std::vector<float> samples;
    for (;;) {
        float** channels = nullptr;
        int section = 0;
        const long frames = ov_read_float(&file, &channels, 4096, &section);
        if (frames == 0) {
            return SoundData(static_cast<int>(info.rate), info.channels, samples);
        }
        if (frames < 0) throw base::FormatError("The sound is damaged");
        // The decoder returns a separate array for each channel; a stereo sound is stored as left,
        // right, left, right.
        for (long i = 0; i < frames; ++i) {
            for (int c = 0; c < info.channels; ++c) samples.push_back(channels[c][i]);
        }
    }
}

}  // namespace engine

/*
 * Reads a WebM file, keeps its VP9 pictures compressed and decodes its Vorbis sound completely.
 * The parser reports elements in file order to `PacketFinder`: tracks give the numbers by which
 * later blocks are sorted, and clusters give the base for their times. The packets are views into
 * the text that `VideoData` holds, so that text must stay unchanged while they are used. The sound
 * is decoded last, as the duration of the pictures limits its length.
 */
#include "engine/video/VideoClip.h"

#include <vorbis/codec.h>
#include <webm/buffer_reader.h>
#include <webm/webm_parser.h>

#include "base/Exception.h"
#include "base/ScopeGuard.h"

namespace engine {
namespace {

using webm::Action, webm::Status;

constexpr std::uint64_t MostWidth = 1920, MostHeight = 1080;
constexpr float MostSeconds = 180;

/// Finds the packets of the first picture track and the first sound track in a file.
class PacketFinder final : public webm::Callback {
public:
    explicit PacketFinder(VideoData& film) : _film(film) {}

    std::uint64_t Width = 0, Height = 0;
    std::string SoundSetup;
    // Views into the film's `File`, valid as long as it is.
    std::vector<std::string_view> Sound;

    Status OnElementBegin(const webm::ElementMetadata& element, Action* action) override {
        *action = Action::kRead;
        // The parser allocates as much memory as an element claims to need, so reject impossible
        // sizes.
        const std::uint64_t left = _film.File.size() - element.position - element.header_size;
        // An unknown size is a special marker, not a claim, so it is let through.
        const bool isThere = element.size == webm::kUnknownElementSize || element.size <= left;
        return Status(isThere ? Status::kOkCompleted : Status::kInvalidElementSize);
    }
    Status OnInfo(const webm::ElementMetadata&, const webm::Info& info) override {
        // The scale is in nanoseconds per tick: 1000000 gives a millisecond, which is also the
        // value assumed until this is called.
        _secondsPerTick = static_cast<double>(info.timecode_scale.value()) * 1e-9;
        return Status(Status::kOkCompleted);
    }
    Status OnTrackEntry(const webm::ElementMetadata&, const webm::TrackEntry& track) override {
        const std::string& codec = track.codec_id.value();
        if (codec == "V_VP9" && !_pictureTrack) {
            _pictureTrack = track.track_number.value();
            Width = track.video.value().pixel_width.value();
            Height = track.video.value().pixel_height.value();
        } else if (codec == "A_VORBIS" && !_soundTrack) {
            _soundTrack = track.track_number.value();
            const auto& setup = track.codec_private.value();
            SoundSetup.assign(setup.begin(), setup.end());
        }
        return Status(Status::kOkCompleted);
    }
    Status OnClusterBegin(const webm::ElementMetadata&, const webm::Cluster& cluster,
                          Action* action) override {
        *action = Action::kRead;
        _clusterTicks = static_cast<double>(cluster.timecode.value());
        return Status(Status::kOkCompleted);
    }
    Status OnSimpleBlockBegin(const webm::ElementMetadata& element, const webm::SimpleBlock& block,
                              Action* action) override {
        // Both kinds of block carry the track number and time needed here, so they are treated
        // alike.
        return OnBlockBegin(element, block, action);
    }
    Status OnBlockBegin(const webm::ElementMetadata&, const webm::Block& block,
                        Action* action) override {
        *action = Action::kRead;
        // `OnFrame` receives just the place of a frame, so the block's track and time are kept for
        // the frames that follow.
        _block = block;
        return Status(Status::kOkCompleted);
    }
    Status OnFrame(const webm::FrameMetadata& frame, webm::Reader* reader,
                   std::uint64_t* left) override {
        const auto bytes = std::string_view(_film.File).substr(frame.position, frame.size);
        if (_block.track_number == _pictureTrack) {
            // A block's time is relative to its cluster. With ticks of 1 ms, a block at 40 in a
            // cluster at 5000 is shown at 5.04 s.
            const double at = (_clusterTicks + _block.timecode) * _secondsPerTick;
            _film.Pictures.push_back({static_cast<float>(at), bytes});
        } else if (_block.track_number == _soundTrack) {
            Sound.push_back(bytes);
        }
        // The bytes are already in the film's `File`, but the reader must still move past them for
        // the parser to continue.
        return Skip(reader, left);
    }

private:
    VideoData& _film;
    double _secondsPerTick = 1e-3, _clusterTicks = 0;
    std::uint64_t _pictureTrack = 0, _soundTrack = 0;  // 0 if not found yet
    webm::Block _block{};
};

/// `setup` contains the lengths of the first two headers, followed by all three headers.
SoundData DecodeVorbis(std::string_view setup, const std::vector<std::string_view>& packets,
                       float seconds) {
    vorbis_info info{};
    vorbis_comment comment{};
    vorbis_dsp_state state{};
    vorbis_block block{};
    vorbis_info_init(&info);
    vorbis_comment_init(&comment);
    // Runs on exceptions, too. The structures are zeroed above, so they can be cleared even if a
    // check fails before they are set up. `info` goes last because the decoder state refers to it.
    const base::ScopeGuard clearing([&] {
        vorbis_block_clear(&block);
        vorbis_dsp_clear(&state);
        vorbis_comment_clear(&comment);
        vorbis_info_clear(&info);
    });
    const auto check = [](bool isSound) {
        if (!isSound) throw base::FormatError("The video's sound is damaged");
    };
    // Numbers headers and sound packets in one sequence, of which the first is marked as the
    // beginning of the stream. The result points to the given bytes without owning them; the cast
    // is needed as the library's type has no const pointer.
    auto wrap = [count = 0](std::string_view bytes) mutable {
        ogg_packet packet{};
        packet.packet = reinterpret_cast<unsigned char*>(const_cast<char*>(bytes.data()));
        packet.bytes = static_cast<long>(bytes.size());
        packet.b_o_s = count == 0;
        packet.granulepos = -1;
        packet.packetno = count++;
        return packet;
    };

    // The lengths start after the first byte. The third header has no stated length; it takes the
    // rest, because `substr` stops at the end.
    size_t at = 1, lengths[3] = {0, 0, setup.size()};
    for (size_t i = 0; i < 2; ++i) {
        // A length is the sum of its bytes up to and including the first below 255: 255, 255, 10
        // means 520.
        for (unsigned char byte = 255; byte == 255 && at < setup.size(); ++at) {
            byte = static_cast<unsigned char>(setup[at]);
            lengths[i] += byte;
        }
    }
    for (const size_t length : lengths) {
        // Beyond the end, `substr` would throw a different exception than the `FormatError`
        // callers get for damaged sound.
        check(at <= setup.size());
        ogg_packet header = wrap(setup.substr(at, length));
        check(vorbis_synthesis_headerin(&info, &comment, &header) == 0);
        at += length;
    }
    check(info.channels >= 1 && info.channels <= 2 && info.rate >= 1000 && info.rate <= 48000);
    check(vorbis_synthesis_init(&state, &info) == 0);
    vorbis_block_init(&state, &block);

    std::vector<float> samples;
    // Sound that outlasts the pictures is cut off, which also bounds the memory. This is a
    // multiple of the channels, so no frame is split.
    const size_t most = static_cast<size_t>(seconds * static_cast<float>(info.rate)) *
                        static_cast<size_t>(info.channels);
    for (const std::string_view bytes : packets) {
        ogg_packet packet = wrap(bytes);
        check(vorbis_synthesis(&block, &packet) == 0);
        vorbis_synthesis_blockin(&state, &block);
        float** channels = nullptr;
        // Can be 0, as for the first packet: Vorbis overlaps successive blocks, so it needs two of
        // them for output.
        const int frames = vorbis_synthesis_pcmout(&state, &channels);
        for (int i = 0; i < frames && samples.size() < most; ++i) {
            for (int c = 0; c < info.channels; ++c) samples.push_back(channels[c][i]);
        }
        // Marks the frames as used, including those beyond the limit, to make room for the next
        // packet.
        vorbis_synthesis_read(&state, frames);
    }
    return SoundData(static_cast<int>(info.rate), info.channels, samples);
}

}  // namespace

std::shared_ptr<const VideoData> ReadVideo(std::string bytes) {
    const auto film = std::make_shared<VideoData>();
    // Must happen before parsing, because the finder takes views into this string. It doesn't move
    // afterwards, as the pointer is what gets passed on.
    film->File = std::move(bytes);
    PacketFinder found(*film);
    // The reader gets its own copy of the bytes, while positions are the same in both.
    webm::BufferReader reader(std::vector<std::uint8_t>(film->File.begin(), film->File.end()));
    webm::WebmParser parser;
    if (!parser.Feed(&found, &reader).completed_ok()) {
        throw base::FormatError("Not a WebM video, or a damaged one");
    }
    if (film->Pictures.empty()) throw base::FormatError("The video has no VP9 frames");
    // Checked while the numbers still have 64 bits, so that the conversion to `int` below can't
    // overflow.
    if (found.Width > MostWidth || found.Height > MostHeight) {
        throw base::FormatError("A video may have at most 1920 x 1080 pixels");
    }
    film->Width = static_cast<int>(found.Width);
    film->Height = static_cast<int>(found.Height);
    float before = 0;
    for (const VideoData::Packet& picture : film->Pictures) {
        // The last picture lasts as long as the one before it.
        film->Seconds = picture.At + (picture.At - before);
        if (picture.At < before || film->Seconds > MostSeconds) {
            throw base::FormatError(
                "A video may last at most three minutes, and its frames must be in order");
        }
        before = picture.At;
    }
    if (!found.Sound.empty()) {
        film->Sound = std::make_shared<const SoundData>(
            DecodeVorbis(found.SoundSetup, found.Sound, film->Seconds));
    }
    return film;
}

}  // namespace engine

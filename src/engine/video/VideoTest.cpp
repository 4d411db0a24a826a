/*
 * Tests films from the bytes of a file up to the colors on an offscreen screen. The fixture has a
 * fixed time step, and its Run lets the workers finish after each frame, so what a frame shows
 * doesn't depend on how fast decoding is. Some tests pass cut or altered bytes to the reader, the
 * decoder or the player and expect an error or a limit on memory.
 */
#include <gtest/gtest.h>
#include <sanitizer/allocator_interface.h>

#include <algorithm>
#include <atomic>

#include "base/Exception.h"
#include "base/Files.h"
#include "base/WorkerPool.h"
#include "engine/Application.h"
#include "engine/device/Log.h"
#include "engine/graphics/Camera.h"
#include "engine/video/VideoPlayer.h"

namespace engine {
namespace {

/// A film of three pictures, each shown for a tenth of a second and split into halves: red over
/// green, green over blue, blue over red. It also has a tone.
std::string Colors() { return base::ReadFile("src/engine/video/Colors.webm"); }

struct VideoTest : testing::Test {
    VideoTest() {
        // At 0.045 s a frame, a picture that lasts 0.1 s is seen in two or three frames.
        application.World().Clock.fixedDelta = 0.045f;
        logging = Log::Listen([this](const Log::Message& message) { logged += message.Text; });
    }

    VideoPlayer& Play(std::string film) {
        clip = std::make_unique<VideoClip>(ReadVideo(std::move(film)));
        auto& player = Node::Create("screen").AddComponent<VideoPlayer>();
        player.Clip = *clip;
        player.Play();
        return player;
    }
    /// Runs frames, and waits for the workers after each of them.
    void Run(int frames) {
        for (int i = 0; i < frames; ++i) {
            application.Run(1);
            base::WorkerPool::WaitIdle();
        }
    }
    // Taking the sound also discards it, so a second call hears only what was mixed in between.
    float Loudest() {
        float loudest = 0;
        for (const float sample : application.TakeSound()) loudest = std::max(loudest, sample);
        return loudest;
    }

    Application application{
        {.Width = 64, .Height = 36, .Output = ApplicationSettings::Outputs::Offscreen}};
    std::unique_ptr<VideoClip> clip;
    std::string logged;
    // Destroyed first, as the last member, while `logged`, which its listener writes to, still
    // exists.
    base::Subscription logging;
};

TEST_F(VideoTest, ShowsEachFrameOnTimeAndThenThePosterAgain) {
    const Shader unlit("Unlit", base::ReadFile("content/shaders/Unlit.glsl"));
    Material poster(const_cast<Shader&>(unlit));
    const auto quad = Mesh::Quad();
    VideoPlayer& player = Play(Colors());
    auto& screen = player.SceneNode().AddComponent<MeshRenderer>();
    screen.Mesh = *quad;
    screen.SharedMaterials = {poster};
    Run(5);
    EXPECT_FALSE(player.Picture()) << "no camera shows it";

    auto& camera = Node::Create("camera").AddComponent<Camera>();
    camera.SceneNode().SetPosition({0, 0, -5});
    camera.Orthographic = true;
    camera.OrthographicSize = 0.5f;
    std::string seen;  // colors of the upper and the lower half
    const auto nameOf = [](const std::uint8_t* pixel) {
        constexpr std::pair<char, std::array<int, 3>> Names[] = {{'r', {230, 40, 30}},
                                                                 {'g', {40, 200, 60}},
                                                                 {'b', {30, 60, 220}},
                                                                 {'-', {255, 255, 255}}};
        for (const auto& [name, color] : Names) {
            // Compression and the conversion from luma shift the colors a little, so each channel
            // may be off by up to 7.
            const auto isNear = [](int a, int b) { return std::abs(a - b) < 8; };
            if (std::equal(color.begin(), color.end(), pixel, isNear)) return name;
        }
        return '?';
    };
    for (int i = 0; i < 10; ++i) {
        Run(1);
        const Image image = application.ReadScreen();
        seen += {nameOf(image.At(32, 9)), nameOf(image.At(32, 27)), ' '};
    }
    // The first frame still has the poster, since the renderer becomes visible only by being
    // drawn. The three pictures then take 3, 2 and 2 frames.
    EXPECT_EQ(seen, "-- rg rg rg gb gb br br -- -- ");
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_EQ(logged, "");
}

TEST_F(VideoTest, SkipsLateFrames) {
    VideoDecoder decoder(ReadVideo(Colors()));
    // The picture at 0.132 is the latest one due at 0.2, as the next starts at 0.232. The last
    // picture is returned however late it is.
    EXPECT_NEAR(decoder.Next(0.2f)->At, 0.132f, 1e-4f);
    EXPECT_NEAR(decoder.Next(9)->At, 0.232f, 1e-4f);
    EXPECT_FALSE(decoder.Next(9));
}

TEST_F(VideoTest, PausesWithTheGame) {
    VideoPlayer& player = Play(Colors());
    Run(4);
    EXPECT_GT(Loudest(), 0.05f);
    application.World().Clock.timeScale = 0;
    // Twenty frames would take 0.9 s, far longer than the film, which ends within eight more once
    // time goes on.
    Run(20);
    EXPECT_TRUE(player.IsPlaying());
    application.World().Clock.timeScale = 1;
    Run(8);
    EXPECT_FALSE(player.IsPlaying());
    Loudest();
    Run(1);
    EXPECT_EQ(Loudest(), 0);
}

TEST_F(VideoTest, EndsWhenItsClipOrItsNodeIsDestroyed) {
    VideoPlayer& player = Play(Colors());
    Run(3);
    EXPECT_TRUE(player.Picture());
    clip = nullptr;
    Run(1);
    EXPECT_FALSE(player.IsPlaying());
    EXPECT_FALSE(player.Picture());
    for (int frames = 1; frames < 5; ++frames) {
        VideoPlayer& next = Play(Colors());
        // The task owns a share of the decoder, and the decoder one of the film's data, so both
        // outlive the node and the clip.
        application.Run(frames);  // while a worker is still decoding
        DestroyNow(next.SceneNode());
    }
}

TEST_F(VideoTest, ADamagedVideoEnds) {
    const std::string whole = Colors();
    for (const size_t length :
         {size_t{0}, size_t{1}, size_t{40}, whole.size() / 2, whole.size() - 1}) {
        EXPECT_THROW(ReadVideo(whole.substr(0, length)), base::FormatError) << length;
    }
    // The first element claims to contain two terabytes, and the one inside it half as much.
    const std::string huge("\x1A\x45\xDF\xA3\x01\0\2\0\0\0\0\0\x42\x82\x01\0\1\0\0\0\0\0webm", 26);
    EXPECT_THROW(ReadVideo(huge), base::FormatError);

    // Each picture starts with these bytes, which are followed by its size.
    const std::string sign = "\x49\x83\x42";
    // Each offset counts from the start of the sign: the bytes right after it, the sign itself,
    // and the data behind both. A replacement is as long as what it replaces, so the rest of the
    // file stays in place.
    const std::pair<size_t, std::string> damages[] = {
        {3, std::string("\x03\xFF\xF3\xFF\xF0")}, {0, "???"}, {8, std::string(40, '\xFF')}};
    for (const auto& [at, damage] : damages) {
        std::string film = whole;
        film.replace(film.find(sign) + at, damage.size(), damage);
        logged.clear();
        const VideoPlayer& player = Play(film);
        Run(6);
        EXPECT_FALSE(player.IsPlaying()) << at;
        EXPECT_EQ(logged, "The film : The video's frames are damaged") << at;
    }
}

std::atomic<size_t> largest;  // size of the largest allocation so far

TEST(VideoDecoder, RejectsFramesLargerThanTheVideoWithoutAllocatingThem) {
    // The hooks are plain functions, so the lambdas can't capture anything and the result goes
    // into a global.
    __sanitizer_install_malloc_and_free_hooks(
        [](const volatile void*, size_t size) { largest = std::max(largest.load(), size); },
        [](const volatile void*) {});
    const auto film = ReadVideo(Colors());
    const std::string first(film->Pictures.front().Bytes);
    // A frame that is predicted from the first one, with 1024 x 576 pixels.
    const std::string large("\x86\0\x40\x90\1\xFF\x81\x1F\x80!!!!!!!!!!!!!!!!", 25);
    // The large frame comes once alone and once behind a valid frame, where the length that Decode
    // appends keeps the codec from taking it for another frame.
    for (const std::string& second : {large, first + large}) {
        VideoDecoder decoder(std::make_shared<VideoData>(VideoData{
            .Width = film->Width, .Height = film->Height, .Pictures = {{0, first}, {1, second}}}));
        EXPECT_TRUE(decoder.Next(0));
        largest = 0;
        try {
            decoder.Next(0);
        } catch (const base::FormatError&) {
        }
        // The luma of 1024 x 576 pixels alone would take 589,824 bytes.
        EXPECT_LT(largest, 300'000u);
    }
}

}  // namespace
}  // namespace engine

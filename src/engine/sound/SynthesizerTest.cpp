/*
 * Tests the way from JSON to samples: the loudness and peaks of the real content, the timing of
 * notes in a small score, and the rejection of faulty input. The first test reads `content/sounds`
 * relative to the working directory.
 */
#include "engine/sound/Synthesizer.h"

#include <gtest/gtest.h>

#include <cmath>
#include <filesystem>

#include "base/Exception.h"
#include "base/Files.h"

namespace engine {
namespace {

TEST(Synthesizer, RendersAllSoundsOfTheContentWithTheirLoudness) {
    int count = 0;
    for (const auto& file : std::filesystem::recursive_directory_iterator("content/sounds")) {
        const std::string name = file.path().filename();
        if (!name.ends_with(".sound.json")) continue;
        ++count;
        const SoundText text = ReadSoundText(base::ReadFile(file.path()));
        const SoundData sound = RenderSound(text);
        // Measured in the same way as `RenderSound` does. The tolerance covers the peaks that are
        // compressed after measuring.
        EXPECT_NEAR(Loudness(sound, text.Tempo > 0), text.Loudness, 1) << name;
        for (const int sample : sound.Samples) ASSERT_LT(std::abs(sample), 32767) << name;
    }
    // Without this, an empty folder would pass.
    EXPECT_GT(count, 0);
}

TEST(Synthesizer, PlaysWrittenNotes) {
    // Two bars of 2 s: a held note, a rest, and the tones of a chord.
    const SoundText text = ReadSoundText(R"({
        "tempo": 120, "instruments": {"lead": {"layers": [{"sustain": 1}]}},
        "chords": {"Am": "A2 A4 C5 E5"},
        "sections": {"a": {"harmony": "Am | Am", "lead": "A4 _ . C5 | *"}}, "song": "a"})");
    std::string notes;
    for (const Note& note : ReadScore(text).Notes) {
        notes += std::to_string(note.Number) + "@" + std::to_string(std::lround(note.Start * 10)) +
                 "+" + std::to_string(std::lround(note.Length * 10)) + " ";
    }
    // Each entry is number@start+length in tenths of a second. Four words share the first bar, so
    // each takes 0.5 s; `_` extends the A4 to 1 s. The `*` plays the chord without its bass, A2.
    EXPECT_EQ(notes, "69@0+10 72@15+5 69@20+20 72@20+20 76@20+20 ");
}

TEST(Synthesizer, RejectsInvalidSounds) {
    for (const char* text : {
             "?",
             "[]",
             "{}",
             R"({"layers": [{"pitch": 440}], "colour": 1})",
             R"({"layers": [{"pitch": "H4"}]})",
             R"({"layers": [{"pitch": [440, 1]}]})",
             R"({"layers": [{"pitch": 440, "decay": 1e9}]})",
             R"({"layers": [{"wave": "round"}]})",
             R"({"layers": [{"fm": [1, 2]}]})",
             R"({"layers": [{"sustain": 0.5}]})",
             R"({"layers": 5})",
             R"({"tempo": 120, "instruments": 3, "song": "a"})",
             R"({"tempo": 120, "sections": {"a": {"harmony": "X", "none": "1"}}, "song": "a"})",
         }) {
        // Rendering is included because the score is read only then.
        EXPECT_THROW(RenderSound(ReadSoundText(text)), base::FormatError) << text;
    }
}

}  // namespace
}  // namespace engine

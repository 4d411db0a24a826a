#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

/// A value that changes over time, given as value, seconds, value, seconds, value. Between two
/// values, it changes by equal ratios, as the ear perceives pitch.
struct Glide {
    std::vector<float> Steps;

    bool Empty() const { return Steps.empty(); }
    float At(float seconds) const;
};

enum class Wave { Sine, Triangle, Saw, Square, Noise, Pluck };

/// One tone or noise with everything that shapes it.
struct Layer {
    Wave Shape = Wave::Sine;
    float At = 0;      ///< seconds after the start of the sound
    float Level = 0;   ///< in decibels
    float Pan = 0;     ///< -1 left, 1 right
    Glide Pitch;       ///< in hertz; if empty, the pitch of the note
    Glide Ratio{{1}};  ///< factor for the pitch
    float Attack = 0.001f, Hold = 0, Decay = 0.2f, Sustain = 0, Release = 0.05f;
    float Length = 0;   ///< of the note, unless a pattern determines it
    int Unison = 1;     ///< number of saws or squares that play together
    float Detune = 0;   ///< how far the outermost of these are out of tune, in cents
    float Vibrato = 0;  ///< in cents, five and a half times per second
    /// Frequency modulation by a second sine, for bells and metal.
    float FmRatio = 0, FmDepth = 0, FmDecay = 0;
    Glide Low, High, Band;  ///< cutoff frequencies of the filters in hertz; no filter if empty
    float Q = 0.7f;
    float Follow = 0;  ///< how much the filters follow the note's pitch, from 0 to 1
    float Drive = 0;   ///< distortion from 0 (clean) to 10
    float Vary = 0;    ///< semitones by which the takes differ
};

/// The sound of a note. A plain sound is an instrument that plays once.
struct Instrument {
    std::vector<Layer> Layers;
    float Level = 0;
    float Pan = 0;
    float Spread = 0;          ///< spreads the tones of a chord from left to right
    float Room = 0, Echo = 0;  ///< shares that go into the reverb and the echo
};

/// A few bars of music. All bars have the same duration, which is divided equally between the words
/// in a bar.
struct Section {
    std::string Harmony;
    std::vector<std::pair<std::string, std::string>> Tracks;  ///< instrument and notes
};

/// The contents of a `.sound.json`.
struct SoundText {
    int Rate = 48000;
    bool Stereo = false;
    bool Loop = false;
    int Takes = 1;
    /// In K-weighted decibels: for music, of the whole sound, otherwise of its loudest fifth of a
    /// second.
    float Loudness = -20;
    float RoomSeconds = 0.5f;
    float EchoSeconds = 0.3f, EchoFeedback = 0.3f;
    Instrument Once;

    float Tempo = 0;  ///< beats per minute, with four beats in a bar; 0 if there is no music
    float Swing = 0;  ///< 0 for straight rhythm, 0.33 for triplets
    std::map<std::string, Instrument> Instruments;
    /// Note numbers, bass first. 69 is the A of 440 Hz.
    std::map<std::string, std::vector<int>> Chords;
    std::map<std::string, Section> Sections;
    std::vector<std::string> Song;
};

/// Throws a `FormatError` that describes the mistake.
SoundText ReadSoundText(std::string_view json);

/// Returns the number of a note, such as 69 for "A4", 54 for "F#3" or 46 for "Bb2", or -1 if it
/// isn't one.
int NoteNumber(std::string_view name);

struct Note {
    float Start = 0, Length = 0;  ///< in seconds
    int Number = 69;
    float Level = 0;  ///< in decibels
    int InChord = 0;
    const Instrument* Plays = nullptr;
};

/// All notes of a song, and its duration.
struct Score {
    std::vector<Note> Notes;
    float Seconds = 0;
};
Score ReadScore(const SoundText& text);

}  // namespace engine

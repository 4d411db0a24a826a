#pragma once

#include <map>
#include <string>
#include <string_view>
#include <utility>
#include <vector>

namespace engine {

/// A value that moves: value, seconds, value, seconds, value. Between two values it glides by
/// equal ratios, as the ear hears pitch.
struct Glide {
    std::vector<float> Steps;

    bool Empty() const { return Steps.empty(); }
    float At(float seconds) const;
};

enum class Wave { Sine, Triangle, Saw, Square, Noise, Pluck };

/// One tone or noise with all that shapes it.
struct Layer {
    Wave Shape = Wave::Sine;
    float At = 0;      ///< seconds after the sound's start
    float Level = 0;   ///< decibels
    float Pan = 0;     ///< -1 left, 1 right
    Glide Pitch;       ///< in hertz; empty: that of the note
    Glide Ratio{{1}};  ///< times the pitch
    float Attack = 0.001f, Hold = 0, Decay = 0.2f, Sustain = 0, Release = 0.05f;
    float Length = 0;                             ///< of the note, where no pattern says it
    int Unison = 1;                               ///< saws and squares side by side …
    float Detune = 0;                             ///< … that many cents apart
    float Vibrato = 0;                            ///< cents, five and a half times a second
    float FmRatio = 0, FmDepth = 0, FmDecay = 0;  ///< a second sine bends the first: bells, metal
    Glide Low, High, Band;  ///< cut-off of each filter in hertz; empty: not there
    float Q = 0.7f;
    float Follow = 0;  ///< how far the filters follow the note: 0 not at all, 1 fully
    float Drive = 0;   ///< 0 clean, 10 torn
    float Vary = 0;    ///< semitones by which the takes differ
};

/// What plays when a note comes. A plain sound is an instrument that plays once.
struct Instrument {
    std::vector<Layer> Layers;
    float Level = 0;
    float Pan = 0;
    float Spread = 0;          ///< puts the tones of a chord side by side
    float Room = 0, Echo = 0;  ///< how much of it goes there
};

/// A few bars. All bars last equally long; what stands in a bar shares it evenly.
struct Section {
    std::string Harmony;
    std::vector<std::pair<std::string, std::string>> Tracks;  ///< instrument, notes
};

/// A `.sound.json` as it was read.
struct SoundText {
    int Rate = 48000;
    bool Stereo = false;
    bool Loop = false;
    int Takes = 1;
    float Loudness = -20;  ///< K-weighted decibels: the loudest fifth of a second; music: all of it
    float RoomSeconds = 0.5f;
    float EchoSeconds = 0.3f, EchoFeedback = 0.3f;
    Instrument Once;

    float Tempo = 0;  ///< beats in a minute, four in a bar; 0: no music
    float Swing = 0;  ///< 0 straight, 0.33 triplets
    std::map<std::string, Instrument> Instruments;
    std::map<std::string, std::vector<int>> Chords;  ///< the bass first; 69 is the A of 440 Hz
    std::map<std::string, Section> Sections;
    std::vector<std::string> Song;
};

/// Throws `FormatError`, which names what is wrong.
SoundText ReadSoundText(std::string_view json);

/// "A4" is 69, "F#3" 54, "Bb2" 46; -1 if it is no note.
int NoteNumber(std::string_view name);

struct Note {
    float Start = 0, Length = 0;  ///< seconds
    int Number = 69;
    float Level = 0;  ///< decibels
    int InChord = 0;
    const Instrument* Plays = nullptr;
};

/// The notes of the whole song, and how long it lasts.
struct Score {
    std::vector<Note> Notes;
    float Seconds = 0;
};
Score ReadScore(const SoundText& text);

}  // namespace engine

/*
 * Turns the JSON description of a sound or song into data in two stages. `ReadSoundText` checks
 * and copies the settings, but keeps the harmony and tracks as text. `ReadScore` then lets one
 * `Player` go through the sections in song order and translate the words of the tracks into notes
 * timed in seconds. Mistakes are thrown through `Fail`. The notes point to instruments inside the
 * `SoundText`, which must therefore outlive the score.
 */
#include "engine/sound/SoundText.h"

#include <algorithm>
#include <cmath>
#include <sstream>

#include "base/Exception.h"
#include "base/Json.h"

namespace engine {
namespace {

using base::Json;

[[noreturn]] void Fail(const std::string& what) { throw base::FormatError("Sound: " + what); }

std::string TextOf(const Json& json) { return json.is_string() ? json.get<std::string>() : ""; }

double NumberOf(const Json& json) { return json.is_number() ? json.get<double>() : 0; }

/// Reads the members of an object one by one. Members that are never read are reported as mistakes.
class Fields {
public:
    Fields(const Json& json, std::string where) : _json(json), _where(std::move(where)) {
        if (!json.is_object()) Fail(_where + " isn't an object");
    }

    const Json* Take(std::string_view name) {
        _taken.push_back(name);
        const auto found = _json.find(name);
        return found == _json.end() ? nullptr : &*found;
    }
    template <class T>
    void Number(std::string_view name, T& into, double least, double most) {
        const Json* value = Take(name);
        if (!value) return;
        if (!value->is_number() && !value->is_boolean()) {
            Fail(_where + "." + std::string(name) + " isn't a number");
        }
        const double number = value->is_boolean() ? value->get<bool>() : NumberOf(*value);
        // The negated form also rejects NaN, for which both comparisons are false.
        if (!(number >= least && number <= most)) {
            Fail(_where + "." + std::string(name) + " is out of range");
        }
        into = static_cast<T>(number);
    }
    /// Reads a number, a note's name, or a list of these with seconds in between.
    void Moving(std::string_view name, Glide& into) {
        const Json* value = Take(name);
        if (!value) return;
        into.Steps.clear();
        const Json one = Json::array({*value});
        for (const Json& item : value->is_array() ? *value : one) {
            // A note's name becomes a frequency: A4 is note 69 and gives 440, C4 is note 60 and
            // gives 440 * 2^(-9/12), about 261.6. Other text counts as 0 and fails below.
            const int note = NoteNumber(TextOf(item));
            into.Steps.push_back(note < 0 ? static_cast<float>(NumberOf(item))
                                          : 440 * std::exp2(static_cast<float>(note - 69) / 12));
            // Applies to times as well as values. Neither can be 0, which `Glide::At` relies on
            // when it divides.
            if (!(into.Steps.back() > 0 && into.Steps.back() < 48000)) {
                Fail(_where + "." + std::string(name) + " is out of range");
            }
        }
        // An empty list fails here too, so a list that was read has a last step for `Glide::At`.
        if (into.Steps.size() % 2 == 0)
            Fail(_where + "." + std::string(name) + " must end with a value, not with a time");
    }
    // Has to be called after the last `Take`, or members still to be read would count as unknown.
    void End() const {
        for (const auto& [name, value] : _json.items()) {
            if (std::find(_taken.begin(), _taken.end(), name) == _taken.end()) {
                Fail(_where + " has an unknown \"" + name + "\"");
            }
        }
    }

private:
    // A reference, like the views in `_taken`: the JSON and the names must outlive this object.
    const Json& _json;
    std::string _where;
    std::vector<std::string_view> _taken;
};

Layer ReadLayer(const Json& json, const std::string& where) {
    static const std::map<std::string, Wave> waves = {
        {"sine", Wave::Sine},     {"triangle", Wave::Triangle}, {"saw", Wave::Saw},
        {"square", Wave::Square}, {"noise", Wave::Noise},       {"pluck", Wave::Pluck}};
    Fields fields(json, where);
    Layer layer;
    if (const Json* wave = fields.Take("wave")) {
        const auto found = waves.find(TextOf(*wave));
        if (found == waves.end()) Fail(where + " has an unknown waveform");
        layer.Shape = found->second;
    }
    fields.Number("at", layer.At, 0, 10);
    fields.Number("level", layer.Level, -60, 24);
    fields.Number("pan", layer.Pan, -1, 1);
    fields.Moving("pitch", layer.Pitch);
    fields.Moving("ratio", layer.Ratio);
    fields.Number("attack", layer.Attack, 0, 20);
    fields.Number("hold", layer.Hold, 0, 20);
    fields.Number("decay", layer.Decay, 0.001, 20);
    fields.Number("sustain", layer.Sustain, 0, 1);
    fields.Number("release", layer.Release, 0.001, 20);
    fields.Number("length", layer.Length, 0, 20);
    fields.Number("unison", layer.Unison, 1, 7);
    fields.Number("detune", layer.Detune, 0, 100);
    fields.Number("vibrato", layer.Vibrato, 0, 200);
    if (const Json* fm = fields.Take("fm")) {
        // The targets in the order of the list: [2, 3, 0.5] sets ratio 2, depth 3 and decay 0.5.
        float* const into[] = {&layer.FmRatio, &layer.FmDepth, &layer.FmDecay};
        if (!fm->is_array() || fm->size() != 3) Fail(where + ".fm must be [ratio, depth, seconds]");
        for (size_t i = 0; i < 3; ++i) {
            *into[i] = static_cast<float>(NumberOf((*fm)[i]));
            if (!(*into[i] > 0 && *into[i] <= 50)) Fail(where + ".fm is out of range");
        }
    }
    fields.Moving("low", layer.Low);
    fields.Moving("high", layer.High);
    fields.Moving("band", layer.Band);
    fields.Number("q", layer.Q, 0.3, 30);
    fields.Number("follow", layer.Follow, 0, 1);
    fields.Number("drive", layer.Drive, 0, 20);
    fields.Number("vary", layer.Vary, 0, 12);
    fields.End();
    return layer;
}

// Leaves `End` to the caller, since the object of a single sound holds further members such as the
// tempo.
void ReadInstrument(Fields& fields, Instrument& into, const std::string& where) {
    if (const Json* layers = fields.Take("layers")) {
        for (const Json& layer : *layers) {
            into.Layers.push_back(ReadLayer(layer, where + ".layers"));
        }
    }
    fields.Number("pan", into.Pan, -1, 1);
    fields.Number("level", into.Level, -60, 24);
    fields.Number("spread", into.Spread, 0, 1);
    fields.Number("room", into.Room, 0, 1);
    fields.Number("echo", into.Echo, 0, 1);
}

/// Joins a text that is split into several lines.
std::string Joined(const Json& json) {
    std::string all = TextOf(json);
    if (json.is_array()) {
        for (const Json& line : json) all += (all.empty() ? "" : " ") + TextOf(line);
    }
    return all;
}

// Splits a text into bars of words: `C4 . | E4 |` gives [C4 .] and [E4]. A bar line at the very
// end is optional, but one at the start leaves an empty bar, which fails, as does a text without
// words. The result therefore has at least one bar.
std::vector<std::vector<std::string>> Bars(const std::string& text) {
    std::vector<std::vector<std::string>> bars(1);
    std::istringstream words(text);
    for (std::string word; words >> word;) {
        if (word == "|") {
            bars.emplace_back();
        } else {
            bars.back().push_back(word);
        }
    }
    if (bars.size() > 1 && bars.back().empty()) bars.pop_back();
    for (const auto& bar : bars) {
        if (bar.empty()) Fail("an empty bar; write \".\" for a rest");
    }
    return bars;
}

/// Plays the tracks of a section bar by bar, and repeats each of them until the section ends.
class Player {
public:
    Player(const SoundText& text, Score& score) : _text(text), _score(score) {}

    void Play(const Section& section, int firstBar) {
        _harmony = Bars(section.Harmony);
        for (const auto& [name, notes] : section.Tracks) {
            // Only the part before the first space names the instrument, so `lead 1` and `lead 2`
            // both use `lead`.
            const auto plays = _text.Instruments.find(name.substr(0, name.find(' ')));
            if (plays == _text.Instruments.end()) Fail("no instrument " + name);
            const auto bars = Bars(notes);
            // Each track has to fit a whole number of times: 2 bars repeat four times under 8 bars
            // of harmony, but 3 are an error.
            if (_harmony.size() % bars.size() != 0) {
                Fail(name + " has " + std::to_string(bars.size()) + " bars, but the harmony has " +
                     std::to_string(_harmony.size()));
            }
            // Held notes and dynamics carry over from bar to bar, but not from track to track.
            _held.clear();
            _dynamics = 0;
            for (size_t bar = 0; bar < _harmony.size(); ++bar) {
                const auto& words = bars[bar % bars.size()];
                _steps = 0;
                // Words other than dynamics divide the bar evenly: `mf C4 . E4 _` has 4 steps, at
                // shares 0, 0.25, 0.5 and 0.75. A bar with dynamics alone has 0 steps, but then
                // the division below isn't reached.
                for (const std::string& word : words) _steps += !Dynamics(word);
                float step = 0;
                for (const std::string& word : words) {
                    if (const float* dynamics = Dynamics(word)) {
                        _dynamics = *dynamics;
                        continue;
                    }
                    const float share = step / static_cast<float>(_steps);
                    Word(word, plays->second,
                         static_cast<float>(firstBar) + static_cast<float>(bar), bar, share);
                    ++step;
                }
            }
        }
    }
    size_t BarsPlayed() const { return _harmony.size(); }

private:
    static const float* Dynamics(const std::string& word) {
        static const std::map<std::string, float> levels = {
            {"pp", -12.f}, {"p", -8.f}, {"mp", -5.f}, {"mf", -2.5f}, {"f", 0.f}, {"ff", 2.f}};
        const auto found = levels.find(word);
        return found == levels.end() ? nullptr : &found->second;
    }

    /// Converts bars to seconds. Swing lengthens the first of every two sixteenths.
    float Seconds(float bars) const {
        const float eighths = bars * 8;
        // The small addition keeps a position that rounding left just below a whole eighth from
        // falling into the previous one.
        const float whole = std::floor(eighths + 1e-3f);
        const float part = std::max(0.f, eighths - whole);
        // With a swing of 0.5, the first sixteenth takes 0.75 of the eighth. At tempo 120 an
        // eighth lasts 30 / 120 = 0.25 seconds, so the second sixteenth starts at 0.1875 instead
        // of 0.125.
        const float middle = 0.5f + _text.Swing / 2;
        const float swung =
            part < 0.5f ? part * 2 * middle : middle + (part - 0.5f) * 2 * (1 - middle);
        return (whole + swung) * 30 / _text.Tempo;
    }

    void Word(std::string word, const Instrument& plays, float barStart, size_t bar, float share) {
        // Forgetting the notes means that a `_` after a rest has nothing to extend.
        if (word == ".") return _held.clear();
        const float from = barStart + share;
        const float end = Seconds(from + 1 / static_cast<float>(_steps));
        if (word == "_") {
            // Lengthens the last notes to the end of this step, even across a bar line: in `C4 _ _
            // .` the note lasts 3 of 4 steps.
            for (const size_t note : _held) {
                _score.Notes[note].Length = end - _score.Notes[note].Start;
            }
            return;
        }
        float level = _dynamics;
        // The mark changes this word alone: after `mf`, `C4!` has the level -2.5 + 3 = 0.5, and
        // the next word is back at -2.5.
        if (word.ends_with('!') || word.ends_with('?')) {
            level += word.back() == '!' ? 3 : -10;
            word.pop_back();
        }
        _held.clear();
        int inChord = 0;
        for (const int number : Numbers(word, bar, share)) {
            _held.push_back(_score.Notes.size());
            const float start = Seconds(from);
            _score.Notes.push_back({start, end - start, number, level, inChord++, &plays});
        }
    }

    /// Returns the notes that a word of a track stands for.
    std::vector<int> Numbers(const std::string& word, size_t bar, float share) const {
        if (word == "x") return {69};
        const auto named = _text.Chords.find(word);
        if (named != _text.Chords.end()) return named->second;

        const auto& chords = _harmony[bar];
        // Several chords share a bar evenly: with 2 chords, a word at share 0.5 gets chord 1. The
        // small addition makes up for shares that were rounded down.
        const auto at = static_cast<size_t>(share * static_cast<float>(chords.size()) + 1e-3f);
        // Also needed for words that use no chord tone, so even `C4` fails if the harmony has no
        // known chord here.
        const auto chord = _text.Chords.find(chords.at(at));
        if (chord == _text.Chords.end()) Fail("no chord " + chords[at]);

        std::vector<int> numbers;
        std::istringstream parts(word);
        // Each part has its own octave marks: over the chord C4 E4 G4, `1+3'` gives 60 and 67 + 12
        // = 79.
        for (std::string part; std::getline(parts, part, '+');) {
            int octaves = 0;
            for (; part.ends_with('\''); part.pop_back()) octaves += 12;
            for (; part.ends_with(','); part.pop_back()) octaves -= 12;
            for (const int number : Tones(part, chord->second)) numbers.push_back(number + octaves);
        }
        return numbers;
    }

    // The chord has at least one note, because `ReadSoundText` rejects empty ones. `*` leaves out
    // the first note, so a chord of one note yields none. `power` over 60 gives 72 and 79.
    static std::vector<int> Tones(const std::string& part, const std::vector<int>& chord) {
        if (const int note = NoteNumber(part); note >= 0) return {note};
        if (part == "*") return {chord.begin() + 1, chord.end()};
        if (part == "power") return {chord[0] + 12, chord[0] + 19};
        // Digits count from 1. A character below `1` wraps around to a huge index, and a longer
        // part gets the chord's size; the check below rejects both.
        const size_t tone = part.size() == 1 ? static_cast<size_t>(part[0] - '1') : chord.size();
        if (tone >= chord.size()) Fail("no note " + part);
        return {chord[tone]};
    }

    const SoundText& _text;
    Score& _score;
    std::vector<std::vector<std::string>> _harmony;
    // Indices, because `_score.Notes` may move its elements when it grows.
    std::vector<size_t> _held;
    int _steps = 1;
    float _dynamics = 0;
};

}  // namespace

// Steps alternate between values and seconds. Between two values it moves by a constant ratio per
// second: with steps 400, 1, 100, half a second gives 400 * 0.25^0.5 = 200. After the last time,
// the last value stays.
float Glide::At(float seconds) const {
    for (size_t i = 0; i + 2 < Steps.size(); i += 2) {
        const float length = Steps[i + 1];
        if (seconds < length) return Steps[i] * std::pow(Steps[i + 2] / Steps[i], seconds / length);
        seconds -= length;
    }
    return Steps.back();
}

// Returns -1 on failure. `C#4` is 0 + 1 + 12 * 5 = 61. The octave is a single digit, so `Cb0` with
// 11 is the lowest note and none is negative.
int NoteNumber(std::string_view name) {
    static constexpr int tones[] = {9, 11, 0, 2, 4, 5, 7};  // A to G
    if (name.size() < 2 || name[0] < 'A' || name[0] > 'G') return -1;
    int number = tones[name[0] - 'A'];
    size_t at = 1;
    if (name[at] == '#') ++number, ++at;
    if (name[at] == 'b') --number, ++at;
    if (at + 1 != name.size() || name[at] < '0' || name[at] > '9') return -1;
    return number + 12 * (name[at] - '0' + 1);
}

SoundText ReadSoundText(std::string_view json) {
    const Json root = base::ParseJson(json);
    Fields fields(root, "sound");
    SoundText text;
    fields.Number("rate", text.Rate, 8000, 48000);
    fields.Number("stereo", text.Stereo, 0, 1);
    fields.Number("loop", text.Loop, 0, 1);
    fields.Number("takes", text.Takes, 1, 8);
    fields.Number("loudness", text.Loudness, -60, -6);
    fields.Number("room-seconds", text.RoomSeconds, 0.05, 10);
    fields.Number("echo-seconds", text.EchoSeconds, 0.01, 2);
    fields.Number("echo-feedback", text.EchoFeedback, 0, 0.9);
    ReadInstrument(fields, text.Once, "sound");
    fields.Number("tempo", text.Tempo, 30, 300);
    fields.Number("swing", text.Swing, 0, 0.5);
    if (const Json* chords = fields.Take("chords")) {
        for (const auto& [name, tones] : chords->items()) {
            std::istringstream words(TextOf(tones));
            for (std::string word; words >> word;) {
                text.Chords[name].push_back(NoteNumber(word));
                if (text.Chords[name].back() < 0) Fail("chord " + name + " has no note " + word);
            }
            if (text.Chords[name].empty()) Fail("chord " + name + " is empty");
        }
    }
    if (const Json* instruments = fields.Take("instruments")) {
        for (const auto& [name, value] : instruments->items()) {
            Fields parts(value, name);
            ReadInstrument(parts, text.Instruments[name], name);
            parts.End();
        }
    }
    if (const Json* sections = fields.Take("sections")) {
        for (const auto& [name, value] : sections->items()) {
            Section& section = text.Sections[name];
            for (const auto& [track, notes] : value.items()) {
                if (track == "harmony") {
                    section.Harmony = Joined(notes);
                } else {
                    section.Tracks.emplace_back(track, Joined(notes));
                }
            }
        }
    }
    if (const Json* song = fields.Take("song")) {
        std::istringstream words(TextOf(*song));
        for (std::string word; words >> word;) text.Song.push_back(word);
    }
    fields.End();
    if (text.Tempo == 0 && text.Once.Layers.empty())
        Fail("either \"layers\" or a tempo is required");
    for (Layer& layer : text.Once.Layers) {
        // A length of 0 counts as not given; a layer without sustain then fades out by itself.
        if (layer.Length > 0) continue;
        if (layer.Sustain > 0) Fail("a sound with a sustained layer needs a length");
        layer.Length = 60;  // more than it takes to fade out
    }
    return text;
}

Score ReadScore(const SoundText& text) {
    Score score;
    Player player(text, score);
    // Counts bars over the whole song, so each section starts where the previous one ended.
    int bar = 0;
    for (const std::string& name : text.Song) {
        const auto section = text.Sections.find(name);
        if (section == text.Sections.end()) Fail("no section " + name);
        player.Play(section->second, bar);
        bar += static_cast<int>(player.BarsPlayed());
    }
    // A bar has four beats of 60 / tempo seconds, so 150 bars at tempo 120 last exactly 300
    // seconds, which is still allowed.
    score.Seconds = static_cast<float>(bar) * 240 / text.Tempo;
    if (bar == 0 || score.Seconds > 300)
        Fail("a song must have notes and last at most five minutes");
    return score;
}

}  // namespace engine

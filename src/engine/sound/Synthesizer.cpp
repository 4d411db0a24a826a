/*
 * Renders a sound description to samples. Every layer is rendered alone in mono into a reused
 * buffer; the desk then adds it to the dry mix and to the inputs of reverb and echo. When
 * everything is mixed, the desk runs the two effects and interleaves the channels. A sound that
 * doesn't loop then loses its silent end, and finally the level is set. Random numbers come from
 * seeds made of the take and the order of layers or notes, so that a repeated call gives the same
 * samples. The desk's length is fixed before anything is rendered.
 */
#include "engine/sound/Synthesizer.h"

#include <algorithm>
#include <cmath>
#include <cstdint>
#include <tuple>

#include "engine/sound/Effects.h"

namespace engine {
namespace {

constexpr size_t Block = 32;  ///< number of frames with constant pitch and filters

// 20 decibels are a factor of ten in amplitude, so 0 gives 1, -20 gives 0.1 and -6 about 0.5.
float Gain(float decibels) { return std::pow(10.f, decibels / 20); }

/// A sound that is still being rendered.
struct Waves {
    int Rate;
    int Channels;
    // Interleaved: with two channels, frame 3 is at 6 and 7.
    std::vector<float> Samples;

    size_t Frames() const { return Samples.size() / static_cast<size_t>(Channels); }
    // `Measure` reads sounds through `Rate`, `Channels`, `Frames` and `At`, so it accepts this
    // type as well as `SoundData`.
    float At(size_t sample) const { return Samples[sample]; }
};

class Random {
public:
    // Neighbouring layers get neighbouring seeds. The multiplication moves their starting states
    // far apart, and as the factor is odd, different seeds still give different states.
    explicit Random(uint32_t seed) : _state(seed * 2654435761u + 0x9E3779B9u) {}
    /// Returns a number from -1 to 1.
    float Next() {
        // The unsigned overflow is intended: it is the remainder modulo 2^32 that this generator
        // needs.
        _state = _state * 1664525u + 1013904223u;
        return static_cast<float>(static_cast<int32_t>(_state)) * (1 / 2147483648.f);
    }

private:
    uint32_t _state;
};

/// Returns the sine of a phase from 0 to 1, accurate to a thousandth.
float Sine(float phase) {
    const float x = phase < 0.5f ? phase : phase - 1;
    // Two parabolas that meet the sine at 0 and at its peaks; the next line bends them closer. For
    // a phase of 1/12, or 30 degrees, y is 0.556, and the result is 0.5.
    const float y = 8 * x - 16 * x * std::abs(x);
    return y + 0.225f * (y * std::abs(y) - y);
}

/// Returns a correction that rounds the jump of a saw or square wave, to avoid aliasing.
float Rounded(float phase, float step) {
    // `step` is the part of a wave that passes in one frame. In the frame after the jump, the
    // correction rises from -1 to 0, and in the frame before it, from 0 to 1. Subtracted from a
    // saw that jumps from 1 to -1, it makes both sides meet at 0.
    if (phase < step) {
        const float t = phase / step;
        return t + t - t * t - 1;
    }
    if (phase > 1 - step) {
        const float t = (phase - 1) / step;
        return t * t + t + t + 1;
    }
    return 0;
}

/// An envelope with attack, hold, decay to a level, and release when the note ends. It falls to
/// exactly 0.
class Envelope {
public:
    // The release starts from the level reached when the note ends, which avoids a click if that
    // happens during the attack or decay. With an attack of 0.1 s and a length of 0.05 s, it falls
    // from 0.5.
    Envelope(const Layer& layer, float length) : _layer(layer), _length(length) {
        _atEnd = Held(length);
    }
    float Seconds() const {
        // Without sustain, a note that is long enough fades out by itself, so no release is added.
        // With the default layer, a length of 1 s gives 0.201 s, but a length of 0.1 s cuts the
        // decay short and gives 0.15 s.
        const float struck = _layer.Attack + _layer.Hold + _layer.Decay;
        return _layer.Sustain > 0 || struck > _length ? _length + _layer.Release : struck;
    }
    float At(float t) const {
        return t < _length ? Held(t) : _atEnd * Fall((t - _length) / _layer.Release);
    }

private:
    static float Fall(float part) {
        // e^-6.9 is about 0.001, or -60 dB. Subtracting that and dividing by 0.999 makes the curve
        // run from 1 to 0 instead of stopping just above it.
        return part < 1 ? (std::exp(-6.9f * part) - 0.001f) / 0.999f : 0;
    }
    float Held(float t) const {
        if (t < _layer.Attack) return t / _layer.Attack;
        // From here on, `t` counts from the end of the hold, so it is negative while the hold
        // lasts.
        t -= _layer.Attack + _layer.Hold;
        if (t < 0) return 1;
        return _layer.Sustain + (1 - _layer.Sustain) * Fall(t / _layer.Decay);
    }

    const Layer& _layer;
    float _length;
    float _atEnd;
};

/// Generates the raw waves of one layer, block by block.
class Oscillator {
public:
    Oscillator(const Layer& layer, float pitch, int rate, uint32_t seed)
        : _layer(layer), _rate(static_cast<float>(rate)), _random(seed) {
        for (int i = 0; i < layer.Unison; ++i) {
            // Several voices start at random phases, as they would otherwise begin as one loud
            // wave. A single voice starts at 0.
            _phases[i] = layer.Unison == 1 ? 0 : 0.5f + 0.5f * _random.Next();
            const float side =
                layer.Unison == 1
                    ? 0
                    : 2.f * static_cast<float>(i) / static_cast<float>(layer.Unison - 1) - 1;
            // The voices are spread evenly: three voices with a detune of 12 cents play at -12, 0
            // and 12 cents.
            _ratios[i] = std::exp2(side * layer.Detune / 1200);
        }
        if (layer.Shape == Wave::Pluck) TuneString(pitch);
    }

    // Writes one block and keeps the phases for the next, so the blocks must be requested in
    // order. A plucked string ignores `pitch`, because its length was set by the constructor.
    void Fill(float* out, float seconds, float pitch) {
        if (_layer.Vibrato > 0) {
            // Vibrato sets in gradually, as with a real player.
            const float late = std::min(1.f, seconds * 3);
            const float turn = seconds * 5.5f;
            pitch *= std::exp2(_layer.Vibrato / 1200 * late * Sine(turn - std::floor(turn)));
        }
        // The limit keeps the wave below half the sample rate, where it would fold back to lower
        // tones. 440 Hz at 48000 frames per second is a step of 0.0092.
        const float step = std::min(0.45f, pitch / _rate);
        switch (_layer.Shape) {
            case Wave::Sine:
                return FillSine(out, seconds, step);
            case Wave::Noise:
                for (size_t i = 0; i < Block; ++i) out[i] = _random.Next();
                return;
            case Wave::Pluck:
                return FillString(out);
            default:
                return FillEdges(out, step);
        }
    }

private:
    static float Turn(float& phase, float step) {
        const float now = phase;
        phase += step;
        // One subtraction is enough as long as a step is less than a whole wave.
        if (phase >= 1) phase -= 1;
        return now;
    }

    void FillSine(float* out, float seconds, float step) {
        if (_layer.FmDepth == 0) {
            for (size_t i = 0; i < Block; ++i) out[i] = Sine(Turn(_phases[0], step));
            return;
        }
        // Dividing by 2 pi turns the depth from radians into parts of a wave. After `FmDecay`
        // seconds, a thousandth of it is left, so a bell starts bright and ends as a nearly pure
        // tone.
        const float depth = _layer.FmDepth / 6.283f * std::exp(-6.9f * seconds / _layer.FmDecay);
        const float other = std::min(0.49f, step * _layer.FmRatio);
        for (size_t i = 0; i < Block; ++i) {
            // The modulated phase can leave the range from 0 to 1 on both sides, so the next line
            // wraps it with `floor`, as `Sine` expects.
            const float bent = Turn(_phases[0], step) + depth * Sine(Turn(_phases[1], other));
            out[i] = Sine(bent - std::floor(bent));
        }
    }

    void FillEdges(float* out, float base) {
        std::fill(out, out + Block, 0.f);
        // Voices that are out of step add up in energy, not in amplitude. Four voices at half the
        // amplitude are about as loud as one.
        const float share = 1 / std::sqrt(static_cast<float>(_layer.Unison));
        for (int voice = 0; voice < _layer.Unison; ++voice) {
            float phase = _phases[voice];
            const float step = base * _ratios[voice];
            for (size_t i = 0; i < Block; ++i) {
                const float now = Turn(phase, step);
                if (_layer.Shape == Wave::Triangle) {
                    // A triangle has corners but no jumps, so it needs no correction.
                    out[i] += share * (4 * std::abs(now - 0.5f) - 1);
                } else {
                    float wave = 2 * now - 1 - Rounded(now, step);
                    if (_layer.Shape == Wave::Square) {  // two saws, half a period apart
                        // At a phase of 0.25, the saws are at -0.5 and 0.5, and their difference
                        // is -1; at 0.75 it is 1.
                        const float half = now < 0.5f ? now + 0.5f : now - 0.5f;
                        wave -= 2 * half - 1 - Rounded(half, step);
                    }
                    out[i] += share * wave;
                }
            }
            _phases[voice] = phase;
        }
    }

    /// A plucked string: a burst of noise circulates through a delay as long as one wave, and loses
    /// its high frequencies there. The envelope determines how long it is heard.
    void TuneString(float pitch) {
        // The smoothing adds a delay of half a frame.
        const float length = std::max(4.f, _rate / pitch - 0.5f);
        // One frame more than the whole part of the length, so that `FillString` can read between
        // two samples.
        _string.resize(static_cast<size_t>(length) + 1);
        _between = length - std::floor(length);
        float soft = 0, sum = 0;
        for (float& sample : _string) {
            soft += 0.5f * (_random.Next() - soft);
            sample = 2 * soft;
            sum += sample;
        }
        // The smoothing in `FillString` hardly weakens a constant offset, which would therefore
        // circulate for a long time.
        for (float& sample : _string) sample -= sum / static_cast<float>(_string.size());
    }

    void FillString(float* out) {
        for (size_t i = 0; i < Block; ++i) {
            const size_t next = _at + 1 < _string.size() ? _at + 1 : 0;
            // `_at` is the oldest sample. For 440 Hz at 48000 frames per second, the length is
            // 108.59 and the string has 109 samples: 0.59 of the one 109 frames old and 0.41 of
            // the one 108 frames old give the exact delay, and so the right pitch.
            const float now = _string[_at] * _between + _string[next] * (1 - _between);
            out[i] = now;
            // The mean of two successive samples weakens high frequencies most. With a factor
            // slightly below 0.5, low ones fade as well.
            _string[_at] = 0.4998f * (now + _last);
            _last = now;
            _at = next;
        }
    }

    const Layer& _layer;
    float _rate;
    Random _random;
    // Their size limits `Unison` to 7. A modulated sine uses the second phase for its modulator.
    float _phases[7] = {};
    float _ratios[7] = {};
    std::vector<float> _string;
    size_t _at = 0;
    float _between = 0, _last = 0;
};

/// Renders one layer of one note in mono, from its start until it is silent. All layers reuse the
/// memory of `samples`, because new memory takes about as much time as a simple wave.
void RenderLayer(const Layer& layer, float note, float length, int rate, int take, uint32_t seed,
                 std::vector<float>& samples) {
    const Envelope envelope(layer, length);
    const auto frames = static_cast<size_t>(envelope.Seconds() * static_cast<float>(rate));
    // Rounds up to whole blocks, with at least one frame to spare: 9648 frames become 9664. Old
    // samples may remain here, as `Fill` overwrites them.
    samples.resize((frames + Block) / Block * Block);

    Random random(seed + 77u);
    // Take 0 plays the pitch as written. The others move it by up to `Vary` semitones up or down,
    // and the filters with it.
    const float bend = take == 0 ? 1 : std::exp2(layer.Vary * random.Next() / 12);
    const auto pitchAt = [&](float t) {
        return bend * layer.Ratio.At(t) * (layer.Pitch.Empty() ? note : layer.Pitch.At(t));
    };
    // For a note of 880 Hz, the cutoffs double with a `Follow` of 1, rise by a factor of 1.41 with
    // 0.5, and stay with 0.
    const float follow = bend * std::pow(note / 440, layer.Follow);
    Oscillator oscillator(layer, pitchAt(0), rate, seed);
    // The filters carry their state from block to block, so they must outlive the loop.
    StateFilter low, high, band;
    const float drive = 1 + layer.Drive;
    const float level = Gain(layer.Level) / (1 + 0.25f * layer.Drive);

    float loud = envelope.At(0);
    for (size_t at = 0; at < samples.size(); at += Block) {
        const float t = static_cast<float>(at) / static_cast<float>(rate);
        float* out = samples.data() + at;
        oscillator.Fill(out, t, pitchAt(t));
        const auto filter = [&](const Glide& cut, StateFilter& by, StateFilter::Kind kind) {
            if (cut.Empty()) return;
            by.Tune(cut.At(t) * follow, layer.Q, rate);
            by.Run(out, Block, kind);
        };
        filter(layer.Band, band, StateFilter::Band);
        filter(layer.High, high, StateFilter::High);
        filter(layer.Low, low, StateFilter::Low);

        const float next = envelope.At(t + static_cast<float>(Block) / static_cast<float>(rate));
        // The envelope is computed once per block and interpolated in between, because steps
        // between blocks would be audible.
        const float glide = (next - loud) / Block;
        for (size_t i = 0; i < Block; ++i) out[i] *= loud + glide * static_cast<float>(i);
        loud = next;
        if (layer.Drive > 0) {
            // Distortion comes after the envelope, so it weakens as the note fades. The layer's
            // level comes last and doesn't change the distortion.
            for (size_t i = 0; i < Block; ++i) out[i] = Soft(out[i] * drive);
        }
        for (size_t i = 0; i < Block; ++i) out[i] *= level;
    }
}

/// Returns whether any instrument uses the reverb or the echo.
bool Uses(const SoundText& text, float Instrument::*part) {
    return text.Once.*part > 0 || std::ranges::any_of(text.Instruments, [&](const auto& plays) {
               return plays.second.*part > 0;
           });
}

/// Mixes all notes, also for the reverb and the echo.
class Desk {
public:
    // An empty buffer means that the channel or effect isn't needed, and `Add` and `Finish` skip
    // it. In mono, `_left` holds the whole mix.
    Desk(const SoundText& text, size_t frames)
        : _text(text),
          _left(frames),
          _right(text.Stereo ? frames : 0),
          _room(Uses(text, &Instrument::Room) ? frames : 0),
          _echo(Uses(text, &Instrument::Echo) ? frames : 0) {}

    void Add(const std::vector<float>& samples, float start, float gain, float pan,
             const Instrument& plays) {
        // 0.785 is a quarter of pi. In the middle both sides get 1, and at the far right they get
        // 0 and 1.41. The squares add up to 2 everywhere, so panning doesn't change the energy.
        const float side = std::clamp(pan, -1.f, 1.f) * 0.785f;
        const float left = _text.Stereo ? gain * (std::cos(side) - std::sin(side)) : gain;
        const float right = gain * (std::cos(side) + std::sin(side));
        auto from = static_cast<size_t>(start * static_cast<float>(_text.Rate));
        for (size_t done = 0; done < samples.size();) {
            if (from >= _left.size()) {
                if (!_text.Loop) return;
                // What sounds beyond the end of a loop continues at its start.
                from %= _left.size();
            }
            // Copies up to the end of the samples or of the desk. In a loop of 96000 frames, 3000
            // samples from frame 95000 on are split into 1000 at the end and 2000 at the start.
            const size_t count = std::min(samples.size() - done, _left.size() - from);
            const auto mix = [&](std::vector<float>& into, float by) {
                if (by == 0 || into.empty()) return;
                for (size_t i = 0; i < count; ++i) into[from + i] += by * samples[done + i];
            };
            mix(_left, left);
            mix(_right, right);
            mix(_room, gain * plays.Room);
            mix(_echo, gain * plays.Echo);
            done += count;
            from += count;
        }
    }

    Waves Finish() {
        Echo echo(_text.EchoSeconds, _text.EchoFeedback, _text.Rate);
        Room room(_text.RoomSeconds, _text.Rate);
        const size_t frames = _left.size();
        // At the start of a loop, its reverb and echo already contain the end of the loop.
        const float ring = std::max(_text.RoomSeconds, _text.EchoSeconds * 6);
        const size_t before =
            _text.Loop
                ? std::min(frames, static_cast<size_t>(ring * static_cast<float>(_text.Rate)))
                : 0;
        Waves sound{_text.Rate, _text.Stereo ? 2 : 1, {}};
        sound.Samples.resize(frames * static_cast<size_t>(sound.Channels));
        // The second round writes the output. For a loop, the effects first run over its last
        // `before` frames without output, to fill their delays.
        for (size_t i = frames - before; i < frames + frames; ++i) {
            const size_t at = i < frames ? i : i - frames;
            const auto [echoLeft, echoRight] = echo.Next(_echo.empty() ? 0 : _echo[at]);
            const auto [left, right] =
                room.Next((_room.empty() ? 0 : _room[at]) + 0.3f * (echoLeft + echoRight));
            if (i < frames) continue;
            if (_text.Stereo) {
                sound.Samples[at * 2] = _left[at] + left + echoLeft;
                sound.Samples[at * 2 + 1] = _right[at] + right + echoRight;
            } else {
                sound.Samples[at] = _left[at] + left + echoLeft + echoRight;
            }
        }
        return sound;
    }

private:
    const SoundText& _text;
    std::vector<float> _left, _right, _room, _echo;
};

/// Removes the silence at the end.
void Trim(Waves& sound) {
    float peak = 0;
    for (const float sample : sound.Samples) peak = std::max(peak, std::abs(sample));
    const auto channels = static_cast<size_t>(sound.Channels);
    size_t frames = sound.Frames();
    const auto quiet = [&](size_t frame) {
        for (size_t c = 0; c < channels; ++c) {
            // The limit is 60 dB below the peak, so it doesn't depend on the level, which is
            // adjusted later. A completely silent sound becomes empty.
            if (std::abs(sound.Samples[frame * channels + c]) > peak * 0.001f) return false;
        }
        return true;
    };
    while (frames > 0 && quiet(frames - 1)) --frames;
    sound.Samples.resize(frames * channels);
    const size_t fade = std::min<size_t>(frames, static_cast<size_t>(sound.Rate) / 200);
    // Counts back from the last sample, and the division gives the channels of a frame the same
    // factor. The fade takes 5 ms, or the whole sound if that is shorter, and ends at 0.
    for (size_t i = 0; i < fade * channels; ++i) {
        sound.Samples[sound.Samples.size() - 1 - i] *=
            static_cast<float>(i / channels) / static_cast<float>(fade);
    }
}

/// See `Loudness`.
template <class Sound>
float Measure(const Sound& sound, bool whole) {
    const auto channels = static_cast<size_t>(sound.Channels);
    // A tenth of the fifth of a second that is measured.
    const size_t window = static_cast<size_t>(sound.Rate) / 50;
    std::vector<double> energies(sound.Frames() / window + 1);
    for (size_t c = 0; c < channels; ++c) {
        // Each channel needs its own filter state.
        Weighting weighting(sound.Rate);
        for (size_t i = 0; i < sound.Frames(); ++i) {
            const float sample = weighting.Next(sound.At(i * channels + c));
            energies[i / window] += static_cast<double>(sample * sample);
        }
    }
    double most = 0, sum = 0;
    for (size_t i = 0; i < energies.size(); ++i) {
        sum += energies[i];
        // Keeps the sum of the last ten windows, so the loudest fifth of a second is found in
        // steps of 20 ms. For the whole sound, the sum just grows, and its last value is the
        // largest.
        if (!whole && i >= 10) sum -= energies[i - 10];
        most = std::max(most, sum);
    }
    // A mono sound plays on both sides, which doubles its energy.
    const double frames = static_cast<double>(whole ? sound.Frames() : window * 10);
    const double mean = most / std::max(1.0, frames) * (channels == 1 ? 2 : 1);
    // The small addend keeps the logarithm finite: silence gives -120.
    return static_cast<float>(10 * std::log10(mean + 1e-12));
}

/// Adjusts the sound to the given loudness. Peaks are compressed rather than clipped.
void Level(Waves& sound, float loudness, bool whole) {
    const float gain = Gain(loudness - Measure(sound, whole));
    for (float& sample : sound.Samples) {
        sample *= gain;
        // Samples up to 0.7 stay as they are. The loudness isn't measured again, so many
        // compressed peaks leave it slightly off the target.
        const float over = std::abs(sample) - 0.7f;
        if (over > 0) sample = std::copysign(0.7f + 0.27f * Soft(over / 0.27f), sample);
    }
}

/// Returns the duration until everything has faded out, or, for a loop, until its last bar ends.
float DurationOf(const SoundText& text, const Score& score) {
    float seconds = score.Seconds;
    for (const Layer& layer : text.Once.Layers) {
        seconds = std::max(seconds, layer.At + Envelope(layer, layer.Length).Seconds());
    }
    if (text.Loop) return seconds;

    if (Uses(text, &Instrument::Room)) seconds += text.RoomSeconds;
    if (Uses(text, &Instrument::Echo)) seconds += text.EchoSeconds * 5;
    // Notes can ring on after the last bar. The extra time may be generous, because `Trim` removes
    // what stays silent.
    return seconds + (score.Notes.empty() ? 0 : 2);
}

void PlayOnce(const SoundText& text, int take, Desk& desk) {
    auto seed = static_cast<uint32_t>(take) * 101u;
    std::vector<float> samples;
    for (const Layer& layer : text.Once.Layers) {
        // Layers without a pitch of their own play at 440 Hz, as there is no note.
        RenderLayer(layer, 440, layer.Length, text.Rate, take, ++seed, samples);
        desk.Add(samples, layer.At, Gain(text.Once.Level), text.Once.Pan + layer.Pan, text.Once);
    }
}

void PlayScore(const SoundText& text, const Score& score, int take, Desk& desk) {
    // Repeated notes reuse the samples rendered first. Noises and plucked strings alternate between
    // three variants, because a drum roll would sound mechanical otherwise.
    struct Sounding {
        const engine::Layer& Layer;
        const Instrument& Plays;
        float Pitch, Length;
        struct Place {
            float Start, Gain, Pan;
        };
        std::vector<Place> Places;
    };
    std::vector<Sounding> all;
    // Maps layer, note number, length in milliseconds and variant to an index in `all`. An index
    // stays valid when the vector grows, unlike a pointer.
    std::map<std::tuple<const Layer*, int, int, size_t>, size_t> known;
    const auto seed = static_cast<uint32_t>(take) * 101u;
    Random human(seed);
    for (size_t i = 0; i < score.Notes.size(); ++i) {
        const Note& note = score.Notes[i];
        const Instrument& plays = *note.Plays;
        // Varies the level by up to 0.7 dB, drawn once per note so that its layers stay balanced.
        const float gain = Gain(note.Level + plays.Level + 0.7f * human.Next());
        // The tones of a chord go to -1, 1, -0.5 and 0.5 times the spread.
        const float side = (note.InChord % 2 ? 1.f : -1.f) * (note.InChord < 2 ? 1.f : 0.5f);
        const float pitch = 440 * std::exp2(static_cast<float>(note.Number - 69) / 12);
        // Rounding to milliseconds lets notes share samples even if their lengths differ by tiny
        // errors of calculation.
        const int length = static_cast<int>(note.Length * 1000 + 0.5f);
        for (const Layer& layer : plays.Layers) {
            const bool varies = layer.Shape == Wave::Noise || layer.Shape == Wave::Pluck;
            const auto [sounding, isNew] =
                known.try_emplace({&layer, note.Number, length, varies ? i % 3 : 0}, all.size());
            if (isNew) all.push_back({layer, plays, pitch, static_cast<float>(length) / 1000, {}});
            all[sounding->second].Places.push_back(
                {note.Start + layer.At, gain, plays.Pan + layer.Pan + plays.Spread * side});
        }
    }
    std::vector<float> samples;
    for (size_t i = 0; i < all.size(); ++i) {
        const auto& [layer, plays, pitch, length, places] = all[i];
        RenderLayer(layer, pitch, length, text.Rate, take, seed + static_cast<uint32_t>(i) + 1,
                    samples);
        for (const auto& [start, gain, pan] : places) desk.Add(samples, start, gain, pan, plays);
    }
}

}  // namespace

SoundData RenderSound(const SoundText& text, int take) {
    const bool music = text.Tempo > 0;
    const Score score = music ? ReadScore(text) : Score{};
    const float frames = DurationOf(text, score) * static_cast<float>(text.Rate);
    Desk desk(text, static_cast<size_t>(frames));
    PlayOnce(text, take, desk);
    PlayScore(text, score, take, desk);
    Waves sound = desk.Finish();
    // Must come before `Level`, as silence at the end would lower the measured loudness of music.
    // A loop keeps its exact length, or its rhythm would stumble at the seam.
    if (!text.Loop) Trim(sound);
    Level(sound, text.Loudness, music);
    return SoundData(sound.Rate, sound.Channels, sound.Samples);
}

float Loudness(const SoundData& sound, bool whole) { return Measure(sound, whole); }

}  // namespace engine

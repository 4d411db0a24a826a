#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "engine/core/DataAsset.h"
#include "engine/core/FieldTypes.h"
#include "engine/sound/AudioClip.h"

namespace engine {

enum class AudioCurveTarget { Volume, Pitch, LowPass, Width };
ENUM_NAMES(AudioCurveTarget, Volume, Pitch, LowPass, Width)

/// Makes a property of a sound depend on a parameter. The value is a factor or, for `LowPass`, a
/// cutoff frequency in hertz. A `Width` of 0 makes left and right the same; -1 swaps them.
struct AudioCurve {
    std::string Parameter;
    AudioCurveTarget To = AudioCurveTarget::Volume;
    /// Pairs of parameter and value, sorted by parameter. Values in between are interpolated
    /// linearly.
    std::vector<Vector2> Points;
    FIELDS(AudioCurve, Parameter, To, Points)

    float At(float parameter) const;
};

/// How a snapshot changes a bus while it plays.
struct AudioBusChange {
    std::string Bus;
    float Volume = 1;
    float LowPass = 0;  ///< in hertz; 0 for none
    FIELDS(AudioBusChange, Bus, Volume, LowPass)
};

/// A sound that is played by its path, such as "event:/Sfx/…", "event:/Music/…" or "event:/Amb/…".
/// An event whose path begins with "snapshot:/" has no sound, but changes buses while it plays.
struct AudioEvent {
    std::string Path;
    std::vector<std::string> Clips;  ///< addresses; one of them is played at random
    std::string Bus;
    float Volume = 1, Pitch = 1;
    bool Loop = false;
    float Fade = 0;         ///< seconds to fade out and, for a loop, to fade in
    bool IsPlaced = false;  ///< heard from the direction of its node
    std::vector<AudioCurve> Curves;
    std::vector<AudioBusChange> Buses;
    FIELDS(AudioEvent, Path, Clips, Bus, Volume, Pitch, Loop, Fade, IsPlaced, Curves, Buses)

    bool IsSnapshot() const { return Path.starts_with("snapshot:/"); }
    /// Returns whether the event ends by itself.
    bool IsOneShot() const { return !Loop && !IsSnapshot(); }

    std::vector<std::shared_ptr<const SoundData>> Sounds;  ///< of the clips that could be loaded
};

/// Events that are loaded together with all their sounds, from a `.bank.json`.
class AudioBank final : public Object {
public:
    std::vector<AudioEvent> Events;
    FIELDS(AudioBank, Events)
};

/// The buses of the mixer, and the parameters that all events share.
class AudioSettings final : public DataAsset {
public:
    struct Bus {
        std::string Name;
        float Volume = 1;
        std::vector<AudioCurve> Curves;
        FIELDS(Bus, Name, Volume, Curves)
    };
    struct Parameter {
        std::string Name;
        float Value = 0;  ///< initial value
        float Speed = 0;  ///< change per second; 0 changes the value immediately
        FIELDS(Parameter, Name, Value, Speed)
    };
    int MaxVoices = 50;
    std::vector<Bus> Buses;
    std::vector<Parameter> Parameters;
    OBJECT_FIELDS(AudioSettings, DataAsset, MaxVoices, Buses, Parameters)
};

}  // namespace engine

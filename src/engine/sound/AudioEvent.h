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

/// Lets a parameter change how something sounds: a factor, or for `LowPass` a cut-off in hertz. At
/// a `Width` of -1 left and right have changed places, at 0 both are the same.
struct AudioCurve {
    std::string Parameter;
    AudioCurveTarget To = AudioCurveTarget::Volume;
    std::vector<Vector2> Points;  ///< parameter and value, by the parameter; straight in between
    FIELDS(AudioCurve, Parameter, To, Points)

    float At(float parameter) const;
};

/// What a snapshot does to a bus while it plays.
struct AudioBusChange {
    std::string Bus;
    float Volume = 1;
    float LowPass = 0;  ///< in hertz; 0 for none
    FIELDS(AudioBusChange, Bus, Volume, LowPass)
};

/// A sound by its path: "event:/Sfx/…", "event:/Music/…", "event:/Amb/…". One whose path begins
/// with "snapshot:/" has no sound and changes buses for as long as it plays.
struct AudioEvent {
    std::string Path;
    std::vector<std::string> Clips;  ///< addresses; each play takes any
    std::string Bus;
    float Volume = 1, Pitch = 1;
    bool Loop = false;
    float Fade = 0;         ///< seconds in which it comes, if it loops, and in which it goes
    bool IsPlaced = false;  ///< heard from where its node is
    std::vector<AudioCurve> Curves;
    std::vector<AudioBusChange> Buses;
    FIELDS(AudioEvent, Path, Clips, Bus, Volume, Pitch, Loop, Fade, IsPlaced, Curves, Buses)

    bool IsSnapshot() const { return Path.starts_with("snapshot:/"); }
    /// Whether the event ends by itself.
    bool IsOneShot() const { return !Loop && !IsSnapshot(); }

    std::vector<std::shared_ptr<const SoundData>> Sounds;  ///< of the clips that are there
};

/// Events that are loaded together, with all that they sound like: a `.bank.json`.
class AudioBank final : public Object {
public:
    std::vector<AudioEvent> Events;
    FIELDS(AudioBank, Events)
};

/// How the program mixes: buses, and the parameters that all events share.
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
        float Value = 0;  ///< at first
        float Speed = 0;  ///< by how much it moves in a second; 0: at once
        FIELDS(Parameter, Name, Value, Speed)
    };
    int MaxVoices = 50;
    std::vector<Bus> Buses;
    std::vector<Parameter> Parameters;
    OBJECT_FIELDS(AudioSettings, DataAsset, MaxVoices, Buses, Parameters)
};

}  // namespace engine

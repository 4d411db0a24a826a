#pragma once

#include <string_view>

namespace engine {

class Node;

/// What happens to a one-shot event when it is stopped. Loops always stop.
enum class OnStopBehaviour { KeepPlaying, StopPlaying };

/// Plays sounds by the paths of their events. Errors are logged, once for each missing sound, and
/// never reach the caller. Without an `AudioInitializer` in the scene, these functions do nothing.
/// Main thread only.
namespace AudioEngine {

/// Plays an event, either for a node, whose parameters the sound follows, or for none. While banks
/// are being loaded, events that aren't known yet wait for them.
void PlayAudioEvent(std::string_view path, Node* node = nullptr);
/// Stops the event for that node, or, if `node` is null, wherever it plays.
void StopAudioEvent(std::string_view path, Node* node = nullptr,
                    OnStopBehaviour behaviour = OnStopBehaviour::StopPlaying);
/// Sets a parameter of all sounds, or of those of one node, including sounds that start later.
void SetParameterByName(std::string_view name, float value, bool ignoreSeekSpeed = false,
                        Node* node = nullptr);

/// Makes the `AudioInitializer` outlive its scene, if there is one already.
void InitAudioInitializer();

}  // namespace AudioEngine
}  // namespace engine

#pragma once

#include <string_view>

namespace engine {

class Node;

/// What becomes of an event that ends by itself when it is stopped. Others always end.
enum class OnStopBehaviour { KeepPlaying, StopPlaying };

/// Plays sounds by their events' paths. What goes wrong is logged, once for each sound that there
/// isn't; nothing reaches the caller. Silent where the scene has no `AudioInitializer`. Main thread
/// only.
namespace AudioEngine {

/// Plays an event for a node, whose parameters it follows, or for nobody. What isn't loaded yet
/// waits for the banks that are on their way.
void PlayAudioEvent(std::string_view path, Node* node = nullptr);
/// All that play for that node, or wherever it plays.
void StopAudioEvent(std::string_view path, Node* node = nullptr,
                    OnStopBehaviour behaviour = OnStopBehaviour::StopPlaying);
/// Sets a parameter of all sounds, or of those of one node, now and later.
void SetParameterByName(std::string_view name, float value, bool ignoreSeekSpeed = false,
                        Node* node = nullptr);

/// Lets the scene's `AudioInitializer` outlive it, if there is one by now.
void InitAudioInitializer();

}  // namespace AudioEngine
}  // namespace engine

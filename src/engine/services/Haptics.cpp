/*
 * Plays vibrations on a game controller through SDL. The controller is looked for when a pulse is
 * played, not at startup, and again after it has been unplugged. `Current` chooses between the
 * shared implementation and one that does nothing, depending on a switch that `SetEnabled`
 * changes.
 */
#include "engine/services/Haptics.h"

#include <SDL.h>

#include <algorithm>

namespace engine {
namespace {

class ControllerHaptics final : public Haptics {
public:
    ~ControllerHaptics() override {
        if (_controller) SDL_GameControllerClose(_controller);
    }

    void PlayConstant(float amplitude, float frequency, float seconds) override {
        if (!Open()) return;
        // The controller's heavy motor vibrates at a low frequency, the light one at a high
        // frequency.
        const auto strength = [amplitude](float share) {
            return static_cast<Uint16>(std::clamp(amplitude * share, 0.f, 1.f) * 0xFFFF);
        };
        // The two motors are blended: at amplitude 1, a frequency of 0.2 gives 0.8 heavy and 0.4
        // light. From 0.5 on, the light motor runs at the full amplitude.
        SDL_GameControllerRumble(_controller, strength(1 - frequency), strength(frequency * 2),
                                 static_cast<Uint32>(seconds * 1000));
    }
    void Stop() override {
        // Doesn't search for a controller, since one that was never opened can't be vibrating.
        if (_controller) SDL_GameControllerRumble(_controller, 0, 0, 0);
    }

private:
    // Returns whether `_controller` can be used. A controller that is still attached is reused; a
    // detached one is closed before the search starts anew.
    bool Open() {
        if (_controller && SDL_GameControllerGetAttached(_controller)) return true;
        if (_controller) SDL_GameControllerClose(_controller);
        _controller = nullptr;
        // Keep SDL from catching signals: without a window, nobody would notice its request to
        // quit.
        SDL_SetHint(SDL_HINT_NO_SIGNAL_HANDLERS, "1");
        // A failed start of the subsystem is remembered, so that later pulses don't try it again
        // each time.
        if (!SDL_WasInit(SDL_INIT_GAMECONTROLLER) &&
            (_isHopeless || SDL_InitSubSystem(SDL_INIT_GAMECONTROLLER) != 0)) {
            _isHopeless = true;
            return false;
        }
        // Joysticks that SDL can't treat as game controllers are skipped, and if one fails to
        // open, the next is tried.
        for (int i = 0; i < SDL_NumJoysticks() && !_controller; ++i) {
            if (SDL_IsGameController(i)) _controller = SDL_GameControllerOpen(i);
        }
        return _controller != nullptr;
    }

    SDL_GameController* _controller = nullptr;
    bool _isHopeless = false;
};

struct NoHaptics final : Haptics {
    void PlayConstant(float, float, float) override {}
    void Stop() override {}
};

std::shared_ptr<Haptics>& Instance() {
    static std::shared_ptr<Haptics> instance = std::make_shared<ControllerHaptics>();
    return instance;
}

bool isEnabled = true;

}  // namespace

Haptics& Haptics::Current() {
    static NoHaptics none;
    // Evaluated on every call, so callers shouldn't keep the reference if they want changes of the
    // switch to take effect.
    return isEnabled ? *Instance() : none;
}
void Haptics::SetCurrent(std::shared_ptr<Haptics> haptics) {
    Instance() = haptics ? std::move(haptics) : std::make_shared<ControllerHaptics>();
}
void Haptics::SetEnabled(bool enabled) { isEnabled = enabled; }

}  // namespace engine

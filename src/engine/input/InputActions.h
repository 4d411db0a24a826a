#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Observable.h"
#include "engine/core/Input.h"

namespace engine {

/// An action that the user triggers with any of several keys or mouse buttons. A binding is "key/"
/// with the key's character or name, or "mouse/" with "left", "right" or "middle".
class InputAction {
public:
    enum class Kind { Value, Button, PassThrough };

    InputAction(std::string name, Kind kind, const std::vector<std::string>& bindings);

    const std::string& Name() const { return _name; }
    Kind Type() const { return _kind; }

    bool Enabled = false;
    /// True from the moment when the first of its keys is pressed until the last one is released.
    bool IsPressed() const { return !_held.empty(); }
    bool WasTriggeredThisFrame() const;
    /// Sent when the action is pressed while enabled.
    const base::Observable<base::Unit>& Performed() const { return _performed; }

private:
    friend class InputActionAsset;

    std::string _name;
    Kind _kind;
    std::vector<int> _codes;  // of keys; those of mouse buttons are higher
    std::vector<int> _held;   // those pressed while the action was enabled
    int _triggeredFrame = -1;
    base::Subject<base::Unit> _performed;
};

struct InputActionMap {
    std::string Name;
    std::vector<std::unique_ptr<InputAction>> Actions;

    void SetEnabled(bool enabled);
    InputAction* Find(std::string_view name) const;
};

/// All action maps of the game, read from JSON:
///
///     {"maps": [{"name": "UI", "actions": [
///         {"name": "Back", "type": "Button", "bindings": ["key/escape"]}]}]}
class InputActionAsset {
public:
    /// Subscribes to `input` for as long as the object lives. Throws `FormatError`.
    InputActionAsset(std::string_view json, const Input& input);

    void SetEnabled(bool enabled);
    InputActionMap* FindMap(std::string_view name) const;

private:
    void Handle(int code, bool down);

    std::vector<std::unique_ptr<InputActionMap>> _maps;
    base::Subscription _subscription;
};

}  // namespace engine

#pragma once

#include <memory>
#include <string>
#include <string_view>
#include <vector>

#include "base/Observable.h"
#include "engine/core/Input.h"

namespace engine {

/// Something that the user can do by any of several keys or mouse buttons. A binding is "key/" with
/// the key's character or name, or "mouse/" with left, right or middle.
class InputAction {
public:
    enum class Kind { Value, Button, PassThrough };

    InputAction(std::string name, Kind kind, const std::vector<std::string>& bindings);

    const std::string& Name() const { return _name; }
    Kind Type() const { return _kind; }

    bool Enabled = false;
    /// From the first of its keys that goes down to the last that comes up.
    bool IsPressed() const { return !_held.empty(); }
    bool WasTriggeredThisFrame() const;
    /// Comes when the action is pressed while enabled.
    const base::Observable<base::Unit>& Performed() const { return _performed; }

private:
    friend class InputActionAsset;

    std::string _name;
    Kind _kind;
    std::vector<int> _codes;  // of keys; mouse buttons follow after them
    std::vector<int> _held;   // of those, pressed while it was enabled
    int _triggeredFrame = -1;
    base::Subject<base::Unit> _performed;
};

struct InputActionMap {
    std::string Name;
    std::vector<std::unique_ptr<InputAction>> Actions;

    void SetEnabled(bool enabled);
    InputAction* Find(std::string_view name) const;
};

/// All maps of the game, read from JSON:
/// {"maps": [{"name": "UI", "actions": [{"name": "Back", "type": "Button", "bindings":
/// ["key/escape"]}]}]}
class InputActionAsset {
public:
    /// Throws `FormatError`. Listens to `input` for as long as it lives.
    InputActionAsset(std::string_view json, const Input& input);

    void SetEnabled(bool enabled);
    InputActionMap* FindMap(std::string_view name) const;

private:
    void Handle(int code, bool down);

    std::vector<std::unique_ptr<InputActionMap>> _maps;
    base::Subscription _subscription;
};

}  // namespace engine

/*
 * Reads action maps from JSON and keeps their actions up to date with the input events. Bindings
 * become integer codes once, while loading, and keys and mouse buttons share one range of numbers.
 * The asset's subscription translates an event to such a code and passes it to `Handle`, which
 * looks for it in the actions of all maps, updates their state and notifies their subscribers.
 * Actions start disabled, so presses have no effect until they are enabled.
 */
#include "engine/input/InputActions.h"

#include <algorithm>

#include "base/Exception.h"
#include "base/Json.h"
#include "engine/core/World.h"

namespace engine {
namespace {

// Keeps the buttons apart from the keys: the largest key code that `CodeOf` returns is 306.
constexpr int FirstMouseButton = 1000;

int CodeOf(const std::string& binding) {
    static constexpr std::pair<std::string_view, int> Names[] = {
        {"key/backspace", 8},
        {"key/tab", 9},
        {"key/enter", 13},
        {"key/escape", 27},
        {"key/space", 32},
        {"key/delete", 127},
        {"key/up", 273},
        {"key/down", 274},
        {"key/right", 275},
        {"key/left", 276},
        {"key/shift", 304},
        {"key/control", 306},
        {"mouse/left", FirstMouseButton},
        {"mouse/right", FirstMouseButton + 1},
        {"mouse/middle", FirstMouseButton + 2}};
    for (const auto& [name, code] : Names) {
        if (binding == name) return code;
    }
    // A single character stands for itself: "key/j" gives 106. "key/f" also ends here, as the
    // letter, before function keys are tried.
    if (binding.size() == 5 && binding.starts_with("key/")) return binding[4];
    int function = 0;
    if (std::sscanf(binding.c_str(), "key/f%d", &function) == 1 && function >= 1 &&
        function <= 12) {
        // "key/f1" gives 282, "key/f12" 293.
        return 281 + function;
    }
    throw base::FormatError("Unknown input binding " + binding);
}

InputAction::Kind KindOf(const std::string& name) {
    if (name == "Button") return InputAction::Kind::Button;
    if (name == "Value") return InputAction::Kind::Value;
    if (name == "PassThrough") return InputAction::Kind::PassThrough;
    throw base::FormatError("Unknown type of input action " + name);
}

}  // namespace

InputAction::InputAction(std::string name, Kind kind, const std::vector<std::string>& bindings)
    : _name(std::move(name)), _kind(kind) {
    for (const std::string& binding : bindings) _codes.push_back(CodeOf(binding));
}

// Comparing frame numbers spares a reset at the end of the frame.
bool InputAction::WasTriggeredThisFrame() const { return _triggeredFrame == Time().frame; }

// Disabling doesn't clear `_held`: an action that is pressed stays so until its keys are released.
void InputActionMap::SetEnabled(bool enabled) {
    for (const auto& action : Actions) action->Enabled = enabled;
}

InputAction* InputActionMap::Find(std::string_view name) const {
    for (const auto& action : Actions) {
        if (action->Name() == name) return action.get();
    }
    return nullptr;
}

InputActionAsset::InputActionAsset(std::string_view json, const Input& input) {
    try {
        const base::Json root = base::ParseJson(json);
        for (const base::Json& mapJson : root.at("maps")) {
            auto& map = _maps.emplace_back(std::make_unique<InputActionMap>());
            map->Name = mapJson.at("name").get<std::string>();
            for (const base::Json& action : mapJson.at("actions")) {
                map->Actions.push_back(std::make_unique<InputAction>(
                    action.at("name").get<std::string>(), KindOf(action.value("type", "Button")),
                    action.value("bindings", std::vector<std::string>())));
            }
        }
    } catch (const base::Json::exception& error) {
        throw base::FormatError(std::string("Input actions: ") + error.what());
    }
    // Subscribing comes last, when the maps are complete. The callback keeps `this`, so the asset
    // must stay at its address. Repeated key events are dropped, or holding a key would trigger
    // the action again and again.
    _subscription = input.Events().Subscribe([this](const Input::Event& event) {
        if (const auto* key = std::get_if<Key>(&event); key && !key->Repeat) {
            Handle(key->Code, key->Down);
        } else if (const auto* button = std::get_if<MouseButton>(&event)) {
            Handle(FirstMouseButton + button->Button, button->Down);
        }
    });
}

void InputActionAsset::SetEnabled(bool enabled) {
    for (const auto& map : _maps) map->SetEnabled(enabled);
}

InputActionMap* InputActionAsset::FindMap(std::string_view name) const {
    for (const auto& map : _maps) {
        if (map->Name == name) return map.get();
    }
    return nullptr;
}

void InputActionAsset::Handle(int code, bool down) {
    for (const auto& map : _maps) {
        for (const auto& action : map->Actions) {
            const auto& codes = action->_codes;
            if (std::find(codes.begin(), codes.end(), code) == codes.end()) continue;
            // This precedes the check of `Enabled`, so that a key released while the action is
            // disabled doesn't count as held forever. It also keeps a code from being entered
            // twice.
            std::erase(action->_held, code);
            if (!down || !action->Enabled) continue;
            action->_held.push_back(code);
            action->_triggeredFrame = Time().frame;
            // The state is updated first, so subscribers already see the action as pressed and
            // triggered in this frame. A second key triggers it again, even while the first is
            // held.
            action->_performed.OnNext({});
        }
    }
}

}  // namespace engine

/*
 * Lets the player turn a staged hero by dragging a finger or the mouse. `TryCreateInstance` looks
 * up a class name in a table and builds the matching interaction, which subscribes to the input in
 * its constructor. The rotation class follows one finger from press to release and adds its
 * horizontal movement to the pivot of its locator, unless a control of the interface has captured
 * that finger.
 */
#include "game/frontstage/FrontEndCharacterInteraction.h"

#include <optional>

#include "base/CompositeFormat.h"
#include "base/DisposableCollection.h"
#include "engine/core/World.h"
#include "engine/device/Device.h"
#include "engine/device/Log.h"
#include "game/frontstage/FrontEndStage.h"
#include "toolkit/core/Panel.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace game {
namespace {

using engine::Finger;

bool IsInputOnScreen(engine::Vector2 at) {
    // Checked just when a finger goes down; a drag that has begun may leave the screen.
    const engine::Device& device = engine::Device::Current();
    return at.x > 0 && at.x < static_cast<float>(device.ScreenWidth) && at.y > 0 &&
           at.y < static_cast<float>(device.ScreenHeight);
}

// Returns true if a control of the interface has captured the finger, such as a slider or a list.
bool IsHeldByControl(const Finger& finger) {
    const auto* const screens = ui::ScreenManager::Instance();
    const auto* const root = screens ? screens->Root() : nullptr;
    const int pointer = finger.IsMouse ? 0 : finger.Index + 1;  // as numbered by `PanelScreen`
    return root && root->GetPanel() && root->GetPanel()->Captor(pointer);
}

/// Rotates the hero when a finger is dragged across the screen. Additional fingers are ignored.
class FrontEndCharacterRotation final : public FrontEndCharacterInteraction {
public:
    explicit FrontEndCharacterRotation(FrontEndStageLocator& locator) : _locator(locator) {
        const engine::Input& input = engine::World::Current().Input;
        _subs.Add(input.FingerDown().Subscribe([this](const Finger& finger) {
            // A second finger stays ignored even after the first is lifted, because a finger is
            // adopted here when it goes down and nowhere else.
            if (_finger || !IsInputOnScreen(finger.Position)) return;
            _finger = finger;
            _pressedIn = engine::Time().frame;
        }));
        _subs.Add(input.FingerMove().Subscribe([this](const Finger& finger) { Follow(finger); }));
        _subs.Add(input.FingerUp().Subscribe([this](const Finger& finger) {
            if (_finger && _finger->Index == finger.Index) _finger.reset();
        }));
    }
    ~FrontEndCharacterRotation() override {
        // The pivot may never have been created. If it exists, it is turned back, so that the next
        // hero there doesn't inherit the rotation.
        if (engine::Node* const pivot = _locator.CharacterPivot()) pivot->SetLocalRotation({});
    }

private:
    void Follow(const Finger& finger) {
        if (!_finger || _finger->Index != finger.Index) return;
        // The stored position stays at the press, so the movement skipped here is included in the
        // next step.
        if (_pressedIn == engine::Time().frame) return;  // not yet known to controls
        // Letting go of the finger ends the drag for good: later moves find no finger to follow.
        if (IsHeldByControl(finger)) return _finger.reset();
        constexpr float DegreesPerPixel = -0.2f;
        const float moved = finger.Position.x - _finger->Position.x;
        _finger = finger;
        engine::Node& pivot = _locator.GetOrCreateCharacterPivot();
        // Dragging 100 pixels to the right turns the hero by -20 degrees about the vertical axis.
        pivot.SetRotation(
            engine::Quaternion::AngleAxis(moved * DegreesPerPixel, engine::Vector3::Up) *
            pivot.Rotation());
    }

    FrontEndStageLocator& _locator;
    std::optional<Finger> _finger;
    int _pressedIn = 0;  // the number of the frame
    // Declared last, so that it is destroyed first, before the fields that its callbacks use.
    base::DisposableCollection _subs;
};

template <class T>
std::unique_ptr<FrontEndCharacterInteraction> Make(FrontEndStageLocator& locator) {
    return std::make_unique<T>(locator);
}

// A new kind of interaction needs a row here to be found by its name.
constexpr struct {
    std::string_view Type;
    std::unique_ptr<FrontEndCharacterInteraction> (*Make)(FrontEndStageLocator&);
} Interactions[] = {
    {"FrontEndCharacterRotation", Make<FrontEndCharacterRotation>},
};

}  // namespace

std::unique_ptr<FrontEndCharacterInteraction> FrontEndCharacterInteraction::TryCreateInstance(
    std::string_view type, FrontEndStageLocator& locator) {
    for (const auto& [name, make] : Interactions) {
        if (name == type) return make(locator);
    }
    engine::Log::Error(
        base::CompositeFormat("Type {0} is not a FrontEndStageInteraction.", std::string(type)));
    return nullptr;
}

}  // namespace game

#include "fight/effects/PropsController.h"

#include <algorithm>

#include "engine/assets/AddressableManager.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"

namespace fight {

using engine::Node;

void PropDefinition::Load() {
    if (Type != PropType::AssetReference || AssetReference.empty()) return;
    _template =
        engine::AddressableManager::Instance().LoadAssetAsync<engine::NodeAsset>(AssetReference);
}

Node* PropDefinition::Resolve(Node* relativeTo) {
    if (PropInstance) return PropInstance.Get();
    Node* const at =
        RelativeTransformPath.empty() ? relativeTo : relativeTo->Find(RelativeTransformPath);
    if (Type == PropType::BuiltInObject || !at) {
        PropInstance = at;
        return at;
    }
    if (!_template) return nullptr;
    _template.Wait();
    if (!_template.Result()) return nullptr;
    Node& copy = engine::Instantiate(_template.Result()->Tree(), at);
    copy.SetName(_template.Result()->Tree().Name());
    copy.SetLocalPosition(PositionOffset);
    copy.SetLocalRotation(engine::Quaternion::Euler(RotationOffset));
    PropInstance = copy;
    return &copy;
}

void PropsController::OnCreate() {
    ApplyOverrides();
    _default.Name = DefaultStateName;
    for (PropDefinition& prop : Props) {
        prop.Load();
        if (prop.Name.empty()) continue;
        _propIds.push_back(prop.Name);
        _default.Settings.push_back({prop.Name, prop.EnabledByDefault});
    }
    for (PropAnimation& animation : Animations) {
        if (animation.ClipAsset.empty()) continue;
        animation.Handle =
            engine::AddressableManager::Instance().LoadAssetAsync<engine::AnimationClip>(
                animation.ClipAsset);
    }
}

void PropsController::ApplyOverrides() {
    const auto* const overrides = SceneNode().GetComponent<PropsOverrideController>();
    if (!overrides) return;
    for (const PropDefinition& prop : overrides->PropOverrides) {
        const auto base = std::ranges::find(Props, prop.Uid, &PropDefinition::Uid);
        if (base != Props.end()) {
            *base = prop;
            continue;
        }
        engine::Log::Warning("PropsController.ApplyOverrides: prop override uid '" + prop.Uid +
                             "' (name: '" + prop.Name + "') not found in base props");
    }
    for (const PropAnimation& animation : overrides->AnimationOverrides) {
        const auto base = std::ranges::find(Animations, animation.Id, &PropAnimation::Id);
        if (base != Animations.end()) {
            base->ClipAsset = animation.ClipAsset;
            continue;
        }
        engine::Log::Warning("PropsController.ApplyOverrides: animation override id '" +
                             animation.Id + "' not found in base animations");
    }
}

void PropsController::OnDestroy() {
    for (PropDefinition& prop : Props) prop.Unload();
    for (const PropAnimation& animation : Animations) animation.Handle.Release();
}

void PropsController::ResolveProps() {
    TransformReferencesHelper& points = TransformReferencesHelper::GetOrAdd(SceneNode());
    for (PropDefinition& prop : Props) {
        if (!prop.PropInstance) points.ResolveTransform(prop);
    }
    SwitchToDefaultState();
}

void PropsController::SwitchToDefaultState() {
    _stack.clear();
    SwitchState(DefaultStateName);
}

void PropsController::SwitchState(std::string_view state) {
    const PropState* const found = FindState(state);
    if (!found) return;
    _base = found;
    RefreshState();
}

void PropsController::PushState(std::string_view state, bool additive, const void* reference) {
    const PropState* const found = FindState(state);
    if (!found) return;
    const auto own = std::ranges::find(_stack, reference, &Pushed::Reference);
    if (!reference || own == _stack.end()) {
        _stack.push_back({found, reference, additive});
    } else if (own->State == found) {
        return;
    } else {
        const PropState& replaced = *std::exchange(*own, {found, reference, additive}).State;
        return RefreshStateWithout(replaced);
    }
    RefreshState();
}

void PropsController::PopState(const void* reference) {
    const auto own = std::find_if(_stack.rbegin(), _stack.rend(), [&](const Pushed& pushed) {
        return pushed.Reference == reference;
    });
    if (own == _stack.rend()) return;
    const PropState& removed = *own->State;
    _stack.erase(std::next(own).base());
    RefreshStateWithout(removed);
}

void PropsController::PopState() {
    if (_stack.empty()) return;
    const PropState& removed = *_stack.back().State;
    _stack.pop_back();
    RefreshStateWithout(removed);
}

void PropsController::ResetPropActivation(std::string_view prop) {
    const auto apply = [&](const PropState& state, bool additive) {
        const auto setting = std::ranges::find(state.Settings, prop, &PropStateSettings::PropName);
        if (setting == state.Settings.end() || (additive && !setting->Active)) return false;
        ToggleProp(prop, setting->Active);
        return true;
    };
    for (auto pushed = _stack.rbegin(); pushed != _stack.rend(); ++pushed) {
        if (apply(*pushed->State, pushed->Additive) || !pushed->Additive) return;
    }
    apply(*_base, false);
}

void PropsController::RefreshStateWithout(const PropState& removed) {
    RefreshState();
    // While an additive state is pushed, `RefreshState` hides nothing.
    for (const PropStateSettings& setting : removed.Settings) ResetPropActivation(setting.PropName);
}

void PropsController::RefreshState() {
    bool onlyShows = false;
    const auto apply = [&](const PropState& state) {
        for (const auto& [name, active] : state.Settings) {
            if (active || !onlyShows) ToggleProp(name, active);
        }
    };
    for (auto pushed = _stack.rbegin(); pushed != _stack.rend(); ++pushed) {
        onlyShows |= pushed->Additive;
        apply(*pushed->State);
        if (!pushed->Additive) return;
    }
    apply(*_base);
}

void PropsController::ToggleProp(std::string_view prop, bool active) {
    if (Node* const node = GetPropInstance(prop)) return node->SetActive(active);
    engine::Log::Warning("PropsController.ToggleProp: !TryGetPropTransform; propName = " +
                         std::string(prop));
}

bool PropsController::IsPropActive(std::string_view prop) const {
    const Node* const node = GetPropInstance(prop);
    return node && node->ActiveSelf();
}

bool PropsController::IsPropEnabledByDefault(std::string_view prop) const {
    const PropDefinition* const found = Find(prop);
    return found && found->EnabledByDefault;
}

Node* PropsController::GetPropInstance(std::string_view prop) const {
    const PropDefinition* const found = Find(prop);
    return found ? found->PropInstance.Get() : nullptr;
}

engine::AnimationClip* PropsController::GetPropAnimationClip(std::string_view id) const {
    const auto found = std::ranges::find(Animations, id, &PropAnimation::Id);
    if (found == Animations.end() || !found->Handle) return nullptr;
    found->Handle.Wait();
    return found->Handle.Result();
}

ITransformReference* PropsController::TryGetTransformReference(std::string_view id) {
    return const_cast<PropDefinition*>(Find(id));
}

const PropDefinition* PropsController::Find(std::string_view prop) const {
    const auto found = std::ranges::find(Props, prop, &PropDefinition::Name);
    return found == Props.end() || prop.empty() ? nullptr : &*found;
}

const PropsController::PropState* PropsController::FindState(std::string_view name) const {
    if (name == DefaultStateName) return &_default;
    const auto found = std::ranges::find(States, name, &PropState::Name);
    if (found != States.end()) return &*found;
    engine::Log::Warning("PropsController.SetState: !_statesDict.TryGetValue; stateName = " +
                         std::string(name));
    return nullptr;
}

}  // namespace fight

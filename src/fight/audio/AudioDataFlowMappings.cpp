/*
 * Sends data flow values to audio parameters, but only when they change. ResetCache turns the
 * valid mappings into a list of what was last sent, and Tick compares the current values with it.
 * Nothing is sent until ResetCache has filled that list.
 */
#include "fight/audio/AudioDataFlowMappings.h"

#include "engine/audio/AudioEngine.h"
#include "engine/core/Node.h"
#include "engine/device/Log.h"
#include "simulation/variables/DataFlow.h"

namespace fight {

void AudioDataFlowMappings::ResetCache() {
    _sent.clear();
    const auto warn = [](size_t index, const std::string& text) {
        engine::Log::Warning("AudioDataFlowMappings: entry " + std::to_string(index) + text);
    };
    for (size_t i = 0; i < Mappings.size(); ++i) {
        const auto& [flow, parameter] = Mappings[i];
        if (flow.empty()) {
            warn(i, " has no DataFlow assigned; skipping.");
        } else if (parameter.empty()) {
            warn(i, " has no ParameterName; skipping.");
        } else {
            for (const Sent& other : _sent) {
                if (*other.Parameter != parameter) continue;
                warn(i, " drives parameter '" + parameter + "' too; the last one wins.");
            }
            // Points into Mappings, so ResetCache must be called after any change to them, before
            // the next Tick. The empty value marks the parameter as not yet sent.
            _sent.push_back(
                {simulation::AssetRef<simulation::DataFlow>(simulation::AssetGuid::FromPath(flow)),
                 &parameter,
                 {}});
        }
    }
}

void AudioDataFlowMappings::Tick(const simulation::Frame& f, EntityRef entity) {
    // Drops entries whose asset doesn't exist, so each is reported only once. Entries that have
    // sent a value skip the lookup.
    std::erase_if(_sent, [&](const Sent& sent) {
        if (sent.Value || f.FindAsset(sent.Flow)) return false;
        engine::Log::Warning("AudioDataFlowMappings: there is no flow for " + *sent.Parameter);
        return true;
    });
    for (Sent& sent : _sent) {
        const simulation::FP value = simulation::DataFlow::GetValue(f, entity, sent.Flow);
        // An empty value equals no number, so even a first value of 0 is sent.
        if (sent.Value == value) continue;
        sent.Value = value;
        engine::AudioEngine::SetParameterByName(*sent.Parameter, value.ToFloat(), false,
                                                &SceneNode());
    }
}

}  // namespace fight

#pragma once

#include "lattix/assets/visual_scripts/common/visual_scripts.pb.h"
#include "platform/buffs/BuffProvider.h"
#include "platform/core/Manager.h"

namespace simulation {

/// Buffs that add scripts or variables to fights. The curve of a variable is evaluated only once,
/// when the buff is resolved. In the formatting, a variable is identified by the GUID of its asset.
template <class Payload>
class VariablesBuffProvider : public platform::BuffProvider<Payload> {
protected:
    Payload Resolve(const platform::BuffTemplateResolutionContext& context, const Payload& data,
                    std::vector<std::exception_ptr>& errors) const override;
    bool ShowsValues() const override { return true; }
    void AddFormatting(
        const Payload& data,
        zek::assets::localization::common::LocalizedFormatting& formatting) const override;
};

using VisualScriptBuffProvider =
    VariablesBuffProvider<lattix::assets::visual_scripts::common::VisualScriptInsance>;
using LattixVariablesBuffProvider =
    VariablesBuffProvider<lattix::assets::visual_scripts::common::LattixVariablesInstance>;

/// Registers the buff types that add scripts and variables to fights.
class VisualScriptsManager : public platform::Manager {
public:
    explicit VisualScriptsManager(platform::Root& root) : Manager(root, "visual_scripts") {}
    void Init() override;
    base::Task<> Shut() override;
};

}  // namespace simulation

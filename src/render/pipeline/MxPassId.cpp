/*
 * Records a pair of time marks around the commands of a scope.
 */
#include "render/pipeline/MxPassId.h"

#include "render/pipeline/MxRenderingConfig.h"

namespace render {

using engine::CommandList;

MxGpuCounterScope::MxGpuCounterScope(MxPassId pass, CommandList& commands)
    : _commands(pass != MxPassId::Count && MxRenderingConfig::Instance.gpuCounters.enableTimestmaps
                    ? &commands
                    : nullptr),
      _id(static_cast<int>(pass) * 2) {
    if (_commands) _commands->Add(CommandList::MarkTime{_id});
}

// The constructor's choice is kept, so a config replaced midway never leaves a begin without its
// end.
MxGpuCounterScope::~MxGpuCounterScope() {
    if (_commands) _commands->Add(CommandList::MarkTime{_id + 1});
}

}  // namespace render

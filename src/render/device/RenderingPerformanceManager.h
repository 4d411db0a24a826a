#pragma once

#include <optional>
#include <set>

#include "base/DisposableCollection.h"
#include "platform/core/Manager.h"
#include "trov/assets/rendering/common/rendering_performance.pb.h"
#include "zek/assets/proto2any/common/any.fwd.h"

namespace render {

/// The rendering settings that the server has chosen for this device, by area. An area is empty
/// until a profile contains it, and keeps its value if a later profile doesn't. Main thread only.
class RenderingPerformanceManager : public platform::Manager {
public:
    template <class Area>
    using Current = base::BehaviorSubject<std::optional<Area>>;

    using CharactersRendering = trov::assets::rendering::common::CharactersRendering;
    using DisplayRendering = trov::assets::rendering::common::DisplayRendering;
    using EnvironmentsRendering = trov::assets::rendering::common::EnvironmentsRendering;
    using PostEffectsRendering = trov::assets::rendering::common::PostEffectsRendering;
    using ShadowsRendering = trov::assets::rendering::common::ShadowsRendering;
    using VFXRendering = trov::assets::rendering::common::VFXRendering;

    explicit RenderingPerformanceManager(platform::Root& root) : Manager(root, "rendering") {}
    void Init() override;
    base::Task<> Shut() override;

    template <class Area>
    const std::optional<Area>& Performance() const {
        return std::get<Current<Area>>(_areas).Value();
    }
    template <class Area>
    base::Observable<std::optional<Area>> PerformanceAsObservable() const {
        return std::get<Current<Area>>(_areas);
    }

private:
    template <class Area>
    bool TryTake(const zek::assets::proto2any::common::Any& data, const Current<Area>& current);

    std::tuple<Current<CharactersRendering>, Current<DisplayRendering>,
               Current<EnvironmentsRendering>, Current<PostEffectsRendering>,
               Current<ShadowsRendering>, Current<VFXRendering>>
        _areas;
    std::set<std::string> _reported;
    base::DisposableCollection _subs;
};

}  // namespace render

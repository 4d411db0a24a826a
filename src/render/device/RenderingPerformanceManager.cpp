/*
 * Spreads the device's performance profile over one subject per rendering area. Init subscribes to
 * the profiles, and TryTake matches each entry by its message type and publishes it to the subject
 * of that area. Entries that match no area are passed over.
 */
#include "render/device/RenderingPerformanceManager.h"

#include "platform/assets/Any.h"
#include "platform/core/Root.h"
#include "platform/services/DevicePerformanceManager.h"
#include "zek/assets/proto2any/common/any.pb.h"

namespace render {

using platform::DevicePerformanceManager;

void RenderingPerformanceManager::Init() {
    const auto& device = Root().MustGetManagerOfType<DevicePerformanceManager>();
    _subs.Add(device.PerformanceProfileAsObservable().Subscribe(
        [this](const DevicePerformanceManager::ProfilePtr& profile) {
            if (!profile) return;
            for (const auto& entry : profile->PerformanceDatas()) {
                const auto& data = entry.type_data().data();
                // The fold tries the areas in turn and stops at the first whose type matches, even
                // if the data then can't be read.
                std::apply([&](const auto&... area) { (TryTake(data, area) || ...); }, _areas);
            }
        }));
}

base::Task<> RenderingPerformanceManager::Shut() {
    // Ends the handler, which captures `this`.
    _subs.Clear();
    co_return;
}

template <class Area>
bool RenderingPerformanceManager::TryTake(const zek::assets::proto2any::common::Any& data,
                                          const Current<Area>& current) {
    if (!Is<Area>(data)) return false;
    Area area;
    if (TryRead(data, area)) {
        current.OnNext(std::move(area));
    } else if (_reported.insert(Area::descriptor()->name()).second) {
        // The set remembers the name, so invalid data in an area is reported once and not again
        // with each profile; the area keeps its last value.
        Logger().Logf(platform::LogLevel::Warn, "The device's profile has invalid data in {0}",
                      Area::descriptor()->name());
    }
    return true;
}

}  // namespace render

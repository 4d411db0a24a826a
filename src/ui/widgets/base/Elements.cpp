#include "ui/widgets/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/widgets/base/HalftoneParticles.h"
#include "ui/widgets/base/NotificationBadge.h"
#include "ui/widgets/base/TrovImage.h"
#include "ui/widgets/base/TrovShape.h"

namespace ui {

void RegisterBaseElements(toolkit::ElementRegistry& registry) {
    RegisterComicShape();
    registry.Add<HalftoneParticles, NotificationBadge, TrovImage, TrovShape>();
}

}  // namespace ui

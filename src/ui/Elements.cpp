#include "ui/Elements.h"

#include "toolkit/look/Documents.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/cache/CacheDiagnostics.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/Readiness.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/screens/BlurElement.h"
#include "ui/foundation/screens/HeaderAndBackground.h"

namespace ui {

void RegisterElements(toolkit::ElementRegistry& registry) {
    registry.Add<AsyncImage, AsyncImageCacheStats, Background, BasicReadinessStatusHandler,
                 BlurElement, Header, LocalizedLabel>();
    registry.Add<ItemFlexView, ItemGridView, ItemHorizontalListView, ItemListView>();
    registry.AddBinding<DataSourceChangedBinding>();
}

}  // namespace ui

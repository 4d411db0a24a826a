#include "ui/Elements.h"

#include "engine/core/Template.h"
#include "toolkit/look/Documents.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/cache/CacheDiagnostics.h"
#include "ui/foundation/elements/HudSection.h"
#include "ui/foundation/elements/IconBase.h"
#include "ui/foundation/elements/LocalizedLabel.h"
#include "ui/foundation/elements/Readiness.h"
#include "ui/foundation/elements/SafeArea.h"
#include "ui/foundation/elements/Utils.h"
#include "ui/foundation/items/ItemGridView.h"
#include "ui/foundation/items/ItemListView.h"
#include "ui/foundation/screens/BlurElement.h"
#include "ui/foundation/screens/HeaderAndBackground.h"
#include "ui/foundation/screens/ScreenManager.h"
#include "ui/foundation/services/AudioManager.h"
#include "ui/foundation/services/UIManager.h"
#include "ui/foundation/toasts/ToastrService.h"
#include "ui/foundation/tween/ContentParallaxer.h"
#include "ui/foundation/tween/TextFlyUp.h"

namespace ui {

void RegisterElements(toolkit::ElementRegistry& registry) {
    registry.Add<AsyncImage, AsyncImageCacheStats, Background, BasicReadinessStatusHandler,
                 BlurElement, ContentParallaxer, Header, HudSection, IconBase, LocalizedLabel,
                 SafeAreaContentFitter, SafeAreaHandler, TextFlyUp, ToastrContainer>();
    registry.Add<ItemFlexView, ItemGridView, ItemHorizontalListView, ItemListView>();
    registry.AddBinding<DataSourceChangedBinding>();
}

void RegisterComponents() {
    engine::ComponentClasses::Add<AudioManager, ConstantPixelPanelScaler, DontDestroyThisOnLoad,
                                  HudBottom, HudLeft, HudRight, HudTop, ScreenManager,
                                  ToastrService, UIDocument, UIManager, UIMultiClickDelay>();
}

}  // namespace ui

/*
 * Compares the cost of painting a moving page of widgets with that of the same page drawn as plain
 * boxes, and checks whether a resting page still changes its picture. Each measurement builds its
 * own page, which joins a panel, is ticked once, and is then made plain through inline styles if
 * asked.
 */
#include "base/Bench.h"
#include "base/Files.h"
#include "ui/foundation/InterfaceTesting.h"

using namespace ui;

namespace {

/// A page with all widget patterns, in their normal look or as plain boxes.
class Page {
public:
    explicit Page(bool plain) {
        _panel.SetPixels({1280, 720});
        _page->AddClass("layer");
        _page->Q({}, "background")->RemoveFromHierarchy();
        _panel.Root().Add(_page);
        _panel.Tick(0.016);
        // The walk reads resolved styles, so it runs after the page has joined the panel and been
        // ticked.
        _page->Walk([&](toolkit::Element& element) {
            if (!plain) return false;
            toolkit::Style& style = element.InlineStyle();
            // Only elements with a background shape become filled boxes; the others just lose
            // their outline.
            if (!element.ResolvedStyle().BackgroundShape.Empty()) {
                style.SetBackgroundShape(toolkit::Atom());
                style.SetBackgroundColor(toolkit::Color{0.1f, 0.2f, 0.4f, 1});
                style.SetBorderRadius(toolkit::Length(4));
            }
            style.SetOutlineWidth(0);
            return true;
        });
    }

    bool IsPaintedAtRest() {
        _panel.Paint();
        _panel.Tick(0.016);
        return _panel.PictureChanged();
    }
    double SecondsToPaintWhileItMoves() {
        float at = 0;
        return base::MedianSeconds(200, [&] {
            // The page moves in steps of 1.3 and returns to 0 after passing 50: 1.3, 2.6, up to
            // 50.7, then 0.
            _page->SetTransformPosition({at = at > 50 ? 0 : at + 1.3f, 0, 0});
            _panel.Tick(0.016);
            _panel.Paint();
        });
    }

private:
    static constexpr const char* File = "src/ui/widgets/base/testing/Patterns.xml";
    // Must stay the first member, because the panel and the page are created from it.
    TestInterface _test{{{"Patterns.xml", base::ReadFile(File)}}};
    toolkit::Panel& _panel = _test.Interface.PanelOf({});
    std::shared_ptr<toolkit::Element> _page =
        _test.Interface.Documents().Layout("Patterns")->Instantiate();
};

}  // namespace

static void AMovingPageOfWidgetsAgainstPlainBoxes(benchmark::State& state) {
    double ratio = 0;
    for (auto _ : state) {
        const double comic = Page(false).SecondsToPaintWhileItMoves();
        ratio = comic / Page(true).SecondsToPaintWhileItMoves();
    }
    base::Goal(state, ratio, 3);
}
BENCHMARK(AMovingPageOfWidgetsAgainstPlainBoxes)->Iterations(1);

static void PicturesOfAPageOfWidgetsAtRest(benchmark::State& state) {
    int painted = 0;
    for (auto _ : state) painted = Page(false).IsPaintedAtRest();
    base::Goal(state, painted, 0);
}
BENCHMARK(PicturesOfAPageOfWidgetsAtRest)->Iterations(1);

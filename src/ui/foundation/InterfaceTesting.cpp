/*
 * Sets up the whole interface for a test and moves its time on in single frames. Layouts come from
 * the test's own documents first and from the catalog otherwise. The constructor installs a global
 * loader that gives screens these layouts and counts them; the destructor removes it again.
 * Waiting and touching both work by running frames of `Application`, so nothing happens between
 * the calls of a test.
 */
#include "ui/foundation/InterfaceTesting.h"

#include <algorithm>

#include "base/testing/Waiting.h"
#include "engine/assets/ContentTesting.h"
#include "engine/core/World.h"
#include "engine/math/Math.h"
#include "ui/Elements.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/cache/AsyncCaches.h"
#include "ui/foundation/cache/AsyncImage.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

namespace {

class DocumentsLoader final : public IAssetLoader {
public:
    explicit DocumentsLoader(TestInterface& test) : _test(test) {}

    toolkit::ElementPtr InstantiateAsset(const std::string& key) override {
        const auto layout = _test.Interface.Documents().Layout(key);
        // A missing layout returns before the count goes up, so `LayoutsInUse` covers only those
        // that were found.
        if (!layout) return nullptr;
        ++_test.LayoutsInUse;
        return layout->Instantiate();
    }
    void ReleaseAsset(const std::string&) override { --_test.LayoutsInUse; }

private:
    TestInterface& _test;
};

/// Returns true while lists wait for the layouts of their items.
bool IsLoadingLayouts() {
    int loading = 0;
    const auto& layouts = AsyncVisualTreeAssetCacheManager::GetCache();
    // The subscription serves to read the current number: `loading` stays 0 unless the callback
    // runs at once. It refers to a local variable, so it must not outlive this function.
    const auto look = layouts.NumLoading().Subscribe([&](int now) { loading = now; });
    return loading > 0;
}

/// The default header belongs to the game's screens. Test programs without them get an empty one.
std::map<std::string, std::string> WithoutHeader(std::map<std::string, std::string> documents) {
    // Does nothing if the test brings its own header.
    documents.try_emplace("TrovHeader.xml", "<ui:Document><ui:Element/></ui:Document>");
    return documents;
}

}  // namespace

// The members are built in the order of the header: `Cache` comes before `Assets`, which needs its
// path, and `Interface` comes last. `Screens` is read here, so a test program has to set it before
// it creates an object.
TestInterface::TestInterface(std::map<std::string, std::string> documents, Outputs output,
                             const std::optional<engine::AssetSettings>& content,
                             engine::Vector2 pixels)
    : Application({.Width = static_cast<int>(pixels.x),
                   .Height = static_cast<int>(pixels.y),
                   .Output = output}),
      // Assets that aren't shipped with the program are in the folder "server" beside "app".
      Assets(content.value_or(engine::AssetSettings{
          engine::PackedContent() / "app", engine::PackedContent() / "server", Cache.Path()})),
      Interface(Application, {RegisterElements, Screens},
                [documents = Screens ? std::move(documents) : WithoutHeader(std::move(documents)),
                 content = DocumentsOfCatalog()](const std::string& file) {
                    // A test can replace a document of the catalog by adding one with the same
                    // file name.
                    const auto own = documents.find(file);
                    return own == documents.end() ? content(file) : std::optional(own->second);
                }) {
    ScreenManagerAssetLoader::Set(std::make_shared<DocumentsLoader>(*this));
    engine::Random::InitState(1);  // makes particle effects reproducible
}

// The loader refers to this object, so it must not stay installed any longer.
TestInterface::~TestInterface() { ScreenManagerAssetLoader::Set(nullptr); }

ScreenManager& TestInterface::AddScreens() {
    engine::Node& node = engine::Node::Create("Interface");
    // The node stays inactive until its components are complete: `UIDocument::OnEnable` reads
    // `Layout`, which has to be set by then.
    node.SetActive(false);
    node.AddComponent<UIDocument>().Layout = "Main";
    auto& screens = node.AddComponent<ScreenManager>();
    screens.Scrim = "OverlayScrim";
    node.SetActive(true);
    return screens;
}

void TestInterface::RunSeconds(float seconds) {
    // Rounds to whole frames: 0.01 s is 0.6 of a frame and runs one, while 0.005 s runs none.
    for (int frames = static_cast<int>(seconds * 60 + 0.5f); frames > 0; --frames) {
        Application.Run(1);
        base::MainThread::PumpUntil([] { return !IsLoadingLayouts(); });
    }
}

void TestInterface::RunUntil(const std::function<bool()>& condition) {
    base::RunFramesUntil(condition, [this] { Application.Run(1); });
}

void TestInterface::LoadPictures(toolkit::Element& element) {
    const auto isLoading = [](const AsyncImage* image) { return image->IsLoading(); };
    // The images are collected again for each check, so those added while waiting count, too. An
    // element without images meets the condition from the start.
    RunUntil([&] { return std::ranges::none_of(element.All<AsyncImage>(), isLoading); });
}

void TestInterface::Touch(toolkit::Panel& panel, toolkit::PointerInput::Kind what,
                          toolkit::Vector2 at, int finger) {
    panel.Push(toolkit::PointerInput{
        .What = what, .Id = finger, .Type = toolkit::PointerType::Touch, .Position = at});
    Application.Run(1);
}

void TestInterface::Tap(const toolkit::Element& element) {
    // The element must be in a panel.
    toolkit::Panel& panel = *element.GetPanel();
    // The point is determined once, so the release happens there even if the element has moved
    // since. A tap takes six frames: one for each event and four in between.
    const toolkit::Vector2 middle = element.WorldBound().Center();
    Touch(panel, toolkit::PointerInput::Down, middle);
    Application.Run(4);
    Touch(panel, toolkit::PointerInput::Up, middle);
}

}  // namespace ui

#include "ui/foundation/InterfaceTesting.h"

#include "engine/assets/PackAssets.h"
#include "engine/core/World.h"
#include "ui/foundation/UIDocument.h"
#include "ui/foundation/screens/ScreenManager.h"

namespace ui {

namespace {

/// The program's content, packed once. What isn't shipped lies in the folder beside.
engine::AssetSettings PackedContent(const std::filesystem::path& cache) {
    static const base::TestFolder packed;
    static const bool once = (engine::PackAssets("content", packed.Path()), true);
    return {once ? packed / "app" : "", packed / "server", cache};
}

class DocumentsLoader final : public IAssetLoader {
public:
    explicit DocumentsLoader(TestInterface& test) : _test(test) {}

    toolkit::ElementPtr InstantiateAsset(const std::string& key) override {
        const auto layout = _test.Interface.Documents().Layout(key);
        if (!layout) return nullptr;
        ++_test.LayoutsInUse;
        return layout->Instantiate();
    }
    void ReleaseAsset(const std::string&) override { --_test.LayoutsInUse; }

private:
    TestInterface& _test;
};

}  // namespace

TestInterface::TestInterface(std::map<std::string, std::string> documents, Outputs output,
                             const std::optional<engine::AssetSettings>& content,
                             engine::Vector2 pixels)
    : Application({.Width = static_cast<int>(pixels.x),
                   .Height = static_cast<int>(pixels.y),
                   .Output = output}),
      Assets(content.value_or(PackedContent(Cache.Path()))),
      Interface(Application, Screens,
                [documents = std::move(documents),
                 content = DocumentsOfCatalog()](const std::string& file) {
                    const auto own = documents.find(file);
                    return own == documents.end() ? content(file) : std::optional(own->second);
                }) {
    ScreenManagerAssetLoader::Set(std::make_shared<DocumentsLoader>(*this));
}

TestInterface::~TestInterface() { ScreenManagerAssetLoader::Set(nullptr); }

ScreenManager& TestInterface::AddScreens() {
    engine::Node& node = engine::Node::Create("Interface");
    node.SetActive(false);
    node.AddComponent<UIDocument>().Layout = "Main";
    auto& screens = node.AddComponent<ScreenManager>();
    screens.Scrim = "OverlayScrim";
    node.SetActive(true);
    return screens;
}

void TestInterface::RunSeconds(float seconds) {
    Application.Run(static_cast<int>(seconds * 60 + 0.5f));
}

}  // namespace ui

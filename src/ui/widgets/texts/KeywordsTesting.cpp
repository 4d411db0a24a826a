/*
 * Fills a test client with two keywords and publishes its root through the global UI store, where
 * lookups in the tag catalog find them. The assets are put in first, then loaded, and only then is
 * the root dispatched. The destructor destroys the global manager, so its store doesn't outlive
 * the test.
 */
#include "ui/widgets/texts/KeywordsTesting.h"

#include "platform/catalogs/TagsManager.h"
#include "ui/core/store/Actions.h"
#include "ui/core/store/GameUIManager.h"

namespace ui {

TestKeywords::TestKeywords() : _client({platform::CreateManager<platform::TagsManager>}) {
    Add("burn", "FF7A59", "Burn", "Loses health every second", "icon-effect-burn");
    // This description contains a keyword tag itself, so an explanation can be a rich text too.
    Add("stun", "FCD74F", "Stun", "Can't [burn](keyword:burn) anybody", "icon-effect-stun");
    _client.LoadAssets();
    GameUIManager::Instance().Store.Dispatch(SetZEKRoot(_client.Root));
}

TestKeywords::~TestKeywords() { GameUIManager::Destroy(); }

void TestKeywords::Add(const std::string& id, const char* color, const char* name,
                       const char* description, const char* icon) {
    platform::TagsManager::Keyword keyword;
    keyword.set_i_d(id);
    keyword.set_text_class(color);
    auto& shown = *keyword.mutable_presentable();
    shown.mutable_name_localized()->set_translated(name);
    shown.mutable_description_localized()->set_translated(description);
    shown.set_icon(icon);
    _client.Assets.Put("tags", id, keyword);
}

}  // namespace ui

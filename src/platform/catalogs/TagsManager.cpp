/*
 * Publishes categories and keywords as they load, and tags joined with their categories. A tag's
 * display texts come from its presentable.
 */
#include "platform/catalogs/TagsManager.h"

#include "base/Operators.h"

namespace platform {

namespace presentables = zek::assets::presentables::common::presentables;

std::string TagWithState::Name() const { return presentables::Name(Asset->presentable()); }

std::string TagWithState::Description() const {
    return presentables::Description(Asset->presentable());
}

std::string TagWithState::Icon() const { return Asset->presentable().icon(); }

void TagsManager::Init() {
    _categoryAssets.emplace(*this);
    _tagAssets.emplace(*this);
    _keywordAssets.emplace(*this);
    _subscriptions.Add(_categoryAssets->AllById().ForwardTo(_categories));
    _subscriptions.Add(_keywordAssets->AllById().ForwardTo(_keywords));
    const auto withCategories = [](const Categories& categories,
                                   const EntityState<std::string, TagWithState::Tag>& assets) {
        std::vector<EntityPtr<TagWithState>> tags;
        for (const auto& tag : assets.Entities()) {
            // Find gives null for a category that isn't in the map, and the tag is kept without
            // one.
            tags.push_back(
                std::make_shared<const TagWithState>(tag, categories.Find(tag->category())));
        }
        return Tags(assets.Ids(), std::move(tags));
    };
    // The join runs again when either side changes, so a late category reaches tags that are
    // already loaded. Categories start with an empty map, so tags don't wait for them.
    _subscriptions.Add(
        base::CombineLatest(withCategories, CategoryMapAsObservable(), _tagAssets->AllById())
            .ForwardTo(_tags));
}

base::Task<> TagsManager::Shut() {
    _subscriptions.Clear();
    co_return;
}

}  // namespace platform

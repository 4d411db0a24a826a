/*
 * Pairs each tag with its category object and offers tags, categories and keywords as maps by id,
 * each as a current value and as an observable. Init creates the three asset subjects and connects
 * them to the three published ones, with the tags joined to the categories on the way; Shut cuts
 * the connections.
 */
#pragma once

#include <memory>
#include <optional>
#include <string>

#include "base/DisposableCollection.h"
#include "platform/assets/StandardPresentables.h"
#include "platform/core/Manager.h"
#include "platform/data/TypedAssetBehaviorSubject.h"
#include "trov/assets/tags/common/tags.pb.h"

namespace platform {

/// A short word that describes heroes, abilities, gear and missions, with its display texts and its
/// category. Immutable: new data brings new objects.
class TagWithState : public INameDescriptionIcon {
public:
    using Tag = trov::assets::tags::common::Tag;
    using TagCategory = trov::assets::tags::common::Category;

    TagWithState(std::shared_ptr<const Tag> asset, std::shared_ptr<const TagCategory> category)
        : Asset(std::move(asset)), Category(std::move(category)) {}

    // The reference points into Asset and is valid only while that message lives.
    const std::string& ID() const { return Asset->i_d(); }
    std::string Name() const override;
    std::string Description() const override;
    std::string Icon() const override;

    const std::shared_ptr<const Tag> Asset;
    // Fixed for this object's life: if the category loads later, TagMap returns a new object for
    // the same tag.
    const std::shared_ptr<const TagCategory> Category;  ///< null if there is none
};

/// Provides the tags, their categories, and the keywords that are highlighted in texts.
class TagsManager : public Manager {
public:
    using Category = trov::assets::tags::common::Category;
    using Keyword = trov::assets::tags::common::Keyword;
    using Categories = EntityState<std::string, Category>;
    using Tags = EntityState<std::string, TagWithState>;
    using Keywords = EntityState<std::string, Keyword>;

    explicit TagsManager(platform::Root& root) : Manager(root, "tags") {}
    void Init() override;
    base::Task<> Shut() override;

    Categories CategoryMap() const { return _categories.Value(); }
    base::Observable<Categories> CategoryMapAsObservable() const { return _categories; }
    // Look a tag up again after new data; pointers kept from an earlier map show the old asset and
    // category.
    Tags TagMap() const { return _tags.Value(); }
    base::Observable<Tags> TagMapAsObservable() const { return _tags; }
    Keywords KeywordMap() const { return _keywords.Value(); }
    base::Observable<Keywords> KeywordMapAsObservable() const { return _keywords; }

private:
    const base::BehaviorSubject<Categories> _categories;
    const base::BehaviorSubject<Tags> _tags;
    const base::BehaviorSubject<Keywords> _keywords;
    // Empty until Init, which passes this manager to it.
    std::optional<TypedAssetBehaviorSubject<Category>> _categoryAssets;
    std::optional<TypedAssetBehaviorSubject<TagWithState::Tag>> _tagAssets;
    std::optional<TypedAssetBehaviorSubject<Keyword>> _keywordAssets;
    // Declared last, so it is destroyed before the subjects that its subscriptions write to.
    base::DisposableCollection _subscriptions;
};

}  // namespace platform

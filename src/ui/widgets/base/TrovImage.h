#pragma once

#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

/// The picture of nearly every screen. One that can't be had shows bright pink, so that somebody
/// mends it.
class TrovImage : public AsyncImage {
public:
    using Completed = std::function<void(const toolkit::ImagePtr& image)>;

    ~TrovImage() override;

    /// Each request is answered once, when it is over: with none where there is no such picture,
    /// another one was asked for meanwhile, or the element dies.
    void SetImage(const std::string& key, Completed completed = {});
    /// Shows none for an empty key.
    void SetImageOrNone(const std::string& key) { key.empty() ? Release() : SetImage(key); }
    /// `SetImage` for a picture that may be missing. Without it the element isn't displayed. Tells
    /// only of the key that was asked for last, and only a living element.
    void SetImageIfThere(const std::string& key, Completed completed = {});
    /// Shows none.
    void Release();

    /// For the layout editor's preview: only kept here.
    std::string PrevizImage;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Loaded(const toolkit::ImagePtr& image) override;

private:
    void Answer(const toolkit::ImagePtr& image);

    bool _isThere = false;  // what was asked for last
    toolkit::ImagePtr _image;
    std::vector<Completed> _waiting;
};

}  // namespace ui

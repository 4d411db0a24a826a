#pragma once

#include "ui/foundation/cache/AsyncImage.h"

namespace ui {

/// The image element that most screens use. A missing image is shown as bright pink, so that
/// somebody notices it.
class TrovImage : public AsyncImage {
public:
    using Completed = std::function<void(const toolkit::ImagePtr& image)>;

    ~TrovImage() override;

    /// Loads and shows an image. `completed` is always called exactly once. It receives null if
    /// there is no such image, another one is requested in the meantime, or the element is
    /// destroyed.
    void SetImage(const std::string& key, Completed completed = {});
    /// An empty key removes the image.
    void SetImageOrNone(const std::string& key) { key.empty() ? Release() : SetImage(key); }
    /// Like `SetImage`, but hides the element if there is no such image. `completed` is only called
    /// for the latest request, and only while the element exists.
    void SetImageIfThere(const std::string& key, Completed completed = {});
    /// Removes the image.
    void Release();

    /// The preview image for the layout editor. The game only stores it.
    std::string PrevizImage;

    void DeclareAttributes(toolkit::Attributes& attributes) const override;

protected:
    void Loaded(const toolkit::ImagePtr& image) override;

private:
    void Answer(const toolkit::ImagePtr& image);

    bool _isThere = false;  // whether the latest request has ended
    toolkit::ImagePtr _image;
    std::vector<Completed> _waiting;
};

}  // namespace ui

#include "toolkit/look/Image.h"

#include <cairo.h>
#include <png.h>

#include <csetjmp>
#include <cstdio>
// libjpeg needs the line above.
#include <jpeglib.h>

#include "base/Exception.h"
#include "toolkit/core/Report.h"

namespace toolkit {

namespace {

/// Pictures larger than this are refused: a bad file must not take the memory.
constexpr uint64_t MostPixels = 64 << 20;

cairo_surface_t* Surface(uint64_t width, uint64_t height) {
    if (width == 0 || height == 0 || width * height > MostPixels) {
        throw base::Exception("A picture can't have " + std::to_string(width) + " x " +
                              std::to_string(height) + " pixels");
    }
    return cairo_image_surface_create(CAIRO_FORMAT_ARGB32, static_cast<int>(width),
                                      static_cast<int>(height));
}

/// Copies rows of red, green, blue and alpha, and multiplies the colours by alpha.
void Fill(cairo_surface_t* surface, const uint8_t* rgba) {
    cairo_surface_flush(surface);
    const int width = cairo_image_surface_get_width(surface);
    const int height = cairo_image_surface_get_height(surface);
    for (int y = 0; y < height; ++y) {
        auto* row = reinterpret_cast<uint32_t*>(cairo_image_surface_get_data(surface) +
                                                y * cairo_image_surface_get_stride(surface));
        for (int x = 0; x < width; ++x, rgba += 4) {
            const uint32_t a = rgba[3];
            const auto times = [a](uint32_t c) { return (c * a + 127) / 255; };
            row[x] = a << 24 | times(rgba[0]) << 16 | times(rgba[1]) << 8 | times(rgba[2]);
        }
    }
    cairo_surface_mark_dirty(surface);
}

cairo_surface_t* DecodePng(std::string_view file) {
    png_image image{};
    image.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&image, file.data(), file.size())) {
        throw base::Exception("A PNG picture can't be read: " + std::string(image.message));
    }
    image.format = PNG_FORMAT_RGBA;
    std::vector<uint8_t> pixels;
    cairo_surface_t* surface = nullptr;
    try {
        surface = Surface(image.width, image.height);
        pixels.resize(PNG_IMAGE_SIZE(image));
    } catch (...) {
        png_image_free(&image);
        if (surface) cairo_surface_destroy(surface);
        throw;
    }
    if (!png_image_finish_read(&image, nullptr, pixels.data(), 0, nullptr)) {
        cairo_surface_destroy(surface);
        throw base::Exception("A PNG picture can't be read: " + std::string(image.message));
    }
    Fill(surface, pixels.data());
    return surface;
}

struct JpegErrors {
    jpeg_error_mgr Manager;
    jmp_buf Back;
    char Message[JMSG_LENGTH_MAX];
};

/// Fills `pixels`; false with the message in `errors`. It holds nothing that a jump would skip.
bool ReadJpeg(std::string_view file, JpegErrors& errors, std::vector<uint8_t>& pixels,
              jpeg_decompress_struct& jpeg) {
    jpeg.err = jpeg_std_error(&errors.Manager);
    errors.Manager.output_message = [](j_common_ptr) {};
    errors.Manager.error_exit = [](j_common_ptr common) {
        auto* to = reinterpret_cast<JpegErrors*>(common->err);
        common->err->format_message(common, to->Message);
        longjmp(to->Back, 1);
    };
    if (setjmp(errors.Back)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const uint8_t*>(file.data()), file.size());
    jpeg_read_header(&jpeg, TRUE);
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    if (uint64_t{jpeg.output_width} * jpeg.output_height > MostPixels) {
        std::snprintf(errors.Message, sizeof errors.Message, "it is too large");
        return false;
    }
    const size_t stride = size_t{jpeg.output_width} * 4;
    pixels.resize(stride * jpeg.output_height);
    while (jpeg.output_scanline < jpeg.output_height) {
        uint8_t* row = pixels.data() + stride * jpeg.output_scanline;
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

cairo_surface_t* DecodeJpeg(std::string_view file) {
    JpegErrors errors{};
    jpeg_decompress_struct jpeg{};
    std::vector<uint8_t> pixels;
    const bool good = ReadJpeg(file, errors, pixels, jpeg);
    const uint64_t width = jpeg.output_width, height = jpeg.output_height;
    jpeg_destroy_decompress(&jpeg);
    if (!good) {
        throw base::Exception("A JPEG picture can't be read: " + std::string(errors.Message));
    }
    cairo_surface_t* surface = Surface(width, height);
    Fill(surface, pixels.data());
    return surface;
}

ImageLoader& Loader() {
    static ImageLoader loader;
    return loader;
}

/// Stands in for a picture that can't be had: it should be seen, and mended.
ImagePtr Placeholder() {
    static const ImagePtr placeholder = [] {
        const uint8_t pink[] = {255, 0, 200, 255}, dark[] = {40, 0, 40, 255};
        std::vector<uint8_t> rgba;
        for (int i = 0; i < 64; ++i) {
            const uint8_t* color = (i % 8 / 4 + i / 32) % 2 ? pink : dark;
            rgba.insert(rgba.end(), color, color + 4);
        }
        return std::make_shared<Bitmap>(8, 8, rgba.data());
    }();
    return placeholder;
}

class KeyedImage : public Image {
public:
    explicit KeyedImage(std::string key) : _key(std::move(key)) {}

    Vec2 Size() override { return Get().Size(); }
    uint64_t Version() override { return Get().Version(); }
    bool IsLive() const override { return const_cast<KeyedImage*>(this)->Get().IsLive(); }
    cairo_surface_t* Pixels(Rect& part) override { return Get().Pixels(part); }

private:
    Image& Get() {
        if (_loaded) return *_loaded;
        try {
            if (Loader()) _loaded = Loader()(_key);
            if (!_loaded) Report("there is no image \"" + _key + "\"");
        } catch (const base::Exception& e) {
            Report("the image \"" + _key + "\" can't be shown: " + e.what());
        }
        if (!_loaded) _loaded = Placeholder();
        return *_loaded;
    }

    std::string _key;
    ImagePtr _loaded;
};

}  // namespace

Bitmap::Bitmap(int width, int height, const uint8_t* rgba) : _surface(Surface(width, height)) {
    Fill(_surface, rgba);
}

Bitmap::~Bitmap() { cairo_surface_destroy(_surface); }

std::shared_ptr<Bitmap> Bitmap::Decode(std::string_view file) {
    if (file.starts_with("\x89PNG")) return std::shared_ptr<Bitmap>(new Bitmap(DecodePng(file)));
    if (file.starts_with("\xFF\xD8")) return std::shared_ptr<Bitmap>(new Bitmap(DecodeJpeg(file)));
    throw base::Exception("This is neither a PNG nor a JPEG picture");
}

Vec2 Bitmap::Size() {
    return {float(cairo_image_surface_get_width(_surface)),
            float(cairo_image_surface_get_height(_surface))};
}

cairo_surface_t* Bitmap::Pixels(Rect& part) {
    const Vec2 size = Size();
    part = {0, 0, size.X, size.Y};
    return _surface;
}

size_t Bitmap::Bytes() const {
    return size_t{4} * cairo_image_surface_get_width(_surface) *
           cairo_image_surface_get_height(_surface);
}

cairo_surface_t* Sprite::Pixels(Rect& part) {
    Rect whole;
    cairo_surface_t* pixels = _sheet->Pixels(whole);
    part = {whole.X + _part.X, whole.Y + _part.Y, _part.Width, _part.Height};
    return pixels;
}

void SetImageLoader(ImageLoader loader) { Loader() = std::move(loader); }

ImagePtr ImageByKey(std::string key) { return std::make_shared<KeyedImage>(std::move(key)); }

}  // namespace toolkit

/*
 * Converts PNG and JPEG files to RGBA pixels, writes PNG files and measures how far two pictures
 * differ. DecodeImage chooses the decoder by the first bytes, and both decoders check the size in
 * the header before they allocate pixels. Errors of either library end as a FormatError. For JPEG
 * this takes two functions: ReadJpeg is the one that an error jumps back into, while DecodeJpeg
 * owns the objects, cleans up and throws.
 */
#include "engine/graphics/Image.h"

#include <jpeglib.h>
#include <png.h>

#include <csetjmp>
#include <cstdlib>
#include <cstring>

#include "base/Exception.h"

namespace engine {
namespace {

constexpr uint32_t MaxSide = 16384;
// This limits the area separately from the sides: 16384 x 1024 is just allowed, 16384 x 1025
// isn't.
constexpr uint64_t MaxPixels = 4096 * 4096;

/// Checks the size in the header, because a small file can contain a huge picture.
bool IsTooLarge(uint32_t width, uint32_t height) {
    return width > MaxSide || height > MaxSide || uint64_t{width} * height > MaxPixels;
}

Image DecodePng(std::string_view bytes) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    if (!png_image_begin_read_from_memory(&png, bytes.data(), bytes.size())) {
        throw base::FormatError(std::string("PNG: ") + png.message);
    }
    // Makes libpng convert grey, palette and 16-bit pictures to four bytes per pixel, which is the
    // size that the Image below allocates.
    png.format = PNG_FORMAT_RGBA;
    if (IsTooLarge(png.width, png.height)) {
        // The read has begun but not finished, so libpng still holds memory. When one of its own
        // calls fails, it frees that itself.
        png_image_free(&png);
        throw base::FormatError("PNG: too large");
    }
    Image image(static_cast<int>(png.width), static_cast<int>(png.height));
    if (!png_image_finish_read(&png, nullptr, image.Pixels.data(), 0, nullptr)) {
        throw base::FormatError(std::string("PNG: ") + png.message);
    }
    return image;
}

// Deriving from the library's struct lets the error handler cast info->err back and reach the jump
// buffer and the message.
struct JpegErrors : jpeg_error_mgr {
    std::jmp_buf Return;
    char Message[JMSG_LENGTH_MAX];
};

// The library exits this function with `longjmp`, so it must not contain objects with destructors.
bool ReadJpeg(jpeg_decompress_struct& jpeg, JpegErrors& errors, std::string_view bytes,
              Image& image) {
    // Returns 0 at first and 1 when the error handler jumps back. It comes before the first
    // library call because even creating the decompressor can fail.
    if (setjmp(errors.Return)) return false;
    jpeg_create_decompress(&jpeg);
    jpeg_mem_src(&jpeg, reinterpret_cast<const unsigned char*>(bytes.data()), bytes.size());
    jpeg_read_header(&jpeg, TRUE);
    if (IsTooLarge(jpeg.image_width, jpeg.image_height)) {
        std::strcpy(errors.Message, "too large");
        return false;
    }
    // Must come after reading the header, which sets a default, and before decompression starts.
    // This libjpeg-turbo format fills alpha with 255.
    jpeg.out_color_space = JCS_EXT_RGBA;
    jpeg_start_decompress(&jpeg);
    image.Width = static_cast<int>(jpeg.output_width);
    image.Height = static_cast<int>(jpeg.output_height);
    image.Pixels.resize(static_cast<size_t>(image.Width) * image.Height * 4);
    while (jpeg.output_scanline < jpeg.output_height) {
        JSAMPROW row = image.At(0, static_cast<int>(jpeg.output_scanline));
        // Each call advances output_scanline, which ends the loop.
        jpeg_read_scanlines(&jpeg, &row, 1);
    }
    jpeg_finish_decompress(&jpeg);
    return true;
}

Image DecodeJpeg(std::string_view bytes) {
    jpeg_decompress_struct jpeg{};
    JpegErrors errors;
    jpeg.err = jpeg_std_error(&errors);
    errors.error_exit = [](j_common_ptr info) {
        auto* self = static_cast<JpegErrors*>(info->err);
        self->format_message(info, self->Message);
        std::longjmp(self->Return, 1);
    };
    // Drops warnings instead of printing them; a damaged picture that causes only warnings is
    // still decoded.
    errors.output_message = [](j_common_ptr) {};
    Image image;
    const bool read = ReadJpeg(jpeg, errors, bytes, image);
    // Runs after success and failure alike, and before the throw. The message lives in errors, so
    // it outlasts this call.
    jpeg_destroy_decompress(&jpeg);
    if (!read) throw base::FormatError(std::string("JPEG: ") + errors.Message);
    return image;
}

}  // namespace

Image DecodeImage(std::string_view bytes) {
    if (bytes.starts_with("\x89PNG")) return DecodePng(bytes);
    if (bytes.starts_with("\xFF\xD8")) return DecodeJpeg(bytes);
    throw base::FormatError("Neither a PNG nor a JPEG picture");
}

std::string EncodePng(const Image& image) {
    png_image png{};
    png.version = PNG_IMAGE_VERSION;
    png.format = PNG_FORMAT_RGBA;
    png.width = static_cast<png_uint_32>(image.Width);
    png.height = static_cast<png_uint_32>(image.Height);
    // An upper bound for the file's size. Writing replaces it with the actual size, to which the
    // string is then cut.
    png_alloc_size_t size = PNG_IMAGE_PNG_SIZE_MAX(png);
    std::string bytes(size, '\0');
    if (!png_image_write_to_memory(&png, bytes.data(), &size, 0, image.Pixels.data(), 0, nullptr)) {
        throw base::FormatError(std::string("PNG: ") + png.message);
    }
    bytes.resize(size);
    return bytes;
}

double Difference(const Image& a, const Image& b) {
    if (a.Width != b.Width || a.Height != b.Height) return 255;
    double sum = 0;
    for (size_t i = 0; i < a.Pixels.size(); ++i) {
        if (i % 4 != 3) sum += std::abs(a.Pixels[i] - b.Pixels[i]);
    }
    // Three of four bytes are colors, hence 0.75. A single pixel that differs by 30 in red alone
    // gives 30 / 3 = 10.
    return a.Pixels.empty() ? 0 : sum / (static_cast<double>(a.Pixels.size()) * 0.75);
}

}  // namespace engine

# Third-party libraries. All of them are Debian packages, listed in tools/setup/packages.txt.

find_package(Threads REQUIRED)
find_package(PkgConfig REQUIRED)
find_package(Protobuf REQUIRED)
find_package(GTest REQUIRED)
find_package(benchmark REQUIRED)

# library(<name> <pkg-config module>...) finds a library and defines the target lib::<name>.
function(library name)
    pkg_check_modules(lib_${name} REQUIRED IMPORTED_TARGET GLOBAL ${ARGN})
    add_library(lib::${name} ALIAS PkgConfig::lib_${name})
endfunction()

library(openssl openssl)
library(curl libcurl)
library(zlib zlib)
library(enet libenet)
library(icu icu-i18n icu-uc)
library(json nlohmann_json)
library(pugixml pugixml)
library(sdl sdl2 x11)
library(gl egl glesv2)
library(cairo cairo cairo-ft)
library(text freetype2 harfbuzz fribidi fontconfig)
library(images libpng libjpeg)
library(svg librsvg-2.0)
# Drop the flags that these two add, -pthread and a macro that GoogleTest defines by itself: the precompiled
# header is built without them and would be rejected.
set_target_properties(PkgConfig::lib_svg GTest::gtest PROPERTIES INTERFACE_COMPILE_OPTIONS "")
library(vorbis vorbisfile vorbis)
library(yaml yaml-cpp)
library(vpx vpx)

find_library(webm webm REQUIRED)
add_library(lib::webm INTERFACE IMPORTED GLOBAL)
target_link_libraries(lib::webm INTERFACE ${webm})

# Found without pkg-config, which takes 20 s to go through everything that grpc++ depends on.
find_library(grpcpp grpc++ REQUIRED)
find_library(grpc grpc REQUIRED)
find_library(gpr gpr REQUIRED)
find_library(absl_mutex absl_synchronization REQUIRED)
add_library(lib::grpc INTERFACE IMPORTED GLOBAL)
target_link_libraries(lib::grpc INTERFACE ${grpcpp} ${grpc} ${gpr} ${absl_mutex} protobuf::libprotobuf)

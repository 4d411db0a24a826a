# Compiler and linker settings for all targets.

add_compile_options(
    -Wall -Wextra -Wno-unused-parameter -Wno-missing-field-initializers
    -ffp-contract=off                     # results must not depend on the processor
    -gline-tables-only
    -fdebug-compilation-dir=.             # makes objects equal in all checkouts, for ccache
    -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=)
add_link_options(-fuse-ld=lld-19 -Wl,--gc-sections -Wl,--as-needed)

set(CMAKE_CXX_FLAGS_DEV "-O0")
set(CMAKE_CXX_FLAGS_RELEASE "-O2 -DNDEBUG -ffunction-sections -fdata-sections")
if(CMAKE_BUILD_TYPE STREQUAL "Dev")
    set(sanitize -fsanitize=address,undefined -fno-sanitize=null,alignment,vptr,object-size
                 -fno-sanitize-recover=undefined -fno-omit-frame-pointer)
    add_compile_options(${sanitize})
    add_link_options(-fsanitize=address,undefined)
endif()

# Thin archives refer to the object files instead of copying them.
set(CMAKE_AR llvm-ar-19)
set(CMAKE_CXX_ARCHIVE_CREATE "<CMAKE_AR> crT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_APPEND "<CMAKE_AR> qT <TARGET> <OBJECTS>")
set(CMAKE_CXX_ARCHIVE_FINISH "")

# Only two linkers at a time, so that several builds at once fit into memory.
set_property(GLOBAL PROPERTY JOB_POOLS link=2)
set(CMAKE_JOB_POOL_LINK link)

find_program(CCACHE ccache)
if(CCACHE)
    set(CMAKE_CXX_COMPILER_LAUNCHER
        env CCACHE_BASEDIR=${CMAKE_SOURCE_DIR} CCACHE_NOHASHDIR=1
        CCACHE_SLOPPINESS=pch_defines,time_macros CCACHE_PCH_EXTSUM=1 CCACHE_MAXSIZE=20G ${CCACHE})
endif()
list(PREPEND CMAKE_CXX_COMPILER_LAUNCHER bash ${CMAKE_SOURCE_DIR}/tools/setup/compile.sh)

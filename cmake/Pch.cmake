# use_pch(<target> [flags]...) compiles the target with the shared precompiled header.
#
# The header is built once per set of flags, outside the checkout and in a folder named by the hash of
# all that goes into it, so that ccache finds the same objects from every checkout.

function(use_pch target)
    get_directory_property(options COMPILE_OPTIONS)
    list(FILTER options EXCLUDE REGEX "^-ffile-prefix-map|^-W")
    string(TOUPPER ${CMAKE_BUILD_TYPE} type)
    separate_arguments(level UNIX_COMMAND "${CMAKE_CXX_FLAGS_${type}}")
    set(flags -std=c++20 ${level} ${options} ${ARGN}
        -Xclang -fno-pch-timestamp -Xclang -fpch-instantiate-templates)

    file(READ ${CMAKE_SOURCE_DIR}/cmake/Pch.h text)
    string(SHA256 hash "${text};${flags};${CMAKE_CXX_COMPILER_VERSION};${Protobuf_VERSION}")
    string(SUBSTRING ${hash} 0 16 hash)
    if(DEFINED ENV{XDG_CACHE_HOME})
        set(folder $ENV{XDG_CACHE_HOME}/trov/pch-${hash})
    else()
        set(folder $ENV{HOME}/.cache/trov/pch-${hash})
    endif()

    if(NOT EXISTS ${folder}/Pch.h.pch)
        message(STATUS "Building the precompiled header in ${folder}")
        file(MAKE_DIRECTORY ${folder})
        file(LOCK ${folder} DIRECTORY GUARD FUNCTION)
        if(NOT EXISTS ${folder}/Pch.h.pch)
            configure_file(${CMAKE_SOURCE_DIR}/cmake/Pch.h ${folder}/Pch.h COPYONLY)
            execute_process(
                COMMAND ${CMAKE_CXX_COMPILER} ${flags} -x c++-header Pch.h -o Pch.h.pch.new
                WORKING_DIRECTORY ${folder} COMMAND_ERROR_IS_FATAL ANY)
            file(RENAME ${folder}/Pch.h.pch.new ${folder}/Pch.h.pch)
        endif()
    endif()
    # Configures anew, and so builds it anew, when it has been deleted.
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${folder}/Pch.h.pch)
    target_compile_options(${target} PRIVATE ${ARGN} -Xclang -fno-pch-timestamp
        "SHELL:-include-pch ${folder}/Pch.h.pch")
endfunction()

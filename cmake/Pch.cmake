# use_pch(<target> [flag]...) compiles a target with the shared precompiled header, cmake/Pch.h, and with the
# module's own Pch.h on top of it if there is one.
#
# The shared header is compiled once per set of flags. It lies outside the checkout, in a folder named after
# the hash of everything that goes into it, so that all checkouts use the same one and share ccache's results.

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
    # The folder is cached: if a later run with another environment changed the path, everything would be
    # compiled again.
    if(DEFINED ENV{XDG_CACHE_HOME})
        set(PCH_FOLDER $ENV{XDG_CACHE_HOME}/trov CACHE PATH "Folder for precompiled headers")
    else()
        set(PCH_FOLDER $ENV{HOME}/.cache/trov CACHE PATH "Folder for precompiled headers")
    endif()
    set(folder ${PCH_FOLDER}/pch-${hash})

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
    # If the precompiled header has been deleted, configure again, which builds it again.
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${folder}/Pch.h.pch)
    set(pch ${folder}/Pch.h.pch)
    get_filename_component(module ${CMAKE_CURRENT_SOURCE_DIR} NAME)
    add_module_pch(Pch.h ${module})
    if(target STREQUAL "${module}_test")
        add_module_pch(PchTesting.h ${target})
    endif()
    target_compile_options(${target} PRIVATE ${ARGN} -Xclang -fno-pch-timestamp
        "SHELL:-include-pch ${pch}")
endfunction()

# Precompiles a header of the current module, if it exists, on top of ${pch}, and sets ${pch} to the result.
# The header can include whatever the target <like> can include.
#
# A module's precompiled header contains paths of this checkout. So that ccache can still reuse results from
# other checkouts, pchsum.sh writes a checksum of the contents beside it, which ccache compares instead.
macro(add_module_pch header like)
    if(EXISTS ${CMAKE_CURRENT_SOURCE_DIR}/${header})
        set(base ${pch})
        file(RELATIVE_PATH pch ${CMAKE_BINARY_DIR} ${CMAKE_CURRENT_BINARY_DIR}/${header}.pch)
        if(NOT TARGET ${module}_${header})
            set(includes $<TARGET_PROPERTY:${like},INCLUDE_DIRECTORIES>)
            set(libraries $<REMOVE_DUPLICATES:$<FILTER:${includes},EXCLUDE,^${CMAKE_SOURCE_DIR}/src$>>)
            cmake_path(ABSOLUTE_PATH base BASE_DIRECTORY ${CMAKE_BINARY_DIR} OUTPUT_VARIABLE needed)
            add_custom_command(
                OUTPUT ${CMAKE_BINARY_DIR}/${pch}
                COMMAND ${CMAKE_CXX_COMPILER} ${flags} -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=
                    -I${CMAKE_SOURCE_DIR}/src "-idirafter$<JOIN:${libraries},;-idirafter>"
                    -include-pch ${base} -MD -MF ${pch}.d -MT ${CMAKE_BINARY_DIR}/${pch}
                    -x c++-header ${CMAKE_CURRENT_SOURCE_DIR}/${header} -o ${pch}
                COMMAND sh ${CMAKE_SOURCE_DIR}/tools/setup/pchsum.sh ${pch} ${base}
                DEPENDS schema_headers ${needed} ${CMAKE_SOURCE_DIR}/tools/setup/pchsum.sh
                DEPFILE ${CMAKE_BINARY_DIR}/${pch}.d
                WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
                COMMENT "Precompiling ${header} of ${module}"
                COMMAND_EXPAND_LISTS VERBATIM)
            add_custom_target(${module}_${header} DEPENDS ${CMAKE_BINARY_DIR}/${pch})
        endif()
        get_target_property(sources ${target} SOURCES)
        set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${pch})
        add_dependencies(${target} ${module}_${header})  # for sources that the module adds itself
    endif()
endmacro()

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
    # It stays where it was at first, whatever the environment of a later run is: with another path
    # everything would be compiled anew.
    if(DEFINED ENV{XDG_CACHE_HOME})
        set(PCH_FOLDER $ENV{XDG_CACHE_HOME}/trov CACHE PATH "Where precompiled headers lie")
    else()
        set(PCH_FOLDER $ENV{HOME}/.cache/trov CACHE PATH "Where precompiled headers lie")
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
    # Configures anew, and so builds it anew, when it has been deleted.
    set_property(DIRECTORY APPEND PROPERTY CMAKE_CONFIGURE_DEPENDS ${folder}/Pch.h.pch)
    set(pch ${folder}/Pch.h.pch)
    get_filename_component(room ${CMAKE_CURRENT_SOURCE_DIR} NAME)
    add_room_pch(Pch.h ${room})
    if(target STREQUAL "${room}_test")
        add_room_pch(PchTesting.h ${target})
    endif()
    target_compile_options(${target} PRIVATE ${ARGN} -Xclang -fno-pch-timestamp
        "SHELL:-include-pch ${pch}")
endfunction()

# Precompiles a header of the current room, if it has that, on top of ${pch}, and makes it ${pch}. It
# finds what the libraries of <like> give. The result names this checkout's files; ccache compares the sum
# of their contents instead, which lies beside it.
macro(add_room_pch header like)
    if(EXISTS ${CMAKE_CURRENT_SOURCE_DIR}/${header})
        set(below ${pch})
        file(RELATIVE_PATH pch ${CMAKE_BINARY_DIR} ${CMAKE_CURRENT_BINARY_DIR}/${header}.pch)
        if(NOT TARGET ${room}_${header})
            set(includes $<TARGET_PROPERTY:${like},INCLUDE_DIRECTORIES>)
            set(libraries $<REMOVE_DUPLICATES:$<FILTER:${includes},EXCLUDE,^${CMAKE_SOURCE_DIR}/src$>>)
            cmake_path(ABSOLUTE_PATH below BASE_DIRECTORY ${CMAKE_BINARY_DIR} OUTPUT_VARIABLE needed)
            add_custom_command(
                OUTPUT ${CMAKE_BINARY_DIR}/${pch}
                COMMAND ${CMAKE_CXX_COMPILER} ${flags} -ffile-prefix-map=${CMAKE_SOURCE_DIR}/=
                    -I${CMAKE_SOURCE_DIR}/src "-idirafter$<JOIN:${libraries},;-idirafter>"
                    -include-pch ${below} -MD -MF ${pch}.d -MT ${CMAKE_BINARY_DIR}/${pch}
                    -x c++-header ${CMAKE_CURRENT_SOURCE_DIR}/${header} -o ${pch}
                COMMAND sh ${CMAKE_SOURCE_DIR}/tools/setup/pchsum.sh ${pch} ${below}
                DEPENDS schema_headers ${needed} ${CMAKE_SOURCE_DIR}/tools/setup/pchsum.sh
                DEPFILE ${CMAKE_BINARY_DIR}/${pch}.d
                WORKING_DIRECTORY ${CMAKE_BINARY_DIR}
                COMMENT "Precompiling ${header} of ${room}"
                COMMAND_EXPAND_LISTS VERBATIM)
            add_custom_target(${room}_${header} DEPENDS ${CMAKE_BINARY_DIR}/${pch})
        endif()
        get_target_property(sources ${target} SOURCES)
        set_source_files_properties(${sources} PROPERTIES OBJECT_DEPENDS ${CMAKE_BINARY_DIR}/${pch})
        add_dependencies(${target} ${room}_${header})  # for sources that the room adds itself
    endif()
endmacro()

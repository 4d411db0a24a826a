# in_batches(<list variable>) replaces the source files in the list by generated files that include several
# of them each. That is faster, because most of the time to compile a file goes into its headers, and the
# files of a batch share them. (CMake's own UNITY_BUILD writes absolute paths, so ccache could not reuse
# results from other checkouts.) <list variable>_singles then has the original files.

function(in_batches list)
    set(single ${${list}})
    set(${list}_singles ${single} PARENT_SCOPE)
    if(NOT single)
        return()
    endif()
    set(batches "")
    foreach(source ${single})
        get_source_file_property(definitions ${source} COMPILE_DEFINITIONS)
        get_source_file_property(alone ${source} SKIP_UNITY_BUILD_INCLUSION)
        if(definitions OR alone)
            list(REMOVE_ITEM single ${source})
            list(APPEND batches ${source})
        endif()
    endforeach()
    list(TRANSFORM single REPLACE "^${CMAKE_SOURCE_DIR}/src/" "")
    execute_process(COMMAND awk -f ${CMAKE_SOURCE_DIR}/tools/setup/batches.awk ${single}
        WORKING_DIRECTORY ${CMAKE_SOURCE_DIR}/src OUTPUT_VARIABLE lines COMMAND_ERROR_IS_FATAL ANY)
    string(REGEX MATCHALL "[^\n]+" lines "${lines}")
    foreach(line ${lines})
        string(REGEX REPLACE "([^ ]+) ?" "#include \"\\1\"\n" text "${line}")
        string(REGEX REPLACE "\\.cpp.*" ".batch.cpp" name "${line}")
        string(REPLACE / _ name ${name})
        file(CONFIGURE OUTPUT ${name} CONTENT "${text}" @ONLY)
        list(APPEND batches ${CMAKE_CURRENT_BINARY_DIR}/${name})
    endforeach()
    set(${list} ${batches} PARENT_SCOPE)
endfunction()

# name_singles(<target> <source>...) has compile_commands.json, which editors and clang-tidy read, name the
# sources instead of the target's batches. Nobody builds the library that this takes.
function(name_singles target)
    if(NOT CMAKE_BUILD_TYPE STREQUAL "Dev")
        return()
    endif()
    add_library(${target}_singles OBJECT EXCLUDE_FROM_ALL ${ARGN})
    foreach(property LINK_LIBRARIES INCLUDE_DIRECTORIES COMPILE_OPTIONS)
        get_target_property(value ${target} ${property})
        if(value)
            set_target_properties(${target}_singles PROPERTIES ${property} "${value}")
        endif()
    endforeach()
    set_target_properties(${target} PROPERTIES EXPORT_COMPILE_COMMANDS OFF)
endfunction()

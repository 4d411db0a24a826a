# add_module(<room> DEPENDS <targets>...) makes a room out of the sources below the current folder:
# the library <room>, <room>_test out of *Test.cpp and <room>_bench out of *Bench.cpp. Both stand on
# <room>_testing, the helpers for tests of this room and of those that depend on it: *Testing.cpp and
# what lies in folders named "testing".
# FOLDERS are the room's folders from the ground up; none may include what stands above it.
# TEST_DEPENDS are targets that only the tests and their helpers need.
# TEST_SHARDS says into how many parts, run side by side, long tests are divided.
# PROGRAM makes an executable instead of a library; OPTIMISED keeps -O1 in unoptimised builds.

include(Batches)
include(Pch)

function(add_module name)
    cmake_parse_arguments(arg "PROGRAM;OPTIMISED" "TEST_SHARDS" "FOLDERS;DEPENDS;TEST_DEPENDS" ${ARGN})
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
    set(helpers ${sources})
    list(FILTER helpers INCLUDE REGEX "(Testing|/testing/[^/]+)\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "(Testing|/testing/[^/]+)\\.cpp$")
    set(tests ${sources})
    set(benches ${sources})
    list(FILTER tests INCLUDE REGEX "Test\\.cpp$")
    list(FILTER benches INCLUDE REGEX "Bench\\.cpp$")
    list(FILTER sources EXCLUDE REGEX "(Test|Bench)\\.cpp$")

    in_batches(sources)
    in_batches(tests)
    in_batches(helpers)

    set(level "")
    if(arg_OPTIMISED AND CMAKE_BUILD_TYPE STREQUAL "Dev")
        set(level -O1)
    endif()

    if(arg_PROGRAM)
        add_executable(${name} ${sources})
        target_link_libraries(${name} PRIVATE ${arg_DEPENDS})
    elseif(sources)
        add_library(${name} STATIC ${sources})
        target_link_libraries(${name} PUBLIC ${arg_DEPENDS})
    else()
        add_library(${name} INTERFACE)
        target_link_libraries(${name} INTERFACE ${arg_DEPENDS})
    endif()
    if(sources)
        target_include_directories(${name} PUBLIC ${CMAKE_SOURCE_DIR}/src)
        use_pch(${name} ${level})
    endif()

    set(checked ${CMAKE_CURRENT_BINARY_DIR}/floors)
    add_custom_command(
        OUTPUT ${checked}
        COMMAND sh ${CMAKE_SOURCE_DIR}/tools/setup/floors.sh ${CMAKE_CURRENT_SOURCE_DIR} ${checked}
            ${arg_FOLDERS}
        DEPENDS ${CMAKE_SOURCE_DIR}/tools/setup/floors.sh
        DEPFILE ${checked}.d
        COMMENT "Checking the floors of ${name}"
        VERBATIM)
    add_custom_target(${name}_floors DEPENDS ${checked})
    add_dependencies(${name} ${name}_floors)

    set(below ${arg_DEPENDS})
    list(TRANSFORM below REPLACE "(.+)" "$<TARGET_NAME_IF_EXISTS:\\1_testing>")
    if(helpers)
        add_library(${name}_testing STATIC EXCLUDE_FROM_ALL ${helpers})
        target_link_libraries(${name}_testing PUBLIC
            ${name} ${below} ${arg_TEST_DEPENDS} GTest::gtest)
        use_pch(${name}_testing ${level})
    elseif(NOT arg_PROGRAM)
        add_library(${name}_testing INTERFACE)
        target_link_libraries(${name}_testing INTERFACE ${name} ${below} ${arg_TEST_DEPENDS})
    endif()

    if(tests AND CMAKE_BUILD_TYPE STREQUAL "Dev")
        add_executable(${name}_test ${tests} ${CMAKE_SOURCE_DIR}/tools/testing/TestMain.cpp)
        target_link_libraries(${name}_test PRIVATE
            ${name}_testing ${arg_DEPENDS} base GTest::gtest)
        target_include_directories(${name}_test PRIVATE ${CMAKE_SOURCE_DIR}/src)
        use_pch(${name}_test ${level})
        if(arg_TEST_SHARDS)
            foreach(shard RANGE 1 ${arg_TEST_SHARDS})
                math(EXPR index "${shard} - 1")
                add_test(NAME ${name}-${shard} COMMAND ${name}_test WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
                set_tests_properties(${name}-${shard} PROPERTIES TIMEOUT 1800 ENVIRONMENT
                    "GTEST_TOTAL_SHARDS=${arg_TEST_SHARDS};GTEST_SHARD_INDEX=${index}")
            endforeach()
        else()
            add_test(NAME ${name} COMMAND ${name}_test WORKING_DIRECTORY ${CMAKE_SOURCE_DIR})
            set_tests_properties(${name} PROPERTIES TIMEOUT 1800)
        endif()
    endif()
    if(benches AND CMAKE_BUILD_TYPE STREQUAL "Release")
        add_executable(${name}_bench ${benches} ${CMAKE_SOURCE_DIR}/tools/testing/BenchMain.cpp)
        target_link_libraries(${name}_bench PRIVATE
            ${name}_testing ${arg_DEPENDS} base benchmark::benchmark)
        target_include_directories(${name}_bench PRIVATE ${CMAKE_SOURCE_DIR}/src)
        use_pch(${name}_bench ${level})
        set_property(GLOBAL APPEND PROPERTY BENCHES $<TARGET_FILE:${name}_bench>)
    endif()
endfunction()

# Gives a program all messages of the schema, any of which config data may name.
function(link_whole_schema name)
    if(TARGET ${name})
        target_link_options(${name} PRIVATE
            -Wl,--whole-archive $<TARGET_FILE:schema> -Wl,--no-whole-archive)
    endif()
endfunction()

# add_module(<name> [FOLDERS <folder>...] [DEPENDS <target>...] ...) creates the targets of a module from
# the sources in the current folder and below:
#
#   <name>          the library
#   <name>_test     the test program: *Test.cpp
#   <name>_bench    the benchmarks: *Bench.cpp
#   <name>_testing  helpers for tests and benchmarks: *Testing.cpp and all files in folders named
#                   "testing". The tests of modules that depend on this one can use them, too.
#
# Options:
#   FOLDERS       the module's folders as layers, lowest first. A file may only include headers of its own
#                 layer and lower ones; tools/setup/layers.sh checks this.
#   DEPENDS       the targets that the module needs
#   TEST_DEPENDS  targets that only its tests and their helpers need
#   TEST_SHARDS   how many processes share the tests, for modules whose tests take long
#   PROGRAM       creates an executable instead of a library
#   OPTIMIZED     compiles with -O1 in the unoptimized build, for code that would slow down many tests

include(Batches)
include(Pch)

function(add_module name)
    cmake_parse_arguments(arg "PROGRAM;OPTIMIZED" "TEST_SHARDS" "FOLDERS;DEPENDS;TEST_DEPENDS" ${ARGN})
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
    if(arg_OPTIMIZED AND CMAKE_BUILD_TYPE STREQUAL "Dev")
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
        name_singles(${name} ${sources_singles})
    endif()

    set(checked ${CMAKE_CURRENT_BINARY_DIR}/layers)
    add_custom_command(
        OUTPUT ${checked}
        COMMAND sh ${CMAKE_SOURCE_DIR}/tools/setup/layers.sh ${CMAKE_CURRENT_SOURCE_DIR} ${checked}
            ${arg_FOLDERS}
        DEPENDS ${CMAKE_SOURCE_DIR}/tools/setup/layers.sh
        DEPFILE ${checked}.d
        COMMENT "Checking the layers of ${name}"
        VERBATIM)
    add_custom_target(${name}_layers DEPENDS ${checked})
    add_dependencies(${name} ${name}_layers)

    set(inherited ${arg_DEPENDS})  # the test helpers of the modules that this one depends on
    list(TRANSFORM inherited REPLACE "(.+)" "$<TARGET_NAME_IF_EXISTS:\\1_testing>")
    if(helpers)
        add_library(${name}_testing STATIC EXCLUDE_FROM_ALL ${helpers})
        target_link_libraries(${name}_testing PUBLIC
            ${name} ${inherited} ${arg_TEST_DEPENDS} GTest::gtest)
        use_pch(${name}_testing ${level})
        name_singles(${name}_testing ${helpers_singles})
    elseif(NOT arg_PROGRAM)
        add_library(${name}_testing INTERFACE)
        target_link_libraries(${name}_testing INTERFACE ${name} ${inherited} ${arg_TEST_DEPENDS})
    endif()

    if(tests AND CMAKE_BUILD_TYPE STREQUAL "Dev")
        add_executable(${name}_test ${tests} ${CMAKE_SOURCE_DIR}/tools/testing/TestMain.cpp)
        target_link_libraries(${name}_test PRIVATE
            ${name}_testing ${arg_DEPENDS} base GTest::gtest)
        target_include_directories(${name}_test PRIVATE ${CMAKE_SOURCE_DIR}/src)
        use_pch(${name}_test ${level})
        name_singles(${name}_test ${tests_singles})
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

# Links every message of the schema into a program, because config data can name any of them at run time.
function(link_whole_schema name)
    if(TARGET ${name})
        target_link_options(${name} PRIVATE
            -Wl,--whole-archive $<TARGET_FILE:schema> -Wl,--no-whole-archive)
    endif()
endfunction()

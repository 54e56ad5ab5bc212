# How the folders of src/ become libraries, tests and benchmarks.

# Precompiles headers once for all targets that reuse them: <name> for libraries, and <name>_with_gtest for tests.
function(add_precompiled_headers name)
  list(TRANSFORM ARGN PREPEND ${PROJECT_SOURCE_DIR}/cmake/)
  file(CONFIGURE OUTPUT empty.cpp CONTENT "")
  add_library(${name} OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
  target_include_directories(${name} PRIVATE src)
  target_link_libraries(${name} PRIVATE fmt::fmt)
  target_precompile_headers(${name} PRIVATE ${ARGN})
  if(TESTS)
    add_library(${name}_with_gtest OBJECT ${PROJECT_BINARY_DIR}/empty.cpp)
    target_include_directories(${name}_with_gtest PRIVATE src)
    target_link_libraries(${name}_with_gtest PRIVATE fmt::fmt GTest::gtest)
    target_precompile_headers(${name}_with_gtest PRIVATE ${ARGN} <gtest/gtest.h>)
  endif()
endfunction()

add_precompiled_headers(common_headers common_headers.h)
add_precompiled_headers(game_headers common_headers.h game_headers.h)

# The precompiled headers that the functions below give to their targets.
set(precompiled common_headers)

# Makes the program <name>_tests. Each test in it is a CTest entry of its own, so that they run in parallel.
function(add_tests name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;USES")
  add_executable(${name}_tests ${arg_SOURCES})
  target_link_libraries(${name}_tests PRIVATE ${arg_USES} GTest::gtest GTest::gtest_main)
  target_precompile_headers(${name}_tests REUSE_FROM ${precompiled}_with_gtest)
  gtest_discover_tests(${name}_tests TEST_PREFIX ${name}. WORKING_DIRECTORY ${PROJECT_SOURCE_DIR}
    NO_PRETTY_VALUES DISCOVERY_MODE PRE_TEST DISCOVERY_TIMEOUT 60)
endfunction()

# Makes the program <name>_bench, which only the target "benches" builds.
function(add_benches name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "" "" "SOURCES;USES")
  add_executable(${name}_bench EXCLUDE_FROM_ALL ${arg_SOURCES})
  target_link_libraries(${name}_bench PRIVATE ${arg_USES} benchmark::benchmark benchmark::benchmark_main)
  target_precompile_headers(${name}_bench REUSE_FROM ${precompiled})
  add_dependencies(benches ${name}_bench)
endfunction()

# A layer is a folder of src/ and one library. It links only what USES names, so the linker keeps the order.
# Its *_test.cpp files make <name>_tests and its *_bench.cpp files <name>_bench.
function(add_layer name)
  cmake_parse_arguments(PARSE_ARGV 1 arg "WITHOUT_SUBFOLDERS" "FOLDER" "USES")
  if(NOT arg_FOLDER)
    set(arg_FOLDER ${name})
  endif()
  if(arg_WITHOUT_SUBFOLDERS)
    file(GLOB sources CONFIGURE_DEPENDS src/${arg_FOLDER}/*.cpp)
  else()
    file(GLOB_RECURSE sources CONFIGURE_DEPENDS src/${arg_FOLDER}/*.cpp)
  endif()
  list(FILTER sources EXCLUDE REGEX "_play_(test|bench)\\.cpp$")
  set(tests ${sources})
  set(benches ${sources})
  list(FILTER tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER benches INCLUDE REGEX "_bench\\.cpp$")
  list(FILTER sources EXCLUDE REGEX "_(test|bench)\\.cpp$")

  if(sources)
    add_library(${name} STATIC ${sources})
    target_include_directories(${name} PUBLIC src)
    target_link_libraries(${name} PUBLIC fmt::fmt ${arg_USES})
    target_precompile_headers(${name} REUSE_FROM ${precompiled})
  else()
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${arg_USES})
  endif()

  if(TESTS AND tests)
    add_tests(${name} SOURCES ${tests} USES ${name})
  endif()
  if(TESTS AND benches)
    add_benches(${name} SOURCES ${benches} USES ${name})
  endif()
endfunction()

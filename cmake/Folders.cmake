# Every source folder is one library; its sources are all *.cpp of the folder, its tests all *_test.cpp,
# its benchmarks all *_benchmark.cpp.

# folder_sources(OUT) lists the product sources of the current folder.
function(folder_sources out)
  file(GLOB sources CONFIGURE_DEPENDS *.cpp)
  list(FILTER sources EXCLUDE REGEX "_(test|benchmark)\\.cpp$")
  set(${out} ${sources} PARENT_SCOPE)
endfunction()

# installed_data(): a target that puts what lies in data/ beside modules and tests, where the system looks for
# it. They depend on it.
function(installed_data)
  file(GLOB_RECURSE files CONFIGURE_DEPENDS RELATIVE ${CMAKE_SOURCE_DIR}/data ${CMAKE_SOURCE_DIR}/data/*)
  foreach(file IN LISTS files)
    set(copy ${CMAKE_RUNTIME_OUTPUT_DIRECTORY}/${file})
    add_custom_command(OUTPUT ${copy}
      COMMAND ${CMAKE_COMMAND} -E copy ${CMAKE_SOURCE_DIR}/data/${file} ${copy}
      DEPENDS ${CMAKE_SOURCE_DIR}/data/${file} VERBATIM)
    list(APPEND copies ${copy})
  endforeach()
  add_custom_target(installed_data ALL DEPENDS ${copies})
endfunction()

# shared_folder(NAME LIBRARIES...): a library that exists once in a process and exports what it defines.
function(shared_folder name)
  folder_sources(sources)
  add_library(${name} SHARED ${sources})
  target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

# static_folder(NAME LIBRARIES...): a library that is compiled into every module that uses it, hidden there. A
# folder of headers alone passes on its libraries.
function(static_folder name)
  folder_sources(sources)
  if(NOT sources)
    add_library(${name} INTERFACE)
    target_link_libraries(${name} INTERFACE ${ARGN})
    return()
  endif()
  add_library(${name} STATIC ${sources})
  set_target_properties(${name} PROPERTIES CXX_VISIBILITY_PRESET hidden VISIBILITY_INLINES_HIDDEN ON)
  target_link_libraries(${name} PUBLIC ${ARGN})
endfunction()

# Modules export their four COM entry points only. Without -z defs one links that lacks a function; the
# sanitizers need it to.
set(module_link_options -Wl,--version-script=${CMAKE_SOURCE_DIR}/cmake/ComModule.map)
if(NOT CMAKE_CXX_FLAGS MATCHES sanitize)
  list(APPEND module_link_options -Wl,-z,defs)
endif()

# com_module(NAME LIBRARIES...): NAME.so.
function(com_module name)
  folder_sources(sources)
  add_library(${name} MODULE ${sources})
  set_target_properties(${name} PROPERTIES PREFIX "" CXX_VISIBILITY_PRESET hidden VISIBILITY_INLINES_HIDDEN ON)
  target_link_libraries(${name} PRIVATE ${ARGN})
  target_link_options(${name} PRIVATE ${module_link_options})
  add_dependencies(${name} installed_data)
endfunction()

add_library(test_main STATIC cmake/TestMain.cpp)
target_link_libraries(test_main PUBLIC GTest::gmock)

# folder_tests(LABEL LIBRARIES...): one test program of all the folder's tests, with the folder's CTest label.
# SOURCE_FOLDER is where they find the files of data/ and the like.
function(folder_tests label)
  file(GLOB tests CONFIGURE_DEPENDS *_test.cpp)
  if(NOT tests)
    return()
  endif()
  add_executable(${label}_test ${tests})
  target_link_libraries(${label}_test PRIVATE ${ARGN} test_main GTest::gmock)
  target_compile_definitions(${label}_test PRIVATE SOURCE_FOLDER="${CMAKE_SOURCE_DIR}")
  add_dependencies(${label}_test installed_data)
  gtest_discover_tests(${label}_test
    DISCOVERY_MODE PRE_TEST
    NO_PRETTY_VALUES  # of parameters: an address is none
    PROPERTIES LABELS ${label} TIMEOUT 300)
endfunction()

# folder_benchmarks(NAME LIBRARIES...): NAME_benchmark, built where Google Benchmark is installed.
function(folder_benchmarks name)
  file(GLOB benchmarks CONFIGURE_DEPENDS *_benchmark.cpp)
  find_package(benchmark QUIET)
  if(benchmarks AND benchmark_FOUND)
    add_executable(${name}_benchmark ${benchmarks})
    target_link_libraries(${name}_benchmark PRIVATE ${ARGN} benchmark::benchmark_main)
  endif()
endfunction()

# A folder's sources are found by their names: name_test.cpp is a test, main.cpp a program, all else
# belongs to the folder's library. A new file needs no line here.

# Seconds. It is there to end a test that hangs: the longest test stays below it
# on a machine that has ten times too much to do.
set(TEST_TIME_LIMIT 1200)

function(folder_sources sources tests)
  file(GLOB all CONFIGURE_DEPENDS ${CMAKE_CURRENT_SOURCE_DIR}/*.cpp)
  set(found_tests ${all})
  list(FILTER found_tests INCLUDE REGEX "_test\\.cpp$")
  list(FILTER all EXCLUDE REGEX "(_test|/main)\\.cpp$")
  set(${sources} ${all} PARENT_SCOPE)
  set(${tests} ${found_tests} PARENT_SCOPE)
endfunction()

# add_folder_test(name SOURCES ... LIBRARIES ...): one test program, each of its tests known to ctest.
function(add_folder_test name)
  cmake_parse_arguments(arg "" "" "SOURCES;LIBRARIES" ${ARGN})
  if(NOT arg_SOURCES)
    return()
  endif()
  add_executable(${name} ${arg_SOURCES})
  target_link_libraries(${name} PRIVATE ${arg_LIBRARIES} GTest::gmock GTest::gtest_main)
  gtest_discover_tests(${name} DISCOVERY_MODE PRE_TEST NO_PRETTY_VALUES PROPERTIES TIMEOUT ${TEST_TIME_LIMIT})
endfunction()

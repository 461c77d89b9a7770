# Fails when a file includes a folder above its own. ORDER names the folders of mcdu/ from the lowest, between commas;
# the platform and the libraries stand below them all.
cmake_minimum_required(VERSION 3.25)
string(REPLACE "," ";" order ${ORDER})

file(GLOB_RECURSE files RELATIVE ${ROOT} ${ROOT}/mcdu/*.h ${ROOT}/mcdu/*.cpp ${ROOT}/platform/*.h ${ROOT}/platform/*.cpp
  ${ROOT}/cdu/*.h ${ROOT}/cdu/*.cpp ${ROOT}/dravlink/*.h ${ROOT}/dravlink/*.cpp)
if(NOT files)
  message(FATAL_ERROR "no sources in ${ROOT}")
endif()

foreach(file ${files})
  set(own -1)
  if(file MATCHES "^mcdu/([a-z_]+)/")
    list(FIND order ${CMAKE_MATCH_1} own)
    if(own EQUAL -1)
      message(SEND_ERROR "${file}: its folder has no place in mcdu/CMakeLists.txt")
    endif()
  endif()
  file(STRINGS ${ROOT}/${file} includes REGEX "^#include \"(mcdu|\\.\\.)/")
  foreach(include ${includes})
    string(REGEX MATCH "\"mcdu/([a-z_]+)/" found ${include})
    list(FIND order "${CMAKE_MATCH_1}" other)
    if(other EQUAL -1 OR other GREATER own)
      message(SEND_ERROR "${file}: ${include} does not point down")
    endif()
  endforeach()
endforeach()

# A room is a folder of headers and sources, with its subfolders. It is compiled once, as an object library, and sees only
# the rooms it names and those that they stand on: whoever includes upwards fails to compile. A folder without either is no
# room yet.

# vex_room(host/system USES host/mathematics …)
function(vex_room folder)
  cmake_parse_arguments(ROOM "" "" "USES" ${ARGN})
  string(REPLACE "/" "_" room ${folder})
  set_property(GLOBAL APPEND PROPERTY VEX_FOLDERS ${folder})
  file(GLOB_RECURSE sources CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.cpp)
  file(GLOB_RECURSE headers CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/*.h)
  if(NOT sources AND NOT headers)
    return()
  endif()
  if(NOT sources)   # others include from it already
    set(sources ${CMAKE_SOURCE_DIR}/cmake/precompiled/unit.cpp)
  endif()
  add_library(${room} OBJECT ${sources})
  list(TRANSFORM headers REPLACE "/[^/]+$" "")
  list(REMOVE_DUPLICATES headers)   # their folders
  target_include_directories(${room} PUBLIC ${headers})
  if(folder IN_LIST VEX_KERNEL_ROOMS)
    target_include_directories(${room} SYSTEM PRIVATE ${OpenCASCADE_INCLUDE_DIR})
    target_precompile_headers(${room} REUSE_FROM precompiled_kernel)
  else()
    target_precompile_headers(${room} REUSE_FROM precompiled_plain)
  endif()
  set(below ${room})
  foreach(used IN LISTS ROOM_USES)
    string(REPLACE "/" "_" used ${used})
    if(TARGET ${used})
      target_link_libraries(${room} PUBLIC ${used})
      get_target_property(its_below ${used} VEX_BELOW)
      list(APPEND below ${its_below})
    endif()
  endforeach()
  list(REMOVE_DUPLICATES below)
  set_target_properties(${room} PROPERTIES VEX_BELOW "${below}")   # itself and all it stands on
  string(REGEX MATCH "^[a-z]+" wing ${folder})
  set_property(GLOBAL APPEND PROPERTY VEX_ROOMS_${wing} ${room})
endfunction()

# vex_add_rooms(target room …): the objects of these rooms become part of the target, which may include what they may.
function(vex_add_rooms target)
  foreach(room IN LISTS ARGN)
    target_sources(${target} PRIVATE $<TARGET_OBJECTS:${room}>)
    target_include_directories(${target} PUBLIC $<BUILD_INTERFACE:$<TARGET_PROPERTY:${room},INTERFACE_INCLUDE_DIRECTORIES>>)
  endforeach()
endfunction()

# vex_catalogues(folder [target]): every resources/NAME.msg below the folder becomes the message catalogue NAME, defined by
# the folder's room or by the target named.
function(vex_catalogues folder)
  string(REPLACE "/" "_" room ${folder})
  if(ARGC GREATER 1)
    set(room ${ARGV1})
  endif()
  file(GLOB catalogues CONFIGURE_DEPENDS ${CMAKE_SOURCE_DIR}/${folder}/resources/*.msg)
  if(NOT catalogues OR NOT TARGET ${room})
    return()
  endif()
  set(generated ${CMAKE_BINARY_DIR}/catalogues/${room}.cpp)
  add_custom_command(OUTPUT ${generated}
    COMMAND ${CMAKE_COMMAND} "-DOUT=${generated}" "-DFILES=${catalogues}" -P ${CMAKE_SOURCE_DIR}/cmake/EmbedCatalogues.cmake
    DEPENDS ${catalogues} ${CMAKE_SOURCE_DIR}/cmake/EmbedCatalogues.cmake VERBATIM)
  # By itself it waits for nothing; as a part of the room alone it would wait until all rooms below are built.
  add_custom_target(${room}_catalogues DEPENDS ${generated})
  target_sources(${room} PRIVATE ${generated})
endfunction()

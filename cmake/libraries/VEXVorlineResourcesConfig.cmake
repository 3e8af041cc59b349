include(${CMAKE_CURRENT_LIST_DIR}/VEXVorlineResourcesTargets.cmake)

# Installs the project of BUILD into a folder of WORK, builds the user's project against it with FLAGS and runs its
# programs.
function(run)
  execute_process(COMMAND ${ARGN} RESULT_VARIABLE result OUTPUT_VARIABLE out ERROR_VARIABLE out)
  if(NOT result EQUAL 0)
    list(JOIN ARGN " " command)
    message(FATAL_ERROR "${command}\n${out}")
  endif()
endfunction()

set(prefix ${WORK}/installed)
file(REMOVE_RECURSE ${prefix} ${WORK}/settings)   # what the user has built stays and is brought up to date
run(${CMAKE_COMMAND} --install ${BUILD} --prefix ${prefix})
set(ENV{CMAKE_CXX_COMPILER_LAUNCHER} "${LAUNCHER}")
run(${CMAKE_COMMAND} -S ${CMAKE_CURRENT_LIST_DIR}/user -B ${WORK}/user -G ${GENERATOR} -DCMAKE_PREFIX_PATH=${prefix}
    -DCMAKE_CXX_COMPILER=${COMPILER} "-DCMAKE_CXX_FLAGS=${FLAGS}")
run(${CMAKE_COMMAND} --build ${WORK}/user)

file(MAKE_DIRECTORY ${WORK}/settings)
set(ENV{VEXSettingPath} ${WORK}/settings)
run(${WORK}/user/linked write)
run(${WORK}/user/linked read)
run(${WORK}/user/first_point)
run(${WORK}/user/analysis)
run(${WORK}/user/reloading ${WORK}/user/libFirst.so ${WORK}/user/libSecond.so)

file(GLOB_RECURSE library ${prefix}/*/libVEXVorlineResources.so)
execute_process(COMMAND ${WORK}/user/linked bindings OUTPUT_FILE ${WORK}/bindings COMMAND_ERROR_IS_FATAL ANY)
execute_process(COMMAND ${WORK}/user/loading ${library} INPUT_FILE ${WORK}/bindings COMMAND_ERROR_IS_FATAL ANY)

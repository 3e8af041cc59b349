# Prints the rows that the benchmarks wrote into TABLE.
file(READ ${TABLE} rows)
execute_process(COMMAND ${CMAKE_COMMAND} -E echo
  "\npath                                                                   ours      other          limit\n${rows}")
if(rows MATCHES "MISSED|WRONG")
  message(FATAL_ERROR "A limit was not kept, or an answer was wrong.")
endif()

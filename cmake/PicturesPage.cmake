# Writes FOLDER/index.html, which shows the pictures there with the sentences of LIST below them. Fails when a picture
# has no sentence, or a sentence no picture.
cmake_minimum_required(VERSION 3.25)
file(STRINGS ${LIST} lines REGEX "^[^#]")
file(GLOB without_sentence RELATIVE ${FOLDER} ${FOLDER}/*.svg)
set(body "")
set(without_picture "")
foreach(line IN LISTS lines)
  if(NOT line MATCHES "^([a-z0-9_]+): (.*)$")
    string(APPEND body "<h2>${line}</h2>\n")
    continue()
  endif()
  set(picture ${CMAKE_MATCH_1}.svg)
  string(APPEND body "<figure><img src=\"${picture}\" alt=\"\"><figcaption>${CMAKE_MATCH_2}</figcaption></figure>\n")
  if(NOT picture IN_LIST without_sentence)
    list(APPEND without_picture ${picture})
  endif()
  list(REMOVE_ITEM without_sentence ${picture})
endforeach()
file(WRITE ${FOLDER}/index.html "<!DOCTYPE html>
<html lang=\"en\"><head><meta charset=\"utf-8\"><title>VEXVorlineResources</title>
<style>body{font:16px sans-serif;max-width:60em;margin:2em auto}figure{margin:1em 0 2em}img{max-width:100%}</style></head>
<body><h1>VEXVorlineResources</h1>
${body}</body></html>
")
if(without_sentence OR without_picture)
  message(FATAL_ERROR "Without a sentence in ${LIST}: ${without_sentence}\nWithout a picture: ${without_picture}")
endif()

# Writes OUT, a source that defines one message catalogue for each of FILES when the library is loaded. Texts go in byte
# by byte, so nothing that stands in them can mean something to the compiler.
set(source "#include \"VEXMsgCatalog.h\"\n\nstatic const bool defined = [] {\n")
foreach(file IN LISTS FILES)
  get_filename_component(name ${file} NAME_WLE)
  file(READ ${file} content HEX)
  string(REGEX REPLACE "(..)" "\\\\x\\1" content "${content}")
  string(APPEND source "  VEXMsgCatalog::Define(\"${name}\", \"${content}\");\n")
endforeach()
string(APPEND source "  return true;\n}();\n")
file(WRITE ${OUT} "${source}")

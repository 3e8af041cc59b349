# Writes OUT, a source that defines one message catalogue for each of FILES when the library is loaded.
set(source "#include \"VEXMsgCatalog.h\"\n\nstatic const bool defined = [] {\n")
foreach(file IN LISTS FILES)
  get_filename_component(name ${file} NAME_WE)
  file(READ ${file} content)
  string(APPEND source "  VEXMsgCatalog::Define(\"${name}\", R\"catalogue(${content})catalogue\");\n")
endforeach()
string(APPEND source "  return true;\n}();\n")
file(WRITE ${OUT} "${source}")

# add_module(NAME FILES…) builds a module: the shared library NAME.mox, with its version data. FILES are its sources,
# and the ".strings" files with its strings.
set(VYRE_BUILD_TAG "local" CACHE STRING "Names the build in the modules' version data")

function(add_module name)
  add_library(${name} SHARED ${ARGN} ${CMAKE_CURRENT_FUNCTION_LIST_DIR}/ModuleVersion.cpp)
  set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX ".mox")
  target_compile_definitions(${name} PRIVATE VYRE_MODULE_NAME="${name}" VYRE_MODULE_VERSION="${PROJECT_VERSION}"
                                             VYRE_BUILD_TAG="${VYRE_BUILD_TAG}")
  target_link_libraries(${name} PUBLIC platform)
  # Copy the files with strings next to the module, which is where it looks for them.
  set(texts ${ARGN})
  list(FILTER texts INCLUDE REGEX "\\.strings$")
  set(folders ${CMAKE_LIBRARY_OUTPUT_DIRECTORY} ${CMAKE_CURRENT_BINARY_DIR})
  list(GET folders 0 folder)
  foreach(table ${texts})
    get_filename_component(file ${table} NAME)
    configure_file(${table} ${folder}/${file} COPYONLY)
  endforeach()
  # Precompiled headers only work with the same compiler options, and another project may use different ones.
  if(PROJECT_NAME STREQUAL VyrevBase)
    target_precompile_headers(${name} REUSE_FROM platform)
  endif()
endfunction()

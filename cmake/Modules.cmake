# A module: one shared library "….mox" that carries its version data. A release build passes its tag.
set(VYRE_BUILD_TAG "local" CACHE STRING "Names the build in the modules' version data")

function(add_module name)
  add_library(${name} SHARED ${ARGN} ${CMAKE_CURRENT_FUNCTION_LIST_DIR}/ModuleVersion.cpp)
  set_target_properties(${name} PROPERTIES PREFIX "" SUFFIX ".mox")
  target_compile_definitions(${name} PRIVATE VYRE_MODULE_NAME="${name}" VYRE_MODULE_VERSION="${PROJECT_VERSION}"
                                             VYRE_BUILD_TAG="${VYRE_BUILD_TAG}")
  target_link_libraries(${name} PUBLIC platform)
  # Texts are looked for beside the module.
  set(texts ${ARGN})
  list(FILTER texts INCLUDE REGEX "\\.strings$")
  set(folders ${CMAKE_LIBRARY_OUTPUT_DIRECTORY} ${CMAKE_CURRENT_BINARY_DIR})
  list(GET folders 0 folder)
  foreach(table ${texts})
    get_filename_component(file ${table} NAME)
    configure_file(${table} ${folder}/${file} COPYONLY)
  endforeach()
  # Another project may compile with other options, for which they wouldn't do.
  if(PROJECT_NAME STREQUAL VyrevBase)
    target_precompile_headers(${name} REUSE_FROM platform)
  endif()
endfunction()

# The parser of attribute expressions is made from its grammar.
set(grammar_folder ${PROJECT_BINARY_DIR}/grammar)
file(MAKE_DIRECTORY ${grammar_folder})
set(grammar ${grammar_folder}/ExpressionGrammar.cpp ${grammar_folder}/ExpressionGrammar.h)
# Bison calls its stack's constructor noexcept, though it takes memory: the program would end where that is short.
add_custom_command(OUTPUT ${grammar}
  COMMAND ${BISON_EXECUTABLE} -Wall -Werror --header=${grammar_folder}/ExpressionGrammar.h
          --output=${grammar_folder}/ExpressionGrammar.cpp ${PROJECT_SOURCE_DIR}/Src/expressions/ExpressionGrammar.y
  COMMAND sed -i "s/stack (size_type n = 200) YY_NOEXCEPT/stack (size_type n = 200)/"
          ${grammar_folder}/ExpressionGrammar.h
  DEPENDS ${PROJECT_SOURCE_DIR}/Src/expressions/ExpressionGrammar.y VERBATIM)
target_sources(VyrevBase PRIVATE ${grammar})
target_include_directories(VyrevBase PRIVATE ${grammar_folder})

# These read the processor's floating-point flags: nothing may be worked out earlier or later than it stands there.
# And GCC keeps too much at hand for an interpreter's loop unless it is told not to.
set_source_files_properties(Src/expressions/ExpressionArithmetic.cpp Src/expressions/ExpressionEvaluator.cpp
                            PROPERTIES SKIP_PRECOMPILE_HEADERS ON COMPILE_OPTIONS "-frounding-math;-fno-math-errno;-fno-gcse")

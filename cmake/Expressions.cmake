# Generates the parser for attribute expressions from its grammar.
set(grammar_folder ${PROJECT_BINARY_DIR}/grammar)
file(MAKE_DIRECTORY ${grammar_folder})
set(grammar ${grammar_folder}/ExpressionGrammar.cpp ${grammar_folder}/ExpressionGrammar.h)
# Bison declares the constructor of its stack noexcept, although it allocates memory. Remove that, because otherwise the
# program ends if memory runs out.
add_custom_command(OUTPUT ${grammar}
  COMMAND ${BISON_EXECUTABLE} -Wall -Werror --header=${grammar_folder}/ExpressionGrammar.h
          --output=${grammar_folder}/ExpressionGrammar.cpp ${PROJECT_SOURCE_DIR}/Src/expressions/ExpressionGrammar.y
  COMMAND sed -i "s/stack (size_type n = 200) YY_NOEXCEPT/stack (size_type n = 200)/"
          ${grammar_folder}/ExpressionGrammar.h
  DEPENDS ${PROJECT_SOURCE_DIR}/Src/expressions/ExpressionGrammar.y VERBATIM)
target_sources(VyrevBase PRIVATE ${grammar})
target_include_directories(VyrevBase PRIVATE ${grammar_folder})

# These files read the processor's floating-point flags, so the compiler must not move computations. The last option
# turns off an optimisation that makes the interpreter's loop slower.
set_source_files_properties(Src/expressions/ExpressionArithmetic.cpp Src/expressions/ExpressionEvaluator.cpp
                            PROPERTIES SKIP_PRECOMPILE_HEADERS ON COMPILE_OPTIONS "-frounding-math;-fno-math-errno;-fno-gcse")

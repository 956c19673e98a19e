# The parser of attribute expressions is made from its grammar.
set(grammar_folder ${CMAKE_BINARY_DIR}/grammar)
file(MAKE_DIRECTORY ${grammar_folder})
bison_target(ExpressionGrammar ${CMAKE_SOURCE_DIR}/Src/expressions/ExpressionGrammar.y
             ${grammar_folder}/ExpressionGrammar.cpp DEFINES_FILE ${grammar_folder}/ExpressionGrammar.h
             COMPILE_FLAGS "-Wall -Werror")
target_sources(VyrevBase PRIVATE ${BISON_ExpressionGrammar_OUTPUTS})
target_include_directories(VyrevBase PRIVATE ${grammar_folder})

# These read the processor's floating-point flags: nothing may be worked out earlier or later than it stands there.
# And GCC keeps too much at hand for an interpreter's loop unless it is told not to.
set_source_files_properties(Src/expressions/ExpressionArithmetic.cpp Src/expressions/ExpressionEvaluator.cpp
                            PROPERTIES SKIP_PRECOMPILE_HEADERS ON COMPILE_OPTIONS "-frounding-math;-fno-math-errno;-fno-gcse")

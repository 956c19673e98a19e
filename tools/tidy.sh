#!/usr/bin/env bash
# tools/tidy.sh [folder or file ...]: runs clang-tidy with the checks in .clang-tidy on the given sources, or on
# all except tests and benchmarks.
source "$(dirname "$0")/build.sh"
packages+=(clang-tidy-19)
[ $# -gt 0 ] || set -- platform Src samples host
for name in "$@"; do
    [ -n "$(find "$name" -name '*.cpp' 2>/dev/null)" ] || { echo "There are no sources in '$name'."; exit 1; }
done
build dev VyrevBase # also generates the expression parser

# Remove options that only GCC has, because Clang reports them as errors.
mkdir -p build/tidy
sed 's/ -fno-gnu-unique//; s/ -fno-gcse//' build/dev/compile_commands.json >build/tidy/compile_commands.json
# The build has stored each file's path as it was when this folder was configured, so symbolic links must not be
# resolved.
mapfile -t paths < <(for name; do [[ $name == /* ]] || name=$root/$name; realpath -s "$name"; done)
# Print only the findings, without progress and the number of suppressed warnings.
run-clang-tidy-19 -quiet -p build/tidy "${paths[@]}" | sed -E '/^(\[ *[0-9]+\/[0-9]+\]\[.*|[0-9]+ warnings? generated\.|)$/d'

#!/usr/bin/env bash
# tools/tidy.sh [folder or file ...]: clang-tidy, with the checks of .clang-tidy, over all sources or the given ones.
source "$(dirname "$0")/build.sh"
packages+=(clang-tidy-19)
[ $# -gt 0 ] || set -- platform Src samples host
for name in "$@"; do
    [ -n "$(find "$name" -name '*.cpp' 2>/dev/null)" ] || { echo "There are no sources in '$name'."; exit 1; }
done
build dev VyrevBase # makes the expression parser too

# Clang refuses options that only GCC has.
mkdir -p build/tidy
sed 's/ -fno-gnu-unique//; s/ -fno-gcse//' build/dev/compile_commands.json >build/tidy/compile_commands.json
# The build knows each file by the path that led here, which may go through links.
mapfile -t paths < <(for name; do [[ $name == /* ]] || name=$root/$name; realpath -s "$name"; done)
# Only what it finds: not each file's name, nor how much isn't shown.
run-clang-tidy-19 -quiet -p build/tidy "${paths[@]}" | sed -E '/^(\[ *[0-9]+\/[0-9]+\]\[.*|[0-9]+ warnings? generated\.|)$/d'

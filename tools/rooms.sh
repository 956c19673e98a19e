#!/usr/bin/env bash
# Checks which headers each file includes. README.md lists the rooms and the layer's components in order, under "Rooms"
# and "The layer". A file may only include headers of its own room or component and of those listed above it. A source
# file of a room may include others if a comment at the end of the line says why. The layer's source files aren't
# checked. Also finds variables that headers define.
set -euo pipefail
cd "$(dirname "$0")/.."

declare -A levels
count=0
while read -r name; do
    levels[$name]=$((++count))
done < <(sed -nE '/^## The layer/,/^## /s/^\| `(\w+)` \|.*/platform\/\1/p; /^## Rooms/,/^## /s/^\| `(\w+(\/\w+)?)` \|.*/\1/p' README.md)

# Sets `level` to the position of the file's room in the order. The room is the nearest folder that README.md lists.
find_level() {
    local folder=${1%/*}
    while [ -z "${levels[$folder]:-}" ]; do
        [[ $folder == */* ]] || { echo "README.md doesn't list a room for $1"; exit 1; }
        folder=${folder%/*}
    done
    level=${levels[$folder]}
}

failed=0
# check ROOT PREFIX FILES PATTERN FOLDER: checks all lines that match PATTERN in the FILES of FOLDER. To find a room in
# README.md's order, ROOT is removed from the file's path, and PREFIX is added to the included path.
check() {
    while IFS=: read -r file included; do
        [ -f "platform/$included" ] && [ -z "$2" ] && continue
        find_level "$2$included" && upper=$level
        find_level "${file#"$1"}"
        [ "$upper" -le "$level" ] || { echo "$file must not include $included" && failed=1; }
    done < <(grep -rP --include="$3" --exclude='ExpressionGrammar*' "$4" $5 | sed -E 's/:#include "([^"]+)".*/:\1/')
}
headers='^#include "[^"]+/[^"]+"'
check include/ "" '*.h' "$headers" include
check Src/ "" '*.h' "$headers" Src
check Src/ "" '*.cpp' "$headers"'\s*$' Src
check "" platform/ '*.h' "$headers" platform

# Each module gets its own copy of a variable that a header defines, so no module sees what another one sets.
variable='^(?!.*(\bconst(expr)?\b|hidden|&|\\$))(.*\binline ([^(]*( = |;|\{)|.*> \w+( = .*)?;)|\s+static [^(]* = )'
if grep -rnP --include='*.h' "$variable" include platform; then
    echo "Define these variables in a source file: here, each module gets its own copy."
    failed=1
fi
exit $failed

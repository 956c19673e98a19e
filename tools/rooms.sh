#!/usr/bin/env bash
# Lists the headers that include one of a higher room, with what they include. README.md has the order, under "Rooms".
set -euo pipefail
cd "$(dirname "$0")/.."

declare -A levels
rooms=0
while read -r room; do
    levels[$room]=$((++rooms))
done < <(sed -nE '/^## Rooms/,/^## /s/^\| `(\w+(\/base)?)` \|.*/\1/p' README.md)

# Sets `level`: that of the nearest folder which is a room.
find_level() {
    local folder=${1%/*}
    while [ -z "${levels[$folder]:-}" ]; do
        [[ $folder == */* ]] || { echo "README.md has no room for $1"; exit 1; }
        folder=${folder%/*}
    done
    level=${levels[$folder]}
}

failed=0
while IFS=: read -r header included; do
    [ ! -f "platform/$included" ] || continue
    find_level "$included" && upper=$level
    find_level "${header#*/}"
    [ "$upper" -le "$level" ] || { echo "$header: $included" && failed=1; }
done < <(grep -roP --include='*.h' '^#include "\K[^"]+' include Src)
exit $failed

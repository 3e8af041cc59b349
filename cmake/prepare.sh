# Sourced by ./run and ./test: installs what packages.txt lists and this machine lacks, then configures and builds.

say_and_stop() { echo "$*" >&2; exit 1; }

# install_packages COMMAND: those for everything, and those for this command alone
install_packages() {
  local missing=()
  while read -r package only; do
    case "$package" in ''|'#'*) continue ;; esac
    [ -z "$only" ] || [ "$only" = "$1" ] || continue
    dpkg-query -W -f='${Status}' "$package" 2>/dev/null | grep -q 'ok installed' || missing+=("$package")
  done < packages.txt
  [ ${#missing[@]} -eq 0 ] && return
  command -v apt-get >/dev/null || say_and_stop "Missing packages, and no apt-get to install them: ${missing[*]}"
  local root=()
  [ "$(id -u)" -eq 0 ] || root=(sudo)
  echo "Installing ${missing[*]}"
  { "${root[@]}" apt-get update -qq && "${root[@]}" env DEBIAN_FRONTEND=noninteractive apt-get install -y -qq "${missing[@]}"; } \
    > /dev/null || say_and_stop "Could not install: ${missing[*]}"
}

# build FOLDER [cmake options]: a configured and complete build in build/FOLDER. Eight sources of a room are compiled as
# one, since most of the time goes into the headers they share: names in their anonymous namespaces must differ.
build() {
  local folder=build/$1; shift
  local cache=${CCACHE_DIR:-${XDG_CACHE_HOME:-${HOME:-}/.cache}/ccache}
  { mkdir -p "$cache" && [ -w "$cache" ]; } 2>/dev/null || export CCACHE_DIR=$PWD/build/ccache
  [ -f "$folder/build.ninja" ] || cmake -S . -B "$folder" -G Ninja -DCMAKE_UNITY_BUILD=ON -DCMAKE_UNITY_BUILD_BATCH_SIZE=8 "$@" \
    > /dev/null || say_and_stop "Could not configure $folder"
  cmake --build "$folder" || say_and_stop "Could not build $folder"
}

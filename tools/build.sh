# Sourced by play, test and .ci/run, from the project's root.

# What the game needs to build and run. Each row has Debian's packages and, for other systems, the general name.
REQUIREMENTS='
g++                                  | g++ 12 or newer
cmake ninja-build pkg-config         | CMake 3.25 or newer, Ninja, pkg-config
ccache mold                          | ccache and mold (optional: they make rebuilds faster)
libsdl2-dev libsdl2-image-dev        | SDL2 and SDL2_image
libepoxy-dev libgl1-mesa-dri libegl1 | libepoxy, and an OpenGL 3.3 driver with EGL
libfreetype-dev libfontconfig-dev    | FreeType and fontconfig
fonts-noto-cjk                       | a font with Chinese characters, such as Noto Sans CJK
libopenal-dev                        | OpenAL Soft
libbullet-dev                        | Bullet
libglm-dev                           | glm
libpugixml-dev                       | pugixml
libcurl4-openssl-dev ca-certificates | libcurl, and the root certificates
libglib2.0-dev                       | GLib with GIO
libssl-dev                           | OpenSSL
zlib1g-dev                           | zlib
libcpp-httplib-dev libsqlite3-dev    | cpp-httplib and SQLite'
PACKAGES=($(cut -d'|' -f1 <<<"$REQUIREMENTS"))

has_apt() { command -v apt-get >/dev/null && command -v dpkg-query >/dev/null; }

# install PACKAGE...: installs the missing ones. If none is missing, this takes a few milliseconds.
install() {
    has_apt || return 0
    local present package missing=() command
    present=$(dpkg-query -W -f='${Package}=${db:Status-Status}\n' "$@" 2>/dev/null || true)
    for package in "$@"; do
        [[ $'\n'$present$'\n' == *$'\n'"$package=installed"$'\n'* ]] || missing+=("$package")
    done
    [[ ${#missing[@]} == 0 ]] && return
    command="apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends\
 -o DPkg::Lock::Timeout=300 ${missing[*]}"
    if [[ $EUID == 0 ]]; then
        echo "Installing the missing packages: ${missing[*]}"
        quietly sh -c "$command"
        return
    fi
    if command -v sudo >/dev/null; then
        echo "Installing with sudo the missing packages: ${missing[*]}"
        quietly sudo sh -c "$command" && return
    fi
    # The dash gives a full PATH, which a plain su on Debian does not.
    echo "The game needs more packages. Install them with this command, as root or with root's password; then start again:" >&2
    echo "su - -c '$command'" >&2
    return 1
}

# build PRESET [TARGET...]: installs what PACKAGES lacks, and builds into build/PRESET; without a target, everything.
build() {
    local folder=build/$1 lock
    mkdir -p "$folder"
    exec {lock}<"$folder" # the steps of the build inherit it, so it is free once the last of them has ended
    if flock -n $lock 2>/dev/null; [[ $? == 1 ]]; then # another code means that there are no locks here
        echo "Waiting for another build in $folder."
        flock $lock
    fi
    install "${PACKAGES[@]}"

    local project='s/^CMAKE_HOME_DIRECTORY:INTERNAL=//p'
    # Ninja itself notices later changes to the CMake files, but would build the old folder of a copied project.
    if ! [[ $folder/build.ninja -nt CMakePresets.json && $(sed -n "$project" "$folder/CMakeCache.txt") -ef . ]]; then
        has_apt || list_requirements # CMake then names whatever is missing
        quietly cmake --fresh --preset "$1"
    fi
    # .ci/run fails on warnings, also on those of earlier builds: tools/ccache.sh marks the objects that have some.
    if [[ $ZEPHRUN_WARNINGS_AS_ERRORS ]]; then
        find "$folder" -name '*.warnings' | sed 'p; s/\.warnings$//' | xargs -d '\n' rm -f
    fi
    ninja -C "$folder" "${@:2}" 2>&1 | show_progress
    exec {lock}<&-
}

list_requirements() {
    echo "This system has no apt, so nothing is installed for you. The game needs these, with their development files:"
    cut -s -d'|' -f2 <<<"$REQUIREMENTS" | sed 's/^/  -/'
}

# quietly COMMAND...: prints the command's output only if it fails.
quietly() {
    local output
    output=$("$@" 2>&1) || { echo "$output" >&2; return 1; }
}

# Keeps the compiler's messages. Ninja's steps overwrite one line, and only appear on a terminal.
show_progress() {
    local line over=""
    [[ -t 1 ]] && over=$'\r\e[K'
    while IFS= read -r line; do
        case $line in
        "["*/*"] "*) [[ -z $over ]] || printf '%s%s' "$over" "${line:0:${COLUMNS:-80}-1}" ;;
        "-- "* | "ninja: Entering"* | "ninja: no work to do.") ;;
        *) printf '%s%s\n' "$over" "$line" ;;
        esac
    done
    printf '%s' "$over"
}

# Sourced by play, test and .ci/run from the root of the project.

# What the game is built from and needs to run.
PACKAGES=(
    g++ cmake ninja-build       # the compiler and what drives it
    ccache mold                 # make a second build and every link quick
    pkg-config                  # tells where the libraries are
    libsdl2-dev                 # window, touch, keys
    libsdl2-image-dev           # pictures from SVG and PNG
    libepoxy-dev                # OpenGL
    libgl1-mesa-dri libegl1     # its drivers, also without a graphics card or a display
    libfreetype-dev libfontconfig-dev fonts-noto-cjk # Chinese and Latin text
    libopenal-dev               # sound
    libbullet-dev               # contacts and rays
    libglm-dev                  # vectors and rotations
    libpugixml-dev              # data files
    libcurl4-openssl-dev libssl-dev ca-certificates # the network, with checked certificates
    zlib1g-dev                  # compression
)

# install PACKAGE...: those of them that are missing. Without any this costs a few milliseconds.
install() {
    local present package missing=() sudo=()
    present=$(dpkg-query -W -f='${Package}=${db:Status-Status}\n' "$@" 2>/dev/null || true)
    for package in "$@"; do
        [[ $'\n'$present$'\n' == *$'\n'"$package=installed"$'\n'* ]] || missing+=("$package")
    done
    [[ ${#missing[@]} == 0 ]] && return
    [[ $EUID == 0 ]] || sudo=(sudo)
    echo "Installing ${sudo:+with sudo }the missing packages: ${missing[*]}"
    quietly "${sudo[@]}" apt-get update -q
    quietly "${sudo[@]}" env DEBIAN_FRONTEND=noninteractive \
        apt-get install -qy --no-install-recommends -o DPkg::Lock::Timeout=300 "${missing[@]}"
}

# build PRESET [TARGET...]: builds into build/PRESET; without a target, everything.
build() {
    local folder=build/$1
    # Later changes of the CMake files are seen by ninja itself.
    [[ $folder/build.ninja -nt CMakePresets.json ]] || quietly cmake --preset "$1"
    ninja -C "$folder" "${@:2}" 2>&1 | show_progress
}

# quietly COMMAND...: its output only if it fails.
quietly() {
    local output
    output=$("$@" 2>&1) || { echo "$output" >&2; return 1; }
}

# What the compiler says stays; the steps of ninja share one line, on a terminal only.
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

# Shared by play, test, .ci/run and the scripts beside this file: what the game is built with, and how. Meant for Debian
# 12 and 13.

root=$(cd "$(dirname "${BASH_SOURCE[0]}")/.." && pwd)

packages="
    clang-19 lld-19 llvm-19 libclang-rt-19-dev cmake ninja-build ccache pkg-config
    libsdl2-dev libsdl2-image-dev libfreetype-dev libharfbuzz-dev libfontconfig-dev fontconfig
    nlohmann-json3-dev libssl-dev libcurl4-openssl-dev libsqlite3-dev libzstd-dev libbox2d-dev libdbus-1-dev
    libgtest-dev libbenchmark-dev ca-certificates tzdata
    fonts-quicksand fonts-noto-color-emoji fonts-noto-core fonts-wqy-microhei"

# tell_usage [option]: if an option is given, prints the comment at the top of the script, and ends the script.
tell_usage() {
    [[ $1 == -* ]] || return 0
    sed -n '2,/^[^#]/s/^# \?//p' "$0"
    [ "$1" = --help ]
    exit
}

# install_missing [package...]: installs those of the packages above, and of the given ones, that this machine lacks.
install_missing() {
    local packages="$packages $*"
    local installed missing="" package as_root=""
    installed=" $(dpkg-query --show --showformat='${db:Status-Status}:${Package} ' $packages 2>/dev/null || true)"
    for package in $packages; do
        [[ $installed == *" installed:$package "* ]] || missing+=" $package"
    done
    [ -n "$missing" ] || return 0

    echo "Installing what is missing; this takes a minute or two:$missing"
    [ "$(id -u)" = 0 ] || as_root="sudo"
    if ! $as_root sh -c "
        apt-get update -qq || echo 'The package lists are not fresh; trying all the same.' >&2
        DEBIAN_FRONTEND=noninteractive apt-get install -qq --no-install-recommends $missing >/dev/null"; then
        echo "The installation failed. Try it as root: apt-get install$missing" >&2
        return 1
    fi
}

# build FOLDER TARGET [cmake options]: configures the folder if it is new or if options are given, then builds what has
# changed. The folder may also have been configured by hand, with make instead of ninja.
build() {
    local folder=$root/$1 target=$2 fresh="" configured_for
    shift 2
    configured_for=$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$folder/CMakeCache.txt" 2>/dev/null || true)
    # After a failed attempt, CMake would remember its compiler, and after the project was moved, its former place.
    if [ ! "$configured_for" -ef "$root" ] || [ ! -f "$folder/build.ninja" -a ! -f "$folder/Makefile" ]; then
        fresh="--fresh -DCMAKE_CXX_COMPILER=clang++-19"
    fi
    if [ -n "$fresh" ] || [ $# -gt 0 ]; then
        CMAKE_GENERATOR=Ninja cmake $fresh -S "$root" -B "$folder" "$@" || return 1
    fi
    cmake --build "$folder" --target "$target" --parallel "$(nproc)"
}

# open_display SIZE: starts an invisible display, and opens all later windows there. close_display ends it.
display=
open_display() {
    local number
    exec 3< <(exec Xvfb -displayfd 1 -screen 0 "$1x24" 2>/dev/null)
    display=$!
    if ! read -r number <&3; then
        echo "There is no display: this needs Xvfb" >&2
        return 1
    fi
    export DISPLAY=:$number
}
close_display() {
    [ -z "$display" ] || kill "$display" 2>/dev/null || true
}

# run_tests FOLDER [ctest options]: prints a line for each test program, and in full only what failed.
run_tests() {
    local folder=$root/$1
    shift
    GTEST_BRIEF=1 ctest --test-dir "$folder" --output-on-failure --no-tests=error --parallel "$(nproc)" "$@"
}

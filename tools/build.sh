# Shared by ./play, ./test and .ci/run: installs what is missing, configures and builds.

install_packages() (
  trap exit INT  # sudo takes Ctrl+C for a wrong password
  local missing
  missing=$(grep -v '^#' packages.txt | xargs dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>&1 | grep -v '^ii ' || true)
  [ -z "$missing" ] && return
  echo "Installing the packages of packages.txt that are missing."
  local install="apt-get update && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends \
    $(grep -v '^#' packages.txt | xargs)"
  if [ "$UID" = 0 ]; then
    bash -c "$install"
  elif command -v sudo > /dev/null && sudo true; then
    sudo bash -c "$install"
  else
    echo "Without sudo this takes the password of root."
    su - -c "$install"
  fi
)

# expect_space FOLDER: on a full disk programs fail without a word, or try for ever.
expect_space() {
  [ "$(df --output=avail "$1" | tail -1)" -lt 10000 ] || return 0
  echo "The disk is full: make room at $(realpath "$1")." >&2
  return 1
}

# configure KIND: KIND is release, quick, debug or asan and names the folder below build/. Warnings stop all of them but
# release, which is what players build: their compiler may be newer than ours. STRICT=ON or OFF decides otherwise.
configure() {
  expect_space .
  [ -w . ] && mkdir -p "build/$1" && [ -w "build/$1" ] || {
    echo "You may not write to $PWD/build/$1: copy the game to a folder of your own, and start it there." >&2
    return 1
  }
  install_packages
  local strict=ON; [ "$1" != release ] || strict=OFF
  local options=(-DSTRICT="${STRICT:-$strict}")
  case "$1" in
    asan)  options+=(-DSANITIZE=ON);;
    quick) options+=(-DQUICK=ON);;
    debug) options+=(-DCMAKE_BUILD_TYPE=Debug);;
  esac
  local log="build/$1/configure.log" empty
  cmake_in() { cmake -G Ninja -S . "${options[@]}" -B "$@" > "$log" 2>&1; }
  if ! cmake_in "build/$1"; then
    # A mistake in our own files shows in an empty folder too. Else the build belongs to the folder's former place, or to an
    # older system, and begins anew: --fresh deletes all that was compiled.
    empty=$(mktemp -d)
    cmake_in "$empty" && cmake_in "build/$1" --fresh || { cat "$log"; rm -r "$empty"; return 1; }
    rm -r "$empty"
  fi
  # Where editors look for it: a build for work on the code, which compiles each file by itself.
  case "$1" in quick | debug) ln -sf "build/$1/compile_commands.json" .;; esac
}

# build KIND [TARGET...]
build() {
  configure "$1"
  ninja -C "build/$1" "${@:2}"
}

# programs_of KIND PATTERN test|bench: those of the folders of tests/ that begin with the pattern.
programs_of() {
  ninja -C "build/$1" -t targets all | sed -nE "s/^bin\/((${2//\//_})[a-z0-9_]*_$3): .*/\1/p" | sort -u
}

# run_benchmarks PATTERN: one at a time on the whole machine, since they disturb each other.
run_benchmarks() {
  configure release
  local names
  names=$(programs_of release "$1" bench)
  [ -n "$names" ] || { echo "There is no benchmark in $1."; return 1; }
  ninja -C build/release $names
  local name
  for name in $names; do
    flock /tmp "build/release/bin/$name"  # a file in it would shut other users out
  done
}

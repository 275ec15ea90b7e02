# Shared by ./play, ./test and .ci/run: installs what is missing, configures and builds.

install_packages() {
  local missing
  missing=$(grep -v '^#' packages.txt | xargs dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>&1 | grep -v '^ii ' || true)
  [ -z "$missing" ] && return
  local sudo=; [ "$(id -u)" = 0 ] || sudo=sudo
  echo "Installing the packages of packages.txt that are missing."
  $sudo apt-get update -qq
  grep -v '^#' packages.txt | DEBIAN_FRONTEND=noninteractive xargs $sudo apt-get install -y -qq --no-install-recommends > /dev/null
}

# configure KIND: KIND is release or asan and names the folder below build/. STRICT=OFF lets warnings pass.
configure() {
  install_packages
  mkdir -p "build/$1"
  local options=(-DSTRICT="${STRICT:-ON}")
  [ "$1" = asan ] && options+=(-DSANITIZE=ON)
  local log="build/$1/configure.log"
  cmake -G Ninja -S . -B "build/$1" "${options[@]}" > "$log" 2>&1 || { cat "$log"; return 1; }
}

# build KIND [TARGET...]
build() {
  configure "$1"
  ninja -C "build/$1" "${@:2}"
}

# run_benchmarks PATTERN: one at a time on the whole machine, since they disturb each other.
run_benchmarks() {
  configure release
  local names
  names=$(ninja -C build/release -t targets all | sed -nE "s/^bin\/((${1//\//_})[a-z0-9_]*_bench): .*/\1/p" | sort -u)
  [ -n "$names" ] || { echo "There is no benchmark in $1."; return 1; }
  ninja -C build/release $names
  local name
  for name in $names; do
    flock /tmp/benchmark.lock "build/release/bin/$name"
  done
}

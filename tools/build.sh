# Shared by ./play, ./test and .ci/run: installs what is missing, configures and builds.

install_packages() {
  local missing
  missing=$(grep -v '^#' packages.txt | xargs dpkg-query -W -f '${db:Status-Abbrev} ${Package}\n' 2>&1 | grep -v '^ii ' || true)
  [ -z "$missing" ] && return
  local sudo=; [ "$(id -u)" = 0 ] || sudo=sudo
  $sudo apt-get update -qq
  grep -v '^#' packages.txt | DEBIAN_FRONTEND=noninteractive xargs $sudo apt-get install -y -qq --no-install-recommends
}

# build KIND [TARGET...]: KIND is release or asan and names the folder below build/.
build() {
  local kind=$1; shift
  install_packages
  local options=(-DSTRICT="${STRICT:-ON}")
  [ "$kind" = asan ] && options+=(-DSANITIZE=ON)
  cmake -G Ninja -S . -B "build/$kind" "${options[@]}" > "build-$kind.log" 2>&1 || { cat "build-$kind.log"; return 1; }
  rm -f "build-$kind.log"
  cmake --build "build/$kind" ${@:+--target "$@"}
}

# run_benchmarks PATTERN: one at a time on the whole machine, since they disturb each other.
run_benchmarks() {
  build release all
  local name
  for name in $(ninja -C build/release -t targets all | sed -n 's/^\([a-z_]*_bench\): phony$/\1/p' | sort -u); do
    [[ "$name" =~ ^(${1//\//_}) ]] || continue
    build release "$name"
    flock /tmp/benchmark.lock "build/release/bin/$name"
  done
}

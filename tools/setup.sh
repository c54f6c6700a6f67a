# Shared by play, check, bench and the tools: installs what is missing and builds, which both cost nothing when nothing
# changed, and runs tests side by side. Started by itself, as root, it only installs.
cd "$(dirname "${BASH_SOURCE[0]}")/.." || exit 1
trap 'echo; exit 130' INT  # What Ctrl+C stops would pass for a failed build.
PATH=/usr/bin:/bin:$PATH:/usr/sbin:/sbin  # Conda and its like bring a cmake and a pkg-config that don't know Debian's libraries.

packages=(
  g++ cmake ninja-build ccache lld pkg-config
  libsdl2-dev libsdl2-image-dev libdecor-0-plugin-1-cairo libgles-dev libegl-dev libegl-mesa0 libgl1-mesa-dri
  libbox2d-dev libfreetype-dev libharfbuzz-dev libthai-dev fonts-tlwg-laksaman-ttf fonts-symbola
  libopenal-dev libsndfile1-dev libcurl4-openssl-dev libssl-dev ca-certificates xdg-utils
  nlohmann-json3-dev libimgui-dev libgtest-dev
)
# Debian lets only one kind of libcurl's headers in. Whoever has another one keeps it, and what needs it.
for kind in gnutls nss; do
  [ ! -e /usr/share/doc/libcurl4-$kind-dev ] || packages=("${packages[@]/curl4-openssl/curl4-$kind}")
done

missing_packages() {
  local installed package
  installed=$(dpkg-query -W -f '\n${Package} ${db:Status-Status}' "${packages[@]}" 2>/dev/null)
  for package in "${packages[@]}"; do [[ $installed = *$'\n'"$package installed"* ]] || printf '%s ' "$package"; done
}

# apt and dpkg give up at once where somebody else installs, or fetches lists or packages, as a new machine does by itself. A
# quarter of an hour is given to them.
patient() {
  until "$@" 2>&1 </dev/null | sed '/Could not get lock\|was locked by/q1' || [ $SECONDS -gt 900 ]; do sleep 10; done
}

install_as_root() {
  local pins newer answers own options=(-q=1 -y --no-install-recommends --no-remove --no-auto-remove)
  export LC_ALL=C DEBIAN_FRONTEND=noninteractive DPKG_FORCE=confold
  patient dpkg --configure -a
  answers=$(patient apt-get -q=1 update)  # One broken source, often the DVD that Debian came on, leaves the others.
  echo "$answers"
  # Where nobody answers, apt could wait again at each of hundreds of packages.
  [[ $answers =~ (Hit|Get): ]] || options+=(--no-download)
  newer=$(dpkg-query -W -f '${db:Status-Status} ${Version} src:${source:Package}\n' | sed -n '/^config/!s/.*bpo.* //p')
  if [ "$newer" ]; then
    # Libraries from the backports, often the drivers, need headers from there, too, and nothing else does.
    pins=$(mktemp)
    printf '%s\n' "Package: ${newer//$'\n'/ }" 'Pin: release n=*-backports' 'Pin-Priority: 999' '' >"$pins"
    cat /etc/apt/preferences >>"$pins" 2>/dev/null  # The owner's own keep other suites away.
    options+=(-o Dir::Etc::preferences="$pins")
  fi
  # Another release among the sources is left alone, unless what is missing can't be had without it.
  own="/^$(. /etc/os-release; echo "$VERSION_CODENAME")(|-updates|-security)$/"
  # What was cut off, or found the disk full, is finished first.
  patient apt-get "${options[@]}" -t "$own" --fix-broken install
  patient apt-get "${options[@]}" --fix-broken install
  apt-get "${options[@]}" -s -t "$own" install $(missing_packages) >/dev/null 2>&1 && options+=(-t "$own")
  patient apt-get "${options[@]}" install $(missing_packages)
  rm -f "$pins"
}

[ "$0" != "${BASH_SOURCE[0]}" ] || { install_as_root; exit; }

if [ $EUID = 0 ] && [ -n "$SUDO_USER" ] && [ ! -O . ]; then
  echo "Please start this without sudo: it asks for the password itself. What root builds and plays here, you can't go on with."
  exit 1
fi
[ -w . ] && mkdir -p build

install_missing() {
  local missing root=sudo
  missing=$(missing_packages)
  [ -z "$missing" ] && return
  echo "Installing, which takes some minutes: $missing"
  [ $EUID = 0 ] && root=
  command -v apt-get >/dev/null && $root bash tools/setup.sh >build/install.log 2>&1
  [ $? = 130 ] && echo && exit 130  # sudo keeps Ctrl+C from this script
  [ -z "$(missing_packages)" ] && return
  { grep '^[EW]:\|^ [^ ]* : ' build/install.log || cat build/install.log; } 2>/dev/null | uniq -w 12 | tail -5
  tell_full_disk
  echo "These packages could not be installed."
  echo "That takes the internet, a mirror among apt's sources, a gigabyte of free disk and the right to install."
  echo "On a Debian system, whoever knows root's password can do it with this line:"
  printf '  su - -s /bin/bash root %q\n' "$PWD/tools/setup.sh"
  echo "Then start again."
  exit 1
}

# A build knows its folder by its full path: whoever moves or copies the project builds anew.
stands_here() { [ "$(sed -n 's/^CMAKE_HOME_DIRECTORY:INTERNAL=//p' "$1/CMakeCache.txt" 2>/dev/null)" -ef . ]; }

# tell_steps LOG: for whoever waits at a terminal, until the script ends
tell_steps() {
  while sleep 1 && kill -0 $$; do printf '\r%s ' "$(grep -o '^\[[0-9]*/[0-9]*\]' "$1" | tail -1)"; done
}

tell_full_disk() { [ "$(df --output=avail . | tail -1)" -gt 300000 ] || echo "The disk is full."; }

# build FOLDER TARGETS... -- CMAKE OPTIONS...
# Two builds at once in one folder would take each other's lists of headers away, and what lacks its list is never built
# anew. So the second waits, also for compilers that a killed one has left behind.
build() {
  local folder=build/$1 targets=() options=() lock most steps code
  shift
  while [ $# -gt 0 ] && [ "$1" != -- ]; do targets+=("$1"); shift; done
  [ $# -gt 0 ] && shift && options=("$@")
  exec {lock}>"$folder.lock"
  flock "$lock"
  stands_here "$folder" || rm -rf "$folder"
  # What was packed in another time zone may come from the future, and would be built again and again.
  find . \( -path ./build -o -path ./.git \) -prune -o -newermt now -exec touch {} +
  if [ ! -f "$folder/build.ninja" ]; then
    chmod +x "$folder.lock" 2>/dev/null
    if [ ! -x "$folder.lock" ]; then
      echo "No program can be started in $PWD, as on many memory sticks: please copy the folder to your home."
      exit 1
    fi
    if [[ $PWD = *[][\"\$\;\#\\\<\>\|]* ]]; then
      echo "Nothing can be built in $PWD: please rename the folder that has one of the signs [ ] \" \$ ; # \\ < > | in its name."
      exit 1
    fi
    cmake -S . -B "$folder" -G Ninja -DCMAKE_UNITY_BUILD=ON "${options[@]}" >"$folder.log" 2>&1 ||
      { tail -20 "$folder.log"; tell_full_disk; exit 1; }
  fi
  # A compiler takes up to half a gigabyte.
  most=$(awk -v most=$(($(nproc) + 2)) '/^MemAvailable/ && $2 / 500000 < most { most = int($2 / 500000) + 1 }
    END { print most }' /proc/meminfo)
  [ ! -t 1 ] || { tell_steps "$folder.log" {lock}>&- 2>/dev/null & steps=$!; }
  ninja -j "$most" -C "$folder" "${targets[@]}" >"$folder.log" 2>&1
  code=$?
  [ -z "$steps" ] || { kill $steps; wait $steps; printf '\r\e[K'; } 2>/dev/null
  if [ $code = 0 ]; then
    exec {lock}>&-
    return
  fi
  grep -E 'error:|undefined|FAILED|denied' "$folder.log" | head -40
  tell_full_disk
  grep -qE 'redefinition of|conflicting|ambiguous' "$folder.log" &&
    echo "The sources of a folder are compiled together: two of them can't mean different things by one name."
  echo "The build failed; all of it stands in $folder.log"
  exit 1
}

# build_sanitized TARGETS...: into build/sanitized, ready to be run
build_sanitized() {
  build game pictures
  export QUORVEL_TEST=1 UBSAN_OPTIONS=print_stacktrace=1
  export ASAN_OPTIONS=detect_leaks=0:detect_stack_use_after_return=0:malloc_context_size=0:quarantine_size_mb=64:allocator_release_to_os_interval_ms=-1
  build sanitized "$@" -- -DQUORVEL_SANITIZE=ON -DCMAKE_BUILD_TYPE=Debug
}

# run_into FOLDER: what runs beside the script leaves its words there, until report counts them
run_into() {
  results=$1 cores=${CORES:-$(nproc)}
  rm -rf "$results" && mkdir -p "$results"
}

# beside NAME COMMAND...: runs it as soon as a core is free, and keeps what it printed and how it ended
beside() {
  local name=$1
  shift
  while [ "$(jobs -rp | wc -l)" -ge "$cores" ]; do wait -n; done
  { "$@" >"$results/$name.log" 2>&1; echo $? >"$results/$name.code"; } &
}

# tests NAME PROGRAM SHARES: the program's tests, dealt out to so many processes
tests() {
  local share
  for ((share = 0; share < $3; share++)); do
    beside "$1.$share" env GTEST_TOTAL_SHARDS="$3" GTEST_SHARD_INDEX=$share "$2"
  done
}

# A test program counts for itself; anything else is one thing that passes or fails.
report() {
  local passed=0 failed=0 log name code good bad
  for log in $results/*.log; do
    name=$(basename "$log" .log) code=$(cat "${log%.log}.code")
    good=$(sed -n 's/^\[  PASSED  \] \([0-9]*\) tests\?.*/\1/p' "$log" | tail -1)
    bad=$(sed -n 's/^ *\([0-9]*\) FAILED TESTS\?$/\1/p' "$log" | tail -1)
    if [ -n "$bad" ]; then
      grep -B12 '^\[  FAILED  \].*ms)$' "$log" | head -80
    elif [ "$code" != 0 ]; then
      bad=1 && tail -20 "$log"
    fi
    [ "$code" = 0 ] && good=${good:-1} || echo "$name failed; all of it stands in $log"
    passed=$((passed + ${good:-0})) failed=$((failed + ${bad:-0}))
  done
  echo "$passed passed, $failed failed"
  [ $failed = 0 ] && [ $passed != 0 ]
}

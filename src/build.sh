# Sourced by play and check, which say in $me who speaks and in $here where the project lies.
# Neither the game nor its tools need to know languages, and without this they would not start on a machine without libicu.
export DOTNET_CLI_TELEMETRY_OPTOUT=1 DOTNET_NOLOGO=1 DOTNET_SYSTEM_GLOBALIZATION_INVARIANT=1
# The build tools want a home folder that they can write to.
[ -w "${HOME:-}" ] || { export HOME=${TMPDIR:-/tmp}/kaln-home.$(id -u); mkdir -pm 700 "$HOME"; [ -O "$HOME" ] || { echo "$me: $HOME belongs to somebody else" >&2; exit 1; }; }

sdk_missing() {
  local found
  found=$(dotnet --list-sdks 2>/dev/null | cut -d' ' -f1 | paste -sd' ') || true
  echo "$me: the .NET 10 SDK is missing${found:+, here is only $found}: https://dotnet.microsoft.com/download"
}

# can_build: tells whose the folder is where somebody else has built, or owns it all.
can_build() {
  local blocked
  blocked=$(find "$here/src" "$here/tests" \( -type d -o -path '*/obj/*' -o -path '*/bin/*' \) ! -writable -print -quit 2>/dev/null)
  [ -n "$blocked" ] || return 0
  echo "$me: cannot build here: $blocked belongs to $(stat -c %U "$blocked"). Make the folder yours: sudo chown -R $(id -un) '$here'"
  return 1
}

# follow LOG: tells each project that has been built since LOG began. It starts nothing that could outlive it: whoever reads all that the caller says would wait for that, too.
follow() {
  local start=$1.start line
  touch "$start"
  while kill -0 $$ 2>/dev/null; do
    while read -r line; do
      case $line in
        *' -> '*.dll) [ ! "${line##* -> }" -nt "$start" ] || echo "$me: built ${line%% -> *}" >&2 ;;
      esac
    done
    sleep 0.3 >/dev/null 2>&1
  done <"$1"
}

# compile PROJECT [OPTIONS…]: prints what went wrong, the reason first and each error once. How far it has come goes to the error output.
compile() {
  local log status=0 follower errors said project=$1
  shift
  can_build || return 1
  # After a power failure libraries may be empty, and would count as built.
  find "$here"/{src,tests}/*/{bin,obj} -name '*.dll' -size 0 -delete 2>/dev/null || true
  log=$(mktemp)
  follow "$log" 8>&- 9>&- &
  follower=$!
  trap 'kill $follower 2>/dev/null || :; rm -f "$log" "$log.start"' EXIT
  # Otherwise the build that somebody ends counts as one that failed.
  trap 'exit 130' INT
  # Locks must not pass to the compile server, which outlives the build. The projects wait for each other anyway, and each further
  # process compiles the build tools anew for itself: with eight a build took four times as long on a busy machine.
  dotnet build "$project" -v m -nodeReuse:false -m:1 "$@" 8>&- 9>&- >"$log" 2>&1 || status=$?
  trap - INT EXIT
  { kill "$follower" && wait "$follower"; } 2>/dev/null
  # Who builds with sudo would keep the owner from ever building again.
  if [ "$(id -u)" = 0 ] && [ "$(stat -c %u "$here")" != 0 ]; then chown -R --reference="$here" "$here"/src/*/{bin,obj} "$here"/tests/*/{bin,obj} 2>/dev/null; fi
  grep -oE 'warning NU190[1-4].*' "$log" | sed -E 's/ \[[^]]*\]$//' | sort -u
  if [ "$status" != 0 ]; then
    errors=$(grep -E '(error|warning) [A-Z]+[0-9]+|MSBUILD : error|: error' "$log" | sed -E "s|^ *||; s|$here/||; s| \[[^]]*\]$||" | sort -u)
    if ! said=$(cd "$here" && dotnet --version 2>&1); then
      if [[ $said == *'SDK was not found'* ]]; then sdk_missing; else echo "$me: dotnet does not run on this machine:"; echo "$said"; fi
    elif grep -q 'No space left on device' "$log"; then echo "$me: the build failed: the disk is full"
    elif grep -qE 'error NU1[13]01' "$log"; then
      # Each project misses the same packages.
      echo "$me: the build failed: the first one fetches packages; is there a network connection?"
      head -n 3 <<<"$errors"
    else
      echo "$me: the build failed"
      if [ -n "$errors" ]; then echo "$errors"; else cat "$log"; fi
    fi
  fi
  rm -f "$log" "$log.start"
  return "$status"
}

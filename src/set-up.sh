#!/usr/bin/env bash
# set-up.sh window|picture WHO: the libraries that a window opens at run time, and the screen for pictures without a display. WHO is who speaks.
# Installs them where it may, or else prints what to do. It lies beside every game that is built, also far from its sources.
missing= faults= sudo='sudo ' me=$2
# One list for both: whoever has to install it by hand does so once.
packages=(libgl1 libgl1-mesa-dri libglx-mesa0 libx11-6 libxrandr2 libxcursor1 xvfb)
known=$(PATH=$PATH:/sbin:/usr/sbin ldconfig -p 2>/dev/null)
for library in libGL.so.1 libX11.so.6; do [[ $known == *"$library"* ]] || missing+=" $library"; done
[ "$1" != picture ] || command -v Xvfb >/dev/null || missing+=" Xvfb"
[ -n "$missing" ] || exit 0

# apt WORDS…: waits while another program installs something, ten minutes at most. What apt complains of goes to $faults.
apt() {
  local said status tries=0
  while
    said=$(LC_ALL=C DEBIAN_FRONTEND=noninteractive apt-get -qq "$@" 2>&1 >/dev/null)
    status=$?
    [[ $said == *'Could not get lock'* ]] && [ $tries -lt 300 ]
  do
    [ $((tries++)) != 0 ] || echo "$me: waiting for another program that installs something$(sed -nE 's/.* held by (process .*)/: \1/p' <<<"$said")" >&2
    sleep 2
  done
  faults+=$said$'\n'
  return $status
}

if [ "$(id -u)" = 0 ] && command -v apt-get >/dev/null; then
  sudo=
  echo "$me: installing system libraries" >&2
  # Where one of several sources can't be reached, the others may have it all.
  apt update
  apt install -y --no-install-recommends "${packages[@]}" && exit 0
  # Each file that could not be fetched has the same reason, and each package the same remark.
  echo "$me: that failed:" >&2
  sed -E '/^$|^debconf: |Can not write log|Some index files failed|Unable to fetch some/d; s/^[EW]: //; s/^Failed to fetch [^ ]+ +//; s/^/  /' <<<"$faults" | awk '!seen[$0]++' | head -n 4 >&2
fi
echo "the window needs these libraries:$missing. Install them with: ${sudo}apt-get update && ${sudo}apt-get install ${packages[*]}"
exit 1

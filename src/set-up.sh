#!/usr/bin/env bash
# set-up.sh window|picture: the libraries that a window opens at run time, and the screen for pictures without a display.
# Installs them where it may, or else prints what to do. It lies beside every game that is built, also far from its sources.
missing= packages=(libgl1 libgl1-mesa-dri libglx-mesa0 libx11-6 libxrandr2 libxcursor1)
known=$(PATH=$PATH:/sbin:/usr/sbin ldconfig -p 2>/dev/null)
for library in libGL.so.1 libX11.so.6; do [[ $known == *"$library"* ]] || missing+=" $library"; done
if [ "$1" = picture ]; then
  packages+=(xvfb)
  command -v Xvfb >/dev/null || missing+=" Xvfb"
fi
[ -n "$missing" ] || exit 0
if [ "$(id -u)" = 0 ] && command -v apt-get >/dev/null; then
  echo "installing system libraries" >&2
  { apt-get update -qq && DEBIAN_FRONTEND=noninteractive apt-get install -y -qq --no-install-recommends "${packages[@]}"; } >/dev/null 2>&1 && exit 0
  echo "that failed; is there a network connection?" >&2
fi
echo "the window needs these libraries:$missing. Install them with: sudo apt-get update && sudo apt-get install ${packages[*]}"
exit 1

#!/bin/sh
# Lets an earlier version update itself to the release in dist/release, before students can get it:
#   packaging/try-update.sh ~/Vazuzevu.AppImage
# It runs in a network of its own, where this computer is the download host.
set -eu
[ -f "${1:-}" ] && [ -d dist/release/updates ] || {
  echo "Call 'npm run pack' first, then: packaging/try-update.sh APPIMAGE" >&2
  exit 1
}
[ -n "${IS_ALONE:-}" ] || IS_ALONE=1 exec unshare --map-root-user --net --mount "$0" "$@"

host=updates.vazuzevu.com
folder=$(mktemp -d)
server=
trap '[ -z "$server" ] || kill "$server"; rm -rf "$folder"' EXIT
trap exit INT TERM
ip link set lo up
echo "127.0.0.1 localhost $host" > "$folder/hosts"
mount --bind "$folder/hosts" /etc/hosts
openssl req -x509 -newkey rsa:2048 -nodes -subj "/CN=$host" -addext "subjectAltName=DNS:$host" \
  -keyout "$folder/key" -out "$folder/certificate" 2> /dev/null
# Serves /desktop/latest-linux.yml and the packages.
ln -s "$PWD/dist/release/updates" "$folder/desktop"
(cd "$folder" && exec openssl s_server -quiet -WWW -accept 443 -key key -cert certificate) &
server=$!

# A copy of the application with folders of its own, so that the installed one and its data stay as they are.
cp "$1" "$folder/Vazuzevu.AppImage"
export NODE_EXTRA_CA_CERTS="$folder/certificate"
export XDG_CONFIG_HOME="$folder/config" XDG_CACHE_HOME="$folder/cache" XDG_DATA_HOME="$folder/data"
echo 'Close the window once "update downloaded" appears here.'
"$folder/Vazuzevu.AppImage"
echo 'The window that opens now is the new version. Close it to end.'
"$folder/Vazuzevu.AppImage"

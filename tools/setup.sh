# Shared by ./play and ./check: packages and builds. Sourced, from the root of the project.

# Installs the packages of tools/packages.txt that are missing, or prints the command for somebody who may.
install_packages()
{
	local wanted missing=() package
	wanted=$(grep -v '^#' tools/packages.txt)
	for package in $wanted; do
		[ "$(dpkg-query -W -f='${db:Status-Status}' "$package" 2>/dev/null)" = installed ] || missing+=("$package")
	done
	[ ${#missing[@]} -eq 0 ] && return

	local install="apt-get install -y --no-install-recommends ${missing[*]}"
	if [ "$(id -u)" -eq 0 ]; then
		apt-get update -q && DEBIAN_FRONTEND=noninteractive $install
	elif sudo -n true 2>/dev/null; then
		sudo apt-get update -q && sudo DEBIAN_FRONTEND=noninteractive $install
	else
		echo "Some packages are missing, and you may not install them. Somebody who may has to run:" >&2
		echo "    sudo $install" >&2
		exit 1
	fi
}

# build PRESET TARGET: configures only the first time; CMake notices by itself when it has to do so again.
build()
{
	[ -f "build/$1/build.ninja" ] || cmake --preset "$1"
	cmake --build --preset "$1" --target "$2"
}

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

	# A new machine has no list of packages yet, so it is fetched in the same command.
	local install="apt-get update -q && DEBIAN_FRONTEND=noninteractive apt-get install -y --no-install-recommends ${missing[*]}"
	if [ "$(id -u)" -eq 0 ]; then
		sh -c "$install"
	elif may_use_sudo; then
		sudo sh -c "$install"
	else
		echo "Some packages are missing, and you may not install them. Somebody who may has to run:" >&2
		echo "    sudo sh -c '$install'" >&2
		exit 1
	fi
}

# Asks for the password only where somebody sits at a terminal who can type it.
may_use_sudo()
{
	command -v sudo >/dev/null || return
	sudo -n true 2>/dev/null && return
	[ -t 0 ] && [ -t 2 ] && echo "Some packages are missing. Installing them needs your password." >&2 && sudo -v
}

# build PRESET TARGET: configures only the first time; CMake notices by itself when it has to do so again.
build()
{
	[ -f "build/$1/build.ninja" ] || cmake --preset "$1"
	cmake --build --preset "$1" --target "$2"
}

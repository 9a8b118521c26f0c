"""What a table may ask for by name."""
import sys


def methods(owner, prefix):
	return {name.removeprefix(prefix): getattr(owner, name) for name in dir(owner) if name.startswith(prefix)}


def pick(what, name, kinds):
	"""One of `kinds`. A slip in a table ends the program with all that there is."""
	if name not in kinds:
		sys.exit(f"There is no {what} '{name}'. There are {', '.join(map(str, kinds))}.")
	return kinds[name]

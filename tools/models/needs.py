"""Imported first by the tools that draw on the GPU. Building the game needs none of these packages, so ./play leaves them out."""
import importlib.util
import shutil
import sys

MISSING = [package for package, is_there in (("python3-moderngl", importlib.util.find_spec("moderngl")), ("python3-pil", importlib.util.find_spec("PIL")),
	("pngquant", shutil.which("pngquant"))) if not is_there]
if MISSING:
	sys.exit(f"Some packages are missing. Install them first:\n\tsudo apt-get install {' '.join(MISSING)}")

"""
A slip in one of the tables ends a maker with a line that says where it stands, what is wrong, and which words there are:

	tools/theme/illustrations.py:29: There is no 'sunsett' in LIGHTS. Did you mean 'sunset'? There are day, spring, dawn ...

Whoever imports this has it; what runs in other processes is called by told(). Any other error keeps its traceback, with the
row at its end.
"""
import ast
import difflib
import glob
import linecache
import os
import re
import sys
import traceback

ROOT = os.path.dirname(os.path.dirname(os.path.abspath(__file__)))
MOST = 40		# words that are listed


def told(make, *arguments):
	try:
		return make(*arguments)
	except (SystemExit, Exception) as error:
		text = explain(error)
		if text is None:
			note(error)
			raise
		raise SystemExit(text) from None


def note(error):
	if row := row_of(error):
		error.add_note(f"The row is {row.removesuffix(': ')}.")


def row_of(error):
	"""Of the table that somebody walks over: `for name, picture in PICTURES.items()`, or with the parts of the picture."""
	whole, parts = (lambda row, values: id(row) in values), (lambda row, values: isinstance(row, tuple) and row and all(id(part) in values for part in row))
	for is_seen in whole, parts:		# those of an earlier loop are still there
		for frame, _ in reversed([*traceback.walk_tb(error.__traceback__)]):
			values = {*map(id, frame.f_locals.values())}
			for name, table in frame.f_globals.items():
				for key, row in table.items() if isinstance(table, dict) and name.isupper() else ():
					if id(key) in values and is_seen(row, values):
						return f"{place({os.path.dirname(frame.f_code.co_filename)}, key, of=name)}{name}[{key!r}]: "
	return ""


def explain(error):
	"""None for what is no slip in a table."""
	frames = [(frame, line) for frame, line in traceback.walk_tb(error.__traceback__) if frame.f_code.co_filename.startswith(ROOT + "/tools")]
	if not frames:
		return None
	folders = {os.path.dirname(frame.f_code.co_filename) for frame, _ in frames}
	if isinstance(error, SystemExit):		# which names the word already
		word = re.search("'(.+?)'", str(error.code))
		return place(folders, word[1]) + str(error.code) if word else None
	if isinstance(error, NameError) and not isinstance(error, UnboundLocalError):
		frame, line = frames[-1]
		return f"{short(frame.f_code.co_filename)}:{line}: There is no '{error.name}'.{nearest(error.name, frame.f_globals)}"
	if isinstance(error, TypeError) and frames[-1][0].f_code.co_name == "<module>":		# a table itself
		return f"{short(frames[-1][0].f_code.co_filename)}:{frames[-1][1]}: {error}."
	where = text = ""
	if isinstance(error, AttributeError) and error.name:
		where = place(folders, error.name)
		text = f"There is no '{error.name}' in {called(error.obj)}.{listed(error.name, offered(error.obj))}"
	if isinstance(error, FileNotFoundError) and error.filename:
		folder, name = os.path.split(str(error.filename))
		word, ending = os.path.splitext(name)
		there = sorted(os.path.splitext(os.path.basename(file))[0] for file in glob.glob(f"{glob.escape(folder)}/*{ending}"))
		where, text = place(folders, word), f"There is no file '{error.filename}'.{listed(word, there)}"
	if isinstance(error, KeyError) and " " not in str(error.args[0]):
		word, (table, words) = error.args[0], table_of(error)
		where = place(folders, word) if isinstance(word, str) else row_of(error)		# a number may stand anywhere
		text = f"There is no {word!r} in {table}.{listed(word, words)}" if words else ""
	return where + text if where and text else None		# what no table says is a fault of the maker's own


def table_of(error):
	"""What stands before the bracket that failed: its text and its keys."""
	trace = error.__traceback__
	while trace.tb_next:
		trace = trace.tb_next
	frame = trace.tb_frame
	first, end, start, stop = list(frame.f_code.co_positions())[trace.tb_lasti // 2]
	if None in (first, end, start, stop):
		return "", ()
	lines = [linecache.getline(frame.f_code.co_filename, line).encode() for line in range(first, end + 1)]
	lines[-1] = lines[-1][:stop]
	lines[0] = lines[0][start:]
	try:
		node = ast.parse(b"".join(lines).decode().strip(), mode="eval").body
		if not isinstance(node, ast.Subscript) or any(isinstance(part, ast.Call) for part in ast.walk(node.value)):
			return "", ()
		table = eval(compile(ast.Expression(node.value), "", "eval"), frame.f_globals, frame.f_locals)
		return ast.unparse(node.value), list(table)
	except Exception:
		return "", ()


def offered(owner):
	"""The names that a class, an object or a module defines itself."""
	names = vars(owner if isinstance(owner, (type, type(os))) else type(owner))
	return [name for name, value in names.items() if name[0] != "_" and callable(value) and getattr(value, "__module__", None) in (getattr(owner, "__module__", None), getattr(owner, "__name__", None))]


def called(owner):
	return getattr(owner, "__name__", type(owner).__name__)


def nearest(word, words):
	near = difflib.get_close_matches(str(word), [str(each) for each in words], 1)
	return f" Did you mean '{near[0]}'?" if near else ""


def listed(word, words):
	words = list(words)
	return nearest(word, words) + f" There are {', '.join(map(str, words[:MOST]))}{' ...' if len(words) > MOST else '.'}" if words else ""


def short(path):
	return os.path.relpath(path, ROOT)


def place(folders, word, of=None):
	"""The line of a table in which the word stands, alone or among others, or nothing. `of` is the table's name, if it is known."""
	for path in sorted(path for folder in folders for path in glob.glob(f"{folder}/**/*.py", recursive=True)):
		with open(path, encoding="utf-8") as file:
			tree = ast.parse(file.read())
		for part in tree.body:
			if of and not (isinstance(part, ast.Assign) and getattr(part.targets[0], "id", None) == of):
				continue
			for node in ast.walk(part):
				if isinstance(node, ast.Constant) and (node.value == word or isinstance(node.value, str) and str(word) in re.split("[ /~]+", node.value)):
					return f"{short(path)}:{node.lineno}: "
	return ""


def report(kind, error, trace):
	text = explain(error)
	if text is None:
		sys.__excepthook__(kind, error, trace)
	else:
		print(text, file=sys.stderr)


sys.excepthook = report

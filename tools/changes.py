"""
Makes only what has changed. One Python file speaks of many figures or sounds, so this looks at the code that a single one of
them depends on: what makes it, all that this names in turn, and of our tables only its own entries. Comments do not count.

	code = Code(FOLDER, ("101_akane", "102_lumi"))
	make_changed(OUT_FOLDER, {"101_akane": code.digest("101_akane", "figure.make_figure", "characters.CHARACTERS")}, make, pool)
"""
import ast
import functools
import hashlib
import json
import os
import shutil
import sys

from slips import told


class Code:
	"""The modules of one folder. `things` are the words by which their tables tell figures or sounds apart."""

	def __init__(self, folder, things):
		self.folder, self.things = folder, frozenset(things)

	def digest(self, own, *start):
		"""Of all that the names in `start` depend on, for the thing with the words `own`, parted by blanks."""
		total, seen, left = hashlib.sha256(), set(), [tuple(name.split(".")) for name in start]
		while left:
			place = left.pop()
			if place not in seen:
				seen.add(place)
				text, names = self.look(*place, self.words(*place) & frozenset(own.split()))
				total.update(text)
				left += names
		return total.hexdigest()

	@functools.cache
	def module(self, name):
		"""Its definitions by name, its imports as (module, name or None), and its other statements. None of it if it is not ours."""
		path, defined, imported, others = f"{self.folder}/{name}.py", {}, {}, []
		body = ()
		if os.path.exists(path):
			with open(path, encoding="utf-8") as file:
				body = ast.parse(file.read()).body
		for node in body:
			if isinstance(node, ast.If) and "__main__" in ast.dump(node.test):		# it calls what makes everything
				continue
			if isinstance(node, (ast.FunctionDef, ast.ClassDef)):
				defined.setdefault(node.name, []).append(node)
			elif isinstance(node, ast.ImportFrom):
				imported.update({alias.asname or alias.name: (node.module, alias.name) for alias in node.names})
			elif isinstance(node, ast.Import):
				imported.update({alias.asname or alias.name: (alias.name, None) for alias in node.names})
			else:
				targets = [part.id for part in ast.walk(node) if isinstance(part, ast.Name) and isinstance(part.ctx, ast.Store)] if isinstance(node, ast.Assign) else []
				for target in targets:
					defined.setdefault(target, []).append(node)
				if not targets:
					others.append(node)
		return defined, imported, others

	@functools.cache
	def words(self, module, name):
		"""The things that are spoken of there."""
		defined, _, others = self.module(module)
		return frozenset(part.value for node in [*defined.get(name, ()), *others] for part in ast.walk(node)
			if isinstance(part, ast.Constant) and isinstance(part.value, str) and part.value in self.things)

	@functools.cache
	def look(self, module, name, own):
		"""What is written there, and the names that it uses."""
		defined, imported, others = self.module(module)
		if name is None:		# the module as a value, from which anything may be taken
			return b"", [(module, name) for name in defined]
		text, names, known = [], [imported[name]] if name in imported else [], set()
		for node in [*defined.get(name, ()), *others]:
			for part in self.parts(node, own):
				text.append(type(part).__name__ + repr([value for _, value in ast.iter_fields(part) if not isinstance(value, (ast.AST, list))]))
				if isinstance(part, ast.Attribute) and isinstance(part.value, ast.Name) and imported.get(part.value.id, (None, ""))[1] is None:
					known.add(part.value)
					names.append((imported[part.value.id][0], part.attr))
				elif isinstance(part, ast.Name) and part not in known:
					names.append((module, part.id))
		return "".join(text).encode(), names

	def parts(self, node, own):
		"""The node and all in it, but for what is said of other things: `"101_akane": ...` and `Character("101_akane", ...)`."""
		yield node
		is_other = lambda key: isinstance(key, ast.Constant) and key.value in self.things and key.value not in own
		if isinstance(node, ast.Dict):
			children = [part for key, value in zip(node.keys, node.values) if not is_other(key) for part in (key, value) if part]
		else:
			children = [child for child in ast.iter_child_nodes(node) if not (isinstance(child, ast.Call) and child.args and is_other(child.args[0]))]
		for child in children:
			yield from self.parts(child, own)


class Made:
	"""
	The things in a folder. A list beside it, FOLDER.json, has the files of each and the digest of the code that made them.
	Those that are no more are dropped.
	"""

	def __init__(self, folder, digests):
		self.folder, self.list, self.new, self.digests, self.things = folder, folder + ".json", folder + ".new", digests, {}
		shutil.rmtree(self.new, ignore_errors=True)
		if os.path.exists(self.list):
			with open(self.list, encoding="utf-8") as file:
				self.things = json.load(file)
		else:
			shutil.rmtree(folder, ignore_errors=True)		# nobody knows what lies there
		for name in self.things.keys() - digests.keys():
			self.drop(name)
		self.changed = [name for name, digest in digests.items() if not self.is_made(name, digest)]

	def is_made(self, name, digest):
		thing = self.things.get(name)
		return thing and thing["digest"] == digest and all(os.path.exists(f"{self.folder}/{file}") for file in thing["files"])

	def drop(self, name):
		files = self.things.pop(name, {"files": []})["files"]
		shared = {file for thing in self.things.values() for file in thing["files"]}
		for file in set(files) - shared:
			if os.path.exists(f"{self.folder}/{file}"):
				os.remove(f"{self.folder}/{file}")

	def begin(self, name):
		"""A folder in which to make it. Until it is finished, the old files stay, and it counts as changed."""
		folder = f"{self.new}/{name}"
		os.makedirs(folder)
		return folder

	def finish(self, name):
		new = f"{self.new}/{name}"
		files = sorted(os.path.relpath(f"{folder}/{file}", new) for folder, _, names in os.walk(new) for file in names)
		self.drop(name)
		self.save()		# whoever ends the program here leaves a thing that is made again
		for file in files:
			os.makedirs(os.path.dirname(f"{self.folder}/{file}"), exist_ok=True)
			os.replace(f"{new}/{file}", f"{self.folder}/{file}")
		self.things[name] = {"digest": self.digests[name], "files": files}
		self.save()

	def save(self):
		with open(self.list + ".new", "w", encoding="utf-8") as file:
			json.dump(self.things, file, indent="\t")
		os.replace(self.list + ".new", self.list)


def make_changed(folder, digests, make, pool):
	"""make(folder, name) makes one in a process of the pool, and gives a line about it."""
	made, faults = Made(folder, digests), []
	started = {name: pool.submit(told, make, made.begin(name), name) for name in made.changed}
	for name, running in started.items():
		try:
			print(running.result())
			made.finish(name)
		except SystemExit as fault:
			faults.append(f"{name}: {fault}")
	made.save()
	shutil.rmtree(made.new, ignore_errors=True)
	if faults:
		sys.exit("\n".join(faults))

#pragma once

#include "engine/asset/Model.h"

#include <stdexcept>
#include <string_view>

// Makes a Model of a glTF 2.0 file (.glb), turned from its right-handed space into ours by mirroring x: what looks along
// +z there does so here, too, and left stays left.
//
// What glTF has no word for stands in "extras":
//
//	scene      name
//	material   shader, keywords: a list, and every "_Property": a number, a list of 3 or 4 numbers, or a texture's address;
//	           "_CastShadows": 0 switches its shadow caster pass off
//	mesh       targetNames: the names of its blend shapes
//	animation  loop: true or false; length in seconds, where the clip goes on after its last key; frameRate;
//	           events: [{ "time": 0.4, "kind": "step", "name": "left" }], which calls the operation OnStep("left")

class GltfError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

/// Throws a GltfError that says what is wrong with the file. `name` is the model's name where the file gives none.
Model ReadGltf(std::string_view file, std::string name);

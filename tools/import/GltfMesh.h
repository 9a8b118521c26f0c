#pragma once

#include "engine/asset/Model.h"
#include "tools/import/GltfData.h"

/// Makes one mesh of all primitives of a glTF mesh, with the bones that it really uses. `nodes` gives each node's place
/// in the model; skin -1 means none.
ModelMesh ReadGltfMesh(const GltfData& data, std::size_t mesh, int skin, const std::vector<int>& nodes);

std::vector<std::string> BlendShapeNames(const Json& mesh);

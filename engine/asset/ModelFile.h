#pragma once

#include "engine/asset/Model.h"

#include <stdexcept>
#include <string_view>

// Serializes packed models. Arrays lie in it as they lie in memory, so a model is read by copying blocks. Whatever a
// damaged file says, reading it either gives a model whose every index is valid or throws.

class ModelError : public std::runtime_error
{
public:
	using std::runtime_error::runtime_error;
};

std::string WriteModel(const Model& model);

/// Throws a ModelError that says what is wrong.
Model ReadModel(const AssetBytes& file);

/// The same for the running game: a damaged file costs one line in the log, with its address, and a plain box stands in.
Model LoadModel(std::string_view address, const AssetBytes& file);
Model StandInModel();

/// Throws a ModelError when an index of the model leads nowhere. Done by ReadModel; importers call it before they write.
void CheckModel(const Model& model);

/*
 * Deforms a mesh on the CPU, first by blend shapes and then by bones, into vertices that lie in
 * the world. UpdateSkin runs both steps and returns early when neither the pose nor a weight has
 * changed. SetMesh resets the weights and lets Measure box the vertices of each bone, so that
 * WorldBounds can follow the bones without skinning anything.
 */
#include "engine/render/SkinnedRenderer.h"

#include "engine/render/DrawList.h"

#include <algorithm>
#include <cstring>

void SkinnedRenderer::SetMesh(MeshPtr mesh)
{
	_mesh = std::move(mesh);
	// One weight for each blend shape of the mesh. Other methods check an index against _weights
	// alone before they read the mesh, so the two sizes must agree.
	_weights.assign(_mesh != nullptr ? _mesh->Data().blendShapes.size() : 0, 0);
	_shapesChanged = true;
	Measure();
}

const std::string& SkinnedRenderer::BlendShapeName(std::size_t index) const
{
	static const std::string none;
	return index < _weights.size() ? _mesh->Data().blendShapes[index].name : none;
}

int SkinnedRenderer::FindBlendShape(std::string_view name) const
{
	for (std::size_t i = 0; i < _weights.size(); ++i)
		if (_mesh->Data().blendShapes[i].name == name)
			return static_cast<int>(i);
	return -1;
}

float SkinnedRenderer::BlendShapeWeight(int index) const
{
	return index >= 0 && index < static_cast<int>(_weights.size()) ? _weights[index] : 0;
}

void SkinnedRenderer::SetBlendShapeWeight(int index, float weight)
{
	if (index < 0 || index >= static_cast<int>(_weights.size()))
		return;
	weight = std::clamp(weight, 0.0f, 100.0f);
	// Compared after clamping, so setting 150 twice marks a change only once. The |= keeps a
	// change that UpdateSkin has not yet handled.
	_shapesChanged |= _weights[index] != weight;
	_weights[index] = weight;
}

void SkinnedRenderer::Measure()
{
	_boneBounds.clear();
	if (_mesh == nullptr)
		return;
	const ModelMesh& data = _mesh->Data();
	_boneBounds.resize(data.bones.size());
	// A vertex counts for each bone that has a weight on it. inverseBind brings it into the space
	// of that bone, where its box stays the same however the bone moves.
	for (const ModelVertex& vertex : data.vertices)
		for (int k = 0; k < 4; ++k)
			if (vertex.weights[k] != 0 && vertex.bones[k] < data.bones.size())
				_boneBounds[vertex.bones[k]].Add(Vec3(data.bones[vertex.bones[k]].inverseBind * Vec4(vertex.position, 1)));
}

Bounds SkinnedRenderer::WorldBounds() const
{
	Bounds bounds;
	for (std::size_t i = 0; i < _boneBounds.size() && i < bones.size(); ++i)
		if (!_boneBounds[i].IsEmpty() && bones[i])
			bounds.Add(_boneBounds[i].Moved(bones[i]->WorldMatrix()));
	// Without any usable bone, the mesh's own bounds at the object must do.
	if (bounds.IsEmpty() && _mesh != nullptr)
		return _mesh->LocalBounds().Moved(Owner().WorldMatrix());
	return bounds;
}

void SkinnedRenderer::ApplyBlendShapes()
{
	const ModelMesh& data = _mesh->Data();
	_shaped.resize(data.vertices.size());
	// Starts from the mesh again each time, so that shapes do not pile up from call to call. A
	// weight of 50 then adds half of each delta.
	for (std::size_t i = 0; i < _shaped.size(); ++i)
		_shaped[i] = { data.vertices[i].position, data.vertices[i].normal };
	for (std::size_t shape = 0; shape < _weights.size(); ++shape)
	{
		const float share = _weights[shape] / 100;
		if (share == 0)
			continue;
		for (const ModelBlendShape::Delta& delta : data.blendShapes[shape].deltas)
			if (delta.vertex < _shaped.size())
			{
				_shaped[delta.vertex].position += delta.position * share;
				_shaped[delta.vertex].normal += delta.normal * share;
			}
	}
	_shapesChanged = false;
}

bool SkinnedRenderer::UpdateSkin()
{
	if (_mesh == nullptr)
		return false;
	const ModelMesh& data = _mesh->Data();

	// One more matrix for vertices without bone weights. A bone that was destroyed leaves its part at the object.
	std::vector<Mat4> pose(data.bones.size() + 1, Owner().WorldMatrix());
	for (std::size_t i = 0; i < data.bones.size() && i < bones.size(); ++i)
		if (bones[i])
			pose[i] = bones[i]->WorldMatrix() * data.bones[i].inverseBind;
	// The sizes are compared first, as _pose is empty before the first call and memcmp would read
	// past its end.
	const bool moved = pose.size() != _pose.size() || std::memcmp(pose.data(), _pose.data(), pose.size() * sizeof(Mat4)) != 0;
	if (!moved && !_shapesChanged)
		return false;

	_pose = std::move(pose);
	if (_shapesChanged)
		ApplyBlendShapes();
	_skin.resize(_shaped.size());
	for (std::size_t i = 0; i < _skin.size(); ++i)
	{
		const ModelVertex& vertex = data.vertices[i];
		Mat4 matrix(0);
		int total = 0;
		// Stops at the first zero weight, so the used ones must come first. Weights are bytes that
		// should add up to 255: 128 and 127 give shares of about 0.502 and 0.498.
		for (int k = 0; k < 4 && vertex.weights[k] != 0; ++k)
		{
			// An index beyond the bones lands on the extra last matrix, which is the object's.
			const std::size_t bone = std::min<std::size_t>(vertex.bones[k], data.bones.size());
			matrix += _pose[bone] * (vertex.weights[k] / 255.0f);
			total += vertex.weights[k];
		}
		if (total == 0)
			matrix = _pose.back();
		// With 1 as the fourth number a position is moved along; with 0 a normal is only turned
		// and scaled.
		_skin[i] = { Vec3(matrix * Vec4(_shaped[i].position, 1)), Vec3(matrix * Vec4(_shaped[i].normal, 0)) };
	}
	++_skinVersion;
	return true;
}

void SkinnedRenderer::Draw(DrawList& list)
{
	if (_mesh != nullptr)
		list.AddSkin(*this, *_mesh);
}

void SkinnedRenderer::OnCloned(const Component& original)
{
	Drawable::OnCloned(original);
	const auto& other = static_cast<const SkinnedRenderer&>(original);
	SetMesh(other._mesh);
	// Has to follow SetMesh, which sets all weights to 0.
	_weights = other._weights;
	_shapesChanged = true;
}

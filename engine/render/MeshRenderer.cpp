#include "engine/render/MeshRenderer.h"

#include "engine/render/DrawList.h"

Bounds MeshRenderer::WorldBounds() const
{
	if (_mesh == nullptr)
		return { Owner().Position(), Owner().Position() };
	return _mesh->LocalBounds().Moved(Owner().WorldMatrix());
}

void MeshRenderer::Draw(DrawList& list)
{
	if (_mesh != nullptr)
		list.AddMesh(*this, *_mesh, Owner().WorldMatrix());
}

void MeshRenderer::OnCloned(const Component& original)
{
	Drawable::OnCloned(original);
	_mesh = static_cast<const MeshRenderer&>(original)._mesh;
}
